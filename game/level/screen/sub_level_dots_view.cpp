#include "game/level/screen/sub_level_dots_view.h"

#include <algorithm>

#include "engine/animation/tweens.h"
#include "engine/bundles/asset_source.h"
#include "engine/scene/scene.h"
#include "game/ground/items/item_kinds.h"

namespace vantrel {

void SubLevelDotsView::Init(const std::vector<Items>& rewards) {
    for (auto* made : {&_subLevelDots, &_bridges}) {
        for (const auto& object : *made) object->Destroy();
        made->clear();
    }
    for (const auto& source : {_dot, _rewardDot, _bridge}) source->SetActive(false);
    Object().SetActive(rewards.size() > 1);
    const bool arePaid = std::ranges::any_of(rewards, [](const Items& reward) { return reward.Any(); });
    for (size_t i = 0; i < rewards.size(); ++i) {
        if (i > 0) _bridges.push_back(_bridge->Copy(&Object()));
        const bool isChest = arePaid && i + 1 == rewards.size(), isReward = isChest || rewards[i].Any();
        _subLevelDots.push_back((isReward ? _rewardDot : _dot)->Copy(&Object()));
        if (isReward && !isChest) {
            const auto kind = std::ranges::find_if(
                ItemKinds(), [&](const ItemKind& item) { return item.AmountIn(rewards[i]) > 0; });
            if (kind != ItemKinds().end())
                _subLevelDots.back()->Find("reward")->Get<Image>()->SetSprite(
                    Engine().assets->FindSprite(kind->icon));
        }
    }
    for (const auto* made : {&_subLevelDots, &_bridges}) {
        for (const auto& object : *made) object->SetActive(true);
    }
}

void SubLevelDotsView::EnableSubLevel(size_t current, size_t reached) {
    const auto fade = [this](const SceneObject& object, bool isShown) {
        Engine().tweens->Fade(*object.Get<Image>(), isShown ? 1 : 0, _fadeTime);
    };
    for (size_t i = 0; i < _subLevelDots.size(); ++i) {
        const bool isPassed = i < std::max(current, reached);
        fade(*_subLevelDots[i]->Find("achieved"), isPassed || i == current);
        fade(*_subLevelDots[i]->Find("current"), i == current);
        if (SceneObject* tick = _subLevelDots[i]->Find("tick")) fade(*tick, isPassed);
        if (i > 0) fade(*_bridges[i - 1]->Find("achieved"), isPassed || i == current);
    }
}

}  // namespace vantrel
