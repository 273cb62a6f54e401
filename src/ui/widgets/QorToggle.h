#pragma once
#include "engine/interface/Button.h"
#include "ui/widgets/QorPress.h"

namespace Game {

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

}
