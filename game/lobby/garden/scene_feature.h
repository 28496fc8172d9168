#pragma once

#include <map>

#include "engine/base/event.h"
#include "framework/core/feature_resolver.h"
#include "framework/core/result.h"
#include "game/ground/debug/tester_commands.h"
#include "game/lobby/garden/scene_configs.h"

namespace vantrel {

struct UserScene;

/// The gardens, which the record and the server call scenes: what stands in them, what can be bought next,
/// and how one leads to the next.
class SceneFeature : public BaseFeature, public ITesterCommands {
public:
    Event<int> OnSceneItemClaimed;
    Event<> OnSceneChanged;  ///< by a tester, in the middle of it all

    /// Loads the gardens. Fails when there are none.
    void FetchDecorSceneData(Done onComplete);

    /// The garden that the player is at.
    const SceneConfig& CurrentScene() const;
    /// How much of a garden is done, and how much there is. Both count only what costs something.
    int AchievedItems(const SceneConfig& scene) const;
    static int ItemsToAchieve(const SceneConfig& scene);
    bool IsCurrentSceneCompleted() const { return IsUserSceneCompleted(CurrentScene().sceneId); }
    bool IsUserSceneCompleted(int sceneId) const;

    /// Whether a thing of a garden is to be seen.
    bool IsSceneItemAvailable(int sceneId, int itemId) const;
    bool CanBeBought(const SceneItemConfiguration& item) const;
    /// Whether something can be bought with the clovers that are there.
    bool CanUpgrade() const;

    /// Buys a thing: the clovers go, the thing comes, and with the last one the reward waits and the next
    /// garden opens, all in one save. False when there are too few clovers.
    bool ClaimSceneItem(const SceneItemConfiguration& item);

    // For testers: all that is missing, for nothing, and another garden, with nothing in it yet.
    void CompleteScene();
    void ForceUpgradeSceneTo(int sceneId);
    std::vector<TesterCommand> Commands() override;

    /// The reward for a garden: twice as much for players who have the pass.
    Items GetSceneReward(int sceneId) const;
    /// The reward that waits to be paid, which happens once, whenever it is asked for.
    Items WaitingSceneReward() const;
    void DoubleSceneReward();
    void DepositSceneReward();

private:
    const SceneConfig* Find(int sceneId) const;
    UserScene& CurrentUserScene() const;
    Items RewardOf(int sceneId) const;
    void Achieve(int itemId);
    void CheckIfUserCompletedCurrentScene();
    void TrackPurchase(int sceneId, const SceneItemConfiguration& bought) const;

    std::map<int, SceneConfig> _scenes;
};

}  // namespace vantrel
