#include "ui/widgets/QorControls.h"

#include "engine/tween/MotionSetting.h"
#include "engine/world/World.h"

namespace Game {

const ComponentClass<QorButton> qorButtonClass("QorButton");
const ComponentClass<QorToggle> qorToggleClass("QorToggle");
const ComponentClass<QorSlider> qorSliderClass("QorSlider");

void QorControlOptions::describe(Fields<QorControlOptions>& f) {
    f.optional("tweenOnPress", &QorControlOptions::tweenOnPress);
    f.optional("uiMaterialSwitcher", &QorControlOptions::uiMaterialSwitcher);
    f.optional("audioStateManager", &QorControlOptions::audioStateManager);
    f.optional("optionalTweenTarget", &QorControlOptions::optionalTweenTarget);
    f.optional("pointerLocationVisual", &QorControlOptions::pointerLocationVisual);
    f.optional("disableOnClick", &QorControlOptions::disableOnClick);
}

Node& QorPress::target(Component& control) const {
    return options.optionalTweenTarget ? *options.optionalTweenTarget : control.node();
}

void QorPress::shrink(Component& control, const PointerEvent& event) {
    if (options.tweenOnPress && !control.world().part<MotionSetting>().isReduced()) {
        pressTween.kill();
        target(control).setLocalScale(pressedScale);
        isShrunk = true;
    }
    sound(PlayStates::press);
    if (options.pointerLocationVisual) options.pointerLocationVisual->setPosition(Vec3(event.point, 0));
}

void QorPress::springBack(Component& control) {
    if (!std::exchange(isShrunk, false)) return;
    pressTween.kill();
    Node& shrunk = target(control);
    pressTween = tween(&shrunk, shrunk.localScale(), Vec3(1), Seconds(releaseTweenDuration),
                       [&shrunk](const Vec3& scale) { shrunk.setLocalScale(scale); })
                     .ease(Ease::outQuint)
                     .onRealTime();
}

void QorPress::standUp(Component& control) {
    if (!isShrunk && !pressTween.isActive()) return;
    pressTween.kill();
    isShrunk = false;
    target(control).setLocalScale(Vec3(1));
}

void QorPress::sound(PlayStates moment) const {
    if (options.audioStateManager) options.audioStateManager->PlayState(moment);
}
void QorPress::grey(bool isGrey) const {
    if (options.uiMaterialSwitcher) options.uiMaterialSwitcher->SwitchMaterial(isGrey);
}

void QorPress::takeTouches(Component& control, bool areTaken) {
    if (!canvasGroup) canvasGroup = control.node().getOrAdd<CanvasGroup>();
    canvasGroup->blocksRaycasts = areTaken;
}

void QorButton::PointerEvents::describe(Fields<PointerEvents>& f) {
    f.event("onPointerClick", &PointerEvents::onPointerClick);
    f.event("onPointerDown", &PointerEvents::onPointerDown);
    f.event("onPointerUp", &PointerEvents::onPointerUp);
    f.event("onPointerExit", &PointerEvents::onPointerExit);
}
void QorButton::describe(Fields<QorButton>& f) {
    f.inherit<Button>();
    f.optional("pointerEvents", &QorButton::pointerEvents);
    f.optional("interactableEvents", &QorButton::interactableEvents);
    describePress(f);
    f.method("SetBlocksRaycasts", &QorButton::SetBlocksRaycasts);
}

void QorButton::SetInteractable(bool isOpen) {
    setInteractable(isOpen);
    grey(!isOpen);
    SetBlocksRaycasts(isOpen);
    (isOpen ? interactableEvents.onInteractableTrue : interactableEvents.onInteractableFalse)();
}

void QorButton::pointerDown(PointerEvent& event) {
    if (!canBePressed()) return;
    shrink(*this, event);
    pointerEvents.onPointerDown(event);
    Button::pointerDown(event);
}
void QorButton::pointerUp(PointerEvent& event) {
    springBack(*this);
    if (canBePressed()) pointerEvents.onPointerUp(event);
    Button::pointerUp(event);  // also when it was closed meanwhile, or it would stay pressed
}
void QorButton::pointerLeft(PointerEvent& event) {
    standUp(*this);
    if (canBePressed()) pointerEvents.onPointerExit(event);
    Button::pointerLeft(event);
}
void QorButton::pointerClicked(PointerEvent& event) {
    if (event.button != 0 || !canBePressed() || isWorking()) return;
    sound(PlayStates::release);
    pointerEvents.onPointerClick(event);
    onClick();
}
void QorButton::disabled() {
    standUp(*this);
    Button::disabled();
}

void QorToggle::PointerEvents::describe(Fields<PointerEvents>& f) {
    f.event("onPointerClick", &PointerEvents::onPointerClick);
    f.event("onPointerDown", &PointerEvents::onPointerDown);
    f.event("onPointerUp", &PointerEvents::onPointerUp);
    f.event("onPointerExit", &PointerEvents::onPointerExit);
}
void QorToggle::IsOnEvents::describe(Fields<IsOnEvents>& f) {
    f.event("onIsOnTrue", &IsOnEvents::onIsOnTrue);
    f.event("onIsOnFalse", &IsOnEvents::onIsOnFalse);
    f.event("onPointerClickIsOnTrue", &IsOnEvents::onPointerClickIsOnTrue);
    f.event("onPointerClickIsOnFalse", &IsOnEvents::onPointerClickIsOnFalse);
}
void QorToggle::describe(Fields<QorToggle>& f) {
    f.inherit<Toggle>();
    f.optional("pointerEvents", &QorToggle::pointerEvents);
    f.optional("isOnEvents", &QorToggle::isOnEvents);
    describePress(f);
    f.method("SetIsOnWithoutNotify", &QorToggle::SetIsOnWithoutNotify);
    f.method("SetIsOnToOffWithoutNotification", &QorToggle::SetIsOnToOffWithoutNotification);
}

void QorToggle::enabled() {
    announce(Tell::Silently);
    Toggle::enabled();
}
void QorToggle::started() {
    onValueChanged.subscribe(this, [this](bool) { announce(Tell::WithSound); });
    announce(Tell::WithSound);
}
void QorToggle::announce(Tell tell) {
    if (std::exchange(toggled, isOn()) == isOn()) return;
    if (tell == Tell::WithSound) sound(PlayStates::toggle);
    (toggled ? isOnEvents.onIsOnTrue : isOnEvents.onIsOnFalse)();
}
void QorToggle::SetIsOnToOffWithoutNotification() {
    toggled = false;
    setOnSilently(false);
}
void QorToggle::SetInteractable(bool isOpen) {
    setInteractable(isOpen);
    grey(!isOpen);
}

void QorToggle::pointerDown(PointerEvent& event) {
    if (!canBePressed()) return;
    shrink(*this, event);
    pointerEvents.onPointerDown();
    Toggle::pointerDown(event);
}
void QorToggle::pointerUp(PointerEvent& event) {
    springBack(*this);
    if (canBePressed()) pointerEvents.onPointerUp();
    Toggle::pointerUp(event);
}
void QorToggle::pointerLeft(PointerEvent& event) {
    standUp(*this);
    if (canBePressed()) pointerEvents.onPointerExit();
    Toggle::pointerLeft(event);
}
void QorToggle::pointerClicked(PointerEvent& event) {
    if (!canBePressed()) return;
    grey(options.disableOnClick);
    sound(PlayStates::release);
    if (options.disableOnClick) takeTouches(*this, false);
    pointerEvents.onPointerClick();
    Toggle::pointerClicked(event);
    (isOn() ? isOnEvents.onPointerClickIsOnTrue : isOnEvents.onPointerClickIsOnFalse)();
}
void QorToggle::disabled() {
    standUp(*this);
    Toggle::disabled();
}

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
    const float to = valueTweenSettings.targetValue;
    valueTween =
        tween(this, value(), to, Seconds(valueTweenSettings.tweenDuration), [this](float now) { setValue(now); })
            .ease(valueTweenSettings.tweenCurve)
            .onStart([this] { valueTweenSettings.onValueTweenStart(); })
            .onComplete([this, to] {
                valueTweenSettings.onValueTweenComplete();
                if (to >= most) FireOnValueHitMax();
            });
}

void QorSlider::SetInteractable(bool isOpen) {
    setInteractable(isOpen);
    grey(!isOpen);
    takeTouches(*this, isOpen);
}

void QorSlider::pointerDown(PointerEvent& event) {
    Slider::pointerDown(event);
    if (!canBePressed()) return;
    shrink(*this, event);
    pointerEvents.onPointerDown();
}
void QorSlider::pointerUp(PointerEvent& event) {
    Slider::pointerUp(event);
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
