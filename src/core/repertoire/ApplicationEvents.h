/*
 * Passes the application's focus, pause and quit callbacks on as events, so that listeners need
 * not be components themselves.
 */
#pragma once
#include "core/publisher/SingletonSceneBehaviour.h"

namespace Tarnwick {

class ApplicationEvents : public SingletonSceneBehaviour<ApplicationEvents> {
public:
    Event<bool> Focused;  // true if the application has the focus now
    Event<bool> Paused;
    Event<> Quitting;
    bool isQuitting = false;

    void applicationFocused(bool hasFocus) override { Focused(hasFocus); }
    void applicationPaused(bool isPaused) override { Paused(isPaused); }
    void applicationQuits() override {
        // Set before the event, so that handlers of `Quitting` already read true.
        isQuitting = true;
        Quitting();
    }
};

}
