#pragma once

#include <functional>
#include <string>

#include "engine/base/event.h"
#include "framework/core/feature_resolver.h"
#include "framework/net/http_service.h"
#include "game/player/content/game_content.h"

namespace vantrel {

enum class UiTriggerType { likeUsOnFacebook = 0, moveToLobby = 1, rateUs = 2 };
BOOST_DESCRIBE_ENUM(UiTriggerType, likeUsOnFacebook, moveToLobby, rateUs)

/// Fetches the server's settings once, while the game starts, and keeps them until it ends.
class GameContentFeature : public BaseFeature {
public:
    /// Only after a success.
    Event<const GameContentData&> OnGameContentFetched;

    /// An answer without content is a failure; what was there stays.
    void Fetch(Done onComplete);
    /// One feature's settings anew.
    template <class T>
    void FetchFeatureData(const std::string& featureName,
                          std::function<void(const APIResponse<FeatureData<T>>&)> onComplete) {
        GetService<HTTPService>()->Get<std::optional<FeatureData<T>>>(
            FeaturesUrl() + "/" + featureName,
            [onComplete](const APIResponse<std::optional<FeatureData<T>>>& response) {
                if (response.Failed()) return onComplete(APIResponse<FeatureData<T>>(response));
                if (!response.Data)
                    return onComplete(APIResponse<FeatureData<T>>::Failure("the answer is empty"));
                onComplete(APIResponse<FeatureData<T>>(*response.Data));
            },
            Options());
    }

    /// The same, and puts them in their place. Calls back when they have come, and never when they do not.
    template <class T>
    void Renew(const std::string& featureName, FeatureData<T> GameContentData::*place,
               std::function<void()> onRenewed) {
        FetchFeatureData<T>(featureName,
                            [this, place, onRenewed](const APIResponse<FeatureData<T>>& response) {
                                if (response.Failed()) return;
                                _gameContent.*place = response.Data;
                                onRenewed();
                            });
    }
    /// Switched on, and the player has come far enough.
    bool IsOpen(const BaseGameContentFeature* settings) const;
    template <class T>
    bool IsOpen(const FeatureData<T>& feature) const {
        return IsOpen(feature.data ? &*feature.data : nullptr);
    }

    const GameContentData& Content() const { return _gameContent; }
    GameContentData& Content() { return _gameContent; }

    /// For what must have an answer, such as a price: when the server sends none, it is that of the settings
    /// in the build.
    template <class T>
    const T& SentOrPacked(FeatureData<T> GameContentData::*feature) const {
        static const T none;
        if (const auto& sent = (_gameContent.*feature).data) return *sent;
        const auto& packed = (Packed().*feature).data;
        return packed ? *packed : none;
    }

    /// None without one of that type.
    const UiTriggerData* TryGetUiTrigger(UiTriggerType type) const;
    /// At the trigger's level and every 50 levels from there.
    bool CheckUiTrigger(UiTriggerType type, bool defaultValue) const;

private:
    std::string FeaturesUrl() const;
    HTTPOptions Options() const;
    const GameContentData& Packed() const;

    GameContentData _gameContent;
    mutable std::optional<GameContentData> _packed;  ///< read when it is needed, which is hardly ever
};

/// Whether a feature that is still locked unlocks soon, which is within `unlockThreshold` levels. Both
/// numbers are 0 for one that has no lock left, or is off.
bool WillBeUnlocked(const BaseGameContentFeature* content, int currentLevel, int& levelLeft,
                    int& unlockThreshold);

}  // namespace vantrel
