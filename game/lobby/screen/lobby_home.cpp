#include "game/lobby/screen/lobby_home.h"

#include <algorithm>

#include "engine/animation/animator.h"
#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"
#include "framework/flow/mono_service.h"
#include "framework/platform/feedback.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/premium/premium_feature.h"
#include "game/goods/rewards/contents_hint.h"
#include "game/ground/analytics/marketing_analytics_service.h"
#include "game/level/outcome/level_processor_feature.h"
#include "game/level/play/gameplay_feature.h"
#include "game/level/progress/level_feature.h"
#include "game/level/special/gift_records.h"
#include "game/level/special/tile_pictures.h"
#include "game/lobby/garden/scene_feature.h"
#include "game/lobby/onboarding/lobby_hints_feature.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

BaseController* LobbyPageView::CreateController(BaseController& parent) {
    return &parent.CreateOver<LobbyPageController>(*this);
}
BaseController* LobbyHomeView::CreateController(BaseController& parent) {
    return &parent.CreateOver<LobbyHomeController>(*this);
}

void LobbyHomeController::OnViewLoaded() {
    TrackEvent(MarketingAnalyticsEvent::lobby_screen_start);
    Listen(View()->_playButton, [this] { GetFeature<GameplayFeature>()->GoToGameplay(); });
    Listen(View()->_upgradeButton, [this] { OnSceneShow.Raise(); });
    Listen(GetFeature<LevelFeature>()->OnLevelLoaded, [this](const LevelConfig&) { Refresh(); });
    Listen(GetFeature<SceneFeature>()->OnSceneChanged, [this] { Refresh(); });
    Keep(GetService<InventoryService>()->Subscribe(ItemType::Clovers,
                                                   [this](BaseItemFeature&) { ShowGarden(); }));
    // It doubles what is in the garden's chest.
    Listen(GetFeature<PremiumFeature>()->OnPremiumPurchased, [this] { ShowGarden(); });
    TrackEvent(MarketingAnalyticsEvent::lobby_screen_completed);
}

void LobbyHomeController::Arrive() {
    _isArriving = true;
    Refresh();
}

void LobbyHomeController::Refresh() {
    const int level = GetFeature<GameplayFeature>()->CurrentLevel();
    for (const auto& text : {View()->_playText, View()->_playHardText})
        text->Translate("Level {0}", std::vector<std::string>{std::to_string(level)});
    ShowGarden();
    ShowLevelTag();
}

void LobbyHomeController::ShowGarden() {
    const auto* gardens = GetFeature<SceneFeature>();
    const SceneConfig& garden = gardens->CurrentScene();
    const int achieved = gardens->AchievedItems(garden), all = SceneFeature::ItemsToAchieve(garden);
    View()->_progressBar->SetFillAmount(static_cast<float>(achieved) / static_cast<float>(std::max(all, 1)));
    View()->_progressText->SetText(std::to_string(achieved) + "/" + std::to_string(all));
    View()->_upgradeHint->SetActive(gardens->CanUpgrade());
    View()->_chestGo->SetActive(!gardens->IsCurrentSceneCompleted());
    ContentsHint::Give(*View()->_chestGo, gardens->GetSceneReward(garden.sceneId));
}

void LobbyHomeController::ShowLevelTag() {
    const LevelConfig* level = GetFeature<LevelFeature>()->CurrentLevelConfig();
    const auto* levels = GetFeature<LevelProcessorFeature>();
    const int claimed = GetFeature<UserStateFeature>()->Part<GiftRecord>().lastGiftClaimLevel;
    const bool isCoinRush = level && level->LevelData.IsCoinRush;
    const bool isHard = level && !isCoinRush && level->LevelData.IsHardLevel;
    const bool hasNews = level && !isCoinRush && !isHard;
    const bool hasGift = hasNews && levels->HasGift() && claimed != level->Level;
    const bool hasNewMechanic = hasNews && !hasGift && levels->HasNewMechanic();
    View()->_timeChallenge->SetActive(isCoinRush);
    View()->_hardLevel->SetActive(isHard);
    View()->_gift->SetActive(hasGift);
    View()->_newFeature->SetActive(hasNewMechanic);
    if (!level || !View()->Object().IsActive()) return;
    if (const int shown = std::exchange(_shownLevel, level->Level); shown != level->Level) {
        _news = nullptr;
        if (_isArriving && shown == level->Level - 1 && (hasGift || hasNewMechanic))
            _news = hasGift ? View()->_gift : View()->_newFeature;
    }
    if (_news) _news->SetActive(false);
}

SceneObject& LobbyHomeController::MakePictureOfNews(const SceneObject& tag) const {
    constexpr Vec2 size{170, 130};
    const LevelOutlook& outlook = GetFeature<LevelProcessorFeature>()->OutlookBeforeWin();
    const bool isKnown = &tag == View()->_newFeature.Get() &&
                         outlook.NextNewMechanicLevel == GetFeature<GameplayFeature>()->CurrentLevel();
    if (!isKnown) return tag.Copy(&View()->Object());
    SceneObject& picture = tag.GetScene().Create("news", &View()->Object());
    picture.AddRect();
    SceneObject& tiles = tag.GetScene().Create("tiles", &picture);
    tiles.AddRect().SetSize(size);
    TilePictures(tiles).Show(tiles, outlook.NextNewMechanicType);
    return picture;
}

void LobbyHomeController::BringNews(std::function<void()> onLanded) {
    constexpr float size = 2.2f, sizeOnLanding = 0.75f, appearTime = 0.4f, hangTime = 0.7f;
    constexpr Vec3 middle{0, 1, 0};
    _isArriving = false;
    if (!_news) return GetService<MonoService>()->WaitForUpdateFrames(1, std::move(onLanded));
    SceneObject& picture = MakePictureOfNews(*_news);
    SceneObject& button = View()->_playButton->Object();
    const Vec2 target = button.Rect()->WorldCenter();
    picture.SetActive(true);
    picture.SetWorldPosition(middle);
    picture.SetLocalScale(0);
    Tweens& tweens = *View()->Engine().tweens;
    tweens.NewSequence(View())
        ->Append(tweens.Scale(picture, size, appearTime)->SetEase(Ease::OutBack))
        ->AppendInterval(hangTime)
        ->Append(tweens.Move(picture, {target.x, target.y, 0}, View()->_moveDuration)->SetEase(Ease::InCubic))
        ->Join(tweens.Scale(picture, sizeOnLanding, View()->_moveDuration)->SetEase(Ease::InCubic))
        ->AppendCallback([this, &tweens, &picture, &button] {
            picture.Destroy();
            if (const auto tag = std::exchange(_news, nullptr)) {
                tag->SetActive(true);
                tag->Get<Animator>()->Play("TagIn");
            }
            View()->_buttonHitParticles->Play();
            tweens.PunchScale(button, {-0.15f, -0.15f}, 0.3f, 10, 0.3f);
            PlaySound("sfx_star");
            Vibrate(VibrationTarget::EndGameSummaryStandard);
        })
        ->AppendInterval(View()->_playButtonTagTiming)
        ->AppendCallback(onLanded);
}

bool LobbyHomeController::ShowGardenHint() {
    return GetFeature<SceneFeature>()->CanUpgrade() &&
           GetFeature<LobbyHintsFeature>()->ShowUpgradeButtonTooltip(View()->_upgradeButton->Object());
}

void LobbyHomeController::RepeatGardenHint() {
    GetFeature<LobbyHintsFeature>()->RepeatUpgradeButtonTooltip(View()->_upgradeButton->Object());
}

void LobbyHomeController::RemindOfGarden() {
    if (GetFeature<SceneFeature>()->CanUpgrade())
        GetFeature<LobbyHintsFeature>()->RemindOfGarden(View()->_upgradeButton->Object());
}

void LobbyHomeController::ShowMenuHint() {
    GetFeature<LobbyHintsFeature>()->TryShowCheckoutCollectionTooltip(*View()->_menuButton);
}

}  // namespace vantrel
