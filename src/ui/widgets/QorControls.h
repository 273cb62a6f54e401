#pragma once
#include "engine/interface/Button.h"
#include "engine/interface/Group.h"
#include "ui/widgets/AudioStateManager.h"
#include "ui/widgets/UIMaterialSwitcher.h"

namespace Game {

// Settings that every control has.
struct QorControlOptions {
    bool tweenOnPress = true;  // shrinks at once when it is pressed, and springs back
    Ref<UIMaterialSwitcher> uiMaterialSwitcher;
    Ref<AudioStateManager> audioStateManager;
    Ref<Node> optionalTweenTarget;    // shrinks instead of the whole control
    Ref<Node> pointerLocationVisual;  // moves to the finger
    bool disableOnClick = false;      // for a toggle: it can only be clicked once
    static void describe(Fields<QorControlOptions>& f);
};

// The part that the button, the toggle and the slider share: sounds and a press that can be felt. The controls of the kit
// are built on them. Their looks already show the press, so they set `tweenOnPress=false`.
class QorPress {
public:
    QorControlOptions options;
    Ref<CanvasGroup> canvasGroup;  // lets touches through while the control is closed; its own when none is named
    Vec3 pressedScale{0.95f, 0.95f, 1};
    float releaseTweenDuration = 0.5f;  // seconds

protected:
    // What blueprints may set and call on each of the three.
    template <class Control>
    static void describePress(Fields<Control>& f) {
        f.optional("options", &Control::options);
        f.optional("canvasGroup", &Control::canvasGroup);
        f.optional("pressedScale", &Control::pressedScale);
        f.optional("releaseTweenDuration", &Control::releaseTweenDuration);
        f.method("SetInteractable", &Control::SetInteractable);
        f.method("SetInteractableTrue", &Control::SetInteractableTrue);
        f.method("SetInteractableFalse", &Control::SetInteractableFalse);
    }

    void shrink(Component& control, const PointerEvent& event);
    void springBack(Component& control);
    void standUp(Component& control);  // at once, because the finger has left it or it is switched off
    void sound(PlayStates moment) const;
    void grey(bool isGrey) const;
    void takeTouches(Component& control, bool areTaken);

private:
    Node& target(Component& control) const;
    Tween pressTween;
    bool isShrunk = false;
};

// The engine's button with sounds, more events and a press that can be felt.
class QorButton : public Button, public QorPress {
public:
    struct PointerEvents {
        Event<PointerEvent> onPointerClick, onPointerDown, onPointerUp, onPointerExit;
        static void describe(Fields<PointerEvents>& f);
    } pointerEvents;
    struct InteractableEvents {
        Event<> onInteractableTrue, onInteractableFalse;
        static void describe(auto& f) {
            f.event("onInteractableTrue", &InteractableEvents::onInteractableTrue);
            f.event("onInteractableFalse", &InteractableEvents::onInteractableFalse);
        }
    } interactableEvents;

    void SetInteractable(bool isOpen);  // also changes its look; a closed control lets touches through
    void SetInteractableTrue() { SetInteractable(true); }
    void SetInteractableFalse() { SetInteractable(false); }
    void SetBlocksRaycasts(bool blocks) { takeTouches(*this, blocks); }

    void pointerDown(PointerEvent& event) override;
    void pointerUp(PointerEvent& event) override;
    void pointerLeft(PointerEvent& event) override;
    void pointerClicked(PointerEvent& event) override;
    void disabled() override;
    static void describe(Fields<QorButton>& f);
};

// The engine's toggle with sounds, more events and a press that can be felt.
class QorToggle : public Toggle, public QorPress {
public:
    struct PointerEvents {
        Event<> onPointerClick, onPointerDown, onPointerUp, onPointerExit;
        static void describe(Fields<PointerEvents>& f);
    } pointerEvents;
    struct IsOnEvents {
        Event<> onIsOnTrue, onIsOnFalse;  // fired whoever changes the toggle
        Event<> onPointerClickIsOnTrue, onPointerClickIsOnFalse;
        static void describe(Fields<IsOnEvents>& f);
    } isOnEvents;

    void SetInteractable(bool isOpen);
    void SetInteractableTrue() { SetInteractable(true); }
    void SetInteractableFalse() { SetInteractable(false); }
    void SetIsOnWithoutNotify(bool isOn) { setOnSilently(isOn); }
    void SetIsOnToOffWithoutNotification();

    void pointerDown(PointerEvent& event) override;
    void pointerUp(PointerEvent& event) override;
    void pointerLeft(PointerEvent& event) override;
    void pointerClicked(PointerEvent& event) override;
    void enabled() override;
    void started() override;
    void disabled() override;
    static void describe(Fields<QorToggle>& f);

private:
    enum class Tell { Silently, WithSound };
    void announce(Tell tell);
    bool toggled = false;  // the state that was last reported
};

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
    void SetSliderTargetValue(float value) { valueTweenSettings.targetValue = value; }
    void TweenValue();
    void FireOnValueHitMax() { valueTweenSettings.onValueHitMax(); }
    void SetInteractable(bool isOpen);
    void SetInteractableTrue() { SetInteractable(true); }
    void SetInteractableFalse() { SetInteractable(false); }
    void DEBUG_SetTo0() { SetValue(0); }
    void DEBUG_SetTo50() { SetValue(most / 2); }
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
