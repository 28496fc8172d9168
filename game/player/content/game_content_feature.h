#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "engine/base/event.h"
#include "framework/core/feature_resolver.h"
#include "framework/net/http_service.h"
#include "game/ground/debug/tester_commands.h"
#include "game/player/content/game_content.h"

namespace vantrel {

class Timer;

enum class UiTriggerType { likeUsOnFacebook = 0, moveToLobby = 1, rateUs = 2 };
BOOST_DESCRIBE_ENUM(UiTriggerType, likeUsOnFacebook, moveToLobby, rateUs)

/// Fetches the server's settings once, while the game starts, and keeps them until it ends.
class GameContentFeature : public BaseFeature, public ITesterCommands {
public:
    /// Raised when settings have come, never after a failure.
    Event<const GameContentData&> OnGameContentFetched;

    /// Fetches all settings. An answer without content is a failure; what was there stays.
    void Fetch(Done onComplete);
    /// Fetches one feature's settings anew. Where they make no sense, those that the game holds stand in.
    template <class T>
    void FetchFeatureData(const std::string& featureName,
                          std::function<void(const APIResponse<FeatureData<T>>&)> onComplete) {
        GetService<HTTPService>()->Get<Value>(
            FeaturesUrl() + "/" + featureName,
            [=, this](const APIResponse<Value>& response) {
                if (response.Failed()) return onComplete(APIResponse<FeatureData<T>>(response));
                if (!response.Data.Find("data") && !response.Data.Find("nextUpdateAt"))
                    return onComplete(APIResponse<FeatureData<T>>::Failure("the answer has no settings"));
                FeatureData<T> settings;
                ReadFeature(featureName, response.Data, TypeOf<FeatureData<T>>(), &settings,
                            [&] { return Held(featureName); });
                onComplete(APIResponse<FeatureData<T>>(std::move(settings)));
            },
            Options());
    }

    const GameContentData& GameContent() const { return _gameContent; }
    GameContentData& GameContent() { return _gameContent; }

    // Each feature has its settings in a part of the content, and names them by their place in it:
    // `GameContent(&ZenBoostSettings::zenBoost)`.

    template <class Part, class T>
    const FeatureData<T>& GameContent(FeatureData<T> Part::*place) const {
        return _gameContent.At(place);
    }
    template <class Part, class T>
    FeatureData<T>& GameContent(FeatureData<T> Part::*place) {
        return const_cast<FeatureData<T>&>(std::as_const(*this).GameContent(place));
    }
    /// What the server has sent for a feature, none without it.
    template <class Part, class T>
    const T* Settings(FeatureData<T> Part::*place) const {
        const auto& settings = GameContent(place).data;
        return settings ? &*settings : nullptr;
    }
    /// Asks the server again, until new settings have come: a cycle may end while there is no network.
    template <class Part, class T>
    void Renew(FeatureData<T> Part::*place, std::function<void()> onRenewed) {
        const std::string name(KeyOf(place));
        FetchFeatureData<T>(name, [=, this](const APIResponse<FeatureData<T>>& response) {
            if (response.Failed()) return RetryLater(name, [=, this] { Renew(place, onRenewed); });
            _waits[name].backoff = FirstWait;
            GameContent(place) = response.Data;
            onRenewed();
        });
    }
    /// Whether the player may take part in something, for which this is the one answer: it is on, and the
    /// player has come far enough. Testers can open everything at once.
    bool IsOpen(bool isOn, int unlockLevel) const;
    bool IsOpen(const BaseGameContentFeature* settings) const {
        return settings && IsOpen(settings->active, settings->unlockLevel);
    }
    template <class Part, class T>
    bool IsOpen(FeatureData<T> Part::*place) const {
        return IfOpen(place) != nullptr;
    }
    /// The settings of a feature, none while it is closed.
    template <class Part, class T>
    const T* IfOpen(FeatureData<T> Part::*place) const {
        const T* settings = Settings(place);
        return IsOpen(settings) ? settings : nullptr;
    }

    /// Whether what is still closed opens soon; see the function of that name.
    bool WillBeUnlocked(const BaseGameContentFeature* settings, int& levelsLeft, int& unlockThreshold) const;
    template <class Part, class T>
    bool WillBeUnlocked(FeatureData<T> Part::*place, int& levelsLeft, int& unlockThreshold) const {
        return WillBeUnlocked(Settings(place), levelsLeft, unlockThreshold);
    }

    /// A setting that must have an answer, such as a price: when the server sends none, it is that of the
    /// settings in the build. `find` gives it out of a feature's settings, as an optional.
    template <class Part, class T, class Find>
    int SentOrPacked(FeatureData<T> Part::*place, Find find) const {
        const auto& sent = GameContent(place).data;
        std::optional<int> setting = sent ? std::invoke(find, *sent) : std::nullopt;
        if (setting) return *setting;
        const auto& packed = Packed().At(place).data;
        if (packed) setting = std::invoke(find, *packed);
        return setting.value_or(0);
    }

    std::vector<TesterCommand> Commands() override;
    void Dispose() override;
    /// Writes into the log what the server's settings are made of.
    void GetSchema();

    /// The trigger of that type, none without one.
    const UiTriggerData* TryGetUiTrigger(UiTriggerType type) const;
    /// Whether a level is the trigger's one, or lies 50, 100 and so on behind it.
    bool CheckUiTrigger(UiTriggerType type, bool defaultValue) const;

private:
    using SentFeatures = std::map<std::string, Value>;

    /// Reads all that the server has sent. Where it makes no sense, the settings in the build stand in. None
    /// when there are no settings in it, but an error, for example.
    std::optional<GameContentData> Read(const SentFeatures& features) const;
    /// Reads what the server has sent for a feature, each part of it by itself. Where one makes no sense,
    /// that of `own` stands in.
    static void ReadFeature(const std::string& name, const Value& sent, const TypeInfo& type, void* settings,
                            const std::function<Value()>& own);
    /// What the game holds for a feature.
    Value Held(const std::string& featureName);
    std::string FeaturesUrl() const;
    HTTPOptions Options() const;
    const GameContentData& Packed() const;
    void RetryLater(const std::string& featureName, std::function<void()> ask);

    static constexpr float FirstWait = 60;  ///< in seconds
    /// Until a feature's settings are asked for again that have not come.
    struct Wait {
        float backoff = FirstWait;
        std::shared_ptr<Timer> timer;
    };

    GameContentData _gameContent;
    std::map<std::string, Wait> _waits;              ///< by feature
    mutable std::optional<GameContentData> _packed;  ///< read when it is needed, which is hardly ever
};

/// Whether a feature that is still locked unlocks soon, which is within `unlockThreshold` levels. Both
/// numbers are 0 for one that has no lock left, or is off.
bool WillBeUnlocked(const BaseGameContentFeature* content, int currentLevel, int& levelLeft,
                    int& unlockThreshold);

}  // namespace vantrel
