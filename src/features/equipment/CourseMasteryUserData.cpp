/*
 * Answers questions about a player's progress from counters, completed tiers and lists of unpaid
 * claims. The user-wide total adds up what each course reports, and the describe functions tie
 * member fields to names in the data. Nothing here changes the progress.
 */
#include "features/equipment/CourseMasteryUserData.h"

#include "engine/describe/Fields.h"

namespace Game {

// Lower is better, so a better score also counts towards a lesser goal: with counts {-2: 1, -1: 3,
// 0: 5} and score -1 the sum is 4. Empty counts give 0.
static int sumAtOrBelow(const Map<int, int>& counts, int score) {
    int sum = 0;
    for (auto& [each, count] : counts)
        if (each <= score) sum += count;
    return sum;
}
int CourseMasteryProgress::getScoreCountAtOrBelow(int score) const { return sumAtOrBelow(scoreCounts, score); }
int CourseMasteryProgress::getStreakAtOrBelow(int score) const { return sumAtOrBelow(activeStreaks, score); }
int CourseMasteryProgress::getClaimableItems() const { return int(pendingTierRewards.size() + pendingClaims.size()); }

bool CourseMasteryProgress::hasCompleted(const std::string& challengeId, CourseMasteryTier tier) const {
    // Only the highest tier is stored, so reaching it implies all lower ones. This relies on the
    // tiers being declared in ascending order.
    const CourseMasteryTier* highest = completedChallenges.get(challengeId);
    return highest && *highest >= tier;
}
bool CourseMasteryProgress::isPending(const std::string& challengeId, CourseMasteryTier tier) const {
    // Both id and tier must match: a pending claim for one tier says nothing about the other tiers
    // of that challenge.
    return std::ranges::find(pendingClaims, PendingClaim{challengeId, tier}) != pendingClaims.end();
}

const CourseMasteryProgress& CourseMasteryUserData::progressOn(const std::string& courseId) const {
    // One shared, constant empty progress serves every unknown course. Being static, it outlives
    // the call, so the returned reference stays valid.
    static const CourseMasteryProgress none;
    const auto* progress = courseProgress.get(courseId);
    return progress ? *progress : none;
}

int CourseMasteryUserData::getClaimableItems() const {
    int sum = 0;
    for (auto& [course, progress] : courseProgress) sum += progress.getClaimableItems();
    return sum;
}

void CourseMasteryProgress::PendingClaim::describe(Fields<PendingClaim>& f) {
    f("challengeId", &PendingClaim::challengeId), f("completedTier", &PendingClaim::completedTier);
}
void CourseMasteryProgress::describe(Fields<CourseMasteryProgress>& f) {
    using P = CourseMasteryProgress;
    f("pendingClaims", &P::pendingClaims), f("yardsHit", &P::yardsHit), f("yardsDriven", &P::yardsDriven);
    f("feetPutt", &P::feetPutt), f("gir", &P::gir), f("ace", &P::ace), f("holesPlayed", &P::holesPlayed);
    f("scoreCounts", &P::scoreCounts), f("activeStreaks", &P::activeStreaks);
    f("completedChallenges", &P::completedChallenges), f("challengeProgress", &P::challengeProgress);
    f("courseComplete", &P::courseComplete), f("pendingTierRewards", &P::pendingTierRewards);
    f("highestTierCompleted", &P::highestTierCompleted);
}
void CourseMasteryUserData::describe(Fields<CourseMasteryUserData>& f) {
    using D = CourseMasteryUserData;
    f("courseProgress", &D::courseProgress), f("coursesMastered", &D::coursesMastered);
    f("completedTiers", &D::completedTiers), f("totalChallenges", &D::totalChallenges);
    f("masteryPinTier", &D::masteryPinTier), f("percentageCompleted", &D::percentageCompleted);
    f("masteryPinCount", &D::masteryPinCount);
}

}
