/*
 * Appends the class descriptions of the interface components to the caller's list, behind what is
 * already there.
 */
#include "engine/ui/components.h"

#include "engine/ui/aspect_fit.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/hole_overlay.h"
#include "engine/ui/image.h"
#include "engine/ui/input_field.h"
#include "engine/ui/layout_element.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/polygon_image.h"
#include "engine/ui/scroll_area.h"
#include "engine/ui/scroll_rect_fixed_handle.h"
#include "engine/ui/side_room.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "engine/ui/touch_area.h"

namespace vantrel {

// A new interface component needs its header above and an entry here. Nothing checks for
// duplicates, so a second call with the same list adds them all again. The list keeps pointers to
// the descriptions and doesn't own them.
void AddUiComponents(std::vector<const ComponentClass*>& classes) {
    classes.insert(
        classes.end(),
        {&ClassOf<Canvas>(), &ClassOf<Image>(), &ClassOf<TouchArea>(), &ClassOf<HoleOverlay>(),
         &ClassOf<LayoutGroup>(), &ClassOf<LayoutElement>(), &ClassOf<AspectFit>(), &ClassOf<SideRoom>(),
         &ClassOf<Button>(), &ClassOf<Toggle>(), &ClassOf<Slider>(), &ClassOf<InputField>(),
         &ClassOf<ScrollArea>(), &ClassOf<ScrollRectFixedHandle>(), &ClassOf<PolygonImage>()});
}

}  // namespace vantrel
