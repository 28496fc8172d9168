/*
 * Starts the service once for an ordinary store and once for Amazon, each time with a crash report
 * lying in a fresh data folder, and steps a few frames. The status, the count of `OnInitialized`
 * and the fate of the report then tell whether the start was carried through.
 */
#include "game/ground/analytics/firebase_service.h"

#include <gtest/gtest.h>

#include "engine/device/device.h"
#include "engine/storage/files.h"
#include "framework/platform/device_service.h"
#include "test_support/core_services.h"
#include "test_support/temp_folder.h"

namespace vantrel {
namespace {

TEST(FirebaseServiceTest, GetsReadyOnceAndNeverForAmazon) {
    for (const bool isAmazon : {false, true}) {
        const TempFolder folder;
        // Has to lie there before the service is injected, as it is the start that sends it.
        WriteFile(folder.path / "crash.txt", "player 7\n");
        Device device({folder.path, {}}, {});
        CoreServices core;
        core.assets.data["config/Common/DeviceServiceConfig"] = "{}";
        core.assets.data["config/Common/FirebaseServiceConfig"] = "{}";
        core.assets.data["config/production/AndroidBaseConfig"] =
            isAmazon ? R"({"IsAmazon":true})" : R"({"IsAmazon":false})";
        core.services.Inject<DeviceService>(
            std::make_shared<DeviceService>(device, core.preferences, core.clock, "seed"));
        auto& service = core.services.Inject<FirebaseService>(std::make_shared<FirebaseService>());
        int times = 0;
        // Subscribed before the first step, since the event comes in a later frame and is not
        // repeated.
        const Subscription kept = service.OnInitialized.Add([&] { ++times; });
        EXPECT_EQ(service.Status(), FireBaseInitializationStatus::Wait);
        // More steps than the start needs, so that a second call would show in `times`.
        for (int i = 0; i < 3; ++i) core.Step(0.1f);
        EXPECT_EQ(service.Status(),
                  isAmazon ? FireBaseInitializationStatus::Wait : FireBaseInitializationStatus::Success);
        EXPECT_EQ(times, isAmazon ? 0 : 1);
        // Sending removes the report; for Amazon it stays where it was.
        EXPECT_EQ(std::filesystem::exists(folder.path / "crash.txt"), isAmazon) << "it is told once";
        core.services.DisposeAllServices();
    }
}

}  // namespace
}  // namespace vantrel
