#pragma once
#include <functional>

#include "engine/sound/AudioSource.h"

namespace Game {

using namespace engine;

// Plays the sounds that widgets ask for. The sound manager puts itself into `world.part<SharedAudioPlayer>()`; without
// it widgets are silent.
class IAudioPlayer {
public:
    virtual ~IAudioPlayer() = default;
    // None if the sound cannot be heard now. Times are in seconds.
    virtual Ref<AudioSource> playSfx(const std::shared_ptr<const AudioClip>& clip, float fadeInTime, float volume,
                                     bool loop) = 0;
    virtual void stopSfx(AudioSource& playing, bool isLooping, float fadeOutTime, std::function<void()> onStopped) = 0;
};

struct SharedAudioPlayer {
    IAudioPlayer* player = nullptr;  // must be removed by whoever sets it
};

}
