#pragma once
#include "engine/async/Promise.h"

namespace Game {

// Whether the player spends mastery pins on the match that he is about to play. Who would gain nothing, or has too
// few of them, is not asked. Beside coins they bring more points to his club: those of the tour, unless the match
// is between friends.
engine::Promise<bool> askForMasteryPin(const std::string& title, std::optional<int> tour = {});

}
