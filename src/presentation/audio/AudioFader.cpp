#include "presentation/audio/AudioFader.h"

#include "engine/world/World.h"

namespace Game {

static bool isStillValid(const Ref<AudioSource>& source, int plays) {
    return source && source->isPlaying() && source->plays() == plays;
}

static float step(const AudioSource& source, float perSecond) { return perSecond * source.world().time.delta; }

Routine AudioFader::FadeOut(Ref<AudioSource> source, float fadeTime, Clip clip) {
    const int plays = source->plays();
    const float perSecond = source->volume() / fadeTime;
    while (isStillValid(source, plays) && source->volume() > 0) {
        source->setVolume(std::max(source->volume() - step(*source, perSecond), 0.0f));
        co_await nextFrame();
    }
    if (!isStillValid(source, plays)) co_return;
    source->stop();
    if (clip == Clip::remove) source->setClip(nullptr);
}

Routine AudioFader::FadeIn(Ref<AudioSource> source, float fadeTime, float endVolume) {
    source->setVolume(0);
    source->play();
    const int plays = source->plays();
    while (isStillValid(source, plays) && source->volume() < endVolume) {
        source->setVolume(std::min(source->volume() + step(*source, endVolume / fadeTime), endVolume));
        co_await nextFrame();
    }
}

Routine AudioFader::FadeDown(Ref<AudioSource> source, float fadeTime, float endVolume) {
    const int plays = source->plays();
    const float perSecond = (source->volume() - endVolume) / fadeTime;
    while (isStillValid(source, plays) && source->volume() > endVolume) {
        source->setVolume(source->volume() - step(*source, perSecond));
        co_await nextFrame();
    }
}

Routine AudioFader::FadeUp(Ref<AudioSource> source, float fadeTime, float endVolume) {
    const int plays = source->plays();
    const float perSecond = (endVolume - source->volume()) / fadeTime;
    while (isStillValid(source, plays) && source->volume() < endVolume) {
        source->setVolume(source->volume() + step(*source, perSecond));
        co_await nextFrame();
    }
}

}
