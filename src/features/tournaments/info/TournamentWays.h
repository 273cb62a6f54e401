#pragma once
#include <memory>
#include <string>

namespace Game {

struct Challenge;

enum class RoundLeft { Ended, Waits };  // Waits: it can be continued, and its screen says so

// Leads from a round back to the screen of its tournament, with the list of all tournaments behind that. If the
// tournament is gone from the schedule, it leads to the main menu. Never fails.
void goBackToTournament(const std::string& tournamentId, RoundLeft round);
void goBackToChallenge(const std::shared_ptr<const Challenge>& challenge);  // likewise

}
