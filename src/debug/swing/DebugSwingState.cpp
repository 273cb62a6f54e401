#include "debug/swing/DebugSwingState.h"

#include "debug/swing/DebugSwingUI.h"
#include "play/states/AimState.h"

namespace Game {

static const ComponentClass<DebugSwingState> debugSwingStateClass("DebugSwingState");
static const ComponentClass<DebugAimSwingState> debugAimSwingStateClass("DebugAimSwingState");

void DebugSwingState::makeInterface(Node& container) { makeUI<DebugSwingUI>("DebugSwingUI", &container); }

void DebugAimSwingState::createGameStates(AimSwingSubStateLoadData& data) {
    aimState = node().add<AimState>();
    swingState = node().add<DebugSwingState>();
    for (GameState* state : {static_cast<GameState*>(aimState.get()), static_cast<GameState*>(swingState.get())}) {
        state->objectData = data;
        state->setup();
    }
}

}
