#pragma once

#include "engine/bundles/assets.h"
#include "engine/device/device.h"
#include "engine/views/component_registry.h"
#include "engine/views/view_files.h"
#include "framework/content/asset_bundles_service.h"
#include "game/level/play/level_fixture.h"

namespace vantrel {

/// A player with the levels, pictures and settings that the game brings along.
class ShippedContentTest : public LevelTest {
protected:
    ShippedContentTest() {
        core.assets.data["config/Common/AssetBundlesConfig"] = "{}";
        EXPECT_TRUE(assets.OpenPacked("packed")) << "Start this in build/release or build/checked.";
        core.services
            .Inject<AssetBundlesService>(std::make_shared<AssetBundlesService>(assets, views, scene, device))
            .InitializeManifest();
    }
    ~ShippedContentTest() override { core.services.DisposeAllServices(); }

    /// Lets frames pass until what was asked for is loaded.
    void LetItLoad() {
        for (int frame = 0; frame < 5; ++frame) core.Step(0.02f);
    }

    /// Puts another text in the place of a shipped one.
    void Use(const std::string& kind, const std::string& name, const std::string& text) {
        assets.Replace(kind, name, text);
    }

private:
    Assets assets;
    ComponentRegistry classes;
    ViewFiles views{assets, classes};
    Device device{{"packed", "packed"}, {}};
};

}  // namespace vantrel
