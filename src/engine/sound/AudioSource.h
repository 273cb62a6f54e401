#pragma once
#include "engine/files/Content.h"
#include "engine/sound/SoundDevice.h"
#include "engine/tween/Tween.h"
#include "engine/world/Component.h"

namespace engine {

// The name of a sound, as blueprints write it: below "sounds/", without ending.
using SoundName = PathOf<AudioClip>;

// Plays one clip at a time, on real time. Stops when it is disabled.
class AudioSource : public Component {
public:
    std::shared_ptr<const AudioClip> clip() const { return playing; }
    void setClip(std::shared_ptr<const AudioClip> clip);  // stops what is playing
    SoundName clipName() const { return {playing ? playing->name : std::string()}; }
    void setClipName(SoundName name);

    float volume() const { return settings.volume; }
    void setVolume(float volume);
    float pitch() const { return settings.pitch; }
    void setPitch(float pitch);
    bool isLooping() const { return settings.isLooping; }
    void setLooping(bool isLooping);
    int priority = 0;  // when more sounds than there are voices: the higher is heard

    // Heard from its node: as loud as it is up to `near` feet from the main camera, not at all from `far` on, and from
    // the side where it stands. Without `far` it is heard everywhere.
    float near = 0, far = 0;

    void play();  // from the beginning
    void stop();
    bool isPlaying() const { return isOn; }
    int plays() const { return playCount; }     // how often it began: tells one playing from the next
    double position() const { return passed; }  // seconds within the clip

    // Moves the volume there; a fade that runs already ends where it is.
    Tween fadeTo(float volume, Seconds duration);

    void update() override;
    void enabled() override;
    void disabled() override { stop(); }
    static void describe(Fields<AudioSource>& f);

private:
    void changed();
    SoundDevice::Settings heard() const;

    std::shared_ptr<const AudioClip> playing;
    SoundDevice::Settings settings;
    SoundDevice::Voice voice = -1;
    Tween fade;
    double passed = 0;
    int playCount = 0;
    bool isOn = false, playsWhenEnabled = false;
    bool isWaiting = false;  // for a clip that is still being read
};

}
