#pragma once
#include "core/collections/Pair.h"

namespace Game {

// The object that a state machine drives. The state is stored in the object.
template <class StateType>
class Stateful {
public:
    virtual ~Stateful() = default;
    virtual std::optional<StateType> getState() const = 0;  // none before the machine has started
    virtual void setState(const StateType& state) = 0;
};

// A state machine that asks for the next state until nothing changes.
template <class StateType>
class FSM {
public:
    explicit FSM(Stateful<StateType>& instance) : instance(instance) {}
    virtual ~FSM() = default;
    virtual bool isFinal(const StateType& state) const = 0;  // only for the owner; the machine itself does not ask

    // Enters the initial state if there is none yet. The first step does this too.
    bool start() {
        if (instance.getState()) return false;
        enter(getInitialState());
        return true;
    }
    // Does one step. True if there was work.
    bool processStep() { return start() || step().didWork; }
    // Does steps until there is no more work, at most 100. True if there was any.
    bool process() {
        bool didWork = false;
        for (int i = 0; i < mostSteps; ++i) {
            if (!start() && !step().didWork) break;
            didWork = true;
        }
        return didWork;
    }

protected:
    virtual StateType getInitialState() = 0;
    virtual void onEnter(const StateType& state) = 0;
    virtual void onExit(const StateType& state) = 0;
    // Returns whether there was work, and the next state.
    virtual Pair<bool, StateType> updateState(const StateType& state) = 0;

private:
    static constexpr int mostSteps = 100;
    struct Step {
        bool didWork;
    };

    Step step() {
        StateType current = *instance.getState();
        auto [didWork, next] = updateState(current);
        if (next == current) return {didWork};
        onExit(current);
        enter(next);
        return {true};
    }
    void enter(const StateType& state) {
        instance.setState(state);
        onEnter(state);
    }
    Stateful<StateType>& instance;
};

}
