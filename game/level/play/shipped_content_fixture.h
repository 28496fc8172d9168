#pragma once

#include "engine/bundles/assets.h"
#include "engine/bundles/bundle_writer.h"
#include "engine/device/device.h"
#include "engine/storage/files.h"
#include "engine/views/component_registry.h"
#include "engine/views/view_files.h"
#include "framework/content/asset_bundles_service.h"
#include "game/level/play/level_fixture.h"
#include "test_support/temp_folder.h"

namespace vantrel {

/// A player with the levels, pictures and settings that the game brings along.
class ShippedContentTest : public LevelTest {
protected:
    ShippedContentTest() {
        core.assets.data["config/Common/AssetBundlesConfig"] = "{}";
        EXPECT_TRUE(assets.OpenPacked("packed"));
        core.services
            .Inject<AssetBundlesService>(std::make_shared<AssetBundlesService>(assets, views, scene, device))
            .InitializeManifest();
    }
    ~ShippedContentTest() override { core.services.DisposeAllServices(); }

    /// Lets frames pass until what was asked for is loaded.
    void LetItLoad() {
        for (int frame = 0; frame < 5; ++frame) core.Step(0.02f);
    }

    /// Puts other levels in the place of those of these names.
    void UseLevels(const std::map<std::string, std::string>& levels) {
        BundleWriter writer;
        for (const auto& [name, level] : levels) writer.AddData("levels", name, level);
        WriteFile(folder.path / "levels", writer.Finish());
        assets.UseNewer({folder.path / "levels"});
    }

private:
    const TempFolder folder;
    Assets assets;
    ComponentRegistry classes;
    ViewFiles views{assets, classes};
    Device device{{"packed", "packed"}, {}};
};

}  // namespace vantrel
