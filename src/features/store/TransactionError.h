#pragma once
#include "engine/async/Failure.h"

namespace Game {

// Tells the player that a purchase did not happen, and why, if the failure says so. Every screen that sells something
// calls it. Shows nothing if the purchase was cancelled, or while the game has a more serious message to show.
void showTransactionError(const engine::Failure& failure = {});
// What was to be bought has changed or gone since the game heard of it. Another try would fail, too.
bool isNoLongerSold(const engine::Failure& failure);

}
