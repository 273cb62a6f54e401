/*
 * Answers questions about a player's entry from its counts per stage, and about bought entries
 * from their prices; a stage without data counts as not played.
 */
#include "features/tournaments/TournamentUserData.h"

#include <algorithm>

namespace Game {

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
    // The first round is no replay: 3 started give 2, and 0 started give 0, not -1.
    return found == stages.end() ? 0 : std::max(0, found->second.roundsStarted - 1);
}

bool TournamentEntry::hasMissedCut(int stage) const {
    const auto found = stages.find(stage);
    if (found == stages.end() || found->second.roundsCompleted < 1) return true;
    // With a finished round in each stage, a player cut in stage 1 has missed the cut in stages 1
    // and 2, once those are processed, but not in stage 0.
    return found->second.processed && eliminatedStageIndex && *eliminatedStageIndex <= stage;
}

bool TournamentUserData::hasRealMoneyToken(float price) const { return std::ranges::count(realMoneyTokens, price) > 0; }

bool ChallengeUserData::hasRealMoneyToken(float price) const { return std::ranges::count(realMoneyTokens, price) > 0; }

}
