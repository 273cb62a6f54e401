#pragma once
#include <memory>
#include <string>

#include "engine/async/Promise.h"
#include "features/tournaments/Challenge.h"
#include "ui/views/Window.h"

namespace Game {

struct TournamentInfo;

struct TournamentInfoVipLoadData {
    ChallengePointer challenge;
};
inline constexpr Window<TournamentInfoVipLoadData> challengeLeadersModal{
    "Blueprints/Modals/Tournaments/ChallengeLeadersModal"};
inline constexpr Window<TournamentInfoVipLoadData> tournamentInfoVipScreen{
    "Blueprints/Screens/Tournaments/TournamentInfoScreen_VIP", LayerType::Screen};

// Opens the screen of a challenge from anywhere in the menus: from a list, a banner or a link. Windows over the menus
// close. Rejected when the screen cannot be shown.
engine::Promise<> openChallenge(ChallengePointer challenge);

enum class RoundLeft {
    Ended,
    TimesUp,  // with the whole tournament, as the player has been told
    Waits,    // to be continued; the tournament's screen says so, unless the round has ended meanwhile
};

// Leads from a round back to the screen of its tournament, with the list of all tournaments behind that. If the
// tournament is gone from the schedule, it leads to the main menu. Never fails.
void goBackToTournament(const std::string& tournamentId, RoundLeft round);
void goBackToChallenge(const std::shared_ptr<const Challenge>& challenge);  // likewise
// Ends the round that is being played here, and leads back to its tournament or challenge.
void leaveRound(const TournamentInfo& tournament, RoundLeft round);

}
