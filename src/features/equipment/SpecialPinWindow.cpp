/*
 * Opens the window about a special pin and acts on the player's answer. The state of the running
 * mode is read once before opening; the answer then brings the second toggle event and, on a yes,
 * switches practice under an input lock.
 */
#include "features/equipment/SpecialPinWindow.h"

#include "features/equipment/GearChangeEvents.h"
#include "features/equipment/PinWindows.h"
#include "play/modes/GolfGameModeBaseDriver.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"

namespace Game {

ViewPromise openSpecialPinWindow(SpecialPin pin, int quantity) {
    auto* interface = UIManager::instance();
    auto* mode = GolfGameModeBaseDriver::running();
    // Running practice counts as canPractice too, so that it can be ended; without a mode both are
    // false.
    const bool isPractice = mode && mode->isPractice(), canPractice = isPractice || (mode && mode->canStartPractice());
    Promise<bool> chosen("the window about a special pin");
    auto view = openWindow(specialPinModal, {.onEnterPromise = chosen,
                                             .specialPinType = pin,
                                             .pinCount = quantity,
                                             .allowSelect = canPractice,
                                             .isPracticeEnabled = isPractice});
    eventBus().Publish(PracticePinToggleModelEvent(true));
    // The Ref is tested again because the mode may have ended while the window was open.
    // isPractice is the state at opening, so true asks for false.
    chosen.then(interface, [mode = Ref(mode), canPractice, isPractice](bool wasSelected) {
        eventBus().Publish(PracticePinToggleModelEvent(false));
        if (wasSelected && canPractice && mode && !GameModeManager::isReplayGameMode(mode.get()))
            lockedWhile("PRACTICE_TOGGLE_LOCK", mode->switchPractice(!isPractice)).catchError(tellFailure);
    });
    return view;
}

}
