#pragma once

#include "engine/animation/tweens.h"
#include "engine/input/pointer_handler.h"
#include "engine/render/draw_groups.h"
#include "engine/scene/scene.h"
#include "framework/overlays/ui_blocker.h"

namespace vantrel {

/// Lets the player look at what lies behind, as long as a finger rests on it: it fades with the shade. The
/// group that it fades is its own, as the popup around it comes and goes by another one. It lies behind all
/// buttons, so a finger on it never presses one: it may be half of a pinch. While they can't be seen, no
/// other finger presses one either.
class HoldToSeeBoardView : public Component, public IPressHandler, public IBackdrop {
public:
    void OnPointerDown(const PointerEvent&) override { FadeTo(0); }
    void OnPointerUp(const PointerEvent&) override { FadeTo(1); }
    void OnUpdate() override {
        constexpr float seen = 0.9f;
        _canvasGroup->SetInteractable(_canvasGroup->Alpha() >= seen);
    }

private:
    void FadeTo(float alpha) {
        constexpr float time = 0.3f;
        for (CanvasGroup* group : {_canvasGroup.Get(), UiBlockerView::SeenShade(Object().GetScene())}) {
            if (!group) continue;
            Engine().tweens->KillTarget(*group);
            Engine().tweens->Fade(*group, alpha, time);
        }
    }

    Ref<CanvasGroup> _canvasGroup;

    BOOST_DESCRIBE_CLASS(HoldToSeeBoardView, (Component), (), (), (_canvasGroup))
};

}  // namespace vantrel
