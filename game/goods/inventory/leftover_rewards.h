#pragma once

#include <functional>

#include "engine/base/event.h"

namespace vantrel {

class MonoService;
class UserStateFeature;

/// A game that ends too early leaves rewards in the player's record that were earned and never paid. `pay` is
/// called whenever the record has been loaded, for as long as the subscription is kept.
[[nodiscard]] Subscription PayLeftoverRewards(UserStateFeature& user, MonoService& mono,
                                              std::function<void()> pay);

}  // namespace vantrel
