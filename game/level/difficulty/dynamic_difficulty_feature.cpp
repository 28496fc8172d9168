#include "game/level/difficulty/dynamic_difficulty_feature.h"

#include <algorithm>
#include <boost/describe/enum_from_string.hpp>
#include <boost/describe/enum_to_string.hpp>

#include "engine/base/lower_case.h"
#include "engine/scene/scene.h"
#include "framework/content/asset_bundles_service.h"
#include "framework/controllers/controller_factory.h"
#include "framework/core/config_resolver.h"
#include "framework/core/debugger.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/inventory/life_item_feature.h"
#include "game/goods/inventory/power_up_features.h"
#include "game/goods/shop/shop_feature.h"
#include "game/ground/clock/date_time_utils.h"
#include "game/level/play/gameplay_feature.h"
#include "game/player/content/game_content_feature.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

namespace {

using Type = DynamicDifficultyModifierType;

/// None for a name that this version of the game does not know.
std::optional<Type> ModifierType(const DynamicDifficultyModifier& modifier) {
    if (modifier.type.empty()) return modifier._type;
    Type type{};
    return boost::describe::enum_from_string(modifier.type.c_str(), type) ? std::optional(type)
                                                                          : std::nullopt;
}

}  // namespace

void DynamicDifficultyFeature::Initialize() {
    auto* gameplay = GetFeature<GameplayFeature>();
    Listen(gameplay->OnLevelPrepared, [this](GameplayLevel& level) { ApplyDynamicDifficulty(level); });
    Listen(gameplay->OnLevelEnded, [this, gameplay](bool isWon) {
        if (gameplay->Played().HasEvents) SaveLevelWinOrLose(isWon);
    });
    Listen(gameplay->OnSendEgsEvent, [this](Value::Map& properties) { AddProperties(properties); });
    Listen(GetFeature<ShopFeature>()->OnPurchaseClaimed,
           [this](const std::string&) { Data().lastPurchaseTime = ToUnixMs(DateTimeUtils::GetUtcNow()); });
    Listen(GetFeature<UserStateFeature>()->OnLogin,
           [this](int64_t before) { Data().lastLoginTime = before; });
}

DynamicDifficultyData& DynamicDifficultyFeature::Data() const {
    return GetFeature<UserStateFeature>()->Part<DifficultyRecord>().dynamicDifficultyData;
}

void DynamicDifficultyFeature::AddProperties(Value::Map& properties) const {
    const bool wasApplied = _values.WasApplied && GetFeature<GameplayFeature>()->Played().HasEvents;
    properties.emplace_back("dd_active", wasApplied);
    if (!wasApplied) return;
    const int added = _values.AfterPerBoard.back() - _values.BeforePerBoard.back();
    const Value::Map values{{"dd_5_levels", _values.VeryCloseRatio},
                            {"dd_10_levels", _values.CloseRatio},
                            {"dd_50_levels", _values.MidRatio},
                            {"dd_100_levels", _values.LongRatio},
                            {"dd_win_ratio", _values.CurrentRatio},
                            {"dd_skill", _values.Skill},
                            {"dd_base_skill", _values.BaseSkill},
                            {"dd_unique_tile_delta", added},
                            {"dd_total_wr_mod", _values.Modifiers.winRatioMultiplier},
                            {"dd_total_skill_mod", _values.Modifiers.skill}};
    properties.insert(properties.end(), values.begin(), values.end());
    for (const auto& [type, modifiers] : _values.AppliedSuperModifiers) {
        const std::string name = "dd_mod_" + LowerCase(boost::describe::enum_to_string(type, ""));
        properties.emplace_back(name + "_wr", modifiers.winRatioMultiplier);
        properties.emplace_back(name + "_skill", modifiers.skill);
    }
}

void DynamicDifficultyFeature::LoadConfiguration(Done onComplete) {
    if (GetFeature<GameContentFeature>()->Settings(&DifficultySettings::dynamicDifficulty))
        return Report(onComplete);
    GetService<AssetBundlesService>()->LoadRecord<DynamicDifficultyConfig>(
        "config", "DynamicDifficultyConfig", "",
        [this, onComplete](const ResultOf<DynamicDifficultyConfig>& config) {
            if (config.Success()) _config = config.Data;
            Report(onComplete, config);
        });
}

const DynamicDifficultyConfig& DynamicDifficultyFeature::Config() const {
    const auto* sent = GetFeature<GameContentFeature>()->Settings(&DifficultySettings::dynamicDifficulty);
    return sent ? *sent : _config;
}

bool DynamicDifficultyFeature::IsLocked() const {
    return !GetFeature<UserStateFeature>()->HasReached(Config().unlockLevel);
}

bool DynamicDifficultyFeature::ShowDebug() const { return Configs()->IsForTesters(); }

void DynamicDifficultyFeature::SaveLevelWinOrLose(bool isWin) {
    if (IsLocked()) return;
    const DynamicDifficultyScores& scores = Config().scores;
    const bool usedPowerUps = GetFeature<GameplayFeature>()->UsedPowerups;
    const float score = isWin ? (usedPowerUps ? scores.winWithPowerup : scores.win)
                              : (usedPowerUps ? scores.loseWithPowerup : scores.lose);
    std::vector<float>& history = Data().levelScores;
    history.insert(history.begin(), score);
    // Settings without a length keep the whole history.
    const size_t longest = static_cast<size_t>(std::max(Config().ratioWeights.longCount, 0));
    if (longest > 0 && history.size() > longest) history.resize(longest);
    GetFeature<UserStateFeature>()->SaveUserData();
}

void DynamicDifficultyFeature::SetWinRatio(float winRatio) {
    std::vector<float>& history = Data().levelScores;
    const size_t count = static_cast<size_t>(std::max(Config().ratioWeights.longCount, 0));
    history.resize(std::max(history.size(), count));
    std::fill_n(history.begin(), count, winRatio);
    GetFeature<UserStateFeature>()->SaveUserData();
}

void DynamicDifficultyFeature::ResetWinRatio() {
    Data().levelScores.clear();
    GetFeature<UserStateFeature>()->SaveUserData();
}

std::vector<TesterCommand> DynamicDifficultyFeature::Commands() {
    return {{"set_win_ratio", "X: as if that share of the latest levels had been won, such as 0.5",
             [this](const std::string& ratio) { SetWinRatio(DecimalIn(ratio)); }},
            {"reset_win_ratio", "forgets how the latest levels have ended",
             [this](const std::string&) { ResetWinRatio(); }}};
}

void DynamicDifficultyFeature::ApplyDynamicDifficulty(GameplayLevel& level) {
    _values = {};
    if (!Config().active || IsLocked()) return;
    const int number = GetFeature<GameplayFeature>()->CurrentLevel();
    const auto& ignored = Config().ignoreLevels;
    const bool isIgnored = std::ranges::any_of(ignored, [number](const IntRange& range) {
        return number == range.from || (range.from < number && number <= range.to);
    });
    // Boards with curtains stay as they are: their designer has counted the tiles that the curtains wait for.
    const bool hasCurtains = std::ranges::any_of(level.BoardsList, [](const GameplayBoard& board) {
        return board.GetSpecialTilesCount(SpecialTileType::Curtains) > 0;
    });
    const auto expected = GetExpectedWinRatio(Config(), number);
    if (!isIgnored && !hasCurtains && expected) {
        if (Data().levelScores.empty()) SetWinRatio(*expected);
        ApplySuperModifiers(level);
        Random& random = *GetService<ControllerFactory>()->GetScene().Engine().random;
        if (Calculate(Config(), number, Data().levelScores, random, _values)) {
            TuneBoards(Config(), number, level, _values);
            _values.PrintValues();
        } else {
            Debugger::Log("Couldn't calculate skill for win ratio " + std::to_string(_values.CurrentRatio) +
                          " for level " + std::to_string(number));
        }
    }
    OnDynamicDifficultyApplied.Raise();
}

void DynamicDifficultyFeature::ApplySuperModifiers(const GameplayLevel& level) {
    for (const DynamicDifficultyModifier& modifier : Config().modifiers) {
        const auto type = ModifierType(modifier);
        if (!type) continue;
        // The last that holds is the strongest.
        const auto condition = std::find_if(modifier.condition.rbegin(), modifier.condition.rend(),
                                            [&](const DynamicDifficultyCondition& it) {
                                                return CheckConditionValue(it.value, *type, level);
                                            });
        if (condition == modifier.condition.rend()) continue;
        _values.Modifiers.winRatioMultiplier *= condition->skillWinRatios.winRatioMultiplier;
        _values.Modifiers.skill += condition->skillWinRatios.skill;
        _values.AppliedSuperModifiers.push_back({*type, condition->skillWinRatios});
    }
}

bool DynamicDifficultyFeature::CheckConditionValue(int value, DynamicDifficultyModifierType type,
                                                   const GameplayLevel& level) const {
    constexpr int64_t recently = 30 * 60 * 1000, day = 24 * 60 * 60 * 1000;  // in ms
    const auto* inventory = GetService<InventoryService>();
    const DynamicDifficultyData& player = Data();
    const int64_t now = ToUnixMs(DateTimeUtils::GetUtcNow());
    switch (type) {
        case Type::global:
            return value == 1;
        case Type::coins:
            return inventory->GetAmount(ItemType::Coins) >= value;
        case Type::powerups: {
            int64_t count = 0;
            for (const PowerUpKind& kind : PowerUps) count += inventory->GetAmount(kind.type);
            return count >= value;
        }
        case Type::purchase:
            return player.lastPurchaseTime > 0 && now - player.lastPurchaseTime < recently;
        case Type::lastLogin:
            return player.lastLoginTime > 0 && now - player.lastLoginTime >= value * day;
        case Type::infiniteLives:
            return GetFeature<LifeItemFeature>()->IsInfiniteLives();
        case Type::yinYang:
            return std::ranges::any_of(level.BoardsList, [](const GameplayBoard& board) {
                return board.GetSpecialTilesCount(SpecialTileType::Yin) > 0;
            });
    }
    return false;
}

}  // namespace vantrel
