#include "framework/platform/vibration_targets.h"

#include <algorithm>
#include <iterator>

#include "framework/platform/vibration_target_names.h"

namespace vantrel {

// More names than a described enumeration takes; their order is that of the values.
static constexpr std::string_view Names[] = {"DefaultTileProcess",
                                             "SpecialTileProcess",
                                             "TileMatch",
                                             "CurrencyCounter",
                                             "LevelComplete",
                                             "CurrencyAnimationStart",
                                             "YinYangStart",
                                             "ChainBreak",
                                             "GongMallet",
                                             "HammerBreakStone",
                                             "PlayLevel",
                                             "LobbyFeatureGained",
                                             "EgsFlower",
                                             "EgsFireworks",
                                             "EgsClaim",
                                             "YinYangStartMeet",
                                             "YinYangCollect",
                                             "YinYangConnect",
                                             "GenericButton",
                                             "UsePowerup",
                                             "BombExplode",
                                             "KeyEnterLock",
                                             "LockDisappear",
                                             "CollectorTilesAddToBar",
                                             "CollectorNewTileAppear",
                                             "CollectorNewTileLand",
                                             "GoodyBagExplode",
                                             "FortuneCookieOpen",
                                             "TofFlip",
                                             "TofVictory",
                                             "BombUndo",
                                             "PuzzlePieceAppearPopup",
                                             "PuzzlePieceCollect",
                                             "PuzzleComplete",
                                             "GiftLand",
                                             "FlippedTile",
                                             "CurtainClose",
                                             "SamuraiUpLeaderboard",
                                             "SamuraiSlice",
                                             "WinStreakClimb",
                                             "WinStreakFallStart",
                                             "WinStreakFallEnd",
                                             "CoinCollect",
                                             "PackageViewCurrencyOut",
                                             "IceMelt",
                                             "ZenBoostFreePowerUp",
                                             "LobbyBottomMenu",
                                             "GongTileExplode",
                                             "MagicBoxTileRelease",
                                             "MagicBoxDestroyed",
                                             "TickerExplode",
                                             "TickerTilePulse",
                                             "TickerTileHit",
                                             "TickerLightray",
                                             "EscalatorDestroyStart",
                                             "EscalatorDestroyEnd",
                                             "EscalatorMove",
                                             "FireIceAppear",
                                             "FireIceShoot",
                                             "EndGameSummaryMild",
                                             "EndGameSummaryStandard",
                                             "EndGameSummaryStrong"};

std::span<const std::string_view> VibrationTargetNames() { return Names; }

std::optional<VibrationTarget> VibrationTargetFromName(std::string_view name) {
    const auto found = std::ranges::find(Names, name);
    if (found == std::end(Names)) return std::nullopt;
    return static_cast<VibrationTarget>(found - std::begin(Names));
}

}  // namespace vantrel
