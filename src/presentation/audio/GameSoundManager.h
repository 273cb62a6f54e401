#pragma once
#include <map>
#include <vector>

#include "presentation/audio/SoundManager.h"
#include "ui/theme/SoundClipTypes.h"

namespace Game {

using namespace engine;

// Which sound stands for each type. Short ones are read beside the frames after the start, so that none holds up the
// frame in which it is first heard.
class SoundManagerAssets : public Component {
public:
    using Clip = std::shared_ptr<const AudioClip>;
    struct Entry {
        std::vector<SoundName> clip;        // takes of it
        std::vector<SoundName> poor;        // for a stroke that missed the middle of the club; may be none
        std::vector<SoundClipTypes> types;  // alike ones share it
        static void describe(auto& f) {
            f("clip", &Entry::clip), f.optional("poor", &Entry::poor), f("types", &Entry::types);
        }
    };
    std::vector<Entry> clips;
    std::vector<SoundName> sfx_cheers, sfx_antiCheers;

    // Returns the first of several takes, or none. For a cheer or a groan, each call moves on to the next one.
    Clip getClip(SoundClipTypes type);

    // Plays one of its takes, a little higher or lower and softer each time: the same row of them in each game.
    enum class Stroke { Clean, Poor };
    void play(SoundManager& manager, SoundClipTypes type, float volume, Stroke stroke = Stroke::Clean);
    // The source that plays a take of this sound now, or else one that has played it; or none.
    AudioSource* sourceOf(const SoundManager& manager, SoundClipTypes type);
    static SoundManagerAssets* current();  // or none

    static void describe(auto& f) {
        f("clips", &SoundManagerAssets::clips);
        f("sfx_cheers", &SoundManagerAssets::sfx_cheers);
        f("sfx_antiCheers", &SoundManagerAssets::sfx_antiCheers);
    }

private:
    void created() override;
    void started() override { startRoutine(readAll()); }
    Routine readAll();
    Clip read(const SoundName& name);
    Clip next(const std::vector<SoundName>& sounds, std::size_t& index);

    std::map<SoundClipTypes, std::size_t> places;  // in `clips`
    std::map<std::size_t, std::uint64_t> uses;     // of each place
    std::map<std::string, Clip> kept;
    std::size_t cheerSoundIndex = 0, antiCheerSoundIndex = 0;
};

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
