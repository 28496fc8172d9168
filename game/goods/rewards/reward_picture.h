#pragma once

#include <string>

#include "game/ground/items/items.h"

namespace vantrel {

/// The sprite that stands for a whole reward: its chest, or else what comes first in it.
std::string PictureOf(const Items& reward);

}  // namespace vantrel
