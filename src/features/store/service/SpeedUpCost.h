#pragma once
#include <cstdint>

namespace Game {

// The price in gems for opening a bag early: it falls evenly from the starting cost to 1. The server charges the same
// price that the windows show.
int getSpeedUpCost(float speedupStartingCost, int cooldownInMin, std::int64_t curMinRemaining);

}
