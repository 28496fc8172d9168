#pragma once

namespace vantrel {

class RewardCardsView;

/// A chest among a contest's prizes is large, and wobbles until it is taken.
void WobbleChest(const RewardCardsView& prizes);
void CalmChest(const RewardCardsView& prizes);

}  // namespace vantrel
