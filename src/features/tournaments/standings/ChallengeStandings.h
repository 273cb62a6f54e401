#pragma once
#include "features/tournaments/TournamentWindows.h"

namespace Game {

// What the table of a challenge is made from: TournamentServiceApi::calculateChallengeLeaderboardEntryPair.
struct ChallengeLeaderboardGenerateData {
    TournamentInfo tournamentInfo;  // with its challenge
    int currentHoleIndex = 0;
    std::string localUserId;
    std::shared_ptr<const MatchScorecard> matchScorecard;  // of the round that is being played, or none
    std::optional<MatchScorecard::PlayerScorecard>
        bestScorecard;             // the player's best finished round; with it, others show theirs whole
    bool showCurrentHole = false;  // it counts already
};

// The table of a challenge for this player, with the best round that they have finished.
ForcedStandings standingsOfChallenge(const TournamentInfo& tournamentInfo, int currentHoleIndex,
                                     std::shared_ptr<const MatchScorecard> matchScorecard, bool showCurrentHole);

}
