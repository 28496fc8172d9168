#include "game/lobby/garden/garden_screen.h"

#include <algorithm>

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"
#include "engine/storage/preferences.h"
#include "framework/controllers/controller_factory.h"
#include "framework/core/debugger.h"
#include "framework/overlays/tooltip_service.h"
#include "framework/platform/feedback.h"
#include "framework/popups/popup_service.h"
#include "game/goods/ads/ads_feature.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/rewards/contents_hint.h"
#include "game/ground/analytics/marketing_analytics_service.h"
#include "game/level/play/gameplay_feature.h"
#include "game/lobby/garden/clover_info_popup.h"
#include "game/lobby/garden/scene_reward_popup.h"
#include "game/lobby/onboarding/lobby_hints_feature.h"

namespace vantrel {

namespace {

constexpr float RemovalDelay = 0.3f;  ///< what makes room goes while the new thing grows
constexpr float ButtonsDelay = 1.3f;  ///< first the player looks at it; what grows slowly takes longer
constexpr float SceneChangeTime = 2.2f;

}  // namespace

BaseController* GardenScreenView::CreateController(BaseController& parent) {
    return &parent.CreateOver<GardenScreenController>(*this);
}

void GardenScreenView::PlaceLight(float fill) {
    const RectTransform& bar = *_progressBar->Object().Rect();
    const Box box = bar.LocalBox();
    const Vec2 end = _progressBar->Object().ToWorld({Lerp(box.min.x, box.max.x, fill), 0});
    _progressBarFX->Object().SetWorldPosition({end.x, end.y, 0});
}

void GardenScreenView::SetProgress(int achieved, int all) {
    _landing.End();
    _trail->Object().SetActive(false);
    Engine().tweens->KillTarget(*_progressBar);
    const float fill = static_cast<float>(achieved) / static_cast<float>(std::max(all, 1));
    _progressText->SetText(std::to_string(achieved) + "/" + std::to_string(all));
    _progressBar->SetFillAmount(fill);
    _progressBarFX->SetAlpha(0);
}

void GardenScreenView::BringProgress(const SceneObject& from, int achieved, int all) {
    _landing = _trail->OnComplete.Add([this, achieved, all] { MoveProgress(achieved, all); });
    _trail->Object().SetActive(true);
    _trail->PlayTrail(from, _progressBar->Object(), _progressBar->FillAmount());
}

void GardenScreenView::MoveProgress(int achieved, int all) {
    constexpr float moveTime = 1, glowTime = 0.35f;
    Tweens& tweens = *Engine().tweens;
    const float before = _progressBar->FillAmount(),
                after = static_cast<float>(achieved) / static_cast<float>(std::max(all, 1));
    _trail->Object().SetActive(false);
    _soundPlayer->PlaySound(0);
    _progressText->SetText(std::to_string(achieved) + "/" + std::to_string(all));
    PlaceLight(before);
    _progressBarFX->SetAlpha(1);
    const auto move = tweens.To(
        _progressBar.Get(), [before] { return before; },
        [this](float value) {
            _progressBar->SetFillAmount(value);
            PlaceLight(value);
        },
        after, moveTime);
    tweens.NewSequence(_progressBar.Get())
        ->Append(move->SetEase(Ease::InOutQuad))
        ->Append(tweens.Fade(*_progressBarFX, 0, glowTime));
}

void GardenScreenController::OnViewLoaded() {
    _sceneFeature = GetFeature<SceneFeature>();
    TrackEvent(MarketingAnalyticsEvent::lobby_controller_start);
    View()->_itemButton->Object().SetActive(false);
    Listen(View()->_backBtn, [this] { OnSceneHideStart.Raise(); });
    Listen(View()->_playSmallButton, [this] { GetFeature<GameplayFeature>()->GoToGameplay(); });
    Keep(GetService<InventoryService>()->Subscribe(ItemType::Clovers, [this](BaseItemFeature&) {
        if (View()->Object().IsActive() && !_buttons.empty()) InitItemButtons();
    }));
    Listen(_sceneFeature->OnSceneChanged, [this] {
        const Ref<SceneView> before = _scene;
        if (LoadScene() && before) before->DestroyView();
        if (View()->Object().IsActive()) OnSceneShow();
    });
    View()->_completeSceneButton->Object().SetActive(
        GetFeature<GameplayFeature>()->IsForTesters() &&
        View()->Engine().preferences->GetInt("display_skip_button", 1) == 1);
    Listen(View()->_completeSceneButton, [this] {
        if (!_scene || !CanBeLeft() || _sceneFeature->IsUserSceneCompleted(_garden->sceneId)) return;
        LetLeave(false);
        HideAllButtons();
        _sceneFeature->CompleteScene();
        UpdateItems();
        ShowCompleteScenePopup();
    });
    LoadScene();
    TrackEvent(MarketingAnalyticsEvent::lobby_controller_initialized,
               {{"result", _scene ? "True" : "False"}});
    View()->Object().SetActive(false);
}

void GardenScreenController::OnChildrenDisposed() {
    if (_scene) _scene->DestroyView();
}

bool GardenScreenController::LoadScene() {
    const SceneConfig& garden = _sceneFeature->CurrentScene();
    SceneView* scene = SceneView::Create(*Factory(), garden.sceneId);
    if (!scene)
        Debugger::LogError("Failed to initialize a scene!", "sceneId: " + std::to_string(garden.sceneId));
    if (!scene && _scene) return false;
    _garden = &garden;
    _scene = scene;
    UpdateItems();
    return true;
}

void GardenScreenController::UpdateItems() {
    if (!_scene) return;
    for (SceneItemView* item : _scene->Items())
        item->Object().SetActive(_sceneFeature->IsSceneItemAvailable(_garden->sceneId, item->_itemId));
}

void GardenScreenController::ShowAvailableItems() {
    constexpr float fadeTime = 0.4f;
    TrackEvent(MarketingAnalyticsEvent::lobby_scene_start);
    UpdateItems();
    if (_scene) _scene->Fade(true, fadeTime);
    TrackEvent(MarketingAnalyticsEvent::lobby_scene_completed);
}

void GardenScreenController::HideAllItems(float seconds) {
    if (_scene) _scene->Fade(false, seconds);
}

void GardenScreenController::OnSceneShow() {
    const bool isFinished = _sceneFeature->IsUserSceneCompleted(_garden->sceneId);
    View()->_gardenTitle->Translate(_garden->name);
    View()->_lastGardenGrp->SetActive(isFinished);
    View()->_chest->SetActive(!isFinished);
    // Above the chest the bubble would lie on the button to the next level, and whoever touches it away would
    // press that.
    ContentsHint::Give(*View()->_chest, _sceneFeature->GetSceneReward(_garden->sceneId), TooltipAnchor::Left);
    View()->SetProgress(_sceneFeature->AchievedItems(*_garden), SceneFeature::ItemsToAchieve(*_garden));
    View()->In();
    const float seconds = BringButtons();
    if (!_sceneFeature->CanUpgrade()) return;
    View()->Engine().tweens->DelayedCall(View(), seconds, [this] {
        // The lowest one that the player can pay: the bubble hangs below it, where nothing else is to be had.
        const auto best = std::ranges::min_element(_buttons, {}, [](const auto& button) {
            return std::pair(!button->_affordable->IsActiveSelf(), button->Object().WorldPosition().y);
        });
        if (best != _buttons.end())
            GetFeature<LobbyHintsFeature>()->ShowSceneUpgradeTooltip((*best)->Object());
    });
}

void GardenScreenController::Close() {
    HideAllButtons();
    View()->Out();
}

float GardenScreenController::BringButtons() {
    constexpr float growTime = 0.25f, interval = 0.05f;
    InitItemButtons();
    float delay = 0;
    const auto grow = [&](SceneObject& button) {
        button.SetLocalScale(0);
        View()->Engine().tweens->Scale(button, 1, growTime)->SetEase(Ease::OutBack)->SetDelay(delay);
        delay += interval;
    };
    for (const auto& button : _buttons) grow(button->Object());
    grow(View()->_playSmallButton->Object());
    return delay + growTime;
}

void GardenScreenController::HideAllButtons() {
    constexpr float shrinkTime = 0.15f;
    _buttonClicks.clear();
    for (const auto& button : std::exchange(_buttons, {})) {
        Tweens& tweens = *View()->Engine().tweens;
        tweens.KillTarget(button->Object());
        tweens.Scale(button->Object(), 0, shrinkTime)->SetEase(Ease::InBack)->OnComplete([button] {
            button->DestroyView();
        });
    }
}

void GardenScreenController::InitItemButtons() {
    _buttonClicks.clear();
    for (const auto& button : std::exchange(_buttons, {})) button->DestroyView();
    ShowPlayButton();
    if (_garden != &_sceneFeature->CurrentScene()) return;  // the next one could not be shown
    SceneObject& first = View()->_itemButton->Object();
    const int64_t clovers = GetService<InventoryService>()->GetAmount(ItemType::Clovers);
    for (const SceneItemConfiguration& item : _garden->itemConfigs) {
        const SceneItemView* place =
            _scene && _sceneFeature->CanBeBought(item) ? _scene->Find(item.id) : nullptr;
        if (!place) continue;
        auto& button = *first.Copy(first.Parent()).Get<SceneItemButtonView>();
        const Vec2 center = place->Object().Rect()->WorldCenter();
        button.Object().SetWorldPosition({center.x, center.y, 0});
        button._price->SetText(std::to_string(item.price));
        button._affordable->SetActive(clovers >= item.price);
        button.Object().SetActive(true);
        _buttonClicks.push_back(
            button._button->AddListener([this, item, &button] { OnItemBtnClicked(item, button); }));
        _buttons.push_back(button);
    }
}

void GardenScreenController::ShowPlayButton() {
    ExtendedButton& button = *View()->_playSmallButton;
    const int level = GetFeature<GameplayFeature>()->CurrentLevel();
    button.SetButtonText(Localized("Level {0}", {std::to_string(level)}));
    button.Object().SetActive(!_sceneFeature->CanUpgrade());
}

void GardenScreenController::OnItemBtnClicked(SceneItemConfiguration item, SceneItemButtonView& button) {
    const Vec3 place = button.Object().WorldPosition();
    // Out of the list for now, so that the buttons do not react to the clovers that are paid.
    const std::vector<Ref<SceneItemButtonView>> buttons = std::exchange(_buttons, {});
    if (!_sceneFeature->ClaimSceneItem(item)) {
        _buttons = buttons;
        GetService<PopupService>()->ShowNew<CloverInfoPopupController>(PopupDisplayMode::Regular);
        return;
    }
    LetLeave(false);
    _buttons = buttons;
    HideAllButtons();
    const auto reveal = WhileAlive([this, id = item.id] { Reveal(id); });
    if (!_clovers) return reveal();
    SceneObject& icon = _clovers->_icon->Object();
    const IconFlight& flight = View()->_flight;
    PlaySound("sfx_page_swipe");
    FlyIcons(flight, icon, icon.WorldPosition(), place, std::min(item.price, flight._maxParticleAmount),
             "sfx_clover", {}, reveal);
}

/// While something grows the player stays, or the garden's thanks would come in the middle of a level.
void GardenScreenController::LetLeave(bool canLeave) {
    View()->_backBtn->SetInteractable(canLeave);
    auto* toLevels = _clovers ? _clovers->Object().Get<ExtendedButton>() : nullptr;
    if (toLevels) toLevels->SetInteractable(canLeave);
}

void GardenScreenController::GoBack() {
    if (_finished) _finished->GoBack();
}

void GardenScreenController::Reveal(int itemId) {
    Tweens& tweens = *View()->Engine().tweens;
    const int achieved = _sceneFeature->AchievedItems(*_garden), all = SceneFeature::ItemsToAchieve(*_garden);
    const bool isComplete = _sceneFeature->IsUserSceneCompleted(_garden->sceneId);
    float seconds = isComplete ? View()->_completeSceneDelay : ButtonsDelay;
    PlaySound("sfx_reveal");
    if (SceneItemView* item = _scene->Find(itemId)) {
        const Vec2 center = item->Object().Rect()->WorldCenter();
        View()->_petals->Object().SetWorldPosition({center.x, center.y, 0});
        View()->_petals->Play();
        View()->BringProgress(item->Object(), achieved, all);
        seconds = std::max(seconds, item->Reveal());
    }
    tweens.DelayedCall(View(), RemovalDelay, [this] {
        for (SceneItemView* item : _scene->Items()) {
            if (item->Object().IsActive() &&
                !_sceneFeature->IsSceneItemAvailable(_garden->sceneId, item->_itemId))
                item->Object().SetActive(false);
        }
    });
    tweens.DelayedCall(View(), seconds, [this, isComplete] {
        if (isComplete) return ShowCompleteScenePopup();
        LetLeave(true);
        const float buttonsTime = BringButtons();
        if (_sceneFeature->CanUpgrade()) return;
        View()->Engine().tweens->DelayedCall(View(), buttonsTime, [this] {
            if (_buttons.empty()) return;  // the player has left
            GetFeature<LobbyHintsFeature>()->ShowCompletedTutorialGo(View()->_playSmallButton->Object());
        });
    });
}

void GardenScreenController::ShowCompleteScenePopup() {
    constexpr float timeToCover = 1, fadeTime = 0.5f;
    View()->Out();
    auto popup = Factory()->Create<SceneRewardPopupController>();
    popup->Closed = WhileAlive([this] {
        GetFeature<AdsFeature>()->ShowInterstitial(InterstitialPlacement::RewardGarden,
                                                   WhileAlive([this] { ShowFinishedScene(); }));
    });
    GetService<PopupService>()->Show(std::move(popup));
    // They come back one by one when the popup has gone.
    _scene->Engine().tweens->DelayedCall(_scene.Get(), timeToCover, [this] { _scene->HideItems(fadeTime); });
}

void GardenScreenController::ShowFinishedScene() {
    std::vector<Ref<SceneItemView>> things;
    for (const SceneItemConfiguration& item : _garden->itemConfigs) {
        SceneItemView* thing = _scene->Find(item.id);
        if (thing && _sceneFeature->IsSceneItemAvailable(_garden->sceneId, item.id))
            things.emplace_back(*thing);
    }
    _scene->Engine().tweens->KillTarget(*_scene);
    _scene->HideItems(0);
    OnSceneAlone.Raise(true);
    _finished = Factory()->CreateView<FinishedGardenView>("FinishedGarden", View()->Object().Parent());
    const auto goOn = WhileAlive([this] { GoToNextScene(); });
    _finished ? _finished->ShowAllItems(std::move(things), _garden->name, goOn) : goOn();
}

void GardenScreenController::GoToNextScene() {
    const auto open = WhileAlive([this] {
        OnSceneAlone.Raise(false);
        OnSceneShow();
        LetLeave(true);
    });
    if (_sceneFeature->CurrentScene().sceneId == _garden->sceneId) return open();
    SceneView& before = *_scene;
    if (!LoadScene()) return open();
    PlaySound("sfx_petals");
    before.Fade(false, SceneChangeTime, [&before] { before.DestroyView(); });
    _scene->Fade(false, 0);
    _scene->Fade(true, SceneChangeTime, open);
}

}  // namespace vantrel
