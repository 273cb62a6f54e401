/*
 * Moves a volume a little in each frame, as a routine. Both directions fix their rate once at the
 * start and then step by the frame's time until the end volume is reached. FadeOut waits for
 * FadeDown and then stops the source; FadeIn silences and starts it before FadeUp.
 */
#include "presentation/audio/AudioFader.h"

#include "engine/world/World.h"

namespace Game {

static bool isStillValid(const Ref<AudioSource>& source, int plays) {
    return source && source->isPlaying() && source->plays() == plays;
}

// What the volume changes in this frame.
static float step(const AudioSource& source, float perSecond) { return perSecond * source.world().time.delta; }

Routine AudioFader::FadeOut(Ref<AudioSource> source, float fadeTime, Clip clip) {
    const int plays = source->plays();
    Routine fade = FadeDown(source, fadeTime, 0);
    co_await fade;
    // FadeDown also returns early when the source was stopped or restarted, and a new play must
    // not be stopped here.
    if (!isStillValid(source, plays)) co_return;
    source->stop();
    if (clip == Clip::remove) source->setClip(nullptr);
}

Routine AudioFader::FadeIn(Ref<AudioSource> source, float fadeTime, float endVolume) {
    source->setVolume(0);
    // Must precede FadeUp, which notes the play count and ends at once on a silent source.
    source->play();
    return FadeUp(source, fadeTime, endVolume);
}

Routine AudioFader::FadeDown(Ref<AudioSource> source, float fadeTime, float endVolume) {
    const int plays = source->plays();
    // From 0.8 to 0.2 in 2 seconds makes 0.3 a second.
    const float perSecond = (source->volume() - endVolume) / fadeTime;
    while (isStillValid(source, plays) && source->volume() > endVolume) {
        source->setVolume(std::max(source->volume() - step(*source, perSecond), endVolume));
        co_await nextFrame();
    }
}

Routine AudioFader::FadeUp(Ref<AudioSource> source, float fadeTime, float endVolume) {
    const int plays = source->plays();
    const float perSecond = (endVolume - source->volume()) / fadeTime;
    while (isStillValid(source, plays) && source->volume() < endVolume) {
        source->setVolume(std::min(source->volume() + step(*source, perSecond), endVolume));
        co_await nextFrame();
    }
}

}
