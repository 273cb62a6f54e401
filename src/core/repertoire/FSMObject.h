#pragma once
#include "engine/object/OrderedMap.h"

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
    // Also enters the current state again; an unknown key leads to no state. By value, because `PrevState()` changes.
    void SetState(K key) {
        prevState = state;
        state.onExit = nullptr;  // a state is left once, even if that sets another one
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
