#pragma once
#include "engine/async/Promise.h"

namespace Game {

// Whether the player spends mastery pins on the match that he is about to play. Who would gain nothing, or has too
// few of them, is not asked.
engine::Promise<bool> askForMasteryPin(const std::string& title);

}
