#include "game/goods/rewards/currency_chip_view.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "engine/animation/tweens.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "framework/platform/feedback.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/rewards/reward_text.h"

namespace vantrel {

BaseController* CurrencyChipView::CreateController(BaseController& parent) {
    return _kind == ItemType::None ? nullptr : &parent.CreateOver<CurrencyWidgetController>(*this);
}

void CurrencyWidgetController::OnViewLoaded() {
    auto* inventory = GetService<InventoryService>();
    const ItemType kind = View()->_kind;
    Keep(inventory->Subscribe(
        kind, [this](BaseItemFeature& item) { View()->SetCurrencyAmount(item.GetAmount()); }));
    View()->SetCurrencyAmount(inventory->GetAmount(kind));
}

void CurrencyChipView::SetCurrencyAmount(int64_t amount) {
    _shown = amount;
    _amountText->SetText(FormatCurrencyDefault(amount));
}

void CurrencyChipView::CurrencyCountingAnimation(int64_t amount) {
    SetCurrencyAmount(_shown + amount);
    Engine().tweens->KillTarget(_icon->Object());
    _icon->Object().SetLocalScale(1);
    Engine().tweens->PunchScale(_icon->Object(), {0.25f, 0.25f}, 0.2f, 2);
}

/// Each step of a scale is heard once, and no more than these: many alike, one right after the other, rattle.
static void PlayLanding(const std::string& sound, int icon, int count) {
    constexpr float scale[] = {1, 9 / 8.0f, 5 / 4.0f, 3 / 2.0f, 5 / 3.0f, 2};
    const int steps = std::min(count, static_cast<int>(std::size(scale))), step = icon * steps / count;
    if (icon == 0 || step > (icon - 1) * steps / count) PlaySound(sound, 0, scale[step]);
}

void FlyIcons(SceneObject& icon, Vec3 from, Vec3 to, int count, const std::string& sound,
              std::function<void(int)> onLanded, std::function<void()> onComplete) {
    constexpr float spread = 0.9f, outTime = 0.22f, homeTime = 0.42f, interval = 0.045f;
    if (count <= 0) return onComplete();
    const Engine& engine = icon.GetScene().Engine();
    // Above everything, so that they cross whatever lies between the two.
    SceneObject& layer = *icon.GetTopParent();
    // As large as in its counter: the layer may measure in other units.
    const float size = icon.Parent()->WorldScale().x / layer.WorldScale().x;
    for (int i = 0; i < count; ++i) {
        SceneObject& flying = icon.Copy(&layer);
        flying.SetActive(true);
        flying.SetWorldPosition(from);
        flying.SetLocalScale(0);
        const float angle = 6.2832f * static_cast<float>(i) / static_cast<float>(count) +
                            engine.decoration->Range(-0.4f, 0.4f);
        const Vec3 out = from + Vec3{std::cos(angle) * spread, std::sin(angle) * spread, 0};
        const float delay = interval * static_cast<float>(i);
        engine.tweens->DelayedCall(&flying, delay, [] { Vibrate(VibrationTarget::CurrencyAnimationStart); });
        engine.tweens->Scale(flying, size, outTime)->SetEase(Ease::OutBack)->SetDelay(delay);
        engine.tweens->Move(flying, out, outTime)
            ->SetEase(Ease::OutQuad)
            ->SetDelay(delay)
            ->OnComplete([&flying, to, i, count, sound, onLanded, onComplete, tweens = engine.tweens] {
                tweens->Move(flying, to, homeTime)->SetEase(Ease::InCubic)->OnComplete([=, &flying] {
                    flying.Destroy();
                    PlayLanding(sound, i, count);
                    if (onLanded) onLanded(i);
                    if (i + 1 == count) onComplete();
                });
            });
    }
}

int IconsFor(int64_t amount) {
    if (amount <= 5) return static_cast<int>(amount);
    return amount <= 10 ? 6 : amount <= 15 ? 11 : 15;
}

}  // namespace vantrel
