#pragma once
#include "engine/async/Promise.h"

namespace Game {

using namespace engine;

class UIView;

// What has become of tournaments while the player was elsewhere, told when he is home: the table, and what it has
// brought. Each resolves when nothing of it lies over home any more, whatever went wrong on the way.
namespace TournamentResults {

std::vector<std::string> waitingResults();  // tournaments that are over, with something to claim
Promise<> showResult(UIView& home, const std::string& grantId);

std::vector<std::string> waitingRounds();  // stages that are over
Promise<> showRound(UIView& home, const std::string& grantId);

}

}
