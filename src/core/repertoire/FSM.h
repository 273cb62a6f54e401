#pragma once
#include <functional>
#include <optional>
#include <stdexcept>

#include "core/collections/Pair.h"
#include "engine/object/OrderedMap.h"

namespace Game {

// What a machine drives: the state lives in the object.
template <class StateType>
class Stateful {
public:
    virtual ~Stateful() = default;
    virtual std::optional<StateType> getState() const = 0;  // none before it was started
    virtual void setState(const StateType& state) = 0;
};

// Asks for the next state until nothing changes.
template <class StateType>
class FSM {
public:
    explicit FSM(Stateful<StateType>& instance) : instance(instance) {}
    virtual ~FSM() = default;
    virtual bool isFinal(const StateType& state) const = 0;  // for the owner to ask

    // Enters the initial state unless there is one. Also the first step does it.
    bool start() {
        if (instance.getState()) return false;
        enter(getInitialState());
        return true;
    }
    // One step; true when it did something.
    bool processStep() { return start() || step().didWork; }
    // Until nothing is left to do, at most 100 steps; true when any did something.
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
    // Whether there was work, and the next state.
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

// States as a table of callbacks that get the target. The owner says when to update.
template <class T, class K>
class FSMObject {
public:
    using Function = std::function<void(T&)>;
    struct FSMState {
        K key{};
        Function onEnter, onExec, onFixedExec, onExit;  // each may be left out
    };

    explicit FSMObject(T& target) : Target(&target) {}
    T* Target;

    void AddState(FSMState added) {
        if (states.contains(added.key)) throw std::invalid_argument("a state of this key is there already");
        K key = added.key;
        states[key] = std::move(added);
    }
    void RemoveState(const K& key) { states.erase(key); }  // the current one stays until the next change

    const K& State() const { return state.key; }
    const K& PrevState() const { return prevState.key; }
    void SetState(const K& key) {  // also the same again; an unknown key leaves no state
        prevState = state;
        call(prevState.onExit);
        auto* found = states.get(key);
        state = found ? *found : FSMState();
        call(state.onEnter);
    }
    void Update() { call(state.onExec); }
    void FixedUpdate() { call(state.onFixedExec); }

private:
    void call(Function function) {
        if (function) function(*Target);
    }  // a copy: it may change the state
    OrderedMap<K, FSMState> states;
    FSMState state, prevState;
};

}
