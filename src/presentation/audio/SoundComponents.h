#pragma once
#include "core/services/SceneBehaviourSingleton.h"
#include "engine/sound/AudioSource.h"
#include "ui/theme/SoundClipTypes.h"
#include "ui/views/UIScreen.h"
#include "ui/widgets/AudioStateManager.h"

// Components that give screens, buttons, clips and places in the world their sounds. Blueprints alone set them up.
namespace Game {

// Lets the animated widgets play through the sound manager.
class AnimationAudioPlayerSoundManagerAdapter : public SceneBehaviourSingleton<AnimationAudioPlayerSoundManagerAdapter>,
                                                public IAudioPlayer {
public:
    Ref<AudioSource> playSfx(const std::shared_ptr<const AudioClip>& clip, float fadeInTime, float volume,
                             bool loop) override;
    void stopSfx(AudioSource& playing, bool isLooping, float fadeOutTime, std::function<void()> onStopped) override;
    void created() override;
    void destroyed() override;
};

// Stands beside a source with a place in the world. Each time that this begins, it is as loud as the effects' switch
// says.
class SpacialAudioSourceController : public Component {
public:
    Ref<AudioSource> audioSource;  // that of the same node, unless another is named
    float baseVolume = 1;
    void enabled() override;
    static void describe(auto& f) {
        f.optional("audioSource", &SpacialAudioSourceController::audioSource);
        f.optional("baseVolume", &SpacialAudioSourceController::baseVolume);
    }
};

// Lets the source beside it sound as strong as the wind that moves leaves and flags.
class WindSound : public Component {
public:
    void started() override { source = node().get<AudioSource>(); }
    void update() override;

private:
    Ref<AudioSource> source;
    float strength = 0;
};

// The sounds with which the screen beside it comes and goes.
class PlayScreenEventAudio : public Component {
public:
    SoundClipTypes enterSound = SoundClipTypes::none, exitSound = SoundClipTypes::none;
    void created() override;
    static void describe(auto& f) {
        f.optional("enterSound", &PlayScreenEventAudio::enterSound);
        f.optional("exitSound", &PlayScreenEventAudio::exitSound);
    }

private:
    Ref<UIScreen> screen;
};

// The music of the screen beside it; it goes on until another one asks for another.
class ScreenMusic : public Component {
public:
    SoundClipTypes clipType = SoundClipTypes::music;
    void started() override { play(clipType); }
    static void play(SoundClipTypes clipType);
    static void describe(auto& f) { f.optional("clipType", &ScreenMusic::clipType); }
};

}
