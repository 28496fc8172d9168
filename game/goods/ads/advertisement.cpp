#include "game/goods/ads/advertisement.h"

#include <cmath>

#include "engine/animation/tweens.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "engine/text/label.h"

namespace vantrel {

void AdvertisementController::OnViewLoaded() {
    AdvertisementView& view = *View();
    const Engine& engine = view.Engine();
    GetService<BackHandleService>()->Register(*this, BackHandlePriority::API);
    Listen(view._closeButton, [this] { OnBackButtonPressed(); });
    view._gift->SetActive(_isRewarded);

    const int chosen = engine.decoration->Range(0, static_cast<int>(view._scenes.size()));
    for (int i = 0; i < static_cast<int>(view._scenes.size()); ++i) {
        view._scenes[static_cast<size_t>(i)]->SetActive(i == chosen);
    }
    Grow(*view._scenes[static_cast<size_t>(chosen)]->Find("island/things"));

    const auto show = [&view](float secondsLeft, float of) {
        view.Engine().clock->KeepPace();
        view._countdown->SetFillAmount(secondsLeft / of);
        view._secondsLeft->SetText(std::to_string(static_cast<int>(std::ceil(secondsLeft))));
    };
    show(_seconds, _seconds);
    engine.tweens
        ->To(
            View(), [this] { return _seconds; }, [this, show](float left) { show(left, _seconds); }, 0.0f,
            _seconds)
        ->SetEase(Ease::Linear)
        ->OnComplete([this] { End(AdEnd::Watched); });
}

void AdvertisementController::Grow(SceneObject& things) {
    constexpr float growTime = 0.7f;
    const float pause = _seconds * 0.6f / static_cast<float>(things.Children().size());
    float delay = growTime;
    for (const auto& thing : things.Children()) {
        const Vec2 scale = thing->LocalScale();
        thing->SetLocalScale(0);
        View()->Engine().tweens->Scale(*thing, scale, growTime)->SetEase(Ease::OutBack)->SetDelay(delay);
        delay += pause;
    }
}

BackHandleResult AdvertisementController::OnBackButtonPressed() {
    End(AdEnd::ClosedEarly);
    return BackHandleResult::Handled;
}

/// Only the first end counts: it may be closed while it fades.
void AdvertisementController::End(AdEnd end) {
    if (!_onClosed) return;
    const auto onClosed = std::exchange(_onClosed, {});
    View()->Engine().tweens->KillTarget(*View());
    Out([this, onClosed, end] {
        Dispose();
        onClosed(end, "");
    });
}

void AdvertisementController::OnChildrenDisposed() {
    if (auto* back = GetService<BackHandleService>()) back->Unregister(*this);
}

}  // namespace vantrel
