#pragma once
#include "engine/async/Failure.h"
#include "ui/modals/TellFailure.h"

namespace Game {

// For whoever waits for something that may fail without a word of its own:
//
//     flow->loadHyperlink(link).catchError(tellFailure);
//
// Says that it did not work and may be tried again. Silent where nothing went wrong, as he or the game called it off,
// and while the game has something worse to say.
void tellFailure(const engine::Failure& failure);

// Whether nothing went wrong: a window closed, another way taken, a question answered with no.
bool wasCalledOff(const engine::Failure& failure);

}
