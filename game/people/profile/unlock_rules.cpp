/*
 * Decides when avatars and frames open, what players read until then, and how progress is stored.
 * For avatars, a table gives each kind its field, its count and its form. In memory there is just
 * the number that is left, which is turned into that form for storing and back when read. Frames
 * go by the player's level or, if they have a key, by a mark in the preferences.
 */
#include "game/people/profile/unlock_rules.h"

#include "engine/records/json.h"
#include "engine/records/value.h"
#include "engine/storage/preferences.h"
#include "framework/ui/localized_text.h"

namespace vantrel {

namespace {

/// How each kind is stored: as a flag, as what is left, or as what is done of a whole.
struct AvatarRuleForm {
    const char* field;
    int times;
    enum { Flag, Left, Done } stored;
    const char* tooltip;
};

// The number of the kind is the index, so the rows must keep the order of the enum. A negative
// number becomes a huge one in the cast and ends at the first row too.
const AvatarRuleForm& FormOf(AvatarRuleKind kind) {
    using Form = AvatarRuleForm;
    static constexpr Form forms[] = {
        {"_completeCalendar", 1, Form::Flag, "Complete a Full Month of Daily Puzzles to Unlock"},
        {"_completePuzzles", 20, Form::Left, "Complete {0} puzzles in Fragment of Clarity to Unlock"},
        {"_completeZenZoneLevels", 5, Form::Left, "Complete {0} Zen Zone levels to Unlock"},
        {"_claimLastCookie", 1, Form::Flag, "Reach the final Fortune Cookie to Unlock"},
        {"_claimedFirstPlace", 1, Form::Flag, "Claim the first place in Zerivir Ivizo to unlock."},
        {"_completeWinStreak", 1, Form::Flag, "Reach the top of the Pagoda Streak tower to Unlock"},
        {"_completedMilestones", 20, Form::Done, "Complete {0} milestones in Yin Yang to Unlock"},
        {"_completedMilestones", 30, Form::Done, "Complete {0} milestones in The Collector to Unlock"},
        {"_completeWinStreak", 1, Form::Flag, "Reach the top of the Dragon Streak tower to Unlock"},
        {"_completeWinStreak", 1, Form::Flag, "Purchase the First Time Offer to Unlock"},
    };
    const auto number = static_cast<size_t>(kind);
    return forms[number < std::size(forms) ? number : 0];  // files may hold any number
}

}  // namespace

// Without any progress noted, the whole count is left, such as 20 for the puzzles.
int UnlockAvatarRule::Left() const { return left.value_or(FormOf(kind).times); }

std::string UnlockAvatarRule::GetTooltipMessage() const {
    return Localized(FormOf(kind).tooltip, {std::to_string(Left())});
}

std::string UnlockAvatarRule::Serialize() const {
    const AvatarRuleForm& form = FormOf(kind);
    Value rule = Value::Map{{"avatarName", avatarName}};
    if (form.stored == AvatarRuleForm::Flag) {
        rule[form.field] = IsUnlocked();
    } else {
        // One milestone of 20 in Yin Yang leaves 19 and is stored as 1; one puzzle of 20 is stored
        // as 19.
        rule[form.field] = form.stored == AvatarRuleForm::Done ? form.times - Left() : Left();
    }
    return ToJson(rule);
}

// Changes the progress only when it returns true, and does not read the stored name.
bool UnlockAvatarRule::Deserialize(const std::string& json) {
    const AvatarRuleForm& form = FormOf(kind);
    Value stored;
    const Value* progress = FromJson(json, stored) ? stored.Find(form.field) : nullptr;
    if (!progress) return false;
    if (form.stored == AvatarRuleForm::Flag) {
        if (!progress->As<bool>()) return false;
        left = progress->IsTrue() ? 0 : 1;
        return true;
    }
    const auto* count = progress->As<int64_t>();
    // Keeps the subtraction and the cast below within an int, whatever number the text holds.
    constexpr int64_t most = 1'000'000;
    if (!count || *count < -most || *count > most) return false;
    left = static_cast<int>(form.stored == AvatarRuleForm::Done ? form.times - *count : *count);
    return true;
}

// A key takes the place of the level altogether; a mark of 0 means locked.
bool UnlockFrameRule::IsLocked(int currentLevel, const Preferences& preferences) const {
    return unlockKey.empty() ? currentLevel < unlockLevel : preferences.GetInt(unlockKey) == 0;
}

void UnlockFrameRule::SetUnlocked(Preferences& preferences) const {
    // Frames that open by level have no mark to set.
    if (unlockKey.empty()) return;
    preferences.SetInt(unlockKey, 1);
    preferences.Save();
}

std::string UnlockFrameRule::GetTooltipMessage() const {
    if (!unlockKeyTooltip.empty()) return Localized(unlockKeyTooltip);
    return Localized("This frame is unlocked at level {0}", {std::to_string(unlockLevel)});
}

}  // namespace vantrel
