#include "game/pastimes/calendar/month_gift_view.h"

#include "engine/animation/tweens.h"
#include "engine/render/draw_groups.h"
#include "engine/scene/scene.h"
#include "engine/text/label.h"
#include "framework/platform/feedback.h"
#include "game/goods/chest/collect_and_open.h"
#include "game/goods/rewards/contents_hint.h"

namespace vantrel {

namespace {

constexpr float PaidAlpha = 0.6f;

}  // namespace

void MonthGiftView::Show(int day, float share, const Items& reward, bool isReached) {
    RectTransform& rect = *Object().Rect();
    rect.SetAnchoredPosition({Object().Parent()->Rect()->Size().x * share, rect.AnchoredPosition().y});
    _dayLabel->SetText(std::to_string(day));
    _reward->Show(reward);
    ContentsHint::Give(_reward->Object(), reward);
    _check->SetActive(isReached);
    _canvasAlpha->SetAlpha(isReached ? PaidAlpha : 1);
}

void MonthGiftView::Give(const Items& reward, const std::function<void()>& pay, std::function<void()> next) {
    constexpr float growTime = 0.3f, checkTime = 0.6f, fadeTime = 1;
    Tweens& tweens = *Engine().tweens;
    tweens.Scale(Object(), 1.3f, growTime)->SetEase(Ease::OutCubic)->SetLoops(2, true);
    _check->SetActive(true);
    _check->SetLocalScale(0);
    tweens.Scale(*_check, 1, checkTime)->SetEase(Ease::OutElastic)->SetDelay(growTime);
    tweens.Fade(*_canvasAlpha, PaidAlpha, fadeTime);
    PlaySound("sfx_star", growTime);
    CollectAndOpen(reward, *_reward, pay, std::move(next));
}

void MonthProgressView::Show(int days, int daysInMonth) {
    _fill->SetFillAmount(static_cast<float>(days) / static_cast<float>(daysInMonth));
}

TweenPtr MonthProgressView::Grow(int days, int daysInMonth) {
    return Engine().tweens->To(
        this, [this] { return _fill->FillAmount(); }, [this](float amount) { _fill->SetFillAmount(amount); },
        static_cast<float>(days) / static_cast<float>(daysInMonth), _growTime);
}

}  // namespace vantrel
