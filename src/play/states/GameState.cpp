#include "play/states/GameState.h"

namespace Game {

std::string GameState::text() const {
    const ComponentInfo* known = findComponentClass(typeid(*this));
    return known ? known->name : "GameState";
}

void GameState::setup() {
    if (loadCalled) return;
    internal_load();
    load();
    loadCalled = true;
}

void GameState::raiseDoneEvent() {
    if (std::exchange(raiseDoneAllowed, false)) events().done(*this);
}

void GameState::onEnterState() {
    ++entryNumber;
    raiseDoneAllowed = true;
    setup();
    setEnabled(true);
    cancelled = false;
}

void GameState::onExitState() {
    stopReporting();
    shutDown(Leaving::Exited);
    replay = false;
    setEnabled(false);
}
void GameState::onCancelState() {
    stopReporting();
    shutDown(Leaving::Cancelled);
    cancelled = true;
}

}
