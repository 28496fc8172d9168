#pragma once

#include <string>

#include "game/ground/items/item_kinds.h"

namespace vantrel {

/// An amount in a few characters: 9999, 10K, 12.3K, 1.23M. It is never more than there is.
std::string ShortAmount(int64_t amount);

/// How much of a kind there is in a reward, the same wherever it is shown: "+50", "90m", "2h", "1d". Nothing
/// for a single chest.
std::string RewardText(const ItemKind& kind, int64_t amount);

}  // namespace vantrel
