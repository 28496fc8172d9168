#pragma once

namespace vantrel {

class Preferences;

/// For a player who would rather begin anew than wait for a game that can read the old record. It is kept.
void PutUnreadRecordAside(Preferences& preferences);

}  // namespace vantrel
