#pragma once
#include <optional>

#include "core/Failures.h"
#include "engine/async/Promise.h"

namespace Game {

// A screen or row that changes from one look to the next. First it plays the way out of the old state, then it sets up
// the new state.
template <class T>
class IUIStateTransition {
public:
    // Settle the promise when the way out is over.
    virtual void exitState(T currentState, T nextState, Promise<> exitPromise) = 0;
    virtual void enterState(T newState) = 0;
    virtual void cleanupStateTransition() = 0;  // after a way out that was cut short or failed

protected:
    ~IUIStateTransition() = default;
};

// Takes its consumer from state to state, one change at a time. A newer request cuts the running change short, but the
// state of that change is still entered.
template <class T>
class UIStateTransition : public Object {
public:
    explicit UIStateTransition(IUIStateTransition<T>& consumer) : consumer(consumer) {}

    T currentState{};
    bool stateDirty = false;  // a change is under way

    void setState(T newState) {
        if (newState == currentState || targetState == newState) return;
        if (exitStatePromise && exitStatePromise->isPending()) {
            Promise<> running = *exitStatePromise;
            running.reject(NonFatalException("Canceling State Change"));
        }
        Promise<> exit;
        exitStatePromise = exit;
        consumer.exitState(currentState, newState, exit);
        targetState = newState;
        stateDirty = true;
        // Not earlier, because the consumer may have finished the way out already.
        exit.catchError(this, [this](const Failure&) { consumer.cleanupStateTransition(); })
            .then(this, [this, newState] {
                exitStatePromise.reset();
                targetState.reset();
                stateDirty = false;
                currentState = newState;
                consumer.enterState(newState);
            });
    }

private:
    IUIStateTransition<T>& consumer;
    std::optional<T> targetState;
    std::optional<Promise<>> exitStatePromise;
};

}
