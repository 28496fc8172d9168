#include "framework/ads/ads_service.h"
#include "framework/analytics/analytics_events.h"
#include "framework/states/fsm.h"
#include "game/events/base/live_event_fixture.h"
#include "game/events/streak/base_streak_feature.h"
#include "game/goods/inventory/life_item_feature.h"
#include "game/goods/mailbox/mailbox_feature.h"
#include "game/goods/notices/notice_popup.h"
#include "game/goods/sales/sale_feature.h"
#include "game/goods/sales/sale_popup.h"
#include "game/goods/shop/shop_feature.h"
#include "game/level/outcome/game_over_feature.h"
#include "game/level/outcome/give_up_feature.h"
#include "game/pastimes/taps/tap_into_it_challenge_feature.h"
#include "game/people/support/like_us_feature.h"

namespace vantrel {
namespace {

/// Takes note of each popup that is closed.
struct ClosedPopups : IAnalyticsService {
    void Emit(EventName event, EventCategory category, Value::Map properties) override {
        if (event != EventName::popup_closed || category != EventCategory::completed) return;
        const Value details(std::move(properties));
        types[std::string(details.Find("name")->Text())] = details.Find("type")->Text();
    }
    void Emit(std::string, EventCategory, Value::Map) override {}
    void SetProvider(std::shared_ptr<IAnalyticsProvider>) override {}

    std::map<std::string, std::string> types;
};

class PopupNamesTest : public LiveEventTest<> {
protected:
    PopupNamesTest() {
        core.services.Inject<ClientFSM>(std::make_shared<ClientFSM>());
        core.services.Inject<AdsService>(std::make_shared<AdsService>()).SetActive(false);
        dragon = &Add<DragonStreakFeature>();
        likes = &Add<LikeUsFeature>();
        taps = &Add<TapIntoItChallengeFeature>();
        Add<CrownItemFeature>();
        Add<LifeItemFeature>();
        Add<GameOverFeature>();
        giveUp = &Add<GiveUpFeature>();
        Add<MailboxFeature>();
        Add<ShopFeature>();
        sale = &Add<StarterSaleFeature>();
        const std::string folder = "config/FeatureConfigs/";
        core.assets.data[folder + "LikeUsFeatureConfig"] = "{}";
        core.assets.data[folder + "StarterSaleConfig"] = R"({"SalePopupPrefab": "StarterSalePopup"})";
        LoadPlayer();
        content->GameContent().uiTriggers.data =
            UiTriggersContent{{{.trigger = {}, .level = 30, .type = "likeUsOnFacebook"}}};
        WinStreakContent streak;
        streak.active = true;
        streak.milestones = {{.winsRequired = 2, .reward = CoinReward(100)}};
        content->GameContent(&StreakSettings::dragonStreak) = {streak, Now() + Day};
        dragon->Init();
        closed = std::make_shared<ClosedPopups>();
        core.services.Inject<IAnalyticsService>(closed);
    }

    DragonStreakFeature* dragon = nullptr;
    LikeUsFeature* likes = nullptr;
    TapIntoItChallengeFeature* taps = nullptr;
    GiveUpFeature* giveUp = nullptr;
    StarterSaleFeature* sale = nullptr;
    std::shared_ptr<ClosedPopups> closed;
};

/// Many popups share a controller, and some that look different are the same to the makers.
TEST_F(PopupNamesTest, EachIsReportedAsIfItHadAControllerOfItsOwn) {
    dragon->CheckAndShowPopup();
    dragon->ShowInfoPopup();
    likes->CheckAndShowPopup();
    taps->OnWon()();
    giveUp->AskToLeave({});
    auto& popups = *core.services.Find<PopupService>();
    popups.ShowNew<SalePopupController>(PopupDisplayMode::Regular, *sale);
    ShowNotice(core.services, {.view = "ZenZoneSharePopup"});
    popups.CloseAllPopups(PopupCloseCommand::Close);
    EXPECT_EQ(closed->types, (std::map<std::string, std::string>{
                                 {"DragonStreakAnnouncePopup", "WinStreakAnnouncePopupController"},
                                 {"DragonStreakInfoPopup", "WinStreakInfoPopupController"},
                                 {"LeaveLostLevelPopup", "AreYouSurePopupController"},
                                 {"LikeOnFacebookPopup", "LikeUsPopupController"},
                                 {"StarterSalePopup", "SalePopupController"},
                                 {"TapIntoItClearedPopup", "TapIntoItChallengeOverPopupController"},
                                 {"ZenZoneSharePopup", "ZenZoneSharePopupController"}}));
}

}  // namespace
}  // namespace vantrel
