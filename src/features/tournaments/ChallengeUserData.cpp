/*
 * Gives the fields of the challenge records their names for the describe mechanism, and tells
 * whether an entry at a given price has been bought already.
 */
#include "features/tournaments/ChallengeUserData.h"

#include <algorithm>

#include "engine/describe/Fields.h"

namespace Game {

void ChallengeLeaderboardEntry::describe(Fields<ChallengeLeaderboardEntry>& f) {
    using E = ChallengeLeaderboardEntry;
    f("userId", &E::userId), f("rank", &E::rank), f("score", &E::score), f("tiebreaker", &E::tiebreaker);
    f("scorecard", &E::scorecard);
}
void ChallengeEntry::ChallengeMissionStats::describe(Fields<ChallengeMissionStats>& f) {
    f("bestValue", &ChallengeMissionStats::bestValue), f("latestValue", &ChallengeMissionStats::latestValue);
}
// challengeLeaderboardEntry has no name here, so a described entry comes without it and whoever
// needs it must fill it in.
void ChallengeEntry::describe(Fields<ChallengeEntry>& f) {
    using E = ChallengeEntry;
    f("activeMatch", &E::activeMatch), f("timesCompleted", &E::timesCompleted);
    f("retriesRemaining", &E::retriesRemaining), f("missionsCompleted", &E::missionsCompleted);
    f("missionStats", &E::missionStats), f("bestScorecard", &E::bestScorecard);
    f("latestScorecard", &E::latestScorecard);
}

// Prices are compared as exact floats, with no tolerance, so pass the price in the same form in
// which it is stored. Several tokens of one price count like one here, and an empty list gives
// false.
bool ChallengeUserData::hasRealMoneyToken(float price) const { return std::ranges::count(realMoneyTokens, price) > 0; }

void ChallengeUserData::describe(Fields<ChallengeUserData>& f) {
    f("entries", &ChallengeUserData::entries), f("realMoneyTokens", &ChallengeUserData::realMoneyTokens);
}

}
