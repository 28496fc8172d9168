#include "game/level/outcome/give_up_feature.h"

#include <algorithm>

#include "framework/popups/popup_service.h"
#include "framework/ui/localized_text.h"
#include "game/goods/ads/ads_feature.h"
#include "game/goods/inventory/life_item_feature.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/level/builder/level_builder_feature.h"
#include "game/level/outcome/out_of_lives_feature.h"
#include "game/level/play/game_mode.h"
#include "game/level/play/gameplay_feature.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

void GiveUpFeature::Initialize() {
    Listen(GetFeature<GameplayFeature>()->OnLeaveClick, [this] { ShowLeavePopup(); });
}

LifeForTry GiveUpFeature::LifeForRestart(LifeForTry shown) const {
    if (shown == LifeForTry::None) return shown;
    const auto* gameplay = GetFeature<GameplayFeature>();
    const bool isNextFree =
        !gameplay->Played().CostsALife || GetFeature<LifeItemFeature>()->IsInfiniteLives();
    return isNextFree && !gameplay->HasTakenLife() ? LifeForTry::None : LifeForTry::AsUsual;
}

std::vector<LossWarning> GiveUpFeature::WhatIsLost(bool isLifeLost) const {
    const auto* gameplay = GetFeature<GameplayFeature>();
    const GameRules& rules = gameplay->Played();
    if (rules.Leaving == LeavingCost::Nothing)
        return {{"icon_crown", Localized("The board waits for you as it is.")}};
    if (rules.Leaving == LeavingCost::Try) return {{"icon_star", Localized("This try ends here.")}};
    std::vector<LossWarning> found, progress;
    const auto add = [&found](const char* sprite, int count) {
        if (count > 0) found.push_back({sprite, {}, count});
    };
    if (isLifeLost) {
        // With endless lives, it can only be one that the level took before them.
        const bool isTaken = GetFeature<LifeItemFeature>()->IsInfiniteLives();
        found.push_back({.sprite = "icon_heart", .what = isTaken ? AtStake::TakenLife : AtStake::Life});
    }
    if (!rules.HasEvents) return found;
    add("water_drop", gameplay->CollectedWaterTiles);
    for (const IProgressAtStake* feature : Features()->All<IProgressAtStake>()) {
        if (auto warning = feature->WarnOfLoss())
            (warning->text.empty() ? found : progress).push_back(std::move(*warning));
    }
    add("icon_clover", gameplay->CollectedClovers);
    add("yin_yang", gameplay->CollectedYinYangTiles);
    if (gameplay->CollectedYinYangTiles > 0) found.back().isWorthAsking = false;
    found.insert(found.end(), progress.begin(), progress.end());
    return found;
}

std::vector<LossWarning> GiveUpFeature::WhatLeavingCosts() const {
    const auto* gameplay = GetFeature<GameplayFeature>();
    std::vector<LossWarning> losses = WhatIsLost(gameplay->HasTakenLife());
    if (gameplay->Played().Leaving == LeavingCost::Life && !gameplay->HasTakenLife())
        losses.insert(losses.begin(), {.sprite = "icon_infinity", .what = AtStake::NoLife});
    return losses;
}

void GiveUpFeature::Ask(const NamedView& popup, std::vector<LossWarning> losses,
                        std::function<void()> onConfirm, std::function<void()> onStay,
                        PopupDisplayMode mode) {
    if (losses.empty()) {
        const bool isEndless = GetFeature<LifeItemFeature>()->IsInfiniteLives();
        losses.push_back(
            {.text = Localized(isEndless ? "You have endless lives right now, so this costs none."
                                         : "This level costs no life.")});
    }
    GetService<PopupService>()
        ->ShowNew<AreYouSurePopupController>(mode, popup, losses, std::move(onConfirm))
        .Closed = std::move(onStay);
}

void GiveUpFeature::ShowLeavePopup() {
    auto* gameplay = GetFeature<GameplayFeature>();
    if (gameplay->Play().IsOver()) return;
    auto* builder = GetFeature<LevelBuilderFeature>();
    if (builder->IsTestMode()) return builder->ShowLeavePopup();
    // The lobby would send a beginner straight back into the level.
    if (GetFeature<UserStateFeature>()->IsFirstLogin()) return ShowRestartPopup();
    Ask("LeaveGameplayPopup", WhatLeavingCosts(),
        UnlessOver([gameplay] { gameplay->Mode().OnLeaving([gameplay] { gameplay->Leave(); }); }), {});
}

void GiveUpFeature::ShowRestartPopup() {
    const auto* gameplay = GetFeature<GameplayFeature>();
    if (gameplay->Play().IsOver()) return;
    const LifeForTry life = LifeForRestart();
    const bool isFree = life == LifeForTry::None;
    if (gameplay->CurrentGameType() == GameType::ZenZone && isFree) return TryAgain(life, {});
    Ask("RestartGameplayPopup", WhatIsLost(!isFree), UnlessOver([this, life] { TryAgain(life, {}); }), {});
}

void GiveUpFeature::AskToInterrupt(std::function<void()> interrupt) {
    auto* gameplay = GetFeature<GameplayFeature>();
    const LevelPlay& play = gameplay->Play();
    // A level that is only stopped, below a menu that was opened first, is not lost yet.
    if (play.Is(PlayState::None) || play.Is(PlayState::Ended)) return interrupt();
    const auto end = [gameplay, interrupt = std::move(interrupt)] {
        gameplay->Abandon();
        interrupt();
    };
    if (WhatIsLost(gameplay->HasTakenLife()).empty()) return end();
    // Over the popup that asked for this, which stays if the player would rather play on.
    Ask("LeaveGameplayPopup", WhatLeavingCosts(), end, {}, PopupDisplayMode::OnTopShowPrevious);
}

std::function<void()> GiveUpFeature::UnlessOver(std::function<void()> onConfirm) const {
    const LevelPlay& play = GetFeature<GameplayFeature>()->Play();
    return [&play, number = play.Number(), onConfirm] {
        if (play.Number() == number && !play.IsOver()) onConfirm();
    };
}

void GiveUpFeature::AskToGiveUp(LifeForTry shown, std::function<void()> onStay) {
    const LifeForTry life = LifeForRestart(shown);
    const auto tryAgain = [this, life, onStay] { TryAgain(life, onStay); };
    // Whoever has no life needs one first: the popup that offers it names the rest.
    const std::vector<LossWarning> losses = WhatIsLost(life != LifeForTry::None);
    const bool isAsked = std::ranges::any_of(losses, &LossWarning::isWorthAsking);
    const bool lacksLife = life != LifeForTry::None && !GetFeature<LifeItemFeature>()->IsEnoughToPlay();
    if (lacksLife || !isAsked) return tryAgain();
    Ask({"GiveUpPopup", "AreYouSurePopup"}, losses, tryAgain, onStay);
}

void GiveUpFeature::AskToLeave(std::function<void()> onStay) {
    auto* gameplay = GetFeature<GameplayFeature>();
    std::vector<LossWarning> losses = WhatIsLost(gameplay->HasTakenLife());
    if (!losses.empty() && losses.front().what == AtStake::Life) losses.front().what = AtStake::TakenLife;
    const auto leave = [gameplay] { gameplay->Leave(); };
    Ask({"LeaveLostLevelPopup", "AreYouSurePopup"}, std::move(losses), leave, std::move(onStay));
}

void GiveUpFeature::OnZenZoneRestartWatchAdClick(std::function<void()> onRestart) {
    auto* gameplay = GetFeature<GameplayFeature>();
    const int number = gameplay->Play().Number();
    GetFeature<AdsFeature>()->ShowAd("Zen Zone Restart", [=, this](const Result& result) {
        if (result.Failed() || !gameplay->Play().IsStopped(number)) return;
        onRestart();
        Restart(LifeForTry::Kept);
    });
}

void GiveUpFeature::TryAgain(LifeForTry life, std::function<void()> onStay) {
    const auto* lives = GetFeature<LifeItemFeature>();
    if (life == LifeForTry::None || lives->IsEnoughToPlay()) return Restart(life);
    const auto goOn = [=, this] {
        if (lives->IsEnoughToPlay()) return Restart(life);
        if (onStay) onStay();
    };
    GetFeature<OutOfLivesFeature>()->ShowOutOfLivesPopup(goOn, WhatIsLost(false));
}

void GiveUpFeature::Restart(LifeForTry life) {
    auto* gameplay = GetFeature<GameplayFeature>();
    TrackEvent(BIAnalyticsEvent::restart_level, {{"level", gameplay->CurrentLevel()}});
    gameplay->PlayCurrentLevel(life);
}

}  // namespace vantrel
