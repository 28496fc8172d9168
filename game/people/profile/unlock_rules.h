#pragma once

#include <optional>
#include <string>

#include "engine/records/type_of.h"

namespace vantrel {

class Preferences;

/// What a player does to earn an avatar. The progress is stored under these names.
enum class AvatarRuleKind {
    DailyCalendarRule,
    PuzzleRule,
    ZenZoneRule,
    ClaimCookieRule,
    SamuraiBlitzRule,
    WinStreakRule,
    YinYangRule,
    TheCollectorRule,
    DragonStreakRule,
    StarterSaleRule
};
BOOST_DESCRIBE_ENUM(AvatarRuleKind, DailyCalendarRule, PuzzleRule, ZenZoneRule, ClaimCookieRule,
                    SamuraiBlitzRule, WinStreakRule, YinYangRule, TheCollectorRule, DragonStreakRule,
                    StarterSaleRule)

/// Keeps an avatar locked until something has been done so many times.
struct UnlockAvatarRule {
    AvatarRuleKind kind{};
    std::string avatarName;
    std::optional<int> left;  ///< how many times more; without it as many as is usual for its kind

    int Left() const;
    bool IsUnlocked() const { return Left() < 1; }
    void UpdateProgress() { left = Left() - 1; }
    std::string GetTooltipMessage() const;

    std::string Serialize() const;
    /// Reads a rule. False, with nothing changed, for a text of another kind.
    bool Deserialize(const std::string& json);
};
BOOST_DESCRIBE_STRUCT(UnlockAvatarRule, (), (kind, avatarName, left))

/// Keeps a frame locked until a level, or until something was bought.
struct UnlockFrameRule {
    int unlockLevel = 0;
    std::string unlockFrameName;
    std::string unlockKey;  ///< the mark that a purchase leaves; with one, the level does not count
    std::string unlockKeyTooltip;

    bool IsLocked(int currentLevel, const Preferences& preferences) const;
    void SetUnlocked(Preferences& preferences) const;
    std::string GetTooltipMessage() const;
};
BOOST_DESCRIBE_STRUCT(UnlockFrameRule, (), (unlockLevel, unlockFrameName, unlockKey, unlockKeyTooltip))

}  // namespace vantrel
