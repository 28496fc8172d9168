#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/base/math.h"
#include "engine/records/value.h"

namespace vantrel {

/// A drawing that moves through a video. Places are in the video's own units, from its upper left corner.
struct VideoLayer {
    std::string art;  ///< below content/art, without ".svg"
    Vec2 at;          ///< its middle in the first picture
    Vec2 size;        ///< as it was drawn without one
    float alpha = 1;
    Vec2 drift;                ///< what it moves in a second
    Vec2 sway;                 ///< how far it swings, sideways and in height
    float swayTime = 4;        ///< seconds for one swing
    float turn = 0, spin = 0;  ///< degrees at the start, and in each second
    int count = 1;             ///< several are spread over the video, and come in again where they have left

    static constexpr FieldNote fieldNotes[] = {{"turn", AnyNumber}, {"spin", AnyNumber}};
};
BOOST_DESCRIBE_STRUCT(VideoLayer, (), (art, at, size, alpha, drift, sway, swayTime, turn, spin, count))

/// A short video, written down: layers from back to front, and a score as its sound.
struct DrawnVideo {
    Vec2i size{640, 360};
    float length = 4;  ///< seconds
    int framesPerSecond = 25;
    std::vector<VideoLayer> layers;
    Value sound;
};
BOOST_DESCRIBE_STRUCT(DrawnVideo, (), (size, length, framesPerSecond, layers, sound))

/// The encoded video. `readArt` gives the text of a drawing. Throws with a sentence when something is broken.
std::string RenderVideo(const DrawnVideo& video,
                        const std::function<std::string(const std::string& art)>& readArt);

}  // namespace vantrel
