/*
 * Waits for a press anywhere and passes it to the derived state's onPress. The input component is
 * made on entering, and exit, cancel and unload each remove it through stopListening.
 */
#include "modes/tutorial/TappedState.h"

#include "presentation/audio/GameSoundManager.h"

namespace Game {

void TappedState::onEnterState() {
    GolfGameState::onEnterState();
    if (ui) ui->enterState(*this);
    inputDrag = node().add<InputDrag>();
    inputDrag->blockingUI = false;
    inputDrag->onDragEndEvent.subscribe(this, [this] {
        // A drag that something else has taken over is no tap, and once the state is complete,
        // further taps do nothing.
        if (isComplete() || inputDrag->wasTakenAway()) return;
        GameSoundManager::play(SoundClipTypes::click);
        onPress();
    });
}

void TappedState::stopListening() {
    if (inputDrag) inputDrag->destroy();
    // Cleared so that a later call, such as unload after an exit, finds nothing to destroy.
    inputDrag = nullptr;
}

void TappedState::onExitState() {
    stopReporting();
    if (ui) ui->exitState();
    stopListening();
    GolfGameState::onExitState();
}

void TappedState::onCancelState() {
    stopReporting();
    if (ui) ui->exitState();
    cancelCamera();
    stopListening();
    GolfGameState::onCancelState();
}

void TappedState::unload() {
    stopListening();
    leaveCamera();
    if (ui) ui->node().destroy();
}

}
