#include "game/player/content/game_content_feature.h"

#include <algorithm>

#include "engine/records/json.h"
#include "engine/records/record_reader.h"
#include "framework/content/content_schema.h"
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
            std::optional<GameContentData> content = Read(response.Data);
            if (!content) return Report(onComplete, Result::Failure("the game content is empty"));
            _gameContent = std::move(*content);
            OnGameContentFetched.Raise(_gameContent);
            Report(onComplete);
        },
        Options());
}

std::optional<GameContentData> GameContentFeature::Read(const SentFeatures& features) const {
    GameContentData content;
    bool hasAny = false;
    for (const auto& [name, sent] : features) {
        const auto [field, owner] = FindField(RecordOf<GameContentData>(), &content, name);
        if (!field) continue;
        hasAny = true;
        ReadFeature(name, sent, field->type(), field->In(owner), [this, &name = name] {
            const Value packed = Configs()->Read<Value>("server", "features");
            const Value* own = packed.Find(name);
            return own ? *own : Value();
        });
    }
    return hasAny ? std::optional(std::move(content)) : std::nullopt;
}

void GameContentFeature::ReadFeature(const std::string& name, const Value& sent, const TypeInfo& type,
                                     void* settings, const std::function<Value()>& own) {
    const auto* parts = sent.As<Value::Map>();  // anything else is read as the data, and told of
    for (const auto& [part, value] : parts ? *parts : Value::Map{{"data", sent}}) {
        const auto read = [&, &part = part](const Value& some) {
            RecordReader reader(type, settings);
            const bool makesSense = reader.Replay(Value::Map{{part, some}});
            if (!makesSense)
                Debugger::LogError("[Content] invalid feature settings", name + ": " + reader.Error());
            return makesSense;
        };
        if (read(value)) continue;
        const Value held = own();
        const Value* standIn = held.Find(part);
        Value instead = standIn ? *standIn : Value();
        // Something may have been switched off just because its settings are wrong.
        const Value* isActive = value.Find("active");
        if (isActive && *isActive == Value(false) && instead.As<Value::Map>()) instead["active"] = false;
        read(instead);
    }
}

Value GameContentFeature::Held(const std::string& featureName) {
    Value held;
    const auto [field, owner] = FindField(RecordOf<GameContentData>(), &_gameContent, featureName);
    if (field) FromJson(ToJson(field->type(), field->In(owner)), held);
    return held;
}

void GameContentFeature::Dispose() {
    BaseFeature::Dispose();
    for (const auto& [name, wait] : _waits) TimerService::StopTimer(wait.timer);
}

void GameContentFeature::RetryLater(const std::string& featureName, std::function<void()> ask) {
    Wait& wait = _waits[featureName];
    TimerService::StopTimer(wait.timer);
    wait.timer = GetService<TimerService>()->RetryLater(wait.backoff, std::move(ask));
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
    (void)isContentRecord<GameContentData>;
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
