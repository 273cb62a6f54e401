#pragma once
#include <functional>

#include "engine/animation/ClipPlayer.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/sound/AudioSource.h"

namespace Game {

using namespace engine;

// Plays the sounds that widgets ask for. The game puts its own into `world.part<SharedAudioPlayer>()`; without one
// widgets are silent.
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

// Plays a sound when a blueprint's state switches `play` on, or when an AudioStateManager asks for it. With several
// clips it plays a different one each time.
class AnimationAudioPlayer : public Component {
public:
    std::vector<SoundName> audioClips;
    bool loop = false;
    float fadeInTime = 0, fadeOutTime = 0;  // seconds
    bool doNotInterrupt = false;            // a sound that is playing plays to its end
    float customVolume = 1;
    bool play = false;

    void playClip();
    void fadeOut();

    void created() override;
    void update() override;
    static void describe(Fields<AnimationAudioPlayer>& f);

private:
    void shuffle();
    struct Playing {
        Ref<AudioSource> source;
        std::string clip;  // the source may be playing something else by now
    };
    std::vector<Playing> playing;
    std::vector<Ref<AudioSource>> stopping;
    std::string lastClipPlayed;
    std::size_t next = 0;
    bool lastPlay = false;
};

enum class PlayStates { mute, enter, exit, idle, press, release, refresh, toggle, custom1, custom2, custom3 };

// The sounds of a widget, one for each moment such as a press. Most moments name a sound of the game. A node with an
// AnimationAudioPlayer can do more, and fades out when another moment comes:
//     + AudioStateManager  pressSound=click exitSound=PopupSlideExit
class AudioStateManager : public Component {
public:
    PlayStates playState = PlayStates::mute;
    std::string enterSound, exitSound, idleSound, pressSound, releaseSound, refreshSound, toggleSound, custom1Sound,
        custom2Sound, custom3Sound;
    BlueprintRef enter, exit, idle, press, release, refresh, toggle, custom1, custom2, custom3;

    void PlayState(PlayStates newState);
    void PlayEnter() { PlayState(PlayStates::enter); }
    void PlayExit() { PlayState(PlayStates::exit); }
    void PlayIdle() { PlayState(PlayStates::idle); }
    void PlayPress() { PlayState(PlayStates::press); }
    void PlayRelease() { PlayState(PlayStates::release); }
    void PlayRefresh() { PlayState(PlayStates::refresh); }
    void PlayToggle() { PlayState(PlayStates::toggle); }
    void PlayCustom1() { PlayState(PlayStates::custom1); }
    void PlayCustom2() { PlayState(PlayStates::custom2); }
    void PlayCustom3() { PlayState(PlayStates::custom3); }

    void created() override;
    static void describe(Fields<AudioStateManager>& f);

private:
    struct Live {
        PlayStates state;
        Ref<AnimationAudioPlayer> player;
    };
    std::vector<Live> live;
};

// Plays the animation clips of a widget, one for each named moment, with their sounds.
class LegacyAnimationPlayer : public Component {
public:
    enum class StartState { StartOff, AutoOn, StartOn };
    StartState startBehavior = StartState::StartOff;
    Ref<ClipPlayer> animationComponent;
    ClipName off, on, press, refresh, release, toggle, turnOff, turnOn, aux1, aux2, aux3;
    Ref<AudioStateManager> audioStateManager;

    void PlayOff() { playMoment(off, PlayStates::mute); }
    void PlayOn() { playMoment(on, PlayStates::mute); }
    void PlayTurnOn() { playMoment(turnOn, PlayStates::enter); }
    void PlayTurnOff() { playMoment(turnOff, PlayStates::exit); }
    void PlayRefresh() { playMoment(refresh, PlayStates::refresh); }
    void PlayPress() { playMoment(press, PlayStates::press); }
    void PlayRelease() { playMoment(release, PlayStates::release); }
    void PlayToggleOn() { playMoment(toggle, PlayStates::toggle); }
    void PlayToggleOff() { playMoment(toggle, PlayStates::toggle, -1); }
    void PlayAux1() { playMoment(aux1, PlayStates::custom1); }
    void PlayAux2() { playMoment(aux2, PlayStates::custom2); }
    void PlayAux3() { playMoment(aux3, PlayStates::custom3); }

    void enabled() override;
    static void describe(Fields<LegacyAnimationPlayer>& f);

private:
    void playMoment(const ClipName& clip, PlayStates sound, float speed = 1);
};

}
