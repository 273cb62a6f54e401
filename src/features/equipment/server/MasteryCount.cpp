/*
 * Adds one played hole to a player's progress on a course. countHole first updates the totals and
 * streaks, then takes the challenges one at a time: countChallenge adds what the shots are worth
 * to each tier, by way of gainOf, and complete marks the tiers that are now reached. Completion
 * comes last because it is judged on the progress that has just been changed. Nothing here
 * remembers which holes were counted, so the caller must pass each hole once.
 */
#include "features/equipment/server/MasteryCount.h"

#include "features/progression/server/ShotDeed.h"
#include "physics/ground/GolfPhysicsUtils.h"

namespace Game {

namespace {

void countScore(CourseMasteryProgress& progress, const HolePlayed& hole) {
    ++progress.holesPlayed;
    if (hole.isGreenInRegulation) ++progress.gir;
    if (hole.isFailed) progress.activeStreaks.clear();
    // A hole that was not holed counts as played but has no score to enter below.
    if (!hole.isHoled) return;
    if (hole.strokes == 1) ++progress.ace;
    const int score = hole.score();
    ++progress.scoreCounts[score];
    // The streak at or below a score is the sum of all streaks up to that score. So a hole ends the streaks of better
    // scores, and takes over how long they were.
    const int better = progress.getStreakAtOrBelow(score);
    // With streaks {-1: 2, 0: 1, 1: 4}, a score of 0 reads 2 + 1 = 3, removes both and stores 4 at
    // 0. The entry at 1 stays, so its sum grows from 7 to 8.
    progress.activeStreaks.eraseIf([score](auto& streak) { return streak.first <= score; });
    progress.activeStreaks[score] = better + 1;
}

void countWays(CourseMasteryProgress& progress, const HolePlayed& hole) {
    for (const ShotPlayed& shot : hole.shots) {
        if (shot.kind == ShotPlayed::Kind::Putt)
            progress.feetPutt += shot.yards * GolfPhysicsUtils::YARDS_TO_FEET;
        else
            progress.yardsHit += shot.yards;
        // A drive counts twice, as yards hit and as yards driven.
        if (shot.kind == ShotPlayed::Kind::Drive) progress.yardsDriven += shot.yards;
    }
}

// What a shot is worth to a mission, and how far it went in the unit in which the mission measures.
struct Gain {
    float amount = 0, distance = 0;
};
Gain gainOf(CourseMasteryMissionType mission, const ShotPlayed& shot) {
    using enum CourseMasteryMissionType;
    const float yards = shot.yards, feet = yards * GolfPhysicsUtils::YARDS_TO_FEET;
    const bool isDrive = shot.kind == ShotPlayed::Kind::Drive, isPutt = shot.kind == ShotPlayed::Kind::Putt;
    auto once = [](bool isOne, float distance) { return Gain{isOne ? 1.0f : 0.0f, distance}; };
    switch (mission) {
        case LONG_DRIVE: return once(isDrive && shot.isForTheRecord, yards);
        case LONG_PUTT: return once(isPutt && shot.isHoled, feet);
        case CHIP: return once(!isPutt && shot.isHoled, yards);
        case DUNK: return once(shot.isDunked, yards);
        case YARDS_DRIVEN: return {isDrive ? yards : 0, yards};
        case YARDS_HIT: return {isPutt ? 0 : yards, yards};
        case FEET_PUTT: return {isPutt ? feet : 0, feet};
        default: return {};
    }
}

// Challenges with a parameter are counted for each tier by itself.
void countChallenge(CourseMasteryProgress& progress, const CourseMasteryInfo::Challenge& challenge,
                    const HolePlayed& hole) {
    if (!challenge.parameterType) return;
    const bool isWind = challenge.parameterType == CourseMasteryParameterType::MIN_WIND;
    for (auto& [tier, least] : challenge.parameters) {
        float gained = 0;
        for (const ShotPlayed& shot : hole.shots) {
            const Gain gain = gainOf(challenge.missionType, shot);
            // In a mission for long putts, a holed putt of 25 feet adds 1 to the tiers that ask
            // for 10 and 20, but nothing to one that asks for 30.
            if ((isWind ? shot.wind : asRead(gain.distance)) >= float(least)) gained += gain.amount;
        }
        // Rounded once for the whole hole: 120.4 and 90.3 yards add 211, not 120 + 90.
        if (gained > 0) progress.challengeProgress[challenge.id][tier] += int(std::lround(gained));
    }
}

void complete(CourseMasteryProgress& progress, const CourseMasteryInfo& course,
              const CourseMasteryInfo::Challenge& challenge) {
    for (CourseMasteryTier tier : masteryTiers) {
        const int* required = challenge.requirements.get(tier);
        if (!required || progress.hasCompleted(challenge.id, tier)) continue;
        // Tiers are taken from bronze upwards, so the first one not reached ends the search. One
        // hole may complete several; each gets its own claim, while completedChallenges keeps the
        // highest.
        if (course.getProgress(challenge.id, progress, tier) < float(*required)) return;
        progress.completedChallenges[challenge.id] = tier;
        progress.pendingClaims.push_back({challenge.id, tier});
    }
}

}

void countHole(CourseMasteryProgress& progress, const CourseMasteryInfo& course, const HolePlayed& hole) {
    countScore(progress, hole);
    countWays(progress, hole);
    for (auto& challenge : course.challengeList) {
        countChallenge(progress, challenge, hole);
        complete(progress, course, challenge);
    }
}

}
