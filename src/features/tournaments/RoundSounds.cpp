/*
 * Switches the sound of a round between the hole, with a forest loop under the music, and the
 * scorecard, with music alone; without a SoundManager both functions do nothing.
 */
#include "features/tournaments/RoundSounds.h"

#include "presentation/audio/GameSoundManager.h"
#include "presentation/audio/SoundManager.h"

namespace Game {

static constexpr float roundSoundFade = 0.25f;  // seconds

void playSoundsOfHole() {
    auto* sounds = SoundManager::instance();
    if (!sounds) return;
    sounds->loopSfx(GameSoundManager::getClip(SoundClipTypes::music_forestLoop), roundSoundFade);
    sounds->playMusic(GameSoundManager::getMusicClip(SoundClipTypes::GP_MusicLoop), roundSoundFade);
}

void playSoundsOfCard() {
    auto* sounds = SoundManager::instance();
    if (!sounds) return;
    // The loop has to be stopped by itself, through its audio source, since playMusic is given
    // only the new music.
    if (auto* ambience = GameSoundManager::getSfxAudioSource(SoundClipTypes::music_forestLoop))
        sounds->stopLoopingSfx(ambience);
    sounds->playMusic(GameSoundManager::getMusicClip(SoundClipTypes::Golf_UI_Tournament_ScorecardMusicLoop),
                      roundSoundFade);
}

}
