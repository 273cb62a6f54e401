#pragma once
#include "core/services/SceneBehaviourSingleton.h"
#include "play/states/GameState.h"

namespace Game {

// Keeps the states of the running mode on its own node and switches between them.
class GameStateManager : public SceneBehaviourSingleton<GameStateManager> {
public:
    // Makes and loads the new state, but does not enter it.
    template <class T>
    T& createGameState(Object* owner) {
        T& state = node().add<T>();
        state.objectData = owner;
        gameStates.push_back(state);
        state.setup();
        return state;
    }
    template <class T>
    T& createAndSetGameState(Object* owner) {
        T& state = createGameState<T>(owner);
        setGameState(state);
        return state;
    }

    // If the new state is the present one, it is exited and entered again. What listeners of the change
    // set meanwhile is kept.
    void setGameState(GameState& newState);
    GameState* exitCurrentGameState();
    GameState* cancelCurrentGameState();  // without an exit
    void reset();                         // all states unload and are removed, without an exit or cancel

    GameState* getCurrentState() const { return currentGameState.get(); }
    GameState* getPreviousState() const { return prevGameState.get(); }
    const std::vector<Ref<GameState>>& getGameStates() const { return gameStates; }

    void destroyed() override;

private:
    std::vector<Ref<GameState>> gameStates;
    Ref<GameState> prevGameState, currentGameState;
};

}
