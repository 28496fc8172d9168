#pragma once

#include <string>

#include "engine/records/value.h"

namespace vantrel {

enum class LoginMethod { None = -1, Guest = 0, Facebook = 1, Apple = 2 };
BOOST_DESCRIBE_ENUM(LoginMethod, None, Guest, Facebook, Apple)

/// The player as the server knows them.
struct LoginData {
    std::string userId = "0", key, token;
    double signupTimestamp = 0;

    static constexpr FieldNote fieldNotes[] = {{"key", Secret}, {"token", Secret}};
};
BOOST_DESCRIBE_STRUCT(LoginData, (), (userId, key, token, signupTimestamp))

struct SessionPowerupsData {
    int shuffle = 0, threeOut = 0, undo = 0, joker = 0;
};
BOOST_DESCRIBE_STRUCT(SessionPowerupsData, (), (shuffle, threeOut, undo, joker))

struct SessionCurrencyData {
    int coin = 0, flower = 0, life = 0, crown = 0;
    SessionPowerupsData powerup;
};
BOOST_DESCRIBE_STRUCT(SessionCurrencyData, (), (coin, flower, life, crown, powerup))

struct SessionData {
    int legacyUserId = 0;
    std::string clientVersion, deviceModel, osType, platformType;
    int playCount = 0, userLevel = 0;
    SessionCurrencyData currency;
};
BOOST_DESCRIBE_STRUCT(SessionData, (),
                      (legacyUserId, clientVersion, deviceModel, osType, platformType, playCount, userLevel,
                       currency))

struct LoginRequest {
    std::string type;  ///< "key" for who has one, else "afid"
    std::string identifier;
    SessionData session;
    std::string inviterId;

    static constexpr FieldNote fieldNotes[] = {{"identifier", Secret}};
};
BOOST_DESCRIBE_STRUCT(LoginRequest, (), (type, identifier, session, inviterId))

/// What the game can do without may have any shape: it must not keep anybody out.
struct LoginResponse {
    bool success = true;
    std::string token, userId;
    Value expiresAt;  ///< of the token; nobody reads it
    std::string key;  ///< empty when the server leaves the old one as it is
    Value signupTimestamp;

    static constexpr FieldNote fieldNotes[] = {{"key", Secret}, {"token", Secret}};
};
BOOST_DESCRIBE_STRUCT(LoginResponse, (), (success, token, userId, expiresAt, key, signupTimestamp))

}  // namespace vantrel
