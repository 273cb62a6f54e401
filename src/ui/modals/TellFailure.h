#pragma once
#include "engine/async/Failure.h"

namespace Game {

// Tells the player that something did not work and may be tried again. For promises that can fail without telling the
// player themselves:
//
//     flow->loadHyperlink(link).catchError(tellFailure);
//
// It stays silent when nothing went wrong, because the player or the game called it off, and while the game shows a
// worse error.
void tellFailure(const engine::Failure& failure);

// True if nothing went wrong: a window was closed, another way was taken, or a question was answered with no.
bool wasCalledOff(const engine::Failure& failure);

}
