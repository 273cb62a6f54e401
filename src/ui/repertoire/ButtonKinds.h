#pragma once
#include "engine/math/Palette.h"
#include "ui/views/UIView.h"
#include "ui/widgets/QorControls.h"

namespace Game {

// A button that shrinks a little and springs back when the finger lets go.
class PressEffectButton : public QorButton {
public:
    PressEffectButton() { options.tweenOnPress = false; }
    Event<> onDown;
    Event<> onRelease;                  // after a press, when it has sprung back, or at once with reduced motion
    Event<PressEffectButton*> onPress;  // fired for every press, even if the button is locked
    Ref<Element> targetGraphic;         // the part that shrinks; the whole button when none is named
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

// Locks the button beside it after its first press, so that nothing is sent twice. Its owner unlocks it.
class LockButtonOnPress : public Component {
public:
    void setEnabled(bool isEnabled);  // sets whether the button can be pressed
    void created() override;
    static void describe(auto& f) { f.method("setEnabled", &LockButtonOnPress::setEnabled); }

private:
    Ref<Button> button;
};

// A button for which two fingers in one frame count as one click.
class SingleTouchButton : public QorButton {
public:
    void pointerClicked(PointerEvent& event) override;
    void lateUpdate() override { hasBeenCalled = false; }
    static void describe(Fields<SingleTouchButton>& f) { f.inherit<QorButton>(); }

private:
    bool hasBeenCalled = false;
};

enum class ButtonColor { CONFIRMATION, NEGATIVE, DISABLED, REMATCH, FACEBOOK, WHITE, SPECIAL, SECONDARY, TERTIARY };

// Gives a button's body one of the standard colours.
class GameButtonController : public Component {
public:
    static constexpr Color confirmationColor = Palette::mown, negativeColor = Palette::hazard,
                           disabledColor = Palette::stone, rematchColor = Palette::sky, facebookColor = Palette::turf,
                           whiteColor = Palette::paper, specialColor = Palette::heather, secondaryColor = Palette::pine,
                           tertiaryColor = Palette::moss;

    ButtonColor buttonColor = ButtonColor::CONFIRMATION;
    bool displayOutline = false;
    bool isDisabled = false;  // then it looks like ButtonColor::DISABLED
    Ref<Graphic> bodyImage, outline;

    void SetColorAndOutline();

    void created() override { SetColorAndOutline(); }
    void enabled() override { SetColorAndOutline(); }
    void update() override;
    static void describe(Fields<GameButtonController>& f);

private:
    ButtonColor currentColor = ButtonColor::CONFIRMATION;
    bool currentlyDisabled = false;
};

// Names the view that a tab opens. The owner of the tabs shows the view.
class TabButton : public Component {
public:
    Ref<UIView> viewToLoad;
    static void describe(auto& f) { f("viewToLoad", &TabButton::viewToLoad); }
};

// Names a view that is only made when its tab is chosen.
class LoadViewTabButton : public Component {
public:
    BlueprintRef viewToLoad;
    static void describe(auto& f) { f("viewToLoad", &LoadViewTabButton::viewToLoad); }
};

}
