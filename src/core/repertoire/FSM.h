#pragma once
#include "core/collections/Pair.h"
#include "engine/object/OrderedMap.h"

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

namespace Tarnwick {

using namespace engine;

// A state machine whose states are a table of callbacks, which get the target. The owner decides when to update it.
template <class T, class K>
class FSMObject {
public:
    using Function = std::function<void(T&)>;
    struct FSMState {
        K key{};
        Function onEnter, onExec, onFixedExec, onExit;  // each of them may be empty
    };

    explicit FSMObject(T& target) : Target(&target) {}
    T* Target;

    void AddState(FSMState added) {
        if (states.contains(added.key)) throw std::invalid_argument("a state of this key is there already");
        K key = added.key;
        states[key] = std::move(added);
    }
    void RemoveState(const K& key) { states.erase(key); }  // the current state stays until the next change

    const K& State() const { return state.key; }
    const K& PrevState() const { return prevState.key; }
    void SetState(const K& key) {  // also enters the current state again; an unknown key leads to no state
        prevState = state;
        call(prevState.onExit);
        auto* found = states.get(key);
        state = found ? *found : FSMState();
        call(state.onEnter);
    }
    void Update() { call(state.onExec); }
    void FixedUpdate() { call(state.onFixedExec); }

private:
    // By value, because the callback may change the state.
    void call(Function function) {
        if (function) function(*Target);
    }
    OrderedMap<K, FSMState> states;
    FSMState state, prevState;
};

}
