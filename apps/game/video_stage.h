#pragma once

#include "framework/core/config_resolver.h"
#include "framework/core/service_resolver.h"
#include "framework/video/components.h"
#include "standin/game_server.h"

namespace vantrel {

class Runtime;

/// Plays the videos of a view as the game would, through its services and from its own server.
class VideoStage {
public:
    explicit VideoStage(Runtime& runtime);
    ~VideoStage();

    void Play(const BeginVideoPlayDataComponent& video);

private:
    const GameServer _server;
    ConfigResolver _configs;
    ServiceResolver _services;
};

}  // namespace vantrel
