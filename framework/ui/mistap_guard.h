#pragma once

#include "engine/input/pointer_handler.h"
#include "engine/scene/component.h"

namespace vantrel {

/// Keeps a button from being pressed that has only just appeared, or whose price has: that tap was meant for
/// what lay there before.
class MistapGuard : public Component, public ITouchFilter {
public:
    bool LetsTouch(Vec2) const override { return true; }
    bool IsDeaf() const override { return IsShown() && _shownFor < _readingTime; }
    void OnEnable() override { _shownFor = 0; }
    void OnUpdate() override;

    static constexpr FieldNote fieldNotes[] = {{"_price", MayBeUnset}};

private:
    bool IsShown() const { return !_price || _price->IsActive(); }

    Ref<SceneObject> _price;  ///< without it the button itself counts
    float _readingTime = 0.6f;
    float _shownFor = 0;

    BOOST_DESCRIBE_CLASS(MistapGuard, (Component), (), (), (_price, _readingTime))
};

}  // namespace vantrel
