#include "features/tournaments/TournamentUserData.h"

#include <algorithm>

#include "engine/describe/Fields.h"

namespace Game {

void CohortInfo::describe(Fields<CohortInfo>& f) { f("id", &CohortInfo::id), f("tier", &CohortInfo::tier); }

void TournamentUserData::ActiveMatchData::describe(Fields<ActiveMatchData>& f) {
    using A = ActiveMatchData;
    f("matchToken", &A::matchToken), f("stageIndex", &A::stageIndex);
    f("consumedBallHoleIndex", &A::consumedBallHoleIndex), f("consumedBallId", &A::consumedBallId);
    f("consumedPinsHoleIndex", &A::consumedPinsHoleIndex), f("consumedPinIds", &A::consumedPinIds);
    f("consumedBallAttempt", &A::consumedBallAttempt), f("consumedPracticePinAttempt", &A::consumedPracticePinAttempt);
}

void TournamentUserData::StageData::describe(Fields<StageData>& f) {
    f("roundsStarted", &StageData::roundsStarted), f("roundsCompleted", &StageData::roundsCompleted);
    f("processed", &StageData::processed);
}

int TournamentEntry::getStageRoundsCompleted(int stage) const {
    const auto found = stages.find(stage);
    return found == stages.end() ? 0 : found->second.roundsCompleted;
}

int TournamentEntry::getRoundsCompleted() const {
    int sum = 0;
    for (auto& [index, stage] : stages) sum += stage.roundsCompleted;
    return sum;
}

int TournamentEntry::getStageReplays(int stage) const {
    const auto found = stages.find(stage);
    return found == stages.end() ? 0 : std::max(0, found->second.roundsStarted - 1);
}

bool TournamentEntry::hasMissedCut(int stage) const {
    const auto found = stages.find(stage);
    if (found == stages.end() || found->second.roundsCompleted < 1) return true;
    return found->second.processed && eliminatedStageIndex && *eliminatedStageIndex <= stage;
}

void TournamentEntry::describe(Fields<TournamentEntry>& f) {
    using E = TournamentEntry;
    f("id", &E::tournamentId), f("division", &E::division), f("cohort", &E::cohort);
    f("tournamentInstanceId", &E::tournamentInstanceId), f("rewardDefnId", &E::rewardDefnId);
    f("activeMatch", &E::activeMatch), f("stages", &E::stages);
    f("eliminatedStageIndex", &E::eliminatedStageIndex), f("tiebreaker", &E::tiebreaker);
}

void TournamentUserData::DivisionRatingData::describe(Fields<DivisionRatingData>& f) {
    f("finalPercentiles", &DivisionRatingData::finalPercentiles);
}

bool TournamentUserData::hasRealMoneyToken(float price) const { return std::ranges::count(realMoneyTokens, price) > 0; }

void TournamentUserData::describe(Fields<TournamentUserData>& f) {
    using T = TournamentUserData;
    f("activeEntries", &T::activeEntries), f("completedEntries", &T::completedEntries);
    f("ratingData", &T::ratingData), f("realMoneyTokens", &T::realMoneyTokens);
}

void ChallengeLeaderboardEntry::describe(Fields<ChallengeLeaderboardEntry>& f) {
    using E = ChallengeLeaderboardEntry;
    f("userId", &E::userId), f("rank", &E::rank), f("score", &E::score), f("tiebreaker", &E::tiebreaker);
    f("scorecard", &E::scorecard);
}
void ChallengeEntry::ChallengeMissionStats::describe(Fields<ChallengeMissionStats>& f) {
    f("bestValue", &ChallengeMissionStats::bestValue), f("latestValue", &ChallengeMissionStats::latestValue);
}
void ChallengeEntry::describe(Fields<ChallengeEntry>& f) {
    using E = ChallengeEntry;
    f("activeMatch", &E::activeMatch), f("timesCompleted", &E::timesCompleted);
    f("retriesRemaining", &E::retriesRemaining), f("missionsCompleted", &E::missionsCompleted);
    f("missionStats", &E::missionStats), f("bestScorecard", &E::bestScorecard);
    f("latestScorecard", &E::latestScorecard);
}

bool ChallengeUserData::hasRealMoneyToken(float price) const { return std::ranges::count(realMoneyTokens, price) > 0; }

void ChallengeUserData::describe(Fields<ChallengeUserData>& f) {
    f("entries", &ChallengeUserData::entries), f("realMoneyTokens", &ChallengeUserData::realMoneyTokens);
}

}
