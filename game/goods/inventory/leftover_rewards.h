#pragma once

#include <functional>

#include "engine/base/event.h"

namespace vantrel {

class MonoService;
class UserStateFeature;

/// Pays rewards that were earned and never paid, since the game ended too early, and that lie in the player's
/// record. `pay` is called whenever the record has been loaded, for as long as the subscription is kept.
[[nodiscard]] Subscription PayLeftoverRewards(UserStateFeature& user, MonoService& mono,
                                              std::function<void()> pay);

}  // namespace vantrel
