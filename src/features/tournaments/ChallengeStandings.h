#pragma once
#include "features/tournaments/TournamentInfo.h"
#include "features/tournaments/TournamentLeaderboard.h"

namespace Game {

// What the table of a challenge is made from: TournamentServiceApi::calculateChallengeLeaderboardEntryPair.
struct ChallengeLeaderboardGenerateData {
    TournamentInfo tournamentInfo;  // with its challenge
    int currentHoleIndex = 0;
    std::string localUserId;
    std::shared_ptr<const MatchScorecard> matchScorecard;  // of the round that is being played, or none
    std::optional<MatchScorecard::PlayerScorecard>
        bestScorecard;             // of his best finished round: others show theirs whole
    bool showCurrentHole = false;  // it counts already
};

}
