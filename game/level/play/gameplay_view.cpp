#include "game/level/play/gameplay_view.h"

#include <boost/describe/enum_to_string.hpp>

#include "framework/platform/feedback.h"

namespace vantrel {

void GameplayView::ShowLook(GameType gameType, const std::string& background, bool isHardLevel) {
    const bool isHard = isHardLevel && gameType == GameType::Default;
    const std::string usual = isHard ? "Hard" : boost::describe::enum_to_string(gameType, "");
    const PlayLook& look = _looks->Show(background.empty() ? usual : background);
    _boardView->SetRoom(look._boardTop, look._rackPlace.y);
    _boardView->SetTileFace(look._tileFace);
    _matchController->SetLook(look);
    _hardSign->EnableHardLevelTitle(isHard);
    PlayMusic(look._musicClip);
}

void GameplayView::UpdateLevelTitle(const std::string& title, int level) {
    _levelTitle->Translate(title, std::vector<std::string>{std::to_string(level)});
}

void GameplayView::UpdateSubLevelTitle(size_t subLevel, size_t totalSubLevels) {
    _levelTitle->Translate("{0}/{1}", {std::to_string(subLevel), std::to_string(totalSubLevels)});
}

}  // namespace vantrel
