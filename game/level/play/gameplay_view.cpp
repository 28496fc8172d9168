#include "game/level/play/gameplay_view.h"

#include <boost/describe/enum_to_string.hpp>

#include "framework/platform/feedback.h"

namespace vantrel {

void GameplayView::ShowLook(GameType gameType, const std::string& background, bool isHardLevel) {
    const bool isHard = isHardLevel && gameType == GameType::Default;
    const std::string usual = isHard ? "Hard" : boost::describe::enum_to_string(gameType, "");
    const PlayLook& look = _looks->Show(background.empty() ? usual : background);
    _board->Object().SetLocalPosition({look._boardPlace.x, look._boardPlace.y, 0});
    _board->SetTileFace(look._tileFace);
    _rack->SetLook(look);
    _hardSign->Show(isHard);
    PlayMusic(look._music);
}

}  // namespace vantrel
