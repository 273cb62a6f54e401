#pragma once
#include <memory>
#include <string>

namespace Game {

struct Challenge;

enum class RoundLeft { Ended, Waits };  // and can be continued: its screen says so

// From a round back to its tournament, with the list of all behind that. When it is gone from the schedule, to the main
// menu. Never fails.
void goBackToTournament(const std::string& tournamentId, RoundLeft round);
void goBackToChallenge(const std::shared_ptr<const Challenge>& challenge);  // likewise

}
