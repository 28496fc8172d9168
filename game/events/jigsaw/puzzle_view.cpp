#include "game/events/jigsaw/puzzle_view.h"

#include "engine/animation/tweens.h"
#include "engine/base/contains.h"
#include "engine/bundles/asset_source.h"
#include "engine/scene/scene.h"

namespace vantrel {

bool PuzzleView::Show(const std::string& picture, const std::vector<bool>& held) {
    const auto lastPieces = std::exchange(_pieceItemViews, {});
    _picture = picture;
    const Sprite* sprite = Engine().assets->FindSprite(picture);
    ppTemplate->Object().SetActive(false);
    const JigsawCut cut = JigsawCut::Into(static_cast<int>(held.size()));
    const Box area = Object().Rect()->LocalBox();
    const Vec2 cell{area.Size().x / static_cast<float>(cut.columns),
                    area.Size().y / static_cast<float>(cut.rows)};
    const bool isWhole = !Contains(held, false);
    for (int i = 0; i < static_cast<int>(held.size()); ++i) {
        SceneObject& object = ppTemplate->Object().Copy(&Object());
        object.SetActive(true);
        object.Rect()->SetSize(cell);
        object.SetLocalPosition({area.min.x + cell.x * (static_cast<float>(i % cut.columns) + 0.5f),
                                 area.max.y - cell.y * (static_cast<float>(i / cut.columns) + 0.5f)});
        auto& piece = *object.Get<PuzzlePieceView>();
        const bool isHeld = held[static_cast<size_t>(i)];
        std::array<Color, 4> outline;
        for (const auto side : {JigsawCut::Bottom, JigsawCut::Right, JigsawCut::Top, JigsawCut::Left}) {
            const int neighbour = cut.NeighbourOf(i, side);
            const bool isBesideHeld = neighbour >= 0 && held[static_cast<size_t>(neighbour)];
            outline[side] = isWhole                  ? Color{0, 0, 0, 0}
                            : isHeld && isBesideHeld ? _seamColor
                            : isHeld || isBesideHeld ? _activeOutlineColor
                                                     : _inactiveOutlineColor;
        }
        piece.Init(cut, i);
        piece.SetPicture(sprite);
        piece.SetHeld(isHeld);
        piece.SetOutline(outline);
        _pieceItemViews.emplace_back(piece);
    }
    for (const auto& piece : lastPieces) FadeOver(*piece);
    return sprite != nullptr;
}

/// A picture gives way to the next one below it.
void PuzzleView::FadeOver(PuzzlePieceView& lastPiece) const {
    SceneObject& object = lastPiece.Object();
    object.SetSiblingIndex(-1);
    Engine().tweens->Fade(lastPiece, 0, _switchDuration)->OnComplete([&object] { object.Destroy(); });
}

void PuzzleView::RunDisappearAnimation() {
    for (const auto& piece : _pieceItemViews) piece->DisplayDisappearAnimation();
}

void PuzzleView::SetPicture(const std::string& picture, const Sprite& sprite) {
    if (picture != _picture) return;
    for (const auto& piece : _pieceItemViews) piece->SetPicture(&sprite);
}

}  // namespace vantrel
