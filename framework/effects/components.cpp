/*
 * Appends the effect component classes to the caller's list, behind whatever is already in it,
 * after a call that adds the shader clip properties.
 */
#include "framework/effects/components.h"

#include "framework/effects/called_events.h"
#include "framework/effects/decorations.h"

namespace vantrel {

void AddEffectComponents(std::vector<const ComponentClass*>& classes) {
    AddShaderClipProperties();
    // The list takes pointers to what ClassOf returns, not copies, so those objects must outlive
    // it. An effect component that is to be in the list needs its entry here. The word class
    // before Vibrate is needed because the namespace also has a function of that name, which would
    // otherwise hide the type.
    classes.insert(classes.end(), {&ClassOf<TweenCanvasGroup>(),
                                   &ClassOf<TweenRotate>(),
                                   &ClassOf<TweenScaleandFade>(),
                                   &ClassOf<ShaderControl>(),
                                   &ClassOf<ShaderAnimationController>(),
                                   &ClassOf<SequenceDelay>(),
                                   &ClassOf<EventsMono>(),
                                   &ClassOf<EventsWithDelay>(),
                                   &ClassOf<FlipBook>(),
                                   &ClassOf<AttachAnimationToObject>(),
                                   &ClassOf<ScreenShakeUI>(),
                                   &ClassOf<Tween_MoveTo>(),
                                   &ClassOf<TweenMoveX>(),
                                   &ClassOf<DoJump>(),
                                   &ClassOf<TweenMoveFade>(),
                                   &ClassOf<class Vibrate>(),
                                   &ClassOf<ButtonsLayoutView>(),
                                   &ClassOf<WarpText>(),
                                   &ClassOf<WaveText>(),
                                   &ClassOf<SimpleShaderControl>(),
                                   &ClassOf<ShadowTrail>()});
}

}  // namespace vantrel
