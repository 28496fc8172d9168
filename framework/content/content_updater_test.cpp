#include <gtest/gtest.h>

#include <mutex>

#include "engine/base/hash.h"
#include "engine/bundles/assets.h"
#include "engine/bundles/bundle_writer.h"
#include "engine/device/device.h"
#include "engine/scene/scene.h"
#include "engine/storage/files.h"
#include "engine/views/component_registry.h"
#include "engine/views/view_files.h"
#include "framework/content/asset_bundles_service.h"
#include "framework/net/http_service.h"
#include "test_support/core_services.h"
#include "test_support/log_recorder.h"
#include "test_support/small_server.h"
#include "test_support/temp_folder.h"

namespace vantrel {
namespace {

/// A bundle of levels, and the manifest that names it.
struct Levels {
    explicit Levels(const std::vector<std::string>& names) {
        BundleWriter writer;
        BundleManifest content;
        for (const std::string& name : names) writer.AddData("levels", name, std::to_string(names.size()));
        file = writer.Finish();
        bundle = GetHashedName("levels", ContentHash(file));
        for (const std::string& name : names) (*content.Model().mutable_assetsmap())[name] = bundle;
        (*content.Model().mutable_bundlesmap())[bundle].set_bundlename(bundle);
        hash = "of" + std::to_string(names.size());
        content.Model().set_hash(hash);
        manifest = content.Encode();
    }
    std::string file, bundle, hash, manifest;
};

/// One start of the game after the other, on the same device.
class ContentUpdaterTest : public testing::Test {
protected:
    ContentUpdaterTest() {
        WriteFile(folder.path / "content/EmbeddedAssetBundles" / own.bundle, own.file);
        BundleWriter resources;
        resources.AddData("manifest", "Embedded", own.manifest);
        WriteFile(folder.path / "content/resources", resources.Finish());
        Start();  // the first one asks for nothing
        EXPECT_EQ(asked, 0);
        served = newer.manifest;
    }

    /// What the game finds: how many levels there are, or "?" for one that can't be loaded.
    std::string Start() {
        Assets assets;
        assets.Open(folder.path / "content/resources");
        const ComponentRegistry classes;
        ViewFiles views(assets, classes);
        CoreServices core;
        HttpClient client;
        Preferences preferences(folder.path / "data/preferences.json");
        Scene scene{Engine{.clock = &core.clock, .assets = &assets, .preferences = &preferences}};
        const Device device({folder.path / "data", folder.path / "content"}, {});
        core.assets.data["config/Common/AssetBundlesConfig"] = "{}";
        core.assets.data["config/production/HTTPServiceConfig"] = R"({"RequestConfig":{"TimeoutMS":20000}})";
        core.services.Inject<HTTPService>(std::make_shared<HTTPService>(client));
        auto& content = core.services.Inject<AssetBundlesService>(
            std::make_shared<AssetBundlesService>(assets, views, scene, device, server.url));
        std::string found;
        content.InitializeManifest();
        content.LoadText("levels", "lvl_1", "", [&](const auto& text) {
            found = text.Success() ? *text.Data : "?";
            isHeldUp = false;
        });
        while (found.empty() || client.IsBusy()) {
            client.Wait(1);
            client.Poll();
            core.Step(0.1f);
        }
        preferences.Save();
        core.services.DisposeAllServices();
        return found;
    }

    std::string Answer(const std::string& request) {
        const std::lock_guard guard(lock);
        ++asked;
        const std::string path = request.substr(4, request.find(' ', 4) - 4);
        const auto found = [](const std::string& body) { return "200 OK\r\n\r\n" + body; };
        if (path == "/AssetBundles/Android/1000000/ManifestVersion--production.json")
            return found(R"({"ManifestHash":")" + newer.hash + R"(","BuildId":4,"Ref":"a"})");
        if (path == "/AssetBundles/Android/1.0.0/BundleManifest_1000000~" + newer.hash + ".bytes")
            return found(served);
        if (path != "/AssetBundles/Android/1.0.0/" + newer.bundle) return "404 Not Found\r\n\r\n";
        while (isHeldUp) std::this_thread::yield();
        return found(isCut ? newer.file.substr(9) : newer.file);
    }

    const Levels own{{"lvl_1"}}, newer{{"lvl_1", "lvl_2"}};
    TempFolder folder;
    std::mutex lock;
    std::string served;  ///< as the newer manifest
    std::atomic<int> asked = 0;
    std::atomic<bool> isCut = false, isHeldUp = false;
    SmallServer server{[this](const std::string& request) { return Answer(request); }};
};

TEST_F(ContentUpdaterTest, NewerLevelsComeAndStay) {
    EXPECT_EQ(Start(), "2");
    EXPECT_EQ(asked, 3);
    EXPECT_EQ(Start(), "2");
    EXPECT_EQ(asked, 4);  // there is nothing newer
    // One that is lost costs a start with the levels that came with the game.
    const LogRecorder log;
    WriteFile(folder.path / "data/AssetBundles" / newer.bundle, "damaged");
    EXPECT_EQ(Start(), "?");
    isCut = true;
    EXPECT_EQ(Start(), "1");
    isCut = false;
    EXPECT_EQ(Start(), "2");
}

TEST_F(ContentUpdaterTest, NobodyPlaysWithHalfOfIt) {
    const LogRecorder log;
    isCut = true;
    EXPECT_EQ(Start(), "1");
    isCut = false;
    for (const std::string& wrong : {std::string("\xff"), own.manifest}) {
        served = wrong;
        EXPECT_EQ(Start(), "1");
    }
    EXPECT_FALSE(std::filesystem::exists(folder.path / "data/AssetBundles"));
}

TEST_F(ContentUpdaterTest, SlowContentCountsFromTheNextStart) {
    isHeldUp = true;  // until the game has given up waiting
    EXPECT_EQ(Start(), "1");
    EXPECT_EQ(Start(), "2");
}

}  // namespace
}  // namespace vantrel
