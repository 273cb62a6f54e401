#pragma once
#include "models/User.h"

// What the pass of a season is worth beside its rewards. Client and server count alike.
namespace Game {

// Whether the player has bought the pass of the season that runs.
bool hasSeasonPass(const User& user);

// Each with the number of times that the pass makes it fewer or faster.
inline int pinsWithPass(int required, float times) { return times > 0 ? int(float(required) / times) : required; }
inline Duration bagWaitWithPass(Duration standard, float times) {
    return times > 0 ? Duration(std::chrono::seconds(std::int64_t(toSeconds(standard) / double(times)))) : standard;
}

}
