/*
 * Decides whether to offer the player an update. The member function gathers the content and the
 * player's level, with 0 when there is no user data, and leaves the decision to the free function.
 */
#include "game/update/game_update_feature.h"

#include "game/content/game_content_feature.h"
#include "game/user/user_state_feature.h"

namespace vantrel {

bool GameUpdateFeature::IsUpdateAvailable(UpdateType& updateType) const {
    const auto* user = GetFeature<UserStateFeature>()->UserStateData();
    return vantrel::IsUpdateAvailable(GetFeature<GameContentFeature>()->Content(),
                                      user ? user->currentLevel : 0, updateType);
}

bool IsUpdateAvailable(const GameContentData& content, int currentLevel, UpdateType& updateType) {
    const auto& forced = content.forceUpdate.data;
    const auto& optional = content.availableUpdate.data;
    // Cleared first, so that the caller's old value does not survive when neither update is
    // active.
    updateType = UpdateType::None;
    if (forced && forced->active) {
        updateType = UpdateType::Forced;
        return currentLevel >= forced->unlockLevel;
    }
    if (optional && optional->active) {
        updateType = UpdateType::Optional;
        return currentLevel >= optional->unlockLevel;
    }
    return false;
}

}  // namespace vantrel
