#pragma once

#include <string>
#include <vector>

#include "engine/records/entry_by_entry.h"
#include "framework/core/config.h"
#include "game/people/profile/unlock_rules.h"

namespace vantrel {

/// The avatars and frames that players can choose from. They go by the names of their pictures.
struct ProfileConfig : BaseFeatureConfig {
    int _unlockLevel = 10;  ///< from which the profile is shown to players who have never seen it
    std::vector<std::string> _profileFrames;
    std::vector<UnlockFrameRule> _unlockFrameRules;
    std::vector<std::string> _lockedAvatars;  ///< those that events bring; the gardens have theirs
    std::vector<UnlockAvatarRule> _lockedAvatarRules;
};
BOOST_DESCRIBE_STRUCT(ProfileConfig, (BaseFeatureConfig),
                      (_unlockLevel, _profileFrames, _unlockFrameRules, _lockedAvatars, _lockedAvatarRules))

/// The profile's part of the player's record.
struct ProfileRecord {
    std::string avatarName, profileFrame, userEmail;
};
BOOST_DESCRIBE_STRUCT(ProfileRecord, (), (avatarName, profileFrame, userEmail))

/// What everybody may see of a player.
struct PlayerProfileData {
    std::string displayName, profilePicture, profileFrame;
};
BOOST_DESCRIBE_STRUCT(PlayerProfileData, (), (displayName, profilePicture, profileFrame))

enum class UpdateOwnProfileErrorCodes { None = 0, InvalidDisplayName = 1, DisplayNameContainsObscenity = 2 };
BOOST_DESCRIBE_ENUM(UpdateOwnProfileErrorCodes, None, InvalidDisplayName, DisplayNameContainsObscenity)

struct UpdateOwnProfileResponse {
    bool success = false;
    std::string errorMessage;
    UpdateOwnProfileErrorCodes errorCode{};
};
BOOST_DESCRIBE_STRUCT(UpdateOwnProfileResponse, (), (success, errorMessage, errorCode))

struct FetchProfileResponse {
    std::string userId;
    PlayerProfileData data;
};
BOOST_DESCRIBE_STRUCT(FetchProfileResponse, (), (userId, data))

struct FetchManyProfilesRequest {
    std::vector<std::string> userIds;
};
BOOST_DESCRIBE_STRUCT(FetchManyProfilesRequest, (), (userIds))

struct FetchManyProfilesResponse {
    EntryByEntry<FetchProfileResponse> profiles;
};
BOOST_DESCRIBE_STRUCT(FetchManyProfilesResponse, (), (profiles))

}  // namespace vantrel
