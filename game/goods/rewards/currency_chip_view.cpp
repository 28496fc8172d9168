#include "game/goods/rewards/currency_chip_view.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/tweens.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "engine/text/number_format.h"
#include "framework/platform/feedback.h"

namespace vantrel {

std::string ShortAmount(int64_t amount) {
    constexpr int64_t million = 1'000'000, billion = 1000 * million;
    if (amount < million) return WithThousands(amount);
    const int64_t unit = amount < billion ? million : billion;
    const int digits = amount < 10 * unit ? 2 : amount < 100 * unit ? 1 : 0;
    const int64_t parts = digits == 2 ? 100 : digits == 1 ? 10 : 1;
    const double shown = static_cast<double>(amount / (unit / parts)) / static_cast<double>(parts);
    return FixedDecimals(shown, digits) + (unit == million ? "M" : "B");
}

void CurrencyChipView::Show(int64_t amount) {
    _shown = amount;
    _amountText->SetText(ShortAmount(amount));
}

void CurrencyChipView::Count(int64_t amount) {
    Show(_shown + amount);
    Engine().tweens->KillTarget(_icon->Object());
    _icon->Object().SetLocalScale(1);
    Engine().tweens->PunchScale(_icon->Object(), {0.25f, 0.25f}, 0.2f, 2);
}

void FlyIcons(SceneObject& icon, Vec3 from, Vec3 to, int count, std::function<void(int)> onLanded,
              std::function<void()> onComplete) {
    constexpr float spread = 0.9f, outTime = 0.22f, homeTime = 0.42f, interval = 0.045f;
    const Engine& engine = icon.GetScene().Engine();
    // Above everything, so that they cross whatever lies between the two.
    SceneObject& layer = *icon.TopParent();
    for (int i = 0; i < count; ++i) {
        SceneObject& flying = icon.Copy(&layer);
        flying.SetWorldPosition(from);
        flying.SetLocalScale(0);
        const float angle = 6.2832f * static_cast<float>(i) / static_cast<float>(count) +
                            engine.decoration->Range(-0.4f, 0.4f);
        const Vec3 out = from + Vec3{std::cos(angle) * spread, std::sin(angle) * spread, 0};
        const float delay = interval * static_cast<float>(i);
        engine.tweens->Scale(flying, 1, outTime)->SetEase(Ease::OutBack)->SetDelay(delay);
        engine.tweens->Move(flying, out, outTime)
            ->SetEase(Ease::OutQuad)
            ->SetDelay(delay)
            ->OnComplete(
                [&flying, to, i, isLast = i + 1 == count, onLanded, onComplete, tweens = engine.tweens] {
                    tweens->Move(flying, to, homeTime)->SetEase(Ease::InCubic)->OnComplete([=, &flying] {
                        flying.Destroy();
                        if (onLanded) onLanded(i);
                        if (isLast) onComplete();
                    });
                });
    }
}

void FlyCurrency(SceneObject& from, CurrencyChipView& to, int64_t amount, std::function<void()> onComplete) {
    if (amount <= 0) return onComplete();
    const int count = static_cast<int>(std::min<int64_t>(amount, 5 + std::min<int64_t>(amount / 10, 7)));
    SceneObject& icon = to._icon->Object();
    FlyIcons(
        icon, from.WorldPosition(), icon.WorldPosition(), count,
        [chip = Ref(to), amount, count](int i) {
            if (chip) chip->Count(amount * (i + 1) / count - amount * i / count);
            PlaySound(chip && chip->_kind == ItemType::Clovers ? "sfx_clover" : "sfx_coin");
        },
        std::move(onComplete));
}

}  // namespace vantrel
