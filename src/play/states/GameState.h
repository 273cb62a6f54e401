#pragma once
#include "engine/object/Event.h"
#include "engine/world/World.h"

namespace Game {

using namespace engine;

class GameState;

// What all states of a game tell. A part of the world.
struct GameStateEvents {
    Event<GameState&> done;                      // once for each entry
    Event<GameState*, GameState&> stateChanged;  // from (or none) to, before either of them hears of it
    Event<GameState&> stateCancelled;
};

// One moment of play: aiming, the ball's flight, a message. It does its work and raises done; the game mode that made it
// chooses what comes next. States are made once for each mode and entered again for every shot; they are enabled exactly
// while they are entered.
class GameState : public Component {
public:
    static GameStateEvents& events() { return World::current().part<GameStateEvents>(); }

    bool replay = false;  // entered on behalf of a replay; cleared on every exit
    bool cancelled = false;
    Ref<Object> objectData;  // who made it, as a rule the game mode

    virtual std::string text() const;                      // its class, for logs and breadcrumbs
    bool isComplete() const { return !raiseDoneAllowed; }  // also before the first entry, after an exit and a cancel

    void setup();           // the load, once
    void raiseDoneEvent();  // ignored outside an entry, while it is being left, and the second time

    // From the moment in which an exit or a cancel begins, a state reports nothing more. What it has begun ends in
    // `shutDown`. Overrides call the base: first in an entry, last in an exit or cancel.
    virtual void onEnterState();
    virtual void onExitState();
    virtual void onCancelState();
    virtual void unload() {}

    void created() override { setEnabled(false); }

protected:
    virtual void load() = 0;  // once: the state's interface and what else it keeps
    virtual void internal_load() {}
    enum class Leaving { Exited, Cancelled };
    virtual void shutDown(Leaving) {}
    void stopReporting() { raiseDoneAllowed = false; }
    // Tells one entry from the next: what was begun in an earlier one compares its number before it does anything.
    std::uint32_t entry() const { return entryNumber; }
    bool isCurrentEntry(std::uint32_t number) const { return isEnabled() && !cancelled && number == entryNumber; }

private:
    bool loadCalled = false, raiseDoneAllowed = false;
    std::uint32_t entryNumber = 0;
};

}
