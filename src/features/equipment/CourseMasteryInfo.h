#pragma once
#include "features/equipment/CourseMasteryUserData.h"
#include "models/GameDataRecords.h"

namespace Game {

enum class CourseMasteryMissionType {
    PAR,
    BIRDIE,
    EAGLE,
    ALBATROSS,
    HOLES_PLAYED,
    LONG_DRIVE,
    LONG_PUTT,
    ACE,
    YARDS_DRIVEN,
    YARDS_HIT,
    FEET_PUTT,
    DUNK,
    CHIP,
    GIR
};
enum class CourseMasteryParameterType { MIN_DISTANCE, MIN_WIND };

// One course and what can be mastered on it.
struct CourseMasteryInfo {
    struct Challenge {
        std::string id;  // unique on the course
        CourseMasteryMissionType missionType{};
        std::string scoreType;  // "total", or "streak": in a row
        std::optional<CourseMasteryParameterType> parameterType;
        Map<CourseMasteryTier, int> parameters;    // the least distance or wind
        Map<CourseMasteryTier, int> requirements;  // how much of it; a tier that is missing has no such challenge
        Map<CourseMasteryTier, int> coursePoints;

        std::string getLocalizedDescription(CourseMasteryTier tier) const;
        static void describe(Fields<Challenge>& f);
    };
    std::string course;
    int holeCount = 0;
    std::vector<Challenge> challengeList;  // as they are shown

    // How much is done of what the tier requires. Throws std::out_of_range for a challenge that is not on the course.
    float getProgress(const std::string& challengeId, const CourseMasteryProgress& gameplayStats,
                      CourseMasteryTier tier) const;

    // What the player has claimed, and all that there is. Each tier of a challenge counts by itself.
    struct Claims {
        int tiers = 0, allTiers = 0;
        int points = 0, allPoints = 0;
    };
    Claims claimsOf(const CourseMasteryProgress& progress) const;
    bool isClaimed(CourseMasteryTier tier,
                   const CourseMasteryProgress& progress) const;  // by all challenges that have it
    static void describe(Fields<CourseMasteryInfo>& f);
};

// Which mastery pin goes with a share of all points, in per cent.
CourseMasteryTier masteryTierOf(const Map<CourseMasteryTier, CourseMasteryPin>& pins, float percentageCompleted);

}
