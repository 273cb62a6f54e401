#pragma once
#include "presentation/audio/GameSoundManager.h"

namespace Game {

// Ticks as long as an amount is counted, and never longer than this lives.
class CountingSound {
public:
    ~CountingSound() { stop(); }
    void start() {
        stop();
        auto* sounds = GameSoundManager::instance();
        const auto clip = GameSoundManager::getClip(SoundClipTypes::UI_BagCashCoinsRollup);
        if (sounds && clip) source = sounds->loopSfx(clip);
    }
    void stop() {
        auto* sounds = GameSoundManager::instance();
        if (AudioSource* playing = std::exchange(source, {}).get(); playing && sounds) sounds->stopLoopingSfx(playing);
    }

private:
    Ref<AudioSource> source;
};

}
