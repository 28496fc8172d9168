#pragma once

namespace vantrel {

class AssetSource;
class Camera;
class Clock;
class Device;
class Input;
class Mixer;
class Preferences;
class Random;
class Renderer;
class TextRenderer;
class Tweens;
class ViewFiles;

/// The parts of the engine that a component may ask for. A test fills in those that it needs; the running
/// game has them all.
struct Engine {
    Clock* clock = nullptr;
    Random* random = nullptr;
    Random* decoration = nullptr;  ///< for what only decorates, so that no board depends on a spark
    AssetSource* assets = nullptr;
    Tweens* tweens = nullptr;
    Camera* camera = nullptr;
    Input* input = nullptr;
    Renderer* renderer = nullptr;
    TextRenderer* text = nullptr;
    Mixer* audio = nullptr;
    Preferences* preferences = nullptr;
    Device* device = nullptr;
    ViewFiles* views = nullptr;
};

}  // namespace vantrel
