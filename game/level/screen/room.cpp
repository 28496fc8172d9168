#include "framework/client/parts.h"
#include "game/level/screen/countdown_view.h"
#include "game/level/screen/gameplay_ftue_view.h"
#include "game/level/screen/gold_tiles_view.h"
#include "game/level/screen/hard_level_sign.h"
#include "game/level/screen/intro_view.h"
#include "game/level/screen/level_clock_view.h"
#include "game/level/screen/play_look.h"
#include "game/level/screen/sub_level_dots_view.h"
#include "game/level/screen/use_power_up_view.h"
#include "game/level/wing.h"

namespace vantrel {

void OpenLevelScreen(Parts& parts) {
    parts.AddComponents<PlayLook, PlayLooks, HardLevelSign, CountdownView, LevelClockView, GoldTilesView,
                        UsePowerUpView, SubLevelDotsView, GameplayFTUEView, IntroView>();
}

}  // namespace vantrel
