#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/ref.h"

namespace vantrel {

class ISampleReader;

/// A sound or a piece of music, kept as it was encoded (Ogg Vorbis). The mixer decodes it when it is first
/// played: a short one at once and for good, a long one piece by piece.
class AudioClip : public Tracked {
public:
    /// `encoded` is Ogg Vorbis. A sound that is heard only once had better be `isStreamed`, however short it
    /// is.
    AudioClip(std::string name, std::string encoded, bool isStreamed = false);
    /// A sound that comes while it is heard, and has no end of its own.
    AudioClip(std::string name, std::shared_ptr<ISampleReader> live);

    const std::string& Name() const { return _name; }
    /// The length in seconds; 0 for a broken clip, which is silent.
    float Length() const { return _length; }
    int Channels() const { return _channels; }
    int SampleRate() const { return _sampleRate; }
    const std::string& Encoded() const { return _encoded; }
    bool IsStreamed() const { return _isStreamed; }

    std::shared_ptr<ISampleReader> Open() const;
    /// All samples, interleaved.
    std::vector<int16_t> Decode() const;

private:
    const std::string _name, _encoded;
    const std::shared_ptr<ISampleReader> _live;
    float _length = 0;
    int _channels = 1, _sampleRate = 44100;
    bool _isStreamed;
};

}  // namespace vantrel
