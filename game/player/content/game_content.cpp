#include "game/player/content/game_content.h"

namespace vantrel {

template const RecordInfo& RecordOf<GameContentData>();

}  // namespace vantrel
