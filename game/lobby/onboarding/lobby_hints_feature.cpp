#include "game/lobby/onboarding/lobby_hints_feature.h"

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"
#include "engine/storage/preferences.h"
#include "framework/flow/ab_testing_service.h"
#include "framework/states/fsm.h"
#include "framework/ui/localized_text.h"
#include "game/ground/states/state_ids.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

namespace {

constexpr char SceneItemTutorial[] = "scene_item_tutorial";
constexpr char AboutGarden[] = "Here your clovers make the garden grow.";
constexpr float CalmTime = 2;     ///< in seconds, before something new is explained
constexpr float ReadingTime = 4;  ///< after which that explanation leaves by itself

}  // namespace

bool LobbyHintsFeature::ShowUpgradeButtonTooltip(SceneObject& gardenButton) {
    return ShowOnce("garden_tutorial_pt1", AboutGarden, gardenButton);
}

void LobbyHintsFeature::RepeatUpgradeButtonTooltip(SceneObject& gardenButton) {
    if (!_turn.IsAsked()) Show({.Message = AboutGarden, .ItemToAttach = gardenButton}, [] {});
}

void LobbyHintsFeature::RemindOfGarden(SceneObject& gardenButton) {
    constexpr float afterNews = CalmTime + 0.5f;
    const auto remind = [this, &gardenButton] {
        if (IsAtHome() && IsSceneUpgradeTooltipAvailable()) RepeatUpgradeButtonTooltip(gardenButton);
    };
    gardenButton.GetScene().Engine().tweens->DelayedCall(&gardenButton, afterNews, remind);
}

bool LobbyHintsFeature::IsSceneUpgradeTooltipAvailable() const {
    return !_preferences.Has(SceneItemTutorial) && IsFirstThingToBuy();
}

/// Whoever has bought something or come further knows gardens, also on a new device.
bool LobbyHintsFeature::IsFirstThingToBuy() const {
    const auto* flags = Services()->Find<ABTestingService>();
    const auto& gardens = GetFeature<UserStateFeature>()->UserStateData()->scenes;
    return !(flags && flags->FlagEnabled("user_journey_disabled", true)) && IsInFirstGarden() &&
           (gardens.empty() || gardens.back().achievedItems.empty());
}

bool LobbyHintsFeature::IsInFirstGarden() const {
    constexpr int secondGarden = 2;
    const auto& gardens = GetFeature<UserStateFeature>()->UserStateData()->scenes;
    return gardens.empty() || gardens.back().sceneId < secondGarden;
}

void LobbyHintsFeature::ShowSceneUpgradeTooltip(SceneObject& itemButton) {
    if (!IsFirstThingToBuy()) return;
    Show({.Message = "Tap here to make this grow.",
          .ItemToAttach = itemButton,
          .Anchor = TooltipAnchor::Bottom},
         [this] { SetSeen(SceneItemTutorial); });
}

void LobbyHintsFeature::ExplainOnce(bool FTUEData::*isKnown, const std::string& text, SceneObject& button,
                                    TooltipAnchor anchor) {
    const auto isNew = [this, isKnown] {
        return !(GetFeature<UserStateFeature>()->Part<FTUERecord>().ftueData.*isKnown);
    };
    const auto explain = [=, this, &button] {
        // A hint that waits already leads the player on and goes first. This one comes at the next visit.
        if (!IsAtHome() || !isNew() || _turn.IsAsked()) return;
        const auto remember = [this, isKnown] {
            auto* user = GetFeature<UserStateFeature>();
            user->Part<FTUERecord>().ftueData.*isKnown = true;
            user->SaveUserData();
        };
        Show({.Message = text,
              .ItemToAttach = button,
              .Anchor = anchor,
              .CloseFlag = TooltipCloseFlag::ClickOrDelay,
              .CloseDelay = ReadingTime},
             remember);
    };
    if (isNew()) button.GetScene().Engine().tweens->DelayedCall(&button, CalmTime, explain);
}

void LobbyHintsFeature::ShowCompletedTutorialGo(SceneObject& playButton) {
    ShowOnce("ShowCompleteTutorialGo", "Back to the levels! Each win brings new clovers.", playButton);
}

void LobbyHintsFeature::TryShowCheckoutCollectionTooltip(SceneObject& menuButton) {
    if (GetFeature<UserStateFeature>()->Part<FTUERecord>().ftueData.sceneCollection || IsInFirstGarden())
        return;
    ShowOnce("collection_tutorial", "All your gardens are in here.", menuButton, TooltipAnchor::Bottom);
}

void LobbyHintsFeature::CollectionSeen() {
    auto* user = GetFeature<UserStateFeature>();
    if (std::exchange(user->Part<FTUERecord>().ftueData.sceneCollection, true)) return;
    user->SaveUserData();
}

bool LobbyHintsFeature::ShowOnce(const char* key, const std::string& text, SceneObject& item,
                                 TooltipAnchor anchor) {
    return !_preferences.Has(key) &&
           Show({.Message = text, .ItemToAttach = item, .Anchor = anchor}, [this, key] { SetSeen(key); });
}

void LobbyHintsFeature::SetSeen(const char* key) {
    _preferences.SetInt(key, 1);
    _preferences.Save();
}

bool LobbyHintsFeature::Show(TooltipData hint, std::function<void()> onShown) {
    if (_turn.IsOn()) return false;
    _turn.End();  // the newest one is about what the player looks at now
    hint.Message = Localized(hint.Message);
    hint.Closed = [this] { _turn.End(); };
    const auto show = [=, this] {
        const auto* states = GetService<ClientFSM>();
        // Whoever is on the way out of the lobby hears of it next time.
        if (!states->IsIn(StateId::Lobby) || states->IsTransitionActive() || !hint.ItemToAttach ||
            !hint.ItemToAttach->IsActive())
            return _turn.End();
        _hint = GetService<TooltipService>()->ShowTooltip(hint);
        onShown();
    };
    const auto leave = [this] {
        if (_hint) _hint->Hide();
    };
    _turn.Ask(GetService<StageService>(), StageRole::Hint, show, leave);
    return true;
}

}  // namespace vantrel
