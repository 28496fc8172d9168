#include "apps/game/video_stage.h"

#include "apps/game/session.h"
#include "engine/runtime/runtime.h"
#include "framework/flow/mono_service.h"
#include "framework/flow/timer_service.h"
#include "framework/net/http_service.h"
#include "framework/platform/sound_service.h"
#include "framework/video/video_play_service.h"

namespace vantrel {

VideoStage::VideoStage(Runtime& runtime)
    : _server("{}", {}, "{}", {.videos = ContentFolder() / "videos"}),
      _configs(runtime.assets, runtime.preferences),
      _services(_configs) {
    _services.Inject<MonoService>(std::make_shared<MonoService>(runtime.clock));
    _services.Inject<TimerService>(std::make_shared<TimerService>());
    _services.Inject<HTTPService>(std::make_shared<HTTPService>(runtime.http));
    _services.Inject<SoundService>(std::make_shared<SoundService>(runtime.audio, runtime.preferences));
    _services.Inject<VideoPlayService>(std::make_shared<VideoPlayService>(
        runtime.views, runtime.scene, _server.Address() + "/content/videos"));
    _services.InitializeServices();
}

VideoStage::~VideoStage() { _services.DisposeAllServices(); }

void VideoStage::Play(const BeginVideoPlayDataComponent& video) {
    auto& service = *_services.Resolve<VideoPlayService>();
    service.CreateVideoChannel(service.BuildBeginVideoPlayData(video));
}

}  // namespace vantrel
