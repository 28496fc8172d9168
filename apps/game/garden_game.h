#pragma once

namespace vantrel {

class Runtime;

/// The game itself does not stand yet: an evening garden in which tiles fall into place, can be taken into the rack, and
/// leave it in threes.
void StartGardenGame(Runtime& runtime);

}  // namespace vantrel
