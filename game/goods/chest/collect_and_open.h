#pragma once

#include <functional>

namespace vantrel {

class PackageViewV2;
struct Items;

/// As `CollectReward`, for whoever has something more to show: `onComplete` also waits until all chests have
/// been opened, older ones too, and have left the screen.
void CollectAndOpen(const Items& reward, const PackageViewV2& cards, const std::function<void()>& pay,
                    std::function<void()> onComplete);

}  // namespace vantrel
