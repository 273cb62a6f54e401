#pragma once
#include "ui/widgets/QorControls.h"

namespace Game {

// A button that shrinks a little when it is let go and springs back.
class PressEffectButton : public QorButton {
public:
    PressEffectButton() { options.tweenOnPress = false; }
    Event<> onDown;
    Event<> onRelease;                  // after a press: when the spring is back, or at once
    Event<PressEffectButton*> onPress;  // every press, also of a button that is locked
    Ref<Element> targetGraphic;         // what shrinks; the whole button when none is named
    bool animationEnabled = true;
    bool isImmediate = false;

    void pointerDown(PointerEvent& event) override;
    void pointerUp(PointerEvent& event) override;
    void created() override;
    void destroyed() override { currentTween.kill(); }
    static void describe(Fields<PressEffectButton>& f);

private:
    void processPress();
    Vec3 defaultScale{1};
    Tween currentTween;
};

// Locks the button beside it with its first press, against sending something twice. Its owner unlocks it.
class LockButtonOnPress : public Component {
public:
    void setEnabled(bool isEnabled);  // of the button
    void created() override;
    static void describe(Fields<LockButtonOnPress>& f);

private:
    Ref<Button> button;
};

// Two fingers in one frame count once.
class SingleTouchButton : public QorButton {
public:
    void pointerClicked(PointerEvent& event) override;
    void lateUpdate() override { hasBeenCalled = false; }
    static void describe(Fields<SingleTouchButton>& f) { f.inherit<QorButton>(); }

private:
    bool hasBeenCalled = false;
};
}
