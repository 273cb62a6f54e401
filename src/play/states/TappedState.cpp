#include "play/states/TappedState.h"

namespace Game {

void TappedState::onEnterState() {
    GolfGameState::onEnterState();
    if (stateUI) stateUI->enterState(*this);
    inputDrag = node().add<InputDrag>();
    inputDrag->blockingUI = false;
    inputDrag->onDragBeginEvent.subscribe(this, [this] {
        if (!isComplete()) onTouch();
    });
    inputDrag->onDragEndEvent.subscribe(this, [this] {
        if (!isComplete() && !inputDrag->wasTakenAway()) onPress();
    });
}

void TappedState::shutDown(Leaving how) {
    GolfGameState::shutDown(how);
    if (inputDrag) inputDrag->destroy();
    inputDrag = nullptr;
}

}
