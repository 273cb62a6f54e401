/*
 * Runs a slider whose value can be set at once or moved by a tween, and which shrinks under the
 * finger. Pointer handlers pass the event to the engine's Slider first, then drive the shared
 * press feedback and their own events. SetValue, TweenValue and disabled all kill valueTween, so
 * an earlier tween does not compete with a newer request.
 */
#include "ui/widgets/QorSlider.h"

namespace Game {

static const ComponentClass<QorSlider> qorSliderClass("QorSlider");

void QorSlider::ValueTweenSettings::describe(Fields<ValueTweenSettings>& f) {
    f.optional("targetValue", &ValueTweenSettings::targetValue);
    f.optional("tweenDuration", &ValueTweenSettings::tweenDuration);
    f.optional("tweenCurve", &ValueTweenSettings::tweenCurve);
    f.event("onValueTweenStart", &ValueTweenSettings::onValueTweenStart);
    f.event("onValueTweenComplete", &ValueTweenSettings::onValueTweenComplete);
    f.event("onValueHitMax", &ValueTweenSettings::onValueHitMax);
}
void QorSlider::PointerEvents::describe(Fields<PointerEvents>& f) {
    f.event("onPointerDown", &PointerEvents::onPointerDown);
    f.event("onPointerUp", &PointerEvents::onPointerUp);
    f.event("onPointerExit", &PointerEvents::onPointerExit);
}
void QorSlider::describe(Fields<QorSlider>& f) {
    f.inherit<Slider>();
    f.optional("valueTweenSettings", &QorSlider::valueTweenSettings);
    f.optional("pointerEvents", &QorSlider::pointerEvents);
    describePress(f);
    f.method("SetValue", &QorSlider::SetValue);
    f.method("SetSliderTargetValue", &QorSlider::SetSliderTargetValue);
    f.method("TweenValue", &QorSlider::TweenValue);
    f.method("FireOnValueHitMax", &QorSlider::FireOnValueHitMax);
    f.method("DEBUG_SetTo0", &QorSlider::DEBUG_SetTo0);
    f.method("DEBUG_SetTo50", &QorSlider::DEBUG_SetTo50);
    f.method("DEBUG_SetTo100", &QorSlider::DEBUG_SetTo100);
}

void QorSlider::SetValue(float newValue) {
    valueTween.kill();
    setValue(newValue);
}

void QorSlider::TweenValue() {
    valueTween.kill();
    // The target is copied, so calling SetSliderTargetValue during the tween affects only the next
    // one.
    const float to = valueTweenSettings.targetValue;
    // Each step calls the engine's setValue, because SetValue would kill the very tween that is
    // running.
    valueTween =
        tween(this, value(), to, Seconds(valueTweenSettings.tweenDuration), [this](float now) { setValue(now); })
            .ease(valueTweenSettings.tweenCurve)
            .onStart([this] { valueTweenSettings.onValueTweenStart(); })
            .onComplete([this, to] {
                valueTweenSettings.onValueTweenComplete();
                // The target is compared, not the value reached: with most at 1, a target of 1
                // fires the event after completion, and 0.8 does not.
                if (to >= most) FireOnValueHitMax();
            });
}

void QorSlider::SetInteractable(bool isOpen) {
    setInteractable(isOpen);
    grey(!isOpen);
    // A closed slider stops blocking raycasts, and opening it restores this.
    takeTouches(*this, isOpen);
}

void QorSlider::pointerDown(PointerEvent& event) {
    Slider::pointerDown(event);
    // Checked after the base call, so a slider that cannot be pressed neither shrinks nor reports
    // the press.
    if (!canBePressed()) return;
    shrink(*this, event);
    pointerEvents.onPointerDown();
}
void QorSlider::pointerUp(PointerEvent& event) {
    Slider::pointerUp(event);
    // Runs before the check, so a slider closed during the press still regains its size.
    springBack(*this);
    if (canBePressed()) pointerEvents.onPointerUp();
}
void QorSlider::pointerLeft(PointerEvent& event) {
    Slider::pointerLeft(event);
    standUp(*this);
    if (canBePressed()) pointerEvents.onPointerExit();
}
void QorSlider::disabled() {
    standUp(*this);
    valueTween.kill();
    Slider::disabled();
}

}
