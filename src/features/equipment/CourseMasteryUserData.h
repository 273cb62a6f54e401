#pragma once
#include "models/GameDataVocabulary.h"

// How far a player has come on each course, as the server counts it.
namespace Game {

struct CourseMasteryProgress {  // of one course
    struct PendingClaim {       // a challenge that was mastered to a tier, and is not paid yet
        std::string challengeId;
        CourseMasteryTier completedTier{};
        friend bool operator==(const PendingClaim&, const PendingClaim&) = default;
        static void describe(Fields<PendingClaim>& f);
    };
    std::vector<PendingClaim> pendingClaims;
    float yardsHit = 0, yardsDriven = 0, feetPutt = 0;
    int gir = 0, ace = 0, holesPlayed = 0;
    Map<int, int> scoreCounts;    // by the score against par: holes that ended with it
    Map<int, int> activeStreaks;  // likewise: the latest holes in a row that did
    // Challenges with the highest tier that was reached.
    Map<std::string, CourseMasteryTier> completedChallenges;
    // How far each tier is, where a challenge counts something.
    Map<std::string, Map<CourseMasteryTier, int>> challengeProgress;
    bool courseComplete = false;
    std::vector<CourseMasteryTier> pendingTierRewards;
    std::optional<CourseMasteryTier> highestTierCompleted;

    int getScoreCountAtOrBelow(int score) const;
    int getStreakAtOrBelow(int score) const;
    int getClaimableItems() const;
    bool hasCompleted(const std::string& challengeId, CourseMasteryTier tier) const;  // claimed or not
    bool isPending(const std::string& challengeId, CourseMasteryTier tier) const;
    bool hasClaimed(const std::string& challengeId, CourseMasteryTier tier) const {
        return hasCompleted(challengeId, tier) && !isPending(challengeId, tier);
    }
    static void describe(Fields<CourseMasteryProgress>& f);
};

struct CourseMasteryUserData {
    Map<std::string, CourseMasteryProgress> courseProgress;  // by the course's id
    int coursesMastered = 0, completedTiers = 0, totalChallenges = 0;
    CourseMasteryTier masteryPinTier{};
    int percentageCompleted = 0;  // of the points of all courses, those that were claimed
    int masteryPinCount = 0;

    const CourseMasteryProgress& progressOn(const std::string& courseId) const;  // an empty one before the first hole
    int getClaimableItems() const;
    static void describe(Fields<CourseMasteryUserData>& f);
};

}
