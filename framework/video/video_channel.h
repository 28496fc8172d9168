#pragma once

#include <memory>
#include <string>

#include "engine/base/event.h"
#include "engine/base/listener.h"
#include "engine/base/ref.h"

namespace vantrel {

class AudioSource;
class SoundService;
class VideoPlayer;
struct BeginVideoPlayData;

/// One video that plays, from when it is asked for until the `VideoPlayService` closes the channel. Meanwhile
/// the game's music is silent, unless the video is paused or stopped.
class VideoChannel : public Tracked, public Listener, public std::enable_shared_from_this<VideoChannel> {
public:
    /// The data must have an image and a root.
    VideoChannel(const BeginVideoPlayData& data, SoundService& sound);
    ~VideoChannel() override { Dispose(); }
    /// Ends the video. A listener may do so; the channel itself stays until all listeners have been told.
    void Dispose();

    const std::string ChannelUniqueId;
    Event<VideoChannel*, const std::string&> OnError;
    Event<VideoChannel*> OnLoopPointReached;  ///< it is over; `Play` begins anew

    float Volume() const;
    void SetVolume(float volume);

    void Play();
    void Pause();
    void Resume();
    void Stop();
    /// Goes on from this share of its length.
    void Rewind(float factor);
    /// Lets the video stand still while nobody can see the game.
    void SetHidden(bool isHidden);

private:
    void MuteMusic(bool isMuted);

    SoundService& _soundService;
    const std::shared_ptr<AudioSource> _audio;
    Ref<VideoPlayer> _video;  ///< ends with the object that it plays on
};

}  // namespace vantrel
