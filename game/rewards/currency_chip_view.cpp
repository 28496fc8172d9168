/*
 * Shows an amount of currency with its icon and lets copies of that icon fly from another object
 * to the chip. FlyCurrency splits the amount among the icons, and each adds its share through
 * Count as it lands, so the number grows step by step. The last landing reports completion.
 */
#include "game/rewards/currency_chip_view.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/tweens.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "engine/text/number_format.h"
#include "framework/core/running_services.h"
#include "framework/platform/sound_service.h"

namespace vantrel {

void CurrencyChipView::Show(int64_t amount) {
    _shown = amount;
    _amountText->SetText(WithThousands(amount));
}

void CurrencyChipView::Count(int64_t amount) {
    Show(_shown + amount);
    // Counts can come faster than a punch ends. Stopping the old one and going back to scale 1
    // keeps the icon from growing out of a half-finished punch.
    Engine().tweens->KillTarget(_icon->Object());
    _icon->Object().SetLocalScale(1);
    Engine().tweens->PunchScale(_icon->Object(), {0.25f, 0.25f}, 0.2f, 2);
}

void FlyCurrency(SceneObject& from, CurrencyChipView& to, int64_t amount, std::function<void()> onComplete) {
    if (amount <= 0) return onComplete();
    constexpr float spread = 0.45f, outTime = 0.22f, homeTime = 0.42f, interval = 0.045f;
    // Small amounts get one icon a piece, larger ones 5 plus one for every ten, up to 12: 3 gives
    // 3 icons, 45 gives 9, and 70 or more gives 12.
    const int count = static_cast<int>(std::min<int64_t>(amount, 5 + std::min<int64_t>(amount / 10, 7)));
    const vantrel::Engine& engine = to.Engine();
    // Above everything, so that they cross whatever lies between the two.
    SceneObject& layer = *to.Object().TopParent();
    const Vec3 start = from.WorldPosition(), end = to._icon->Object().WorldPosition();
    for (int i = 0; i < count; ++i) {
        SceneObject& icon = to._icon->Object().Copy(&layer);
        icon.SetWorldPosition(start);
        icon.SetLocalScale(0);
        const float angle = 6.2832f * static_cast<float>(i) / static_cast<float>(count) + engine.random->Range(-0.4f, 0.4f);
        const Vec3 out = start + Vec3{std::cos(angle) * spread * 2, std::sin(angle) * spread * 2, 0};
        // Differences of rounded-down running totals, so the shares add up exactly: 14 over 6
        // icons gives 2, 2, 3, 2, 2, 3.
        const int64_t share = amount * (i + 1) / count - amount * i / count;
        const float delay = interval * static_cast<float>(i);
        engine.tweens->Scale(icon, 1, outTime)->SetEase(Ease::OutBack)->SetDelay(delay);
        engine.tweens->Move(icon, out, outTime)->SetEase(Ease::OutQuad)->SetDelay(delay)->OnComplete(
            [&icon, end, share, chip = Ref(to), isLast = i + 1 == count, onComplete, tweens = engine.tweens] {
                tweens->Move(icon, end, homeTime)->SetEase(Ease::InCubic)->OnComplete([=, &icon] {
                    icon.Destroy();
                    // The chip may be gone before the icon lands.
                    if (chip) chip->Count(share);
                    if (auto* sound = RunningServices::Find<SoundService>()) {
                        sound->LoadAndPlaySound(chip && chip->_kind == ItemType::Clovers ? "sfx_clover" : "sfx_coin");
                    }
                    // Flight times are equal and this icon starts last, so it also lands last.
                    if (isLast) onComplete();
                });
            });
    }
}

}  // namespace vantrel
