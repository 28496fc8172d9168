#include "apps/game/garden_game.h"

#include <algorithm>
#include <array>

#include "engine/render/draw_groups.h"
#include "engine/render/sprite_renderer.h"
#include "engine/runtime/runtime.h"
#include "engine/ui/touch_area.h"

namespace vantrel {

namespace {

constexpr float CellSize = 0.71f, SlotPitch = 1.42f, RackHeight = -7.4f;
constexpr size_t Slots = 7;

/// A tile that can be taken by a touch.
class GardenTile : public Component, public IPressHandler {
public:
    void OnPointerDown(const PointerEvent&) override {
        if (taken) taken(*this);
    }

    std::function<void(GardenTile&)> taken;
    std::string icon;
    Vec2i cell;
    int layer = 0;

private:
    BOOST_DESCRIBE_CLASS(GardenTile, (Component), (), (), ())
};

class GardenGame : public Component {
public:
    void OnStart() override {
        GetScene().Engine().views->Create(GetScene(), "Rack", &Object())->SetLocalPosition({0, RackHeight});
        Deal();
    }

private:
    void Deal() {
        std::vector<std::string> icons;
        for (const char* icon : {"fruit_peach", "tea_cup", "pond_fish", "garden_blossom", "festival_lantern", "fruit_tangerine"}) {
            icons.insert(icons.end(), 6, icon);
        }
        std::shuffle(icons.begin(), icons.end(), *Engine().random);
        // A pyramid of three layers: 5 x 4, 4 x 3 and 2 x 2 tiles.
        const std::array<Vec2i, 3> sizes{Vec2i{5, 4}, Vec2i{4, 3}, Vec2i{2, 2}};
        size_t next = 0;
        for (int layer = 0; layer < 3; ++layer) {
            const auto [width, height] = sizes[static_cast<size_t>(layer)];
            for (int y = height - 1; y >= 0; --y) {
                for (int x = 0; x < width; ++x) AddTile({x * 2 - width, y * 2 - height + 3}, layer, icons[next++]);
            }
        }
        ShowCovered();
    }

    void AddTile(Vec2i cell, int layer, const std::string& icon) {
        SceneObject& object = *Engine().views->Create(GetScene(), "Tile", &Object());
        GardenTile& tile = object.Add<GardenTile>();
        tile.icon = icon;
        tile.cell = cell;
        tile.layer = layer;
        tile.taken = [this](GardenTile& taken) { Take(taken); };
        object.SetName("tile_" + icon);
        object.Get<SortingGroup>()->SetSorting(SortingLayer::Default, layer * 100 - cell.y);
        object.Find("icon")->Get<SpriteRenderer>()->SetSprite(Engine().assets->FindSprite(icon));
        TouchArea& area = object.Add<TouchArea>();
        area.SetSize({2 * CellSize, 2 * CellSize});
        area.SetSorting(SortingLayer::Default, 9);

        const Vec3 place{static_cast<float>(cell.x + 1) * CellSize, static_cast<float>(cell.y + 1) * CellSize};
        object.SetLocalPosition(place + Vec3(0, 20));
        const float delay = 0.1f + static_cast<float>(_board.size()) * 0.014f;
        Engine().tweens->MoveLocal(object, place, 0.5f)->SetEase(Ease::OutBounce)->SetDelay(delay);
        _board.push_back(tile);
    }

    bool IsCovered(const GardenTile& tile) const {
        return std::any_of(_board.begin(), _board.end(), [&](const Ref<GardenTile>& other) {
            return other->layer > tile.layer && std::abs(other->cell.x - tile.cell.x) < 2 &&
                   std::abs(other->cell.y - tile.cell.y) < 2;
        });
    }

    void ShowCovered() {
        for (const Ref<GardenTile>& tile : _board) {
            const bool isCovered = IsCovered(*tile);
            tile->Object().Find("cover")->SetActive(isCovered);
            tile->Object().Get<TouchArea>()->SetTakesTouches(!isCovered);
        }
    }

    void Take(GardenTile& tile) {
        if (_rack.size() >= Slots) return;
        std::erase(_board, Ref<GardenTile>(tile));
        tile.Object().Get<TouchArea>()->SetTakesTouches(false);
        tile.Object().Get<SortingGroup>()->SetSorting(SortingLayer::Default, 1000);
        const auto last = std::find_if(_rack.rbegin(), _rack.rend(), [&](const auto& t) { return t->icon == tile.icon; });
        _rack.insert(last.base() == _rack.begin() ? _rack.end() : last.base(), tile);
        ShowCovered();
        Arrange();
        Engine().tweens->DelayedCall(this, 0.3f, [this] { Match(); });
    }

    void Arrange() {
        for (size_t slot = 0; slot < _rack.size(); ++slot) {
            SceneObject& tile = _rack[slot]->Object();
            Engine().tweens->KillTarget(tile);
            const Vec3 place{(static_cast<float>(slot) - 3) * SlotPitch, RackHeight + 0.09f};
            Engine().tweens->MoveLocal(tile, place, 0.22f)->SetEase(Ease::OutCubic);
            Engine().tweens->Scale(tile, 0.93f, 0.22f);
        }
    }

    void Match() {
        for (size_t i = 0; i + 2 < _rack.size(); ++i) {
            if (_rack[i]->icon != _rack[i + 1]->icon || _rack[i]->icon != _rack[i + 2]->icon) continue;
            for (int three = 0; three < 3; ++three) {
                SceneObject& tile = _rack[i]->Object();
                Engine().tweens->Scale(tile, 0, 0.25f)->SetEase(Ease::InBack);
                tile.Destroy(0.3f);
                _rack.erase(_rack.begin() + static_cast<std::ptrdiff_t>(i));
            }
            Arrange();
            break;
        }
        const bool isStuck = _rack.size() >= Slots;
        if (_board.empty() || isStuck) {
            for (auto* tiles : {&_board, &_rack}) {
                for (const Ref<GardenTile>& tile : *tiles) tile->Object().Destroy();
                tiles->clear();
            }
            Engine().tweens->DelayedCall(this, 0.6f, [this] { Deal(); });
        }
    }

    std::vector<Ref<GardenTile>> _board, _rack;

    BOOST_DESCRIBE_CLASS(GardenGame, (Component), (), (), ())
};

}  // namespace

void StartGardenGame(Runtime& runtime) {
    runtime.views.Create(runtime.scene, "Garden", nullptr);
    runtime.scene.Create("garden game").Add<GardenGame>();
}

}  // namespace vantrel
