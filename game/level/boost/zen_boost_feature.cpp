#include "game/level/boost/zen_boost_feature.h"

#include <algorithm>

#include "framework/content/asset_bundles_service.h"
#include "framework/controllers/controller_factory.h"
#include "framework/core/debugger.h"
#include "framework/popups/popup_service.h"
#include "framework/ui/localized_text.h"
#include "game/ground/debug/debug_features.h"
#include "game/ground/states/state_ids.h"
#include "game/level/boost/zen_boost_views.h"
#include "game/level/play/ftue_records.h"
#include "game/level/play/gameplay_controller.h"
#include "game/level/play/gameplay_feature.h"
#include "game/player/content/game_content_feature.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

void ZenBoostFeature::Initialize() {
    auto* gameplay = GetFeature<GameplayFeature>();
    Listen(gameplay->OnLevelEnded, [this, gameplay](bool isWon) {
        // A coin rush is always won, and begins without gifts: it does not count.
        if (gameplay->Played().HasEvents) isWon ? IncreaseProgress() : ResetProgress();
    });
    Listen(gameplay->OnSendEgsEvent, [this](Value::Map& properties) {
        if (!IsEnabled()) return;
        properties.emplace_back("progress_current", GetProgress());
        properties.emplace_back("progress_max", RequiredWinnings);
    });
}

void ZenBoostFeature::FetchZenBoostConfig(Done onComplete) {
    GetService<AssetBundlesService>()->LoadRecord<ZenBoostConfig>(
        "config", "ZenBoostConfig", "", [this, onComplete](const ResultOf<ZenBoostConfig>& config) {
            if (!config.Success()) Debugger::LogError("Failed to load ZenBoostConfig!");
            _zenBoostConfig = config.Data;
            Report(onComplete, config);
        });
}

bool ZenBoostFeature::IsEnabled() const {
    return _zenBoostConfig.isEnabled && GetFeature<GameContentFeature>()->IsOpen(&ZenBoostSettings::zenBoost);
}

int ZenBoostFeature::GetProgress() const {
    const auto* user = GetFeature<UserStateFeature>()->UserStateData();
    return user ? std::clamp(user->Part<ZenBoostRecord>().zenBoostData.progress, 0, RequiredWinnings) : 0;
}

std::optional<LossWarning> ZenBoostFeature::WarnOfLoss() const {
    if (!HasZenBoostProgress()) return std::nullopt;
    return LossWarning{"boost_flower", Localized("Your next level would start without lucky petals.")};
}

/// The progress is saved by whoever has won the level, together with the next one.
void ZenBoostFeature::IncreaseProgress() {
    if (!IsEnabled()) return;
    GetFeature<UserStateFeature>()->Part<ZenBoostRecord>().zenBoostData.progress =
        std::min(GetProgress() + 1, RequiredWinnings);
    OnProgressUpdate.Raise();
}

void ZenBoostFeature::ResetProgress() {
    if (!HasZenBoostProgress()) return;
    auto* user = GetFeature<UserStateFeature>();
    user->Part<ZenBoostRecord>().zenBoostData.progress = 0;
    user->SaveUserData();
    OnProgressUpdate.Raise();
}

void ZenBoostFeature::CheckAndShowPopup() {
    auto* user = GetFeature<UserStateFeature>();
    if (!IsEnabled() || user->Part<FTUERecord>().ftueData.zenBoostActivated) return;
    ShowZenBoostInfoPopup().Seen = [user] {
        user->Part<FTUERecord>().ftueData.zenBoostActivated = true;
        user->SaveUserData();
    };
}

PopupControllerCore& ZenBoostFeature::ShowZenBoostInfoPopup() {
    return GetService<PopupService>()->ShowNew<ZenBoostInfoPopupController>(PopupDisplayMode::Regular);
}

PowerUpButtonController* ZenBoostFeature::ButtonOf(int powerUp) const {
    auto* screen = GetFeature<GameplayFeature>()->Controller();
    return screen ? screen->ButtonOf(Gifts[powerUp]) : nullptr;
}

void ZenBoostFeature::InstantGrantPowerups(int from, int to) {
    for (int i = from; i < to; ++i) {
        if (auto* button = ButtonOf(i)) button->GiveFreePowerup();
    }
}

void ZenBoostFeature::ShowBeforePlay(std::function<void()> onShown) {
    if (!HasZenBoostProgress()) return onShown();
    if (GetFeature<DebugSkipAnimationFeature>()->Skips(DebugSkip::SkipGameplayAnimations)) {
        InstantGrantPowerups(0, GetProgress());
        return onShown();
    }
    auto popup = GetService<ControllerFactory>()->Create<ZenBoostPopupController>();
    popup->Closed = std::move(onShown);
    GetFeature<GameplayFeature>()->ShowUntilNextPlay(std::move(popup), PopupDisplayMode::Regular,
                                                     {.AllowedStates = {StateId::Gameplay},
                                                      .AllowedClosingByHotkey = false,
                                                      .CloseOnBlockerClick = false,
                                                      .CreateBlocker = false});
}

}  // namespace vantrel
