#pragma once
#include "core/Failures.h"
#include "ui/views/UIView.h"

// Windows and steps that come to the player by themselves at home, one after the other.
namespace Game {

// The main menu, if it is there and nothing covers it; otherwise none.
UIView* openHome();

// Waits for a step at home. Ends when the step is settled, or when it has shown nothing for 3 s: an answer that doesn't
// come must not hold up the next steps. Throws the failure if the step was rejected.
Routine untilOver(Promise<> step);

}
