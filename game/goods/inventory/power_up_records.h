/*
 * Holds the configured price and unlock level of each power-up in optional fields, so that an
 * absent value differs from a zero.
 */
#pragma once

#include <optional>

#include "game/player/content/feature_data.h"

namespace vantrel {

struct SinglePowerUpConfiguration {
    std::optional<int> price, unlockLevel;

    static constexpr FieldNote fieldNotes[] = {{"unlockLevel", AnyNumber}};
};
// Boost.Describe knows only the members listed here, so a new field has to be added to the list
// too.
BOOST_DESCRIBE_STRUCT(SinglePowerUpConfiguration, (), (price, unlockLevel))

struct PowerUpConfigurations {
    std::optional<SinglePowerUpConfiguration> joker, shuffle, threeOut, undo;
};
BOOST_DESCRIBE_STRUCT(PowerUpConfigurations, (), (joker, shuffle, threeOut, undo))

/// The power-ups' part of the server's settings.
struct PowerUpSettings {
    FeatureData<PowerUpConfigurations> powerups;
};
BOOST_DESCRIBE_STRUCT(PowerUpSettings, (), (powerups))

}  // namespace vantrel
