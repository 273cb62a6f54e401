/*
 * Joins the engine's Slider with the shared press feedback and adds a value tween with its own
 * settings and events. Set a target first, then call TweenValue; SetValue takes effect at once
 * instead. Both work on the one valueTween, so starting either ends what the other had running.
 */
#pragma once
#include "engine/interface/Button.h"
#include "ui/widgets/QorPress.h"

namespace Game {

// The engine's slider with a press that can be felt, and a value that moves by itself.
class QorSlider : public Slider, public QorPress {
public:
    struct ValueTweenSettings {
        float targetValue = 1, tweenDuration = 1;
        Curve tweenCurve = Curve::linear();
        Event<> onValueTweenStart, onValueTweenComplete, onValueHitMax;
        static void describe(Fields<ValueTweenSettings>& f);
    } valueTweenSettings;
    struct PointerEvents {
        Event<> onPointerDown, onPointerUp, onPointerExit;
        static void describe(Fields<PointerEvents>& f);
    } pointerEvents;

    void SetValue(float newValue);  // ends a running tween
    // Only stores the target; nothing moves until TweenValue is called.
    void SetSliderTargetValue(float value) { valueTweenSettings.targetValue = value; }
    void TweenValue();
    void FireOnValueHitMax() { valueTweenSettings.onValueHitMax(); }
    void SetInteractable(bool isOpen);
    void SetInteractableTrue() { SetInteractable(true); }
    void SetInteractableFalse() { SetInteractable(false); }
    void DEBUG_SetTo0() { SetValue(0); }
    void DEBUG_SetTo50() { SetValue(most / 2); }
    // SetValue does not report the maximum by itself, so the event is fired separately, after the
    // value is set.
    void DEBUG_SetTo100() { SetValue(most), FireOnValueHitMax(); }

    void pointerDown(PointerEvent& event) override;
    void pointerUp(PointerEvent& event) override;
    void pointerLeft(PointerEvent& event) override;
    void disabled() override;
    static void describe(Fields<QorSlider>& f);

private:
    Tween valueTween;
};

}
