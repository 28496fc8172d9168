#pragma once

namespace vantrel {

class Preferences;

/// Backs up save data that this game can't read, for a player who would rather begin anew than wait for a
/// game that can.
void BackUpUnreadableSave(Preferences& preferences);

}  // namespace vantrel
