#include "game/lobby/quest/meta_quest_view.h"

#include <algorithm>

#include "engine/bundles/asset_source.h"
#include "engine/scene/scene.h"
#include "framework/overlays/tooltip_service.h"
#include "framework/platform/feedback.h"
#include "framework/states/fsm.h"
#include "framework/ui/localized_text.h"
#include "game/goods/rewards/contents_hint.h"
#include "game/goods/rewards/currency_animation_effect_view.h"
#include "game/goods/rewards/reward_picture.h"
#include "game/ground/states/state_ids.h"
#include "game/lobby/onboarding/lobby_hints_feature.h"
#include "game/lobby/quest/meta_quest_feature.h"

namespace vantrel {

namespace {

constexpr const char* QuestHint = "Some levels have water tiles. Take them before they dry out.";

}  // namespace

BaseController* MetaQuestView::CreateController(BaseController& parent) {
    return &parent.CreateOver<MetaQuestViewController>(*this);
}

void MetaQuestViewController::OnViewLoaded() {
    _questFeature = GetFeature<MetaQuestFeature>();
    _questFeature->FlyCollectedTiles = [this](std::function<void()> onLanded) {
        ShowCollectedWtAnimation(std::move(onLanded));
    };
    _questFeature->FlyReward = [this](const Items& reward, std::function<void()> onLanded) {
        CollectReward(reward, *View()->_packageView, {}, std::move(onLanded));
    };
    Listen(_questFeature->OnStartNewQuest, [this] { Refresh(); });
    Listen(GetService<ClientFSM>()->OnStateChange, [this](FSMState&) { Refresh(); });
    Listen(View()->_button, [this] { ShowHint(); });
    View()->Object().SetActive(false);
}

void MetaQuestViewController::OnChildrenDisposed() {
    _questFeature->FlyCollectedTiles = {};
    _questFeature->FlyReward = {};
}

bool MetaQuestViewController::IsInLobby() const { return GetService<ClientFSM>()->IsIn(StateId::Lobby); }

void MetaQuestViewController::Refresh() {
    if (!IsInLobby()) return;
    const bool isShown = _questFeature->IsAvailable() && _questFeature->IsActiveQuest();
    View()->Object().SetActive(isShown);
    if (!isShown) return View()->_timerUi->StopTime();
    const MetaQuestData& quest = *_questFeature->TryGetCurrentQuest();
    _tilesNeeded = quest._tilesNeeded;
    auto* hints = GetFeature<LobbyHintsFeature>();
    // As long as no tiles fly here, those that wait are shown with the others.
    const int waiting = hints->IsSceneUpgradeTooltipAvailable() ? _questFeature->CollectedTiles() : 0;
    ShowProgress(_questFeature->State().collectedTiles + waiting);
    View()->_timerUi->SetTime(_questFeature->SecondsLeft());
    ShowReward(quest._reward);
    hints->ExplainOnce(&FTUEData::metaQuest, QuestHint, View()->_timerUi->Object(), TooltipAnchor::Bottom);
}

void MetaQuestViewController::ShowReward(const Items& reward) {
    Image& chest = *View()->_chestIcon;
    const bool hasChest = reward.HasChest();
    chest.Object().SetActive(hasChest);
    View()->_packageView->Object().SetActive(!hasChest);
    if (!hasChest) return View()->_packageView->Show(reward);
    chest.SetSprite(View()->Engine().assets->FindSprite(PictureOf(reward)));
    ContentsHint::Give(chest.Object(), reward._chests[0]._items);
}

void MetaQuestViewController::ShowProgress(int collected) {
    collected = std::min(collected, _tilesNeeded);
    View()->_progressBar->SetFillAmount(static_cast<float>(collected) /
                                        static_cast<float>(std::max(_tilesNeeded, 1)));
    View()->_progressText->SetText(std::to_string(collected) + "/" + std::to_string(_tilesNeeded));
}

/// For a player who leaves meanwhile the drops do not land: they fly again on the way back.
void MetaQuestViewController::ShowCollectedWtAnimation(std::function<void()> onComplete) {
    if (!View()->Object().IsActive()) return onComplete();
    constexpr Vec3 start{0, -3, 0};
    const int tiles = _questFeature->CollectedTiles(), before = _questFeature->State().collectedTiles;
    const int drops = std::min(tiles, View()->_flight._maxParticleAmount);
    SceneObject& drop = *View()->_waterDrop;
    const auto land = WhileAlive([=, this, quest = _questFeature->State().startTime](int landed) {
        // The next quest may have begun meanwhile, for which these drops do not count.
        if (_questFeature->State().startTime == quest) ShowProgress(before + tiles * (landed + 1) / drops);
        PunchTarget(View()->_flight, *View()->_waterDrop);
    });
    const auto arrive = WhileAlive([this, onComplete = std::move(onComplete)] {
        if (!IsInLobby()) return;
        Vibrate(VibrationTarget::LobbyFeatureGained);
        onComplete();
    });
    FlyIcons(View()->_flight, drop, start, drop.WorldPosition(), drops, "sfx_water_drop", land, arrive);
}

void MetaQuestViewController::ShowHint() {
    GetService<TooltipService>()->ShowTooltip(Localized(QuestHint), View()->_timerUi->Object(),
                                              TooltipAnchor::Bottom);
}

}  // namespace vantrel
