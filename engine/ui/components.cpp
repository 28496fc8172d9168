#include "engine/ui/components.h"

#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/scroll_area.h"
#include "engine/ui/selectable.h"

namespace vantrel {

void AddUiComponents(std::vector<const ComponentClass*>& classes) {
    classes.insert(classes.end(), {&ClassOf<Canvas>(), &ClassOf<Image>(), &ClassOf<TouchArea>(), &ClassOf<LayoutGroup>(),
                                   &ClassOf<LayoutElement>(), &ClassOf<Button>(), &ClassOf<Toggle>(), &ClassOf<Slider>(),
                                   &ClassOf<ScrollArea>()});
}

}  // namespace vantrel
