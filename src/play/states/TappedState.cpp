#include "play/states/TappedState.h"

namespace Game {

void TappedState::onEnterState() {
    GolfGameState::onEnterState();
    if (stateUI) stateUI->enterState(*this);
    inputDrag = node().add<InputDrag>();
    inputDrag->blockingUI = false;
    // What lies over the mode, such as a question, keeps its touches.
    inputDrag->conditionsDelegate = [this] {
        return !inputDrag->isOverUI() || (ownerNode() && inputDrag->isOverSceneNode(*ownerNode()));
    };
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
