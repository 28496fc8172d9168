#pragma once

#include <filesystem>

#include "engine/records/value.h"

namespace vantrel {

class Preferences;

// Events that no server has got yet lie among the preferences, so that the next run can tell them. All their
// values are texts from then on.

/// Oldest first. Those of older games, which had a file for them, come along, and the file goes.
Value::List LoadLostEvents(Preferences& preferences, const std::filesystem::path& formerFile);
/// They take the place of those that lay there.
void KeepLostEvents(const Value::List& events, Preferences& preferences);

}  // namespace vantrel
