#pragma once
#include <functional>
#include <memory>

#include "engine/world/World.h"

namespace engine {
struct AudioClip;
class AudioSource;
}

namespace Game {

// Through whom widgets play clips that they bring themselves. Seconds; volumes 0 to 1.
struct IAudioPlayer {
    virtual ~IAudioPlayer() = default;
    // The source that plays it, or none when it cannot be heard.
    virtual engine::AudioSource* playSfx(std::shared_ptr<const engine::AudioClip> audioClip, float fadeInTime,
                                         float volume, bool loop) = 0;
    virtual void stopSfx(engine::AudioSource* playingAudioSource, bool isLooping, float fadeOutTime,
                         std::function<void()> onStoppedCB) = 0;
};

// A part of the world: whoever can play puts itself here.
struct AudioPlayers {
    engine::Ref<IAudioPlayer> audioPlayer;
};

}
