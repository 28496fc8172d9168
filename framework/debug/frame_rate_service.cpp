/*
 * Hands the configured frame rate to the injected setter and, if asked, builds a counter object
 * that outlives scene changes and is refreshed by the per-second event. A separate component does
 * a like job inside any view, on its own countdown. Both turn the length of the latest frame into
 * a rate, so neither shows an average.
 */
#include "framework/debug/frame_rate_service.h"


#include "engine/base/clock.h"
#include "engine/scene/engine.h"
#include "framework/controllers/controller_factory.h"
#include "framework/flow/mono_service.h"
#include "framework/ui/base_view.h"

namespace vantrel {

void FrameRateService::Initialize() {
    _setTargetFrameRate(Config().TargetFrameRate);
    if (!Config().ShowFPSCounter) return;
    auto* factory = GetService<ControllerFactory>();
    const auto* view = factory->CreateView<BaseView>(Config().Style);
    if (!view) return;
    _fpsCounter = &view->Object();
    _fpsCounter->SetName("FPSCounter");
    _fpsCounter->KeepAcrossScenes();
    auto* frames = GetService<MonoService>();
    Listen(frames->OnPerSecondUpdate, [this, frames](float) {
        const float last = frames->GetClock().Delta();
        Label* label = _fpsCounter && last > 0 ? _fpsCounter->GetBelow<Label>() : nullptr;
        if (label) label->SetText(std::to_string(std::lrint(1 / last)));  // halves go to the even neighbour
    });
}

void FrameRateService::Dispose() {
    if (_fpsCounter) _fpsCounter->Destroy();
    ConfiguredService::Dispose();
}

void FPSCounterView::OnUpdate() {
    const float last = Engine().clock->Delta();
    _wait -= Engine().clock->Delta();
    // A frame of zero length leaves _wait spent, so the next frame that took time shows its rate
    // at once.
    if (_wait > 0 || last <= 0) return;
    _wait = _frequency;
    _counterLabel->SetText(std::to_string(static_cast<int>(1 / last + 0.5f)));
}

}  // namespace vantrel
