#pragma once

#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/render/draw_order.h"
#include "engine/scene/scene.h"
#include "engine/ui/canvas.h"

namespace vantrel {

/// A scene with one canvas, a finger and a clock. Places are in canvas units from the middle of the screen.
class UiFixture : public testing::Test {
protected:
    /// With tweens for those that use them, who then move them on in `MoveOn`.
    explicit UiFixture(Tweens* tweens = nullptr)
        : scene(Engine{.clock = &clock, .tweens = tweens, .camera = &camera, .input = &input}) {
        canvas.Add<Canvas>();
    }
    virtual void MoveOn() {}

    SceneObject& Element(const std::string& name, SceneObject& parent, Vec2 size, Vec2 position = {}) {
        SceneObject& object = parent.AddChild(name);
        object.AddRect().SetSizeDelta(size);
        object.Rect()->SetAnchoredPosition(position);
        return object;
    }
    void Down(Vec2 place) { input.PointerDown(scene, place * Canvas::WorldPerUnit); }
    void Move(Vec2 place) { input.PointerMoved(scene, place * Canvas::WorldPerUnit); }
    void Up(Vec2 place) { input.PointerUp(scene, place * Canvas::WorldPerUnit); }
    void Click(Vec2 place) {
        Down(place);
        Up(place);
    }
    void Frames(int count = 1) {
        for (int i = 0; i < count; ++i) {
            clock.Step(1 / 60.0);
            scene.StartNew();
            scene.Update();
            MoveOn();
            scene.LateUpdate();
            scene.Layout();
            scene.EndFrame();
            input.StartFrame();
        }
    }

    Clock clock;
    Camera camera;
    DrawOrder order;
    Input input{order};
    Scene scene;
    SceneObject& canvas = scene.Create("canvas");
};

}  // namespace vantrel
