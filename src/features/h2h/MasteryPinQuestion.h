#pragma once
#include "engine/async/Promise.h"

namespace Game {

// Asks whether the player spends mastery pins on the match that is about to begin. Players who would gain nothing by
// it, or never had any pins, are not asked; those who have none left hear once a day how to get more. Beside coins, the
// pins bring more points to the player's club: those of the `tour`, which is left out for a match between friends.
engine::Promise<bool> askForMasteryPin(const std::string& title, std::optional<int> tour = {});

}
