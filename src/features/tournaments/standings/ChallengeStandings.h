#pragma once
#include "features/tournaments/TournamentWindows.h"

namespace Game {

// What the table of a challenge is made from.
struct ChallengeLeaderboardGenerateData {
    TournamentInfo tournamentInfo;  // with its challenge
    int currentHoleIndex = 0;
    std::string localUserId;
    std::shared_ptr<const MatchScorecard> matchScorecard;  // of the round that is being played, or none
    // The player's best finished round; with it, others show theirs whole.
    std::optional<MatchScorecard::PlayerScorecard> bestScorecard;
    bool showCurrentHole = false;  // it counts already
};
ForcedStandings standingsOfChallenge(const ChallengeLeaderboardGenerateData& data);

enum class PresentHole { IsPlayed, Counts };
// The table of a challenge for this player, with the best round that they have finished.
ForcedStandings standingsOfChallenge(const TournamentInfo& tournamentInfo, int currentHoleIndex, PresentHole present,
                                     std::shared_ptr<const MatchScorecard> matchScorecard);

}
