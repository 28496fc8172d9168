#pragma once

#include "framework/ui/base_view.h"
#include "game/events/jigsaw/puzzle_piece_view.h"

namespace vantrel {

/// A puzzle with its pieces, those that are found and the shapes of those that are missing.
class PuzzleView : public BaseView {
public:
    /// Shows a puzzle; `held` says for each piece whether it is found. False when the picture is not there:
    /// then the pieces are white until somebody sets it.
    bool Show(const std::string& picture, const std::vector<bool>& held);
    /// Brings the picture later. Does nothing when another one is shown by now.
    void SetPicture(const std::string& picture, const Sprite& sprite);
    PuzzlePieceView& Piece(int index) const { return *_pieceItemViews[static_cast<size_t>(index)]; }
    void RunDisappearAnimation();

private:
    void FadeOver(PuzzlePieceView& lastPiece) const;

    Ref<PuzzlePieceView> ppTemplate;
    Color _activeOutlineColor, _inactiveOutlineColor;  ///< beside a found piece and beside a missing one
    Color _seamColor;                                  ///< between two that are found
    float _switchDuration = 1;                         ///< from one picture to the next
    std::vector<Ref<PuzzlePieceView>> _pieceItemViews;
    std::string _picture;

    BOOST_DESCRIBE_CLASS(PuzzleView, (BaseView), (), (),
                         (ppTemplate, _activeOutlineColor, _inactiveOutlineColor, _seamColor,
                          _switchDuration))
};

}  // namespace vantrel
