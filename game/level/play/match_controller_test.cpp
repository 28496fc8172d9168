#include "game/level/play/match_controller.h"

#include "engine/animation/animation_fixture.h"
#include "engine/records/json.h"
#include "engine/views/component_registry.h"
#include "engine/views/view_files.h"
#include "game/level/play/board_view.h"

namespace vantrel {
namespace {

class MatchControllerTest : public AnimationFixture {
protected:
    MatchControllerTest() {
        _classes.Add({&ClassOf<MatchController>()});
        Value view;
        FromJson(
            R"({"place": [0, 0], "MatchController": {"_tilesContainer": "tiles", "_lockedTileItem": "locked"},
                     "children": [{"name": "tiles", "place": [0, 0]}, {"name": "locked", "place": [0, 0]}]})",
            view);
        rack = _views.Build(scene, view, nullptr, "test").Get<MatchController>();
    }
    /// The slots that are marked as locked.
    std::vector<float> Locked() {
        Step(0.1f);
        std::vector<float> places;
        for (const auto& marker : rack->Object().Find("tiles")->Children())
            places.push_back(marker->LocalPosition().x);
        return places;
    }

    MatchController* rack = nullptr;

private:
    ComponentRegistry _classes;
    ViewFiles _views{assets, _classes};
};

TEST_F(MatchControllerTest, MarksTheSlotsThatAreLockedNow) {
    const float last = MatchController::GetTilePosition(6).x, before = MatchController::GetTilePosition(5).x;
    const struct {
        int slots;
        std::vector<float> locked;
    } cases[] = {{5, {before, last}}, {6, {last}}, {7, {}}};
    for (const auto& [slots, locked] : cases) {
        rack->AddLockedTiles(slots);
        EXPECT_EQ(Locked(), locked) << slots;
    }
}

}  // namespace
}  // namespace vantrel
