/*
 * Turns touches into presses and clicks, and gives buttons their colours. In PressEffectButton,
 * letting go inside the button runs processPress(), which fires onPress, then springs back and
 * fires onRelease; the click comes after that. LockButtonOnPress listens to both press and click
 * and switches the button off at the first of them, so PressEffectButton has to fire the click
 * itself when the press has locked it.
 */
#include "ui/repertoire/ButtonKinds.h"

#include "engine/tween/MotionSetting.h"
#include "engine/world/World.h"

namespace Game {

const ComponentClass<PressEffectButton> pressEffectButtonClass("PressEffectButton");
const ComponentClass<LockButtonOnPress> lockButtonOnPressClass("LockButtonOnPress");
const ComponentClass<SingleTouchButton> singleTouchButtonClass("SingleTouchButton");
const ComponentClass<GameButtonController> gameButtonControllerClass("GameButtonController");
const ComponentClass<TabButton> tabButtonClass("TabButton");
const ComponentClass<LoadViewTabButton> loadViewTabButtonClass("LoadViewTabButton");
constexpr float pressedScale = 0.95f;
constexpr Seconds springTime = 0.25s;

void PressEffectButton::describe(Fields<PressEffectButton>& f) {
    f.inherit<QorButton>();
    f.event("onDown", &PressEffectButton::onDown);
    f.event("onRelease", &PressEffectButton::onRelease);
    f.event("onPress", &PressEffectButton::onPress);
    f.optional("targetGraphic", &PressEffectButton::targetGraphic);
    f.optional("animationEnabled", &PressEffectButton::animationEnabled);
    f.optional("isImmediate", &PressEffectButton::isImmediate);
}

void PressEffectButton::created() {
    QorButton::created();
    // The resting scale is read once, here. Touches return the node to it, so a scale set later
    // does not last.
    defaultScale = node().localScale();
}

void PressEffectButton::pointerDown(PointerEvent& event) {
    node().setLocalScale(defaultScale);
    if (event.button != 0) return;
    // onDown needs a button that can be pressed, but QorButton gets the event either way.
    if (canBePressed()) onDown();
    QorButton::pointerDown(event);
}

void PressEffectButton::pointerUp(PointerEvent& event) {
    node().setLocalScale(defaultScale);
    // The finger must let go inside the element's own rectangle, so sliding off the button calls
    // the press off.
    bool isPress =
        !event.isDragging && event.button == 0 && element().rect().contains(Vec2(node().toLocal(Vec3(event.point, 0))));
    QorButton::pointerUp(event);  // also after a drag, or it would stay pressed
    if (!isPress) return;
    // Asked before processPress(), because its handlers may lock the button, and canBePressed()
    // would then no longer tell whether a click was due.
    bool hasClick = canBePressed() && !isWorking() && event.over && event.over->isInside(node());
    Ref<PressEffectButton> self(this);
    processPress();
    // The click comes after the press. If the press has locked the button, the click would be lost, so it is fired
    // here.
    if (hasClick && self && !canBePressed()) onClick();
}

void PressEffectButton::processPress() {
    // A handler of onPress may destroy the button, so self is checked before members are used
    // again.
    Ref<PressEffectButton> self(this);
    onPress(this);
    if (!self) return;
    // Two springs at once would both write the scale.
    currentTween.kill();
    if (!animationEnabled || world().part<MotionSetting>().isReduced()) return onRelease();
    Node& target = targetGraphic ? targetGraphic->node() : node();
    // A button resting at scale 1 jumps to 0.95 and eases back to 1 in a quarter of a second.
    target.setLocalScale(defaultScale * pressedScale);
    currentTween = tween(&target, defaultScale * pressedScale, defaultScale, springTime,
                         [&target](const Vec3& scale) { target.setLocalScale(scale); })
                       .ease(Ease::inOutCubic)
                       .onRealTime();
    // Fires while the spring still runs, and returns so that onRelease does not fire again at its
    // end.
    if (isImmediate) return onRelease();
    currentTween.onComplete([self] {
        if (self) self->onRelease();
    });
}

void LockButtonOnPress::created() {
    button = node().get<Button>();
    if (!button) return;
    button->onClick.subscribe(this, [this] { setEnabled(false); });
    // onPress comes before the click, so this kind of button is locked one step earlier than
    // others.
    if (auto* pressed = dynamic_cast<PressEffectButton*>(button.get()))
        pressed->onPress.subscribe(this, [this](auto*) { setEnabled(false); });
}

void LockButtonOnPress::setEnabled(bool isEnabled) {
    if (!button) return;
    button->setEnabled(isEnabled);
    button->setInteractable(isEnabled);
}

void SingleTouchButton::pointerClicked(PointerEvent& event) {
    // The first click sets the flag and passes; further ones are dropped until lateUpdate() clears
    // it.
    if (!std::exchange(hasBeenCalled, true)) QorButton::pointerClicked(event);
}

static Color colorOf(ButtonColor color) {
    using Button = GameButtonController;
    // Must keep the order of ButtonColor, whose value is the index: REMATCH is 3 and takes the
    // fourth entry. A value past the end makes at() throw.
    static constexpr std::array colors = {Button::confirmationColor, Button::negativeColor,  Button::disabledColor,
                                          Button::rematchColor,      Button::facebookColor,  Button::whiteColor,
                                          Button::specialColor,      Button::secondaryColor, Button::tertiaryColor};
    return colors.at(std::size_t(color));
}

void GameButtonController::describe(Fields<GameButtonController>& f) {
    f.optional("buttonColor", &GameButtonController::buttonColor);
    f.optional("displayOutline", &GameButtonController::displayOutline);
    f.optional("disabled", &GameButtonController::isDisabled);
    f.optional("bodyImage", &GameButtonController::bodyImage);
    f.optional("outline", &GameButtonController::outline);
}

void GameButtonController::SetColorAndOutline() {
    if (outline) outline->node().setActive(displayOutline);
    if (bodyImage) bodyImage->setColor(colorOf(buttonColor));
    // update() compares these two, so it stays idle until one of them changes again.
    currentColor = buttonColor;
    currentlyDisabled = isDisabled;
}

void GameButtonController::update() {
    if (isDisabled != currentlyDisabled || buttonColor != currentColor) SetColorAndOutline();
}

}
