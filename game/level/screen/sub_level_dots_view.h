#pragma once

#include <vector>

#include "engine/scene/links.h"
#include "engine/ui/image.h"
#include "game/ground/items/items.h"

namespace vantrel {

/// A dot for each board of a level, with bridges between them: what is done is coloured, what is played is
/// marked. A board that pays shows its reward until it has been passed; the last one then is a chest.
class SubLevelDotsView : public Component {
public:
    /// Makes a dot for each entry. Without any rewards all dots are plain; a single board has none.
    void Init(const std::vector<Items>& rewards);
    /// Marks the board that is played. Boards before `reached` were passed before.
    void EnableSubLevel(size_t current, size_t reached);

private:
    Ref<SceneObject> _dot, _rewardDot, _bridge;  ///< templates
    float _fadeTime = 0.25f;
    std::vector<Ref<SceneObject>> _subLevelDots, _bridges;

    BOOST_DESCRIBE_CLASS(SubLevelDotsView, (Component), (), (), (_dot, _rewardDot, _bridge, _fadeTime))
};

}  // namespace vantrel
