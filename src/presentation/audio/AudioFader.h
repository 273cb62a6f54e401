#pragma once
#include "engine/async/Routine.h"
#include "engine/sound/AudioSource.h"

namespace Game {

using namespace engine;

// Changes the volume of one source evenly, over seconds of the game's time. Its first step runs in the call that starts
// it. A fade gives up, and touches nothing any more, as soon as its source is stopped or begins anew.
struct AudioFader {
    enum class Clip { keep, remove };

    static Routine FadeOut(Ref<AudioSource> source, float fadeTime, Clip clip);       // then it stops
    static Routine FadeIn(Ref<AudioSource> source, float fadeTime, float endVolume);  // begins to play, from silence
    static Routine FadeDown(Ref<AudioSource> source, float fadeTime, float endVolume);
    static Routine FadeUp(Ref<AudioSource> source, float fadeTime, float endVolume);
};

}
