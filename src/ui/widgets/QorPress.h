#pragma once
#include "engine/interface/Group.h"
#include "engine/interface/PointerEvent.h"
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

}
