#include "game/level/play/board_fit.h"

#include <algorithm>

#include "engine/render/camera.h"

namespace vantrel {

BoardFit FitBoard(Box board, Vec2 heights, float windowWidth, float scale) {
    constexpr float largest = 1.25f, shareBelow = 0.35f;
    const float room = heights.y - heights.x;
    const float growth = std::min(windowWidth / Camera::Least.x, room / (board.Size().y * scale));
    scale *= std::clamp(growth, 1.0f, largest);
    const float left = std::max(room - board.Size().y * scale, 0.0f);
    return {scale, heights.x + left * shareBelow - board.min.y * scale};
}

}  // namespace vantrel
