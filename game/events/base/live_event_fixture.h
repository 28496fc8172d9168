#pragma once

#include "game/level/play/level_fixture.h"
#include "game/people/profile/edit_profile_feature.h"

namespace vantrel {

/// A test of an event, with the profile whose pictures it opens. `TBase` is what else the test needs.
template <class TBase = LevelTest>
class LiveEventTest : public TBase {
protected:
    LiveEventTest() {
        this->features->template Inject<EditProfileFeature>(
            std::make_shared<EditProfileFeature>(this->core.preferences));
    }
};

}  // namespace vantrel
