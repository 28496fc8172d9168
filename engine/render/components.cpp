#include "engine/render/components.h"

#include "engine/render/draw_groups.h"
#include "engine/render/particle_system.h"
#include "engine/render/shockwave.h"
#include "engine/render/sprite_renderer.h"

namespace vantrel {

void AddRenderComponents(std::vector<const ComponentClass*>& classes) {
    classes.insert(classes.end(), {&ClassOf<SpriteRenderer>(), &ClassOf<ParticleSystem>(),
                                   &ClassOf<SortingGroup>(), &ClassOf<CanvasGroup>(), &ClassOf<RectMask>(),
                                   &ClassOf<Snapshot>(), &ClassOf<ShockwaveEffect>()});
}

}  // namespace vantrel
