#pragma once
#include "presentation/audio/GameSoundManager.h"

namespace Game {

// Ticks as long as an amount is counted or faces pass by, and never longer than this lives.
class CountingSound {
public:
    ~CountingSound() { stop(); }
    void start(SoundClipTypes type = SoundClipTypes::UI_BagCashCoinsRollup) {
        stop();
        auto* sounds = GameSoundManager::instance();
        const auto clip = GameSoundManager::getClip(type);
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
