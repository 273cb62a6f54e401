#pragma once
#include "core/Failures.h"
#include "ui/views/UIView.h"

// What comes to the player by itself at home, one after the other.
namespace Game {

// The main menu, when it is there and nothing lies over it; else none.
UIView* openHome();

// Ends when the step is settled, and also when it lets home lie open for 3 s without showing anything: an answer that
// doesn't come must not hold up what follows. Throws what the step was rejected with.
Routine untilOver(Promise<> step);

}
