/*
 * Runs the life of a state and the switching between states. The manager exits the present state,
 * stores the new one and enters it; an entry loads the state if needed, gives it a new number and
 * allows one done event. An exit or a cancel withdraws that permission before it shuts anything
 * down. A state that raises done while it is being entered can therefore cause the next switch
 * from within this one.
 */
#include "play/states/GameState.h"

#include "core/CrashManager.h"

namespace Game {

std::string GameState::text() const {
    const ComponentInfo* known = findComponentClass(typeid(*this));
    return known ? known->name : "GameState";
}

void GameState::setup() {
    if (loadCalled) return;
    // Runs before load, which may already use what is set here, such as the golfer and the
    // managers of a golf state.
    internal_load();
    load();
    loadCalled = true;
}

void GameState::raiseDoneEvent() {
    // The permission is cleared before the event goes out, so listeners already see the state as
    // complete and a nested call does nothing.
    if (std::exchange(raiseDoneAllowed, false)) events().done(*this);
}

void GameState::onEnterState() {
    // Counted up first, so work left from the previous entry no longer passes isCurrentEntry.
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
    // A cancel does not disable the state; this flag is what makes isCurrentEntry false from now
    // on.
    cancelled = true;
}

static const ComponentClass<GameStateManager> gameStateManagerClass("GameStateManager");

static void leaveSwitchBreadcrumb(const GameState* from, const GameState& to) {
    auto flag = [](bool isSet) { return isSet ? "1" : "0"; };
    CrashManager::Parameters parameters;
    parameters["fromState"] = from ? from->text() : "";
    parameters["toState"] = to.text();
    parameters["fromEnabled"] = flag(from && from->isEnabled());
    parameters["toEnabled"] = flag(to.isEnabled());
    parameters["fromComplete"] = flag(from && from->isComplete());
    parameters["toComplete"] = flag(to.isComplete());
    parameters["fromCancelled"] = flag(from && from->cancelled);
    parameters["toCancelled"] = flag(to.cancelled);
    parameters["fromReplay"] = flag(from && from->replay);
    parameters["toReplay"] = flag(to.replay);
    CrashManager::leaveBreadcrumb("SetGameState", CrashManager::CrashLogType::State, parameters);
}

void GameStateManager::setGameState(GameState& newState) {
    // Written before the exit, so the flags show the old state as it was when the switch was asked
    // for.
    leaveSwitchBreadcrumb(currentGameState.get(), newState);
    GameState::events().stateChanged(currentGameState.get(), newState);
    exitCurrentGameState();
    // Stored before the entry, because entering may switch states again and a later assignment
    // would overwrite that result.
    currentGameState = newState;
    newState.onEnterState();
}

GameState* GameStateManager::exitCurrentGameState() {
    prevGameState = currentGameState;
    if (currentGameState) currentGameState->onExitState();
    currentGameState = nullptr;
    return prevGameState.get();
}

GameState* GameStateManager::cancelCurrentGameState() {
    // Holds the state for the return value, since both members are cleared below.
    Ref<GameState> current = currentGameState;
    if (current) {
        GameState::events().stateCancelled(*current);
        current->onCancelState();
    }
    prevGameState = currentGameState = nullptr;
    return current.get();
}

void GameStateManager::reset() {
    // The list is emptied first, so nothing that runs during an unload can change the one being
    // walked.
    for (auto& state : std::exchange(gameStates, {})) {
        if (!state) continue;
        state->unload();
        state->destroy();
    }
    prevGameState = currentGameState = nullptr;
}

void GameStateManager::destroyed() {
    reset();
    SceneBehaviourSingleton::destroyed();
}

}
