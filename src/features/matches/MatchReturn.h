#pragma once
#include "engine/async/Promise.h"
#include "features/matches/MatchInfo.h"
#include "ui/views/FlowManager.h"

namespace Game {

// The mode to play a match in, once the player is in the match and the server has told how it stands. Rejected if the
// server does not tell that within some seconds.
Promise<FlowManager::GameModeLaunchData> modeOfMatch(const Promise<std::shared_ptr<const MatchInfo>>& joined,
                                                     FlowManager::GameModeLaunchData mode);

}
