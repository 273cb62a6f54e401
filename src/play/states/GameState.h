#pragma once
#include "core/services/SceneBehaviourSingleton.h"
#include "engine/object/Event.h"
#include "engine/world/World.h"

namespace Game {

using namespace engine;

class GameState;

// Events that all states of a game send. The world keeps one.
struct GameStateEvents {
    Event<GameState&> done;                      // once for each entry
    Event<GameState*, GameState&> stateChanged;  // from (or none) to; sent before either of them is left or entered
    Event<GameState&> stateCancelled;
};

// One moment of play: aiming, the ball's flight, a message. It does its work and raises done; the game mode that made
// it chooses what comes next. A mode makes its states once and enters them again for every shot. A state is enabled
// exactly while it is entered.
class GameState : public Component {
public:
    static GameStateEvents& events() { return World::current().part<GameStateEvents>(); }

    bool replay = false;  // entered on behalf of a replay; cleared on every exit
    bool cancelled = false;
    Ref<Object> objectData;  // what made it, usually the game mode

    virtual std::string text() const;                      // its class, for logs and breadcrumbs
    bool isComplete() const { return !raiseDoneAllowed; }  // also before the first entry, after an exit or a cancel

    void setup();           // loads it, once
    void raiseDoneEvent();  // ignored outside an entry, while it is being left, and the second time

    // Once an exit or a cancel has begun, a state reports nothing more. Whatever it started must be ended in
    // `shutDown`. Overrides call the base class: first in an entry, last in an exit or cancel.
    virtual void onEnterState();
    virtual void onExitState();
    virtual void onCancelState();
    virtual void unload() {}

    void created() override { setEnabled(false); }

protected:
    virtual void load() = 0;  // called once: makes the state's interface and whatever else it keeps
    virtual void internal_load() {}
    enum class Leaving { Exited, Cancelled };
    virtual void shutDown(Leaving) {}
    void stopReporting() { raiseDoneAllowed = false; }
    // Tells one entry from the next: work that was begun in an earlier entry compares this number
    // before it does anything.
    std::uint32_t entry() const { return entryNumber; }
    bool isCurrentEntry(std::uint32_t number) const { return isEnabled() && !cancelled && number == entryNumber; }

private:
    bool loadCalled = false, raiseDoneAllowed = false;
    std::uint32_t entryNumber = 0;
};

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
