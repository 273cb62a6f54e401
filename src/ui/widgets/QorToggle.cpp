/*
 * Reports a toggle's changes with events and sounds, on top of the shared press feedback. The
 * toggled field holds the last reported state, and announce compares it with isOn(), so a repeated
 * notification of the same state is dropped. Clicks have separate events, fired from
 * pointerClicked whether or not announce had anything to report.
 */
#include "ui/widgets/QorToggle.h"

namespace Game {

static const ComponentClass<QorToggle> qorToggleClass("QorToggle");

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
    // Silently leaves out only the sound; a changed state still fires its event.
    announce(Tell::Silently);
    Toggle::enabled();
}
void QorToggle::started() {
    // Subscribing comes before the announcement below, which catches a state that changed since
    // enabled ran.
    onValueChanged.subscribe(this, [this](bool) { announce(Tell::WithSound); });
    announce(Tell::WithSound);
}
void QorToggle::announce(Tell tell) {
    // The exchange stores the new state before any event fires, so a handler that causes another
    // announcement is compared with the new state. For example, toggled false and isOn() true
    // continues once, and the next call returns here.
    if (std::exchange(toggled, isOn()) == isOn()) return;
    if (tell == Tell::WithSound) sound(PlayStates::toggle);
    (toggled ? isOnEvents.onIsOnTrue : isOnEvents.onIsOnFalse)();
}
void QorToggle::SetIsOnToOffWithoutNotification() {
    // Recording the off state as already reported keeps a later announce from firing onIsOnFalse
    // for it.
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
    // Without disableOnClick this passes false, so a click also takes any grey look away.
    grey(options.disableOnClick);
    sound(PlayStates::release);
    if (options.disableOnClick) takeTouches(*this, false);
    pointerEvents.onPointerClick();
    // The base call comes before isOn() is read below, so the last event matches the state after
    // the click has been handled.
    Toggle::pointerClicked(event);
    (isOn() ? isOnEvents.onPointerClickIsOnTrue : isOnEvents.onPointerClickIsOnFalse)();
}
void QorToggle::disabled() {
    standUp(*this);
    Toggle::disabled();
}

}
