#include "game/goods/rewards/currency_animation_effect_view.h"

#include <algorithm>

#include "engine/animation/tweens.h"
#include "engine/bundles/asset_source.h"
#include "engine/render/draw_groups.h"
#include "engine/views/view_files.h"
#include "framework/core/running_services.h"
#include "framework/platform/feedback.h"
#include "framework/popups/popup_service.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/rewards/on_screen.h"
#include "game/goods/rewards/package_view_v2.h"

namespace vantrel {

namespace {

CurrencyAnimationEffectView& MakeAir(Scene& scene) {
    return *scene.Engine().views->Create(scene, "RewardFlight", nullptr)->Get<CurrencyAnimationEffectView>();
}

/// Some counters can be seen only while something flies to them: a level has no room for all.
bool IsHidden(const SceneObject& counter) {
    const auto* group = counter.TryGetComponentFromAnyParent<CanvasGroup>();
    return group && group->Alpha() == 0;
}

}  // namespace

void CollectReward(const Items& reward, const PackageViewV2& cards, const std::function<void()>& pay,
                   std::function<void()> onComplete) {
    const auto placeOf = [&cards](ItemType kind) -> const SceneObject& { return cards.PlaceOf(kind); };
    MakeAir(cards.GetScene()).StartEffect(reward, placeOf, pay, std::move(onComplete));
}

void CollectReward(const Items& reward, const SceneObject& picture, const std::function<void()>& pay,
                   std::function<void()> onComplete) {
    const auto placeOf = [&picture](ItemType) -> const SceneObject& { return picture; };
    MakeAir(picture.GetScene()).StartEffect(reward, placeOf, pay, std::move(onComplete));
}

void CurrencyAnimationEffectView::StartEffect(const Items& reward,
                                              const std::function<const SceneObject&(ItemType)>& placeOf,
                                              const std::function<void()>& pay,
                                              std::function<void()> onComplete) {
    const auto* inventory = RunningServices::Find<InventoryService>();
    std::vector<Way> ways;
    for (const ItemKind& kind : ItemKinds()) {
        const int64_t amount = kind.AmountIn(reward);
        // Chests have an animation of their own, which leads to where they open.
        if (amount <= 0 || kind.type == ItemType::Chest) continue;
        const auto* target = TryGetCurrencyTarget(kind.type);
        if (!target) continue;
        SceneObject& lifted = Lift(target->Object());
        auto* counter = lifted.Get<CurrencyChipView>();
        if (counter && counter->_kind != kind.type) counter = nullptr;
        Way way{&kind, amount, &lifted, counter};
        if (counter) way.before = std::max<int64_t>(inventory->GetAmount(kind.type) - (pay ? 0 : amount), 0);
        ways.push_back(way);
    }
    _isFlying = !ways.empty();
    if (pay) pay();
    for (Way& way : ways) {
        if (!way.counter) continue;
        // The counter shows the old amount until the reward lands.
        way.counter->SetCurrencyAmount(way.before);
        way.gain = inventory->GetAmount(way.kind->type) - way.before;
    }
    const auto landed = [this, left = std::make_shared<size_t>(ways.size()), onComplete] {
        if (*left > 0 && --*left > 0) return;
        _isFlying = false;
        Leave();
        OnLanded.Raise();
        onComplete();
    };
    if (ways.empty()) return landed();
    PlaySound("sfx_page_swipe");
    for (const Way& way : ways) Fly(way, placeOf(way.kind->type).WorldPosition(), landed);
    LetButtonsGrow();
}

/// A popup may cover them: they come up softly, instead of lying on it all at once.
void CurrencyAnimationEffectView::LetButtonsGrow() {
    constexpr float time = 0.25f;
    for (const Lifted& lifted : _lifted) {
        SceneObject& button = *lifted.copy;
        if (button.Get<CurrencyChipView>()) continue;
        const Vec2 scale = button.LocalScale();
        button.SetLocalScale(0);
        Engine().tweens->Scale(button, scale, time)->SetEase(Ease::OutBack);
    }
}

const CurrencyAnimationTarget* CurrencyAnimationEffectView::TryGetCurrencyTarget(ItemType kind) const {
    const auto find = [this](ItemType wanted) {
        return FindNewestSeen<CurrencyAnimationTarget>(
            Object(), [wanted](const CurrencyAnimationTarget& target) {
                return target.Takes(wanted) &&
                       !target.Object().TryGetComponentFromAnyParent<CurrencyAnimationEffectView>();
            });
    };
    const auto* target = find(kind);
    // Beside a popup's own button to the next level, the lobby's would be a second one.
    return target && target->Takes(ItemType::PlayButton) ? find(ItemType::PlayButton) : target;
}

/// The one below stays as it is, covered by this one.
SceneObject& CurrencyAnimationEffectView::Lift(const SceneObject& target) {
    const auto known =
        std::ranges::find(_lifted, &target, [](const Lifted& lifted) { return lifted.below.Get(); });
    if (known != _lifted.end()) return *known->copy;
    return *_lifted.emplace_back(&target, &CopyOnto(Object(), target)).copy;
}

/// Whoever turns to another page meanwhile leaves the counters behind, which must not lie on that one.
void CurrencyAnimationEffectView::OnLateUpdate() {
    if (!_isFlying) GoWithCounters();
    const auto hasGone = [this](const Lifted& lifted) {
        return lifted.below && !IsOnScreen(Object(), *lifted.below);
    };
    if (_isLeftBehind || std::ranges::none_of(_lifted, hasGone)) return;
    _isLeftBehind = true;
    Fade();
}

/// A popup that closes as soon as everything has landed takes its counter along.
void CurrencyAnimationEffectView::GoWithCounters() {
    for (const auto& [below, copy] : _lifted) {
        if (!copy->Get<CurrencyChipView>()) continue;
        copy->SetActive(static_cast<bool>(below));
        if (!below) continue;
        copy->SetLocalScale(below->WorldScale() / Object().WorldScale().x);
        copy->SetWorldPosition(below->WorldPosition());
    }
}

void CurrencyAnimationEffectView::Fade() {
    Engine().tweens->Fade(*Object().Get<CanvasGroup>(), 0, _fadeOutAnimTime);
}

void CurrencyAnimationEffectView::Fly(const Way& way, Vec3 from, std::function<void()> onLanded) {
    constexpr int iconsOfTime = 3;
    constexpr float shareOfLarge = 0.5f;  // a whole button jumps less than an icon
    const int count = way.kind->isTime ? iconsOfTime : IconsFor(_flight, way.amount);
    SceneObject& place = way.counter ? way.counter->_icon->Object() : *way.target;
    const Vec2 center = place.Rect()->WorldCenter();
    const Vec3 to{center.x, center.y, from.z};
    auto& sparks = *_starsParticleSystem->Object().Copy(&Object()).Get<ParticleSystem>();
    sparks.Object().SetWorldPosition(to);
    SceneObject& icon = _icon->Object().Copy(&Object());
    icon.Get<Image>()->SetSprite(Engine().assets->FindSprite(way.kind->icon));
    const auto land = [this, way, count, &sparks, size = way.target->LocalScale()](int i) {
        sparks.Play();
        if (way.counter) {
            way.counter->CurrencyCountingAnimation(way.gain * (i + 1) / count - way.gain * i / count,
                                                   _flight);
        } else {
            PunchTarget(_flight, *way.target, size, shareOfLarge);
        }
        Vibrate(VibrationTarget::CurrencyCounter);
    };
    FlyIcons(_flight, icon, from, to, count, way.kind->sound, land, std::move(onLanded));
}

/// Leaves before a next screen can come, whose counters lie elsewhere. Where nothing covers those below any
/// more, they look the same, and fading would only make them flicker.
void CurrencyAnimationEffectView::Leave() {
    Engine().tweens->DelayedCall(this, _delayFadeOutAnim, [this] {
        const auto* popups = RunningServices::Find<PopupService>();
        const bool fades =
            (popups && popups->IsActiveAnyPopup()) || std::ranges::any_of(_lifted, [](const Lifted& lifted) {
                return lifted.below && IsHidden(*lifted.below);
            });
        if (fades) Fade();
        Object().Destroy(fades ? _fadeOutAnimTime : 0);
    });
}

}  // namespace vantrel
