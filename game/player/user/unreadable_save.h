#pragma once

namespace vantrel {

class Preferences;

/// Puts a record aside that this game can't read, for a player who would rather begin anew than wait for a
/// game that can. It is kept.
void BackUpUnreadableSave(Preferences& preferences);

}  // namespace vantrel
