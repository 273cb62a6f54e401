#pragma once
#include "engine/interface/Button.h"
#include "ui/widgets/QorPress.h"

namespace Game {

// The engine's button with sounds, more events and a press that can be felt.
class QorButton : public Button, public QorPress {
public:
    struct PointerEvents {
        Event<PointerEvent> onPointerClick, onPointerDown, onPointerUp, onPointerExit;
        static void describe(Fields<PointerEvents>& f);
    } pointerEvents;
    struct InteractableEvents {
        Event<> onInteractableTrue, onInteractableFalse;
        static void describe(Fields<InteractableEvents>& f);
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

}
