#pragma once
#include <functional>
#include <optional>

#include "core/services/SceneBehaviourSingleton.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/sound/AudioSource.h"

namespace Game {

enum class SfxVolumeState { Normal, Ducked, Muted };

// Plays everything that the game lets the player hear: one piece of music, ten effects at a time, and loops. Keeps the
// switches for music and effects of each player on this device. No request fails: without a clip, or with all sources
// taken, nothing is heard and the answer is none. Times are seconds, volumes 0 to 1.
class SoundManager : public SceneBehaviourSingleton<SoundManager> {
public:
    using Clip = std::shared_ptr<const AudioClip>;
    using Callback = std::function<void()>;
    static constexpr auto KEY_MUSIC_SETTING = "musicSetting", KEY_SFX_SETTING = "sfxSetting";
    static constexpr float musicOnVolumeLevel = 0.3f, sfxOnVolumeLevel = 1;
    static constexpr int sfxSourceCount = 10;

    BlueprintRef sfxSourceTemplate, musicSourceTemplate;
    float sfxOnVolumeLevelWhenDucked = 0.2f, loopingSfxOnVolumeLevelWhenDucked = 0.05f, sfxOnVolumeLevelWhenMuted = 0;

    // --- the player's switches
    void setUserId(const std::string& id);
    bool isMusicOn() const { return isOn(KEY_MUSIC_SETTING); }
    bool isSfxOn() const { return isOn(KEY_SFX_SETTING); }
    void setMusicState(bool isOn);
    void setSfxState(bool isOn);
    void resetUserSettings();
    std::string getPlayerPrefUserKey(const std::string& name) const;

    // --- music: the last request counts
    void playMusic(Clip clip, float fadeTime = 0);  // what is playing goes first
    void stopMusic(float fadeTime = 0);
    void muteMusic();  // for the moment; the switch stays on
    void restoreMutedMusic();
    const AudioSource* getMusicSource() const { return musicSource.get(); }

    // --- effects. A returned source may be used until its sound has ended: after that it plays something else.
    AudioSource* playSfx(Clip clip, float fadeTime = 0, float baseVolume = 1);
    // A clip loops once at a time. `source`: the caller's own, such as one with a place in the world.
    AudioSource* loopSfx(Clip clip, float fadeTime = 0, float baseVolume = 1, AudioSource* source = nullptr);
    void stopSfx(AudioSource* source, float fadeTime = 0, Callback callback = nullptr);
    // `letFinish`: it plays to the end of its clip.
    void stopLoopingSfx(AudioSource* source, float fadeTime = 0, bool letFinish = false, Callback callback = nullptr);
    void stopAllLoopingSfx(float fadeTime = 0);
    AudioSource* getSfxAudioSource(const Clip& clip) const;  // that holds it, or none
    bool isPlaying(const Clip& clip) const;

    // After either state all effects play at full volume again, whatever they began with.
    void duckSfx();
    void restoreDuckedSfx();
    void muteSFX();
    void restoreMutedSFX();
    float getSfxVolumeBasedOnState() const;

    void created() override;
    static void describe(auto& f) {
        f.optional("sfxSourceTemplate", &SoundManager::sfxSourceTemplate);
        f.optional("musicSourceTemplate", &SoundManager::musicSourceTemplate);
        f.optional("sfxOnVolumeLevelWhenMuted", &SoundManager::sfxOnVolumeLevelWhenMuted);
    }

private:
    struct Loop {
        Ref<AudioSource> source;
        int plays = 0;  // of the source: which playing it is
    };
    enum class Way { in, out };
    struct Fade {
        Ref<AudioSource> source;
        RoutineId routine = 0;
        Way way = Way::in;
    };
    bool isOn(const char* setting) const;
    void store(const char* setting, bool isOn);
    void applyPreferences();
    Ref<AudioSource> makeSource(const BlueprintRef& blueprint);

    float musicVolume() const { return isMusicOn() && !isMusicTemporarilyMuted ? musicOnVolumeLevel : 0; }
    void applyMusicVolume();
    void startMusic(Clip clip, float fadeTime);
    void cancelMusicChange();
    Routine startMusicLater(Clip clip, float fadeTime);
    Routine bringMusicBack(float fadeTime);

    AudioSource* freeSource();
    void startFade(AudioSource& source, Way way, const std::function<Routine()>& fade);
    void setVolume(AudioSource& source, float volume);
    void setPooledVolume(float volume);
    void setAllVolumes(float volume);
    Routine fadeAway(Ref<AudioSource> source, float fadeTime, Callback callback);
    Routine finishPass(Ref<AudioSource> source, Callback callback);
    void forgetLoop(const AudioSource* source, int plays);

    std::optional<std::string> userId;
    std::vector<Ref<AudioSource>> sfxSources;
    std::vector<Loop> loopingSfxSources;
    std::vector<Fade> fades;
    SfxVolumeState sfxVolumeState = SfxVolumeState::Normal;

    Ref<AudioSource> musicSource;
    Clip nextMusic;  // while what was playing goes
    RoutineId musicFadeIn = 0, musicFadeOut = 0, musicSwitch = 0;
    bool isMusicTemporarilyMuted = false;
};

}
