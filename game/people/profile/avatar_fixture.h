#pragma once

#include "engine/storage/preferences.h"
#include "framework/core/enum_names.h"
#include "game/people/profile/unlock_rules.h"

namespace vantrel {

/// How often the player has done what opens such an avatar, as it is stored.
inline int StepsToAvatar(AvatarRuleKind kind, const Preferences& preferences) {
    UnlockAvatarRule rule{.kind = kind, .avatarName = {}, .left = {}};
    const int all = rule.Left();
    rule.Deserialize(preferences.GetText("locked_avatar_type_" + std::string(EnumName(kind))));
    return all - rule.Left();
}

}  // namespace vantrel
