#include "game/player/content/game_content_feature.h"

#include <algorithm>

#include "engine/records/record_reader.h"
#include "framework/core/config_resolver.h"
#include "framework/core/debugger.h"
#include "framework/core/enum_names.h"
#include "framework/flow/timer_service.h"
#include "game/ground/debug/debug_features.h"
#include "game/player/login/login_service.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

std::string GameContentFeature::FeaturesUrl() const { return GetService<LoginService>()->FeaturesUrl(); }
HTTPOptions GameContentFeature::Options() const { return GetService<LoginService>()->SignedOptions(); }

void GameContentFeature::Fetch(Done onComplete) {
    GetService<HTTPService>()->Get<SentFeatures>(
        FeaturesUrl(),
        [this, onComplete](const APIResponse<SentFeatures>& response) {
            if (response.Failed()) return Report(onComplete, response);
            if (response.Data.empty())
                return Report(onComplete, Result::Failure("the game content is empty"));
            _gameContent = Read(response.Data);
            OnGameContentFetched.Raise(_gameContent);
            Report(onComplete);
        },
        Options());
}

GameContentData GameContentFeature::Read(const SentFeatures& features) const {
    GameContentData content;
    const auto read = [&content](const std::string& feature, const std::string& field, const Value& value) {
        RecordReader reader(TypeOf<GameContentData>(), &content);
        const bool makesSense = reader.Replay(Value::Map{{feature, Value::Map{{field, value}}}});
        if (!makesSense)
            Debugger::LogError("[Content] a feature's settings make no sense",
                               feature + ": " + reader.Error());
        return makesSense;
    };
    for (const auto& [feature, sent] : features) {
        const auto* fields = sent.As<Value::Map>();  // anything else is read as the data, and told of
        for (const auto& [field, value] : fields ? *fields : Value::Map{{"data", sent}}) {
            if (read(feature, field, value)) continue;
            const Value own = Configs()->Read<Value>("server", "features");
            const Value* block = own.Find(feature);
            const Value* packed = block ? block->Find(field) : nullptr;
            read(feature, field, packed ? *packed : Value());
        }
    }
    return content;
}

void GameContentFeature::Dispose() {
    BaseFeature::Dispose();
    for (const auto& [name, wait] : _waits) TimerService::StopTimer(wait.timer);
}

void GameContentFeature::AskLater(const std::string& featureName, std::function<void()> ask) {
    Wait& wait = _waits[featureName];
    TimerService::StopTimer(wait.timer);
    wait.timer = GetService<TimerService>()->AskLater(wait.patience, std::move(ask));
}

std::vector<TesterCommand> GameContentFeature::Commands() {
    return {{"gc_schema", "writes into the log what the server's settings are made of",
             [this](const std::string&) { GetSchema(); }}};
}

void GameContentFeature::GetSchema() {
    HTTPOptions options = Options();
    options.requestConfig->HttpDataFormat = HTTPDataFormats::RawData;
    GetService<HTTPService>()->GetBytes(
        GetService<LoginService>()->ServerConfigUrl() + "schema",
        [](const APIResponse<std::string>& response) {
            if (response.Success()) Debugger::Log("Game Content Schema: \n" + response.Data);
        },
        std::move(options));
}

const GameContentData& GameContentFeature::Packed() const {
    if (!_packed) _packed = Configs()->Read<GameContentData>("server", "features");
    return *_packed;
}

bool GameContentFeature::IsOpen(bool isOn, int unlockLevel) const {
    const auto* user = GetFeature<UserStateFeature>();
    const bool isForTesters = Configs()->IsForTesters();
    if (isForTesters && GetFeature<DebugActivateFeature>()->AreFeaturesActive()) return user->HasReached(0);
    return isOn && user->HasReached(unlockLevel);
}

bool GameContentFeature::WillBeUnlocked(const BaseGameContentFeature* settings, int& levelsLeft,
                                        int& unlockThreshold) const {
    const auto* user = GetFeature<UserStateFeature>()->UserStateData();
    return vantrel::WillBeUnlocked(user ? settings : nullptr, user ? user->currentLevel : 0, levelsLeft,
                                   unlockThreshold);
}

const UiTriggerData* GameContentFeature::TryGetUiTrigger(UiTriggerType type) const {
    if (!_gameContent.uiTriggers.data) return nullptr;
    const auto& triggers = _gameContent.uiTriggers.data->triggers;
    const auto found = std::ranges::find_if(
        triggers, [&](const UiTriggerData& trigger) { return trigger.type == EnumName(type); });
    return found == triggers.end() ? nullptr : &*found;
}

bool GameContentFeature::CheckUiTrigger(UiTriggerType type, bool defaultValue) const {
    const UiTriggerData* trigger = TryGetUiTrigger(type);
    const auto* user = GetFeature<UserStateFeature>()->UserStateData();
    if (!trigger || !user || user->currentLevel < trigger->level) return defaultValue;
    return (user->currentLevel - trigger->level) % 50 == 0;
}

bool WillBeUnlocked(const BaseGameContentFeature* content, int currentLevel, int& levelLeft,
                    int& unlockThreshold) {
    levelLeft = unlockThreshold = 0;
    if (!content || !content->active || content->unlockLevel <= 0 || currentLevel >= content->unlockLevel)
        return false;
    levelLeft = content->unlockLevel - currentLevel;
    unlockThreshold = 30;
    return levelLeft <= unlockThreshold;
}

}  // namespace vantrel
