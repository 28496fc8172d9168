#include "game/player/user/user_state_data.h"

namespace vantrel {

template const RecordInfo& RecordOf<UserStateData>();

}  // namespace vantrel
