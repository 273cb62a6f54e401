#pragma once
#include <cstdint>

namespace Game {

// In gems, to open a bag before its time: falls evenly from the starting cost to 1. Its pages charge what its windows
// show.
int getSpeedUpCost(float speedupStartingCost, int cooldownInMin, std::int64_t curMinRemaining);

}
