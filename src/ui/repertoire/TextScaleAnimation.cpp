/*
 * Drives a text's scale from one endless linear tween whose value is the time within a round.
 * started() chooses the element and starts that tween, unless motion is reduced, and show() turns
 * each value into a scale. The tween is kept in a member so that destroyed() can end it, as its
 * callback uses this component.
 */
#include "ui/repertoire/TextScaleAnimation.h"

#include "engine/random/Random.h"
#include "engine/tween/MotionSetting.h"
#include "engine/world/World.h"

namespace Game {

namespace {
const ComponentClass<TextScaleAnimation> textScaleAnimationClass("TextScaleAnimation");
constexpr float roundTime = 2, latestStart = 0.5f;  // seconds
}

void TextScaleAnimation::describe(Fields<TextScaleAnimation>& f) {
    f.optional("scaleText", &TextScaleAnimation::scaleText);
    f.optional("textScaleMin", &TextScaleAnimation::textScaleMin);
    f.optional("textScaleMax", &TextScaleAnimation::textScaleMax);
    f.optional("scaleTimeMin", &TextScaleAnimation::scaleTimeMin);
    f.optional("scaleTimeMax", &TextScaleAnimation::scaleTimeMax);
}

void TextScaleAnimation::started() {
    if (!scaleText) scaleText = Element::on(node());
    if (world().part<MotionSetting>().isReduced()) return;
    readySequence = tween(this, 0.0f, roundTime, Seconds(roundTime), [this](float seconds) { show(seconds); })
                        .ease(Ease::linear)
                        .loops(-1)
                        .delay(Seconds(world().part<Random>().between(0.0f, latestStart)))
                        .onRealTime();
}

// In the second half of the round the text goes to the other size; then all begins anew.
void TextScaleAnimation::show(float seconds) {
    if (!scaleText) return;
    float out = eased(Ease::outCubic, std::clamp(seconds / scaleTimeMin, 0.0f, 1.0f));
    float back = eased(Ease::outCubic, std::clamp((seconds - roundTime / 2) / scaleTimeMax, 0.0f, 1.0f));
    // With the default values the scale reaches 1.2 at 0.5 s, holds until 1 s and is back at 1 by
    // 1.5 s, where it rests until the round ends.
    float scale = seconds >= roundTime ? 1 : mix(mix(1.0f, textScaleMin, out), textScaleMax, back);
    scaleText->node().setLocalScale(Vec3(scale));
}

}
