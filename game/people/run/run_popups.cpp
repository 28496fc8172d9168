/*
 * Fills the three popups around a timed run: the invitation in the lobby, the result of a finished
 * run and the notice of a lost one. The first and the last share OfferRun, which ties a try button
 * to the feature's state and tells its caller when a run begins, so that the popup can close. The
 * two that follow a run lead home through Closed.
 */
#include "game/people/run/run_popups.h"

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"
#include "engine/storage/preferences.h"
#include "game/goods/rewards/offered_button.h"
#include "game/goods/shop/shop_feature.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/level/outcome/game_over_feature.h"
#include "game/people/run/run_rules.h"
#include "game/people/run/samurai_blitz_feature.h"

namespace vantrel {

namespace {

constexpr char FIRST_OPEN_KEY[] = "SB_First_Open";

/// Lets the button begin a run, or offer coins if the player has too few. `started` is called when a run
/// begins. None does between two races. `note` says why when it could not count.
void OfferRun(TryButtonView& button, SceneObject& note, SamuraiBlitzFeature& feature, ShopFeature& shop,
              Listener& popup, const std::function<void()>& started) {
    const auto show = [&button, &note, &feature] {
        button.Show(feature.ReattemptPrice(), feature.IsPlayOnWatchAdAvailable());
        SetOffered(*button._button, feature.IsActive());
        button.Object().SetActive(!feature.IsHeldUp());
        note.SetActive(feature.IsHeldUp());
    };
    show();
    popup.Listen(feature.OnStateUpdated, show);  // the next race begins with a free run
    popup.Listen(button._button, [&button, &feature, &shop, started] {
        if (!feature.IsActive()) return;  // the race has ended, and the popup is about to close
        // False also comes back while the feature is held up, but show hides the button in that
        // state, which leaves missing coins as the reason to offer some.
        if (feature.PlaySamuraiBlitz()) return started();
        shop.OfferCoins(button.Object());
    });
    // The run begins only after the advertisement, so `started` is handed on; it is not called if
    // that failed or the race ended meanwhile.
    popup.Listen(button._watchAdButton, [&feature, started] { feature.PlaySamuraiBlitzAfterAd(started); });
}

}  // namespace

void PlaySamuraiBlitzPopupController::OnViewLoaded() {
    auto* feature = GetFeature<SamuraiBlitzFeature>();
    PlaySamuraiBlitzPopupView& view = *View();
    const auto close = WhileAlive([this] { View()->Close(); });
    OfferRun(*view._playButton, *view._newVersionNote, *feature, *GetFeature<ShopFeature>(), *this, close);

    Preferences& preferences = *view.Engine().preferences;
    // Only the key's presence counts, so it is tested before SetInt writes it; the other way round
    // the info would never show.
    view._infoGroup->SetActive(!preferences.Has(FIRST_OPEN_KEY));
    preferences.SetInt(FIRST_OPEN_KEY, 1);
    preferences.Save();

    // A time alone is not enough: while the feature is held up, the default view stays.
    const bool hasBoard = feature->IsLevelCompleted() && !feature->IsHeldUp();
    view._defaultView->SetActive(!hasBoard);
    view._leaderboardView->SetActive(hasBoard);
    if (hasBoard) TrackEvent(BIAnalyticsEvent::samurai_blitz_enter_leaderboard);
    view._endTimerTextMesh->SetTime(feature->TimeLeft(), close);
}

void SamuraiBlitzCompletePopupController::OnViewLoaded() {
    SamuraiBlitzCompletePopupView& view = *View();
    view._bestTime->Object().Parent()->SetActive(_bestTime.has_value());
    view._tooLate->SetActive(!_bestTime);
    if (_bestTime) view._bestTime->SetText(TimedRun::TimeToString(*_bestTime));
    view._newBest->SetActive(false);
    // The time counts up from 0 to that of the run.
    constexpr float countTime = 0.9f, delay = 0.35f;
    Label& label = *view._currentTime;
    Tweens& tweens = *view.Engine().tweens;
    label.SetText(TimedRun::TimeToString(0));
    tweens
        .To(
            &label, [] { return 0; }, [&label](int time) { label.SetText(TimedRun::TimeToString(time)); },
            _currentTime, countTime)
        ->SetEase(Ease::OutCubic)
        ->SetDelay(delay)
        ->OnComplete(WhileAlive([this, &tweens] {
            tweens.PunchScale(View()->_currentTime->Object(), {0.15f, 0.15f}, 0.35f, 2);
            // The best time already includes this run, so equality means that it set or equalled
            // the record: 75,000 against 75,000 shows the sign, 83,456 against 75,000 does not.
            if (!_bestTime || _currentTime > *_bestTime) return;
            SceneObject& sign = *View()->_newBest;
            sign.SetActive(true);
            sign.SetLocalScale(0);
            tweens.Scale(sign, 1, 0.35f)->SetEase(Ease::OutBack);
        }));
    Listen(view._homeButton, [this] {
        // The callback holds the feature and not this controller, so it does not need the popup to
        // be alive still.
        Closed = [ending = GetFeature<GameOverFeature>()] { ending->GoHomeScreen(); };
        View()->Close();
    });
}

void SamuraiBlitzOverPopupController::OnViewLoaded() {
    // Any other cause keeps the text that the view came with.
    if (_stoppedBy == StoppedBy::Bomb) View()->_outOfSpace->Translate("A bomb went off");
    OfferRun(*View()->_playButton, *View()->_newVersionNote, *GetFeature<SamuraiBlitzFeature>(),
             *GetFeature<ShopFeature>(), *this, WhileAlive([this] { View()->Close(); }));
    Listen(View()->_homeButton, [this] {
        Closed = [ending = GetFeature<GameOverFeature>()] { ending->GoHomeScreen(); };
        View()->Close();
    });
}

}  // namespace vantrel
