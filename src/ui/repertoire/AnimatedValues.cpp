/*
 * Each component here compares animated numbers with what it last saw or wrote and passes on only
 * a difference, so values at rest cause no layout or text work. Sizes are factors multiplied into
 * a LayoutElement, letter effects become a Label's outline and shadow, and a flag starts or fades
 * a sound. For layout and sound, created() takes the starting factors and the volume that later
 * steps rely on.
 */
#include "ui/repertoire/AnimatedValues.h"

#include "engine/random/Random.h"

namespace Game {

const ComponentClass<AnimateLayoutElement> animateLayoutElementClass("AnimateLayoutElement");
const ComponentClass<AnimateTypesetValues> animateTypesetValuesClass("AnimateTypesetValues");
const ComponentClass<AudioSourcePlayer> audioSourcePlayerClass("AudioSourcePlayer");

void AnimateLayoutElement::describe(Fields<AnimateLayoutElement>& f) {
    f("minWidthAnimation", &AnimateLayoutElement::minWidthAnimation);
    f("minHeightAnimation", &AnimateLayoutElement::minHeightAnimation);
    f("preferredWidthAnimation", &AnimateLayoutElement::preferredWidthAnimation);
    f("preferredHeightAnimation", &AnimateLayoutElement::preferredHeightAnimation);
    f("minWidth", &AnimateLayoutElement::minWidth);
    f("minHeight", &AnimateLayoutElement::minHeight);
    f("preferredWidth", &AnimateLayoutElement::preferredWidth);
    f("preferredHeight", &AnimateLayoutElement::preferredHeight);
}
void AnimateLayoutElement::created() {
    layoutElement = node().get<LayoutElement>();
    // The factors at the start count as already applied, so the element keeps its own sizes until
    // one of them changes.
    last = {minWidthAnimation, minHeightAnimation, preferredWidthAnimation, preferredHeightAnimation};
}
void AnimateLayoutElement::update() {
    if (!layoutElement) return;
    const Vec4 now(minWidthAnimation, minHeightAnimation, preferredWidthAnimation, preferredHeightAnimation);
    const Vec4 base(minWidth, minHeight, preferredWidth, preferredHeight);
    float* sizes[] = {&layoutElement->minWidth, &layoutElement->minHeight, &layoutElement->preferredWidth,
                      &layoutElement->preferredHeight};
    bool hasChanged = false;
    for (int i = 0; i < 4; ++i) {
        constexpr float nothing = 1e-6f;
        // A skipped value leaves last as it was, so a slow drift adds up until it passes the
        // threshold instead of being lost.
        if (std::abs(last[i] - now[i]) <= nothing) continue;
        // A minHeight of 40 with a factor of 0.5 gives 20, and a factor within the threshold of
        // zero gives exactly 0. A new base size alone is not noticed: it takes effect when its
        // factor next changes.
        last[i] = now[i];
        *sizes[i] = std::abs(now[i]) <= nothing ? 0 : base[i] * now[i];
        hasChanged = true;
    }
    if (hasChanged) layoutElement->changed();
}

void AnimateTypesetValues::describe(Fields<AnimateTypesetValues>& f) {
    f.optional("text", &AnimateTypesetValues::text);
    f("faceColor", &AnimateTypesetValues::faceColor);
    f("faceDilate", &AnimateTypesetValues::faceDilate);
    f("outlineColor", &AnimateTypesetValues::outlineColor);
    f("outlineThickness", &AnimateTypesetValues::outlineThickness);
    f("underlayColor", &AnimateTypesetValues::underlayColor);
    f("underlayOffsetX", &AnimateTypesetValues::underlayOffsetX);
    f("underlayOffsetY", &AnimateTypesetValues::underlayOffsetY);
    f("underlayDilate", &AnimateTypesetValues::underlayDilate);
}
void AnimateTypesetValues::apply() {
    if (!text) return;
    const Vec2 offset(underlayOffsetX, underlayOffsetY);
    // Without spread or offset the shadow would lie right behind the letters, so it is made
    // transparent whatever underlayColor says.
    const bool hasShadow = underlayDilate > 0 || offset != Vec2(0);
    const Color shadow = hasShadow ? underlayColor : Color(0, 0, 0, 0);
    // With faceDilate 2 and no outline, the letters get an edge of 2 in faceColor. With an outline
    // of 1, the edge is 1 in outlineColor and faceDilate has no effect.
    const bool isGrown = faceDilate > 0 && outlineThickness <= 0;  // an edge of their own colour does it
    const float edge = isGrown ? faceDilate : outlineThickness;
    const Color edgeColor = isGrown ? faceColor : outlineColor;
    // This runs every frame, so an unchanged label must not be marked as changed. Each value set
    // below has to be compared here too, or a change to it alone would be missed.
    const bool isSame = text->color() == faceColor && text->outlineColor == edgeColor && text->outline == edge &&
                        text->shadowColor == shadow && text->shadowOffset == offset &&
                        text->shadowBlur == underlayDilate;
    if (isSame) return;
    text->setColor(faceColor);
    text->outlineColor = edgeColor, text->outline = edge;
    text->shadowColor = shadow, text->shadowOffset = offset, text->shadowBlur = underlayDilate;
    text->changed();
}

void AudioSourcePlayer::describe(Fields<AudioSourcePlayer>& f) {
    f("play", &AudioSourcePlayer::play);
    f.optional("audioSource", &AudioSourcePlayer::audioSource);
    f("audioClips", &AudioSourcePlayer::audioClips);
    f("fadeInTime", &AudioSourcePlayer::fadeInTime);
    f("fadeOutTime", &AudioSourcePlayer::fadeOutTime);
}
void AudioSourcePlayer::created() {
    if (!audioSource) return;
    // Read before the source is silenced, or the level kept for playing would be 0.
    defaultLevel = audioSource->volume();
    audioSource->setVolume(0);
}
void AudioSourcePlayer::update() {
    // Acts only when play flips, so holding it true does not start the clip again. Without a
    // source lastPlay stays as it was, and the flip is caught once there is one.
    if (audioSource && std::exchange(lastPlay, play) != play) play ? PlaySource() : FadeOut();
}
void AudioSourcePlayer::PlaySource() {
    std::vector<std::string> others;
    // With clips a, b and c, and b played last, a and c are left to choose from.
    for (auto& clip : audioClips)
        if (clip.path != lastClip) others.push_back(clip.path);
    // A list of fewer than two clips leaves the source's own clip in place.
    if (audioClips.size() > 1) {  // if all are the same clip, takes that one
        lastClip = others.empty() ? audioClips.front().path
                                  : others[std::size_t(world().part<Random>().between(0, int(others.size())))];
        audioSource->setClip(AudioClip::load(world(), lastClip));
    }
    IAudioPlayer* player = world().part<SharedAudioPlayer>().player;
    if (player && audioSource->clip()) player->playSfx(audioSource->clip(), fadeInTime, defaultLevel, false);
}
void AudioSourcePlayer::FadeOut() {
    // play may have become true again during the fade, and then the source must not be stopped.
    audioSource->fadeTo(0, Seconds(fadeOutTime)).onComplete([this] {
        if (!play && audioSource) audioSource->stop(), audioSource->setVolume(0);
    });
}

}
