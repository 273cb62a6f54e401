#pragma once
#include "engine/async/Failure.h"

namespace Game {

// Tells the player that a purchase did not happen, and why as far as the failure says so. Every screen that sells
// something calls it. Silent when it was called off, and while the game has something worse to say.
void showTransactionError(const engine::Failure& failure = {});

}
