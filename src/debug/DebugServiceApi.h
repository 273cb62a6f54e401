#pragma once
#include <string>

#include "engine/async/Promise.h"

namespace Game {

using namespace engine;

class DebugServiceApi {
public:
    virtual ~DebugServiceApi() = default;
    // Writes a line into the server's log of this player, with the time that his client has.
    virtual Promise<> serverLog(const std::string& message) = 0;
    // For testers: what the player has earned in his running league.
    virtual Promise<> setLeagueProgress(int coinsEarned, int gamesPlayed) = 0;
};

}
