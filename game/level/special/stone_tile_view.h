#pragma once

#include <functional>

#include "engine/input/pointer_handler.h"
#include "engine/scene/component.h"

namespace vantrel {

/// A stone in the rack. It never moves, but a touch has it explained.
class StoneTileView : public Component, public IPressHandler {
public:
    std::function<void()> OnClick;

    void OnPointerDown(const PointerEvent&) override {
        if (OnClick) OnClick();
    }

    BOOST_DESCRIBE_CLASS(StoneTileView, (Component), (), (), ())
};

}  // namespace vantrel
