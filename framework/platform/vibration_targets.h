#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

namespace vantrel {

/// The moments at which the phone may vibrate. Stored and configured as numbers, so new ones go to the end.
enum class VibrationTarget : int32_t {
    DefaultTileProcess,
    SpecialTileProcess,
    TileMatch,
    CurrencyCounter,
    LevelComplete,
    CurrencyAnimationStart,
    YinYangStart,
    ChainBreak,
    GongMallet,
    HammerBreakStone,
    PlayLevel,
    LobbyFeatureGained,
    EgsFlower,
    EgsFireworks,
    EgsClaim,
    YinYangStartMeet,
    YinYangCollect,
    YinYangConnect,
    GenericButton,
    UsePowerup,
    BombExplode,
    KeyEnterLock,
    LockDisappear,
    CollectorTilesAddToBar,
    CollectorNewTileAppear,
    CollectorNewTileLand,
    GoodyBagExplode,
    FortuneCookieOpen,
    TofFlip,
    TofVictory,
    BombUndo,
    PuzzlePieceAppearPopup,
    PuzzlePieceCollect,
    PuzzleComplete,
    GiftLand,
    FlippedTile,
    CurtainClose,
    SamuraiUpLeaderboard,
    SamuraiSlice,
    WinStreakClimb,
    WinStreakFallStart,
    WinStreakFallEnd,
    CoinCollect,
    PackageViewCurrencyOut,
    IceMelt,
    ZenBoostFreePowerUp,
    LobbyBottomMenu,
    GongTileExplode,
    MagicBoxTileRelease,
    MagicBoxDestroyed,
    TickerExplode,
    TickerTilePulse,
    TickerTileHit,
    TickerLightray,
    EscalatorDestroyStart,
    EscalatorDestroyEnd,
    EscalatorMove,
    FireIceAppear,
    FireIceShoot,
    EndGameSummaryMild,
    EndGameSummaryStandard,
    EndGameSummaryStrong
};

/// Finds a moment by the name that views and configurations write.
std::optional<VibrationTarget> VibrationTargetFromName(std::string_view name);

}  // namespace vantrel
