#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/clip_properties.h"
#include "engine/animation/ease.h"
#include "engine/base/ref.h"

namespace vantrel {

class AssetSource;

/// A keyframe animation: how the properties of an object, and of those below it, change over time.
///
///     { "length": 0.3, "loop": false,
///       "tracks": { "scale": [[0, 0.8], [0.3, 1, "OutBack"]], "body/icon.alpha": [[0, 0], [0.2, 1]] },
///       "calls": { "0.2": "StartCurrencyAnimation" } }
///
/// A key is [time, value, ease on the way to it]; the ease is InOutSine where none is named, the length that
/// of the last key. Properties: position, x, y, scale, rotation, size, alpha, color, active, fill, sprite.
/// "+x" and the like count from where the object stands when the clip begins.
class Clip {
public:
    /// Reads a clip. None, with an error, for a broken text.
    static std::shared_ptr<const Clip> Parse(std::string_view json, std::string* error);
    /// The clip of this name in the content, read once. None when there is none; a broken one is logged.
    static std::shared_ptr<const Clip> Find(AssetSource& assets, const std::string& name);

    float Length() const { return _length; }
    bool Loops() const { return _loops; }
    struct Call {
        float time;
        std::string method;
    };
    /// The calls, in the order of their time.
    const std::vector<Call>& Calls() const { return _calls; }

private:
    friend class ClipMotion;

    struct Key {
        float time;
        ClipValue value;
        std::string text;
        Ease ease;
    };
    struct Track {
        std::string path;
        const ClipProperty* property;
        bool isRelative;
        std::vector<Key> keys;
    };

    float _length = 0;
    bool _loops = false;
    std::vector<Track> _tracks;
    std::vector<Call> _calls;
};

/// A clip on an object: what its tracks move there, and from where.
class ClipMotion {
public:
    /// Prepares the clip for the object `root`. Without a clip nothing moves.
    void Bind(std::shared_ptr<const Clip> clip, SceneObject& root);
    const std::shared_ptr<const Clip>& GetClip() const { return _clip; }

    void Show(float time) const { Show(time, false); }
    /// Ends a clip that is cut short: what counts from where it stood is put where the whole clip would have
    /// left it, so that the next one does not count from half-way.
    void SettleRelative() const;

private:
    void Show(float time, bool onlyRelative) const;

    struct Target {
        Ref<SceneObject> object;
        ClipValue start{};
    };

    std::shared_ptr<const Clip> _clip;
    std::vector<Target> _targets;  ///< one a track
};

}  // namespace vantrel
