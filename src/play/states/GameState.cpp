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
    replay = false;
    setEnabled(false);
    stopReporting();
}

void GameState::onCancelState() {
    cancelled = true;
    stopReporting();
}

}
