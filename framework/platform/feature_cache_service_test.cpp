#include "framework/platform/feature_cache_service.h"

#include <gtest/gtest.h>

#include "engine/device/device.h"
#include "engine/net/http_client.h"
#include "engine/storage/files.h"
#include "framework/net/http_service.h"
#include "framework/platform/device_service.h"
#include "messages/bundle_manifest.pb.h"
#include "test_support/core_services.h"
#include "test_support/small_server.h"
#include "test_support/temp_folder.h"

namespace vantrel {
namespace {

using Data = messages::AssetModel;  // any message does

std::string Bytes(const std::string& text) {
    Data data;
    data.set_hash(text);
    return data.SerializeAsString();
}

TEST(FeatureCacheServiceTest, DownloadsOnlyWhatIsNew) {
    const TempFolder folder;
    Device device{{folder.path, {}}, {}};
    Preferences preferences;
    std::string published = Bytes("one"), status = "200 OK";
    int downloads = 0;
    SmallServer server([&](const std::string&) {
        ++downloads;
        return status + "\r\n\r\n" + published;
    });
    const auto inStart = [&](const auto& play) {
        HttpClient client;
        CoreServices core;
        core.assets.data["config/production/HTTPServiceConfig"] = R"({"RequestConfig":{"TimeoutMS":2000}})";
        core.assets.data["config/Common/DeviceServiceConfig"] = "{}";
        core.assets.data["config/Common/FeatureCacheServiceConfig"] = "{}";
        core.assets.data["features/koi"] = Bytes("embedded");
        core.services.Inject<HTTPService>(std::make_shared<HTTPService>(client));
        core.services.Inject<DeviceService>(
            std::make_shared<DeviceService>(device, preferences, core.clock, "seed"));
        auto& cache = core.services.Inject<FeatureCacheService>(
            std::make_shared<FeatureCacheService>(core.assets, device, preferences));
        play([&](const std::string& name, const std::string& version) {
            std::string got;
            cache.Load<Data>(
                name, version.empty() ? "" : server.url + version,
                [&](const ResultOf<Data>& result) { got = result.Success() ? result.Data.hash() : "none"; });
            EXPECT_EQ(got, "") << "it comes in a later frame";
            for (int i = 0; i < 2000 && got.empty(); ++i) {
                client.Wait(1);
                client.Poll();
                core.Step(0.001f);
            }
            return got;
        });
        core.services.DisposeAllServices();
    };
    inStart([&](const auto& load) {
        EXPECT_EQ(load("koi", "/1"), "embedded") << "newcomers don't wait";
        EXPECT_EQ(load("frog", "/1"), "none");
        EXPECT_EQ(downloads, 0);
    });
    inStart([&](const auto& load) {
        EXPECT_EQ(load("koi", ""), "embedded");
        EXPECT_EQ(load("koi", "/1"), "one");
        published = Bytes("two");
        EXPECT_EQ(load("koi", "/1"), "one");
        EXPECT_EQ(downloads, 1);
        for (const auto& [trouble, broken] :
             {std::pair("500 No", ""), {"200 OK", ""}, {"200 OK", "\xff\xff"}}) {
            status = trouble;
            published = broken;
            EXPECT_EQ(load("koi", "/2"), "none");
        }
        EXPECT_EQ(load("koi", "/1"), "one") << "what was there has stayed";
        published = Bytes("two");
        EXPECT_EQ(load("koi", "/2"), "two");
    });
    WriteFile(folder.path / "koi.bin", "\xff");
    inStart([&](const auto& load) {
        EXPECT_EQ(load("koi", "/2"), "embedded");
        EXPECT_EQ(load("koi", "/2"), "two");
    });
}

}  // namespace
}  // namespace vantrel
