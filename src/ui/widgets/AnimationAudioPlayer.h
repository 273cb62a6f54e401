#pragma once
#include "ui/widgets/IAudioPlayer.h"

namespace Game {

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

}
