#include "ui/widgets/QorButton.h"

namespace Game {

static const ComponentClass<QorButton> qorButtonClass("QorButton");

void QorButton::PointerEvents::describe(Fields<PointerEvents>& f) {
    f.event("onPointerClick", &PointerEvents::onPointerClick);
    f.event("onPointerDown", &PointerEvents::onPointerDown);
    f.event("onPointerUp", &PointerEvents::onPointerUp);
    f.event("onPointerExit", &PointerEvents::onPointerExit);
}
void QorButton::InteractableEvents::describe(Fields<InteractableEvents>& f) {
    f.event("onInteractableTrue", &InteractableEvents::onInteractableTrue);
    f.event("onInteractableFalse", &InteractableEvents::onInteractableFalse);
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

}
