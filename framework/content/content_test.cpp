#include <gtest/gtest.h>

#include "engine/bundles/assets.h"
#include "engine/bundles/bundle_writer.h"
#include "engine/device/device.h"
#include "engine/render/camera.h"
#include "engine/scene/scene.h"
#include "engine/storage/files.h"
#include "engine/views/component_registry.h"
#include "engine/views/view_files.h"
#include "framework/content/asset_bundles_service.h"
#include "framework/content/bundle_manifest.h"
#include "test_support/core_services.h"
#include "test_support/log_recorder.h"
#include "test_support/temp_folder.h"

namespace vantrel {
namespace {

TEST(BundleManifestTest, DependenciesComeBeforeWhatNeedsThem) {
    BundleManifest manifest;
    const auto add = [&](const std::string& name, std::vector<std::string> needs) {
        auto& bundle = (*manifest.Model().mutable_bundlesmap())[name];
        bundle.set_bundlename(name);
        for (const std::string& need : needs) bundle.add_directdependencies(need);
    };
    add("a", {"b", "c"});
    add("b", {"d"});
    add("c", {"a"});
    add("d", {});
    EXPECT_EQ(manifest.GetAllDependencies("a"), (std::vector<std::string>{"b", "d", "c", "a"}));
    EXPECT_TRUE(BundleManifest::DeSerializeBundleManifest(manifest.Encode()).Success());
    add("e", {"nowhere"});
    EXPECT_EQ(manifest.GetAllDependencies("e"), std::vector<std::string>{"e"});
    EXPECT_EQ(manifest.GetAllDependencies("nowhere"), std::vector<std::string>());
    BundleManifest wrong = manifest;
    wrong.Model().mutable_bundlesmap()->at("e").add_directdependencies("../../etc");
    EXPECT_TRUE(BundleManifest::DeSerializeBundleManifest(wrong.Encode()).Failed());
    add("../../etc", {});
    EXPECT_TRUE(BundleManifest::DeSerializeBundleManifest(manifest.Encode()).Failed());
    EXPECT_TRUE(BundleManifest::DeSerializeBundleManifest("\xff\xff").Failed());
    EXPECT_EQ(GetNameWithoutHash("levels~ab~c"), "levels");
    EXPECT_EQ(GetNameWithoutHash("~ab"), "~ab");
}

class AssetBundlesServiceTest : public testing::Test {
protected:
    void Start(bool hasManifest) {
        BundleWriter levels;
        levels.AddData("levels", "lvl_1", R"({"a":1})");
        levels.AddData("levels", "lvl_1_tablet", R"({"a":2})");
        levels.AddData("levels", "solo", R"({"a":3})");
        WriteFile(folder.path / "EmbeddedAssetBundles/levels~1", levels.Finish());
        BundleManifest manifest;
        auto& model = manifest.Model();
        model.add_assetsvariantmap("lvl_1");
        model.add_assetsvariantmap("solo");
        for (const auto& [asset, bundle] :
             {std::pair("lvl_1", "levels~1"), std::pair("lvl_1_tablet", "levels~1"),
              // There is no such asset as the latter.
              std::pair("solo", "levels~1"), std::pair("solo_tablet", "levels~1"),
              std::pair("lost", "gone~2")}) {
            (*model.mutable_assetsmap())[asset] = bundle;
            (*model.mutable_bundlesmap())[bundle].set_bundlename(bundle);
        }
        BundleWriter resources;
        resources.AddData("views", "Popup", "{}");
        resources.AddData("config", "Common/AssetBundlesConfig", "{}");
        if (hasManifest) resources.AddData("manifest", "Embedded", manifest.Encode());
        WriteFile(folder.path / "resources", resources.Finish());
        assets.OpenPacked(folder.path);
        core.assets.data["config/Common/AssetBundlesConfig"] = "{}";
        service = std::make_shared<AssetBundlesService>(assets, views, scene, device);
        core.services.Inject<AssetBundlesService>(service);
        service->InitializeManifest();
    }
    void Load(const std::string& asset, const std::string& fallback = {}) {
        service->LoadText("levels", asset, fallback, [this, asset](const auto& text) {
            seen += asset + (text.Success() ? "=" + *text.Data : "?") + " ";
        });
    }

    TempFolder folder;
    CoreServices core;
    Assets assets;
    ComponentRegistry classes;
    ViewFiles views{assets, classes};
    Camera camera;
    Scene scene{Engine{.clock = &core.clock, .assets = &assets, .camera = &camera}};
    Device device{{folder.path, folder.path}, {}};
    std::shared_ptr<AssetBundlesService> service;
    std::string seen;
};

TEST_F(AssetBundlesServiceTest, AnUpdateOfTheGameTakesNothingFromTheOneThatIsOpen) {
    Start(true);
    std::filesystem::remove_all(folder.path / "EmbeddedAssetBundles");
    EXPECT_TRUE(service->IsBundleCached("levels~1"));
    EXPECT_FALSE(service->IsBundleCached("gone~2"));
    Load("solo");
    for (int frame = 0; frame < 2; ++frame) core.Step(0.1f);
    EXPECT_EQ(seen, "solo={\"a\":3} ");
}

TEST_F(AssetBundlesServiceTest, AssetsComeInOrderAndNeverInsideTheCall) {
    const LogRecorder log;
    Start(true);
    Load("lvl_1");
    Load("lost");
    Load("nothing", "lvl_1");
    Load("nothing", "lost");
    SceneObject* popup = nullptr;
    EXPECT_EQ(service->LoadView("Popup", "", nullptr, [&](const auto& view) { popup = view.Data; }), 5);
    EXPECT_EQ(seen, "");
    core.Step(0.1f);
    core.Step(0.1f);
    EXPECT_EQ(seen, "lvl_1={\"a\":1} lost? nothing={\"a\":1} nothing? ");
    EXPECT_NE(popup, nullptr);
    seen.clear();
    camera.SetPixels({1200, 900});
    Load("lvl_1");
    core.Step(0.1f);
    EXPECT_EQ(seen, "lvl_1={\"a\":2} ");  // there is a form for wide windows
    seen.clear();
    for (const char* asset : {"solo", "solo:lvl_1_tablet", "solo:Popup", "solo:lvl_1:lvl_1"}) Load(asset);
    core.Step(0.1f);
    EXPECT_EQ(seen, "solo={\"a\":3} solo:lvl_1_tablet={\"a\":2} solo:Popup? solo:lvl_1:lvl_1? ");
    EXPECT_TRUE(service->AssetExists("Popup"));
    EXPECT_FALSE(service->AssetExists("nothing"));
}

TEST_F(AssetBundlesServiceTest, WithoutAManifestEveryLoadFails) {
    const LogRecorder log;
    bool isTold = false;
    Start(false);
    const Subscription kept = service->OnServiceInitialized.Add([&] { isTold = true; });
    Load("lvl_1");
    core.Step(0.1f);
    core.Step(0.1f);
    EXPECT_TRUE(isTold);
    EXPECT_EQ(seen, "lvl_1? ");
}

}  // namespace
}  // namespace vantrel
