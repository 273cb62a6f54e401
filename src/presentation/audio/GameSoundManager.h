#pragma once
#include "presentation/audio/SoundManager.h"
#include "ui/theme/SoundClipTypes.h"

namespace Game {

class SoundManagerAssets;

// The menu's music; a bundle may bring another one.
class ThemedMusic : public Component {
public:
    SoundName menuMusic;
    static void describe(auto& f) { f("menuMusic", &ThemedMusic::menuMusic); }
};

// The sound manager of the game: knows a sound for each clip type and the player who is signed in.
//     GameSoundManager::play(SoundClipTypes::GP_Go);
//     SoundManager::instance()->playMusic(GameSoundManager::getMusicClip(SoundClipTypes::music), 0.25f);
class GameSoundManager : public SoundManager {
public:
    BlueprintRef soundManagerAssetTemplate;

    static GameSoundManager* instance();  // or none
    // None for a type without a sound, and without a manager.
    static Clip getClip(SoundClipTypes type);
    static Clip getMusicClip(SoundClipTypes type);  // `music` is that of the menu
    static AudioSource* getSfxAudioSource(SoundClipTypes type);
    using SoundManager::getSfxAudioSource;

    static void play(SoundClipTypes type, float volume = 1);                  // once; silent without a manager
    void delayedPlaySfx(SoundClipTypes type, float baseVolume, float delay);  // seconds of real time
    float getSfxVolume() const { return isSfxOn() ? 1 : 0; }

    void created() override;
    void destroyed() override;
    static void describe(Fields<GameSoundManager>& f);

private:
    void answerWidgets();

    Ref<SoundManagerAssets> soundManagerAssets;
    Ref<ThemedMusic> themedMusic;
};

}
