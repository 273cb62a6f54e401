#pragma once
#include "models/User.h"

// The advantages of a season pass, apart from its rewards. Client and server calculate them in the same way.
namespace Game {

// True if the player has bought the pass of the current season.
bool hasSeasonPass(const User& user);

// In both, `times` is the factor of the pass: how many times fewer pins are needed, or how many times shorter the wait
// is.
inline int pinsWithPass(int required, float times) { return times > 0 ? int(float(required) / times) : required; }
inline Duration bagWaitWithPass(Duration standard, float times) {
    return times > 0 ? Duration(std::chrono::seconds(std::int64_t(toSeconds(standard) / double(times)))) : standard;
}

}
