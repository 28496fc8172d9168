/*
 * Builds a scene with content, views and services for a test and drives it frame by frame on a
 * stepped clock. The constructor registers the components, writes the test's views into a bundle
 * in a temporary folder, opens that bundle as content and sets up the services on top of it. After
 * that, time passes when the test asks for frames. The members refer to one another, so the order
 * of their declarations is also the order in which they have to be built.
 */
#pragma once

#include <initializer_list>
#include <map>
#include <string>

#include "engine/animation/components.h"
#include "engine/animation/tweens.h"
#include "engine/base/random.h"
#include "engine/bundles/assets.h"
#include "engine/bundles/bundle_writer.h"
#include "engine/device/device.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/render/components.h"
#include "engine/render/draw_order.h"
#include "engine/scene/scene.h"
#include "engine/storage/files.h"
#include "engine/text/components.h"
#include "engine/text/text_renderer.h"
#include "engine/ui/components.h"
#include "engine/views/component_registry.h"
#include "engine/views/view_files.h"
#include "framework/content/asset_bundles_service.h"
#include "framework/content/bundle_manifest.h"
#include "framework/controllers/controller_factory.h"
#include "framework/ui/components.h"
#include "test_support/core_services.h"
#include "test_support/temp_folder.h"

namespace vantrel {

/// The services that screens need: the core services, whole frames that the test steps, and views that it
/// writes down.
struct ScreenServices : CoreServices {
    explicit ScreenServices(const std::map<std::string, std::string>& viewFiles,
                            std::initializer_list<ComponentRegistry::Fill> moreComponents = {}) {
        for (const ComponentRegistry::Fill fill : {AddRenderComponents, AddUiComponents, AddTextComponents,
                                                   AddAnimationComponents, AddFrameworkUiComponents}) {
            components.Add(fill);
        }
        for (const ComponentRegistry::Fill fill : moreComponents) components.Add(fill);
        BundleWriter bundle;
        BundleManifest manifest;
        manifest.Model().set_hash("1");
        bundle.AddData("manifest", "Embedded", manifest.Encode());
        // The key of the map becomes the name of the view within the kind `views`.
        for (const auto& [name, text] : viewFiles) bundle.AddData("views", name, text);
        WriteFile(folder.path / "resources", bundle.Finish());
        content.Open(folder.path / "resources");

        // This goes into the data of the core services, not into the bundle, and is there before
        // the service below is created.
        assets.data["config/Common/AssetBundlesConfig"] = "{}";
        services
            .Inject<AssetBundlesService>(std::make_shared<AssetBundlesService>(content, views, scene, device))
            .InitializeManifest();
        services.Inject<ControllerFactory>(std::make_shared<ControllerFactory>(scene));
        // The scene has gone through two whole frames, layout included, before the test gets
        // control.
        Frames(2);
    }
    // Runs while all members still exist. The services were given references to some of them, such
    // as the scene and the content, so they have to go first.
    ~ScreenServices() { services.DisposeAllServices(); }

    void Frames(int count, float seconds = 1 / 60.0f) {
        for (int i = 0; i < count; ++i) {
            clock.Step(seconds);
            scene.StartNew();
            hub.Update();
            scene.Update();
            tweens.Update();
            hub.LateUpdate();
            scene.LateUpdate();
            scene.Layout();
            scene.EndFrame();
            // Stands at the end, so input that a test gives between two calls comes after this and
            // before the updates of the next frame.
            input.StartFrame();
        }
    }
    // Rounds to the nearest whole frame: 0.5 seconds are 30 frames, 0.01 seconds are one, and
    // 0.008 seconds are none.
    void Seconds(float seconds) { Frames(static_cast<int>(seconds * 60 + 0.5f)); }

    ControllerFactory& Factory() { return *services.Resolve<ControllerFactory>(); }

    // Comes before `content` and `device`, so the folder is removed after both are gone.
    TempFolder folder;
    Random random;
    Assets content;
    ComponentRegistry components;
    ViewFiles views{content, components};
    Camera camera;
    DrawOrder order;
    Input input{order};
    Tweens tweens{clock, random};
    TextRenderer text{content};
    Device device{{folder.path, folder.path}, {}};
    // Comes last because it takes pointers to the members above: they are built before it and
    // destroyed after it. `random` and `decoration` share one generator, so a draw for either
    // moves the other along.
    Scene scene{Engine{.clock = &clock,
                       .random = &random,
                       .decoration = &random,
                       .assets = &content,
                       .tweens = &tweens,
                       .camera = &camera,
                       .input = &input,
                       .text = &text,
                       .views = &views}};
};

}  // namespace vantrel
