#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/ease.h"
#include "engine/base/ref.h"

namespace vantrel {

class AssetSource;
class SceneObject;

/// A motion written down: how the properties of an object, and of those below it, change over time.
///
///     { "length": 0.3, "loop": false,
///       "tracks": { "scale": [[0, 0.8], [0.3, 1, "OutBack"]], "body/icon.alpha": [[0, 0], [0.2, 1]] },
///       "calls": { "0.2": "StartCurrencyAnimation" } }
///
/// A key is [time, value, ease on the way to it]. Properties: position, x, y, scale, rotation, size, alpha,
/// color, active, fill. "+x" and the like count from where the object stands when the clip begins.
class Clip {
public:
    /// None, with an error, for a broken text.
    static std::shared_ptr<const Clip> Parse(std::string_view json, std::string* error);
    /// The clip of this name in the content, read once. None, with a line in the log, when there is none.
    static std::shared_ptr<const Clip> Find(AssetSource& assets, const std::string& name);

    float Length() const { return _length; }
    bool Loops() const { return _loops; }
    struct Call {
        float time;
        std::string method;
    };
    const std::vector<Call>& Calls() const { return _calls; }

    /// The objects and starting values of one playing.
    class Binding {
    public:
        Binding(std::shared_ptr<const Clip> clip, SceneObject& root);
        void Show(float time) const;

    private:
        friend class Clip;
        std::shared_ptr<const Clip> _clip;
        std::vector<Ref<SceneObject>> _targets;  ///< one a track
        std::vector<std::vector<float>> _starts;
    };

private:
    struct Key {
        float time;
        std::vector<float> value;
        Ease ease;
    };
    struct Track {
        std::string path, property;
        bool isRelative;
        std::vector<Key> keys;
    };

    float _length = 0;
    bool _loops = false;
    std::vector<Track> _tracks;
    std::vector<Call> _calls;
};

}  // namespace vantrel
