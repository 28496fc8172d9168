#include "framework/ads/ads_service.h"

#include <gtest/gtest.h>

#include "test_support/core_services.h"

namespace vantrel {
namespace {

struct TestNetwork : IAdNetwork {
    void Load(AdType type, Done onLoaded) override {
        if (type == AdType::Interstitial) return Report(onLoaded);
        ++loads;
        Report(onLoaded, loads <= failures ? Result::Failure("no connection") : Result());
    }
    void Show(AdType, Done onClosed) override { close = std::move(onClosed); }

    int loads = 0, failures = 0;
    Done close;
};

struct AdsServiceTest : testing::Test {
    AdsServiceTest() {
        network = &core.services.Inject<IAdNetwork>(std::make_shared<TestNetwork>());
        ads = &core.services.Inject<AdsService>(std::make_shared<AdsService>());
    }
    ~AdsServiceTest() override { core.services.DisposeAllServices(); }

    std::string Show(AdType type, const Result& end) {
        std::string got;
        ads->ShowAd(type, "here", [&got](const Result& result) {
            got += result.Success() ? "success" : result.Messages().at(0);
        });
        if (const Done close = std::exchange(network->close, {})) {
            EXPECT_FALSE(ads->IsReady(type));
            close(end);
        }
        return got;
    }

    CoreServices core;
    TestNetwork* network = nullptr;
    AdsService* ads = nullptr;
};

TEST_F(AdsServiceTest, TriesAgainAfterLongerAndLongerWaits) {
    network->failures = 8;
    EXPECT_EQ(Show(AdType::Rewarded, {}), "Failed to show an ad because it wasn't loaded!");
    ads->Start();
    ads->Start();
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
    ads->Start();
    const Result early = Result::Failure("closed");
    EXPECT_EQ(Show(AdType::Rewarded, early), "Closing Ad without earning reward");
    EXPECT_EQ(Show(AdType::Rewarded, {}), "success");
    EXPECT_EQ(Show(AdType::Interstitial, early), "success");
    EXPECT_TRUE(ads->IsReady(AdType::Interstitial));
}

}  // namespace
}  // namespace vantrel
