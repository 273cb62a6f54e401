/*
 * Adds up the holes of a challenge round and judges the totals against missions. Holes go in
 * through add, and of picks the one total that a mission is about. That figure then goes to
 * fulfils, for whether the mission is met, and to isBetterFor, for whether it beats another one.
 */
#include "features/tournaments/server/ChallengeMissions.h"

#include "physics/ground/GolfPhysicsUtils.h"

namespace Game {

using Type = ChallengeMission::ChallengeMissionType;

void ChallengeFigures::add(const HolePlayed& hole) {
    score += hole.score();
    // Two or more under par is an eagle and not a birdie as well: a 3 on a par 5 adds to eagles
    // only.
    if (hole.isHoled) birdies += hole.score() == -1, eagles += hole.score() <= -2;
    for (const ShotPlayed& shot : hole.shots) {
        const float feet = shot.yards * GolfPhysicsUtils::YARDS_TO_FEET;
        if (shot.kind == ShotPlayed::Kind::Drive && shot.isForTheRecord) {
            yardsDriven += shot.yards;
            longestDrive = std::max(longestDrive, shot.yards);
        } else if (shot.kind == ShotPlayed::Kind::Putt) {
            feetPutted += feet;
            if (shot.isHoled) longestPutt = std::max(longestPutt, feet);
        }
    }
}

float ChallengeFigures::of(Type mission) const {
    // A drive of 299.6 yards becomes 300 and so meets a requirement of 300.
    const auto whole = [](float value) { return std::round(value); };  // as players read it
    switch (mission) {
        case Type::SCORE: return float(score);
        case Type::BIRDIES: return float(birdies);
        case Type::EAGLES: return float(eagles);
        case Type::DRIVE_YARDS_ROUND: return whole(yardsDriven);
        case Type::DRIVE_YARDS_HOLE: return whole(longestDrive);
        case Type::PUTT_FEET_HOLE_OVER: return whole(longestPutt);
        case Type::PUTT_FEET_ROUND_UNDER: return whole(feetPutted);
    }
    return 0;
}

static bool wantsLittle(Type mission) { return mission == Type::SCORE || mission == Type::PUTT_FEET_ROUND_UNDER; }

bool isBetterFor(Type mission, float value, float other) {
    return wantsLittle(mission) ? value < other : value > other;
}

bool fulfils(const ChallengeMission& mission, float value) {
    const auto required = float(mission.requirement);
    switch (mission.missionType) {
        case Type::SCORE: return value <= required;
        // Equal is not enough here: with 50 required, 49.6 feet were rounded to 50 and fail.
        case Type::PUTT_FEET_ROUND_UNDER: return value < required;
        case Type::PUTT_FEET_HOLE_OVER: return value > required;
        default: return value >= required;
    }
}

}
