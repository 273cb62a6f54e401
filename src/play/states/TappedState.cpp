#include "play/states/TappedState.h"

namespace Game {

void TappedState::onEnterState() {
    GolfGameState::onEnterState();
    if (ui) ui->enterState(*this);
    inputDrag = node().add<InputDrag>();
    inputDrag->blockingUI = false;
    inputDrag->onDragBeginEvent.subscribe(this, [this] {
        if (!isComplete()) onTouch();
    });
    inputDrag->onDragEndEvent.subscribe(this, [this] {
        if (!isComplete() && !inputDrag->wasTakenAway()) onPress();
    });
}

void TappedState::clearUp() {
    if (inputDrag) inputDrag->destroy();
    inputDrag = nullptr;
    leaveCamera();
}

void TappedState::onExitState() {
    stopReporting();
    if (ui) ui->exitState();
    clearUp();
    GolfGameState::onExitState();
}

void TappedState::onCancelState() {
    stopReporting();
    if (ui) ui->exitState();
    cancelCamera();
    clearUp();
    GolfGameState::onCancelState();
}

void TappedState::unload() {
    clearUp();
    if (ui) ui->node().destroy();
}

}
