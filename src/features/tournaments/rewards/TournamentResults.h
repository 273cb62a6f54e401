#pragma once
#include "engine/async/Promise.h"

namespace Game {

using namespace engine;

class UIView;

// The results of tournaments, shown over the home screen: the table, and what it has brought. Before it, a notice tells
// a player whose tournament ends while they are at home why that table comes. Each promise resolves when these windows
// have closed, even if something went wrong.
namespace TournamentResults {

Promise<> beginVisit();  // the player has come home

std::vector<std::string> waitingResults();  // tournaments that are over, with something to claim
Promise<> showResult(UIView& home, const std::string& grantId);

std::vector<std::string> waitingRounds();  // stages that are over
Promise<> showRound(UIView& home, const std::string& grantId);

}

}
