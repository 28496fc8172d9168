#include "framework/ads/ads_service.h"

#include <gtest/gtest.h>

#include "framework/core/enum_names.h"
#include "test_support/screen_services.h"

namespace vantrel {
namespace {

struct TestNetwork : IAdNetwork {
    void Start(const std::string&, bool, std::function<void()> onStarted) override {
        ++starts;
        onStarted();
    }
    void Load(AdType type, Done onLoaded) override {
        if (type != AdType::Rewarded) return Report(onLoaded);
        ++loads;
        Report(onLoaded, loads <= failures ? Result::Failure("no connection") : Result());
    }
    void Show(AdType, OnClosed onClosed) override { close = std::move(onClosed); }
    void ShowBanner(bool isShown) override { hasBanner = isShown; }

    int starts = 0, loads = 0, failures = 0;
    bool hasBanner = false;
    OnClosed close;
};

/// Remembers each event with its error.
struct TestAnalytics : IAnalyticsService {
    void Emit(EventName name, EventCategory category, Value::Map properties) override {
        const Value told(std::move(properties));
        events += std::string(EnumName(name)) + " " + std::string(EnumName(category)) + " " +
                  std::string(told.Find("type")->Text());
        if (const Value* error = told.Find("error")) events += " (" + std::string(error->Text()) + ")";
        events += "\n";
    }
    void Emit(std::string, EventCategory, Value::Map) override {}
    void SetProvider(std::shared_ptr<IAnalyticsProvider>) override {}

    std::string events;
};

struct AdsServiceTest : testing::Test {
    AdsServiceTest() {
        core.assets.data["config/production/AdsServiceConfig"] = "{}";
        analytics = &core.services.Inject<IAnalyticsService>(std::make_shared<TestAnalytics>());
        network = &core.services.Inject<IAdNetwork>(std::make_shared<TestNetwork>());
        ads = &core.services.Inject<AdsService>(std::make_shared<AdsService>(&core.input));
    }
    ~AdsServiceTest() override { core.services.DisposeAllServices(); }

    std::string Show(AdType type, AdEnd end = AdEnd::Watched) {
        analytics->events.clear();
        std::string got;
        ads->ShowAd(type, "here", [&got](const Result& result) {
            got += result.Success() ? "success" : result.Messages().at(0);
        });
        if (const auto close = std::exchange(network->close, {})) {
            EXPECT_FALSE(ads->IsReady(type));
            close(end, "no picture");
        }
        return got;
    }

    ScreenServices core{{}};
    TestNetwork* network = nullptr;
    TestAnalytics* analytics = nullptr;
    AdsService* ads = nullptr;
};

TEST_F(AdsServiceTest, TriesAgainAfterLongerAndLongerWaits) {
    network->failures = 8;
    EXPECT_EQ(Show(AdType::Rewarded), "success") << "nobody has to wait for the network's start";
    ads->InitializeSDK("7", false);
    ads->InitializeSDK("7", false);
    EXPECT_EQ(network->starts, 1);
    EXPECT_EQ(Show(AdType::Rewarded), "Failed to show an ad because it wasn't loaded!");
    int loads = 1;
    for (const float wait : {2, 4, 8, 16, 32, 64, 64, 64}) {
        EXPECT_EQ(network->loads, loads);
        core.Step(wait - 0.1f);
        EXPECT_EQ(network->loads, loads++) << "before " << wait;
        core.Step(0.2f);
    }
    EXPECT_TRUE(ads->IsReady(AdType::Rewarded));
}

TEST_F(AdsServiceTest, OnlyAnAdvertisementWatchedToItsEndPays) {
    ads->InitializeSDK("", false);
    const std::string begun = "ad_started completed ", unpaid = "Closing Ad without earning reward";
    const struct {
        AdType type;
        AdEnd end;
        std::string result, events;
    } cases[] = {{AdType::Rewarded, AdEnd::Watched, "success", "ad_ended completed Rewarded\n"},
                 {AdType::Rewarded, AdEnd::ClosedEarly, unpaid, ""},
                 {AdType::Rewarded, AdEnd::NotDisplayed, unpaid,
                  "ad_started failed Rewarded (Failed to show an ad: Rewarded no picture)\n"},
                 {AdType::Interstitial, AdEnd::ClosedEarly, "success", "ad_ended completed Interstitial\n"},
                 {AdType::Interstitial, AdEnd::NotDisplayed, "success",
                  "ad_started failed Interstitial (no picture)\n"}};
    for (const auto& [type, end, result, events] : cases) {
        EXPECT_EQ(Show(type, end), result);
        EXPECT_EQ(analytics->events, begun + std::string(EnumName(type)) + "\n" + events);
        EXPECT_TRUE(ads->IsReady(type));
    }
    ads->SetActive(false);
    EXPECT_EQ(Show(AdType::Rewarded), "success");
    EXPECT_EQ(analytics->events, "");
    EXPECT_TRUE(ads->IsReady(AdType::Rewarded));
}

TEST_F(AdsServiceTest, TheGameGoesOnOnceWhateverTheNetworkTells) {
    ads->InitializeSDK("", false);
    std::string got;
    const auto show = [&](AdType type) {
        ads->ShowAd(type, "here",
                    [&got](const Result& result) { got += result.Success() ? "success " : "none "; });
    };
    show(AdType::Rewarded);
    for (int i = 0; i < 2; ++i) network->close(AdEnd::Watched, "");
    EXPECT_EQ(got, "success ");
    const auto touch = [&] {
        core.input.PointerDown(core.scene, {});
        core.Frames(1);
        core.input.PointerUp(core.scene, {});
    };
    for (const AdType type : {AdType::Rewarded, AdType::Interstitial}) {
        got.clear();
        show(type);
        touch();  // the second one of two, before the advertisement is there
        core.Step(60);
        EXPECT_EQ(got, "") << "it may be a long one";
        touch();
        EXPECT_EQ(got, type == AdType::Rewarded ? "none " : "success ");
        EXPECT_TRUE(ads->IsReady(type));
        network->close(AdEnd::Watched, "");
        EXPECT_EQ(got, type == AdType::Rewarded ? "none " : "success ") << "too late";
    }
    got.clear();
    show(AdType::Rewarded);
    core.Step(60);
    network->close(AdEnd::Watched, "");
    EXPECT_EQ(got, "success ");
}

TEST_F(AdsServiceTest, BannersComeAndGo) {
    ads->InitializeSDK("", false);
    EXPECT_EQ(Show(AdType::Banner), "success");
    EXPECT_TRUE(network->hasBanner);
    ads->HideAd(AdType::Banner);
    EXPECT_FALSE(network->hasBanner);
    EXPECT_TRUE(ads->IsReady(AdType::Banner));
}

TEST_F(AdsServiceTest, EitherSwitchOfItsConfigurationSwitchesItOff) {
    for (const auto& [config, isOff] :
         {std::pair("{}", false), {R"({"IsEnabled": false})", true}, {R"({"KillSwitch": true})", true}}) {
        CoreServices other;
        other.assets.data["config/production/AdsServiceConfig"] = config;
        other.services.Inject<IAdNetwork>(std::make_shared<TestNetwork>());
        AdsService& service = other.services.Inject<AdsService>(std::make_shared<AdsService>());
        service.InitializeSDK("7", false);
        EXPECT_EQ(service.IsAdsDisabled(), isOff) << config;
        other.services.DisposeAllServices();
    }
}

TEST_F(AdsServiceTest, OffersBeginAtALevel) {
    const struct {
        int every;
        std::vector<int> offered, others;
    } cases[] = {
        {1, {15, 16, 99}, {14}}, {3, {15, 18, 21}, {12, 16}}, {0, {15}, {14, 16, 30}}, {-1, {15, 16}, {14}}};
    for (const auto& [every, offered, others] : cases) {
        CoreServices other;
        other.assets.data["config/production/AdsServiceConfig"] =
            "{\"_everyNthLevel\": " + std::to_string(every) + "}";
        const AdsService& service = other.services.Inject<AdsService>(std::make_shared<AdsService>());
        for (const int level : offered) EXPECT_TRUE(service.CanShowAdOnLevel(level)) << every << " " << level;
        for (const int level : others) EXPECT_FALSE(service.CanShowAdOnLevel(level)) << every << " " << level;
    }
}

}  // namespace
}  // namespace vantrel
