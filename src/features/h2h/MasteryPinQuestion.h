#pragma once
#include "engine/async/Promise.h"

namespace Game {

// Whether the player spends mastery pins on the match that he is about to play. Who would gain nothing, or never had any
// of them, is not asked; who has none left hears once a day how to get more. Beside coins they bring more points to his
// club: those of the tour, unless the match is between friends.
engine::Promise<bool> askForMasteryPin(const std::string& title, std::optional<int> tour = {});

}
