#include "game/goods/rewards/package_view_v2.h"

#include <algorithm>

#include "engine/animation/tweens.h"
#include "engine/bundles/asset_source.h"
#include "engine/scene/scene.h"
#include "engine/text/label.h"
#include "engine/ui/image.h"
#include "framework/platform/feedback.h"
#include "game/goods/rewards/chest_skins.h"
#include "game/goods/rewards/contents_hint.h"
#include "game/goods/rewards/reward_text.h"

namespace vantrel {

namespace {

/// `place` counts from the middle of whatever holds it.
void PutFromMiddle(RectTransform& rect, Vec2 size, Vec2 place) {
    rect.SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
    rect.SetPivot({0.5f, 0.5f});
    rect.SetSize(size);
    rect.SetAnchoredPosition(place);
}

}  // namespace

CardGrid FitCards(int count, Vec2 card, Vec2 gap, Vec2 room) {
    CardGrid best{1, 0};
    for (int rows = 1; rows <= count; ++rows) {
        const int columns = (count + rows - 1) / rows;
        const Vec2 wanted{static_cast<float>(columns) * (card.x + gap.x) - gap.x,
                          static_cast<float>(rows) * (card.y + gap.y) - gap.y};
        const float scale = std::min({room.x / wanted.x, room.y / wanted.y, 1.0f});
        if (scale > best.scale) best = {columns, scale};
    }
    return best;
}

void PackageViewV2::Show(const Items& reward) {
    for (const Card& card : _shown) {
        if (card.object) card.object->Destroy();
    }
    _shown.clear();
    _card->SetActive(false);
    for (const ItemKind& kind : ItemKinds()) {
        if (kind.type == ItemType::Chest) {
            for (const ChestItem& chest : reward._chests) {
                const ChestSkinData skin = ChestSkinOf(chest._skin);
                SceneObject& picture = AddCard(kind, 1, skin.IconClosed.c_str());
                picture.SetLocalScale(skin.ScaleFactor);
                ContentsHint::Give(picture, chest._items);
            }
        } else if (const int64_t amount = kind.AmountIn(reward); amount > 0) {
            AddCard(kind, amount, kind.icon);
        }
    }
    Place();
}

/// Adds a card, and gives its picture.
SceneObject& PackageViewV2::AddCard(const ItemKind& kind, int64_t amount, const char* icon) {
    SceneObject& card = _card->Copy(_card->Parent());
    SceneObject& picture = *card.Find("icon");
    picture.Get<Image>()->SetSprite(Engine().assets->FindSprite(icon));
    const std::string text = RewardText(kind, amount);
    card.Find("amount")->Get<Label>()->SetText(text);
    if (text.empty()) PutFromMiddle(*picture.Rect(), picture.Rect()->Size(), {});
    if (SceneObject* endless = card.Find("endless"))
        endless->SetActive(kind.isTime && kind.type != ItemType::NoAds);
    card.SetActive(true);
    _shown.push_back({&kind, amount, card});
    return picture;
}

void PackageViewV2::Place() {
    const int count = static_cast<int>(_shown.size());
    if (count == 0) return;
    const Vec2 card = _card->Rect()->Size(), room = Object().Rect()->Size();
    const auto [columns, scale] = FitCards(count, card, _gap, room);
    const Vec2 step = (card + _gap) * scale;
    const int rows = (count + columns - 1) / columns;
    for (int i = 0; i < count; ++i) {
        const int row = i / columns, inRow = std::min(columns, count - row * columns);
        const float width = static_cast<float>(inRow) * step.x - _gap.x * scale;
        const float left = (room.x - width) * _alignment - room.x / 2;
        SceneObject& object = *_shown[static_cast<size_t>(i)].object;
        PutFromMiddle(*object.Rect(), card,
                      {left + card.x * scale / 2 + static_cast<float>(i % columns) * step.x,
                       (static_cast<float>(rows - 1) / 2 - static_cast<float>(row)) * step.y});
        object.SetLocalScale(scale);
    }
}

void PackageViewV2::DealAndCount(const Items& reward) {
    Deal(reward);
    float delay = 0;
    for (const Card& card : _shown) {
        Count(card, 0, card.amount, _countTime, delay);
        PlaySound("sfx_coinCounter", delay);
        delay += _itemDelay;
    }
}

void PackageViewV2::Deal(const Items& reward) {
    Show(reward);
    Tweens& tweens = *Engine().tweens;
    float delay = 0;
    for (const Card& card : _shown) {
        const Vec2 scale = card.object->LocalScale();
        card.object->SetLocalScale(0);
        tweens.Scale(*card.object, scale, _itemScaleTime)->SetEase(_itemScaleEasing)->SetDelay(delay);
        if (_startRectTransform) {
            const Vec3 home = card.object->LocalPosition();
            card.object->SetWorldPosition(_startRectTransform->WorldPosition());
            tweens.JumpLocal(*card.object, home, _itemJumpPower, _itemJumpTime)
                ->SetEase(_itemJumpEasing)
                ->SetDelay(delay);
        }
        tweens.DelayedCall(this, delay, [] { Vibrate(VibrationTarget::PackageViewCurrencyOut); });
        delay += _itemDelay;
    }
}

void PackageViewV2::DoubleRewardsAnimation(const Items& reward, float seconds) {
    auto chest = reward._chests.begin();
    for (Card& card : _shown) {
        if (card.kind->type == ItemType::Chest) {
            if (chest != reward._chests.end())
                ContentsHint::Give(*card.object->Find("icon"), (chest++)->_items);
            continue;
        }
        const int64_t target = card.kind->AmountIn(reward);
        SceneObject* before = card.object->Find("before");
        if (before && target > card.amount) {
            before->GetBelow<Label>()->SetText(RewardText(*card.kind, card.amount));
            before->SetActive(true);
        }
        Count(card, card.amount, target, seconds, 0);
        card.amount = target;
    }
}

void PackageViewV2::Count(const Card& card, int64_t from, int64_t to, float seconds, float delay) {
    Label& label = *card.object->Find("amount")->Get<Label>();
    const auto show = [&label, kind = card.kind](int64_t amount) {
        label.SetText(RewardText(*kind, amount));
    };
    Engine().tweens->KillTarget(label);
    Engine()
        .tweens
        ->To(
            &label, [from] { return from; }, show, to, seconds)
        ->SetDelay(delay);
}

SceneObject& PackageViewV2::PlaceOf(ItemType kind) const {
    const auto card = std::ranges::find_if(
        _shown, [kind](const Card& other) { return other.kind->type == kind && other.object; });
    return card == _shown.end() ? Object() : *card->object;
}

}  // namespace vantrel
