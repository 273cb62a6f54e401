/*
 * Describes a course's challenges and works out how far a player has come in them. getProgress
 * turns the player's statistics into one number for a challenge, claimsOf and isClaimed look at
 * which tiers were claimed, and masteryTierOf places a percentage among the pins' thresholds.
 * Progress is passed in and never changed here.
 */
#include "features/equipment/CourseMasteryInfo.h"

#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "engine/describe/Fields.h"

namespace Game {

static constexpr const char* masteryTexts = "mastery";

// A tier without a number gives an empty text, not a 0.
static std::string shown(const int* number) { return number ? toText(*number, NumberFormat::Thousands) : ""; }

std::string CourseMasteryInfo::Challenge::getLocalizedDescription(CourseMasteryTier tier) const {
    const int* required = requirements.get(tier);
    // A requirement of exactly 1 takes the text "single" in place of the one for the score type; a
    // tier without a requirement leaves the type empty.
    const std::string type =
        required ? translate(masteryTexts, *required == 1 ? "single" : inLowerCase(scoreType)) : std::string();
    std::string key = "challenge." + inLowerCase(enumText(missionType));
    // Only MIN_WIND has texts of its own. Other parameter types share the plain key and show their
    // number through "param".
    if (parameterType == CourseMasteryParameterType::MIN_WIND) key += "." + inLowerCase(enumText(*parameterType));
    return translate(masteryTexts, key,
                     {{"req", shown(required)}, {"type", type}, {"param", shown(parameters.get(tier))}});
}

float CourseMasteryInfo::getProgress(const std::string& challengeId, const CourseMasteryProgress& gameplayStats,
                                     CourseMasteryTier tier) const {
    const auto found = std::ranges::find(challengeList, challengeId, &Challenge::id);
    // An id that is not in this course's list is an error of the caller, unlike missing progress,
    // which counts as 0.
    if (found == challengeList.end()) throw std::out_of_range("no challenge " + challengeId + " on " + course);
    // Challenges with a parameter are counted for each tier separately, so only here does the tier
    // matter; the statistics below are the same for all tiers.
    if (found->parameterType) {
        const auto* tiers = gameplayStats.challengeProgress.get(challengeId);
        const int* progress = tiers ? tiers->get(tier) : nullptr;
        return progress ? float(*progress) : 0;
    }
    const bool isStreak = found->scoreType == "streak", isTotal = found->scoreType == "total";
    // Scores are relative to par and better ones count too: a birdie, -1, also adds to the holes
    // at 0 or below. A score type that is neither "total" nor "streak" gives 0.
    auto holesAt = [&](int score) {
        return float(isTotal    ? gameplayStats.getScoreCountAtOrBelow(score)
                     : isStreak ? gameplayStats.getStreakAtOrBelow(score)
                                : 0);
    };
    switch (found->missionType) {
        case CourseMasteryMissionType::PAR: return holesAt(0);
        case CourseMasteryMissionType::BIRDIE: return holesAt(-1);
        case CourseMasteryMissionType::EAGLE: return holesAt(-2);
        // Only the total is counted here; a streak of these stays at 0.
        case CourseMasteryMissionType::ALBATROSS: return isTotal ? holesAt(-3) : 0;
        case CourseMasteryMissionType::HOLES_PLAYED: return float(gameplayStats.holesPlayed);
        case CourseMasteryMissionType::ACE: return float(gameplayStats.ace);
        case CourseMasteryMissionType::YARDS_DRIVEN: return gameplayStats.yardsDriven;
        case CourseMasteryMissionType::YARDS_HIT: return gameplayStats.yardsHit;
        case CourseMasteryMissionType::FEET_PUTT: return gameplayStats.feetPutt;
        case CourseMasteryMissionType::GIR: return float(gameplayStats.gir);
        default: return 0;
    }
}

// Goes by the tiers that have course points. If a challenge offers 10 and 20 points and only the
// first tier is claimed, it adds 2 tiers and 30 points to the overall sums, and 1 tier and 10
// points to the claimed ones.
CourseMasteryInfo::Claims CourseMasteryInfo::claimsOf(const CourseMasteryProgress& progress) const {
    Claims claims;
    for (auto& challenge : challengeList)
        for (auto& [tier, points] : challenge.coursePoints) {
            ++claims.allTiers;
            claims.allPoints += points;
            if (!progress.hasClaimed(challenge.id, tier)) continue;
            ++claims.tiers;
            claims.points += points;
        }
    return claims;
}

// A challenge without a requirement for this tier does not stand in the way, so a tier that no
// challenge has counts as claimed.
bool CourseMasteryInfo::isClaimed(CourseMasteryTier tier, const CourseMasteryProgress& progress) const {
    return std::ranges::all_of(challengeList, [&](const Challenge& challenge) {
        return !challenge.requirements.contains(tier) || progress.hasClaimed(challenge.id, tier);
    });
}

CourseMasteryTier masteryTierOf(const Map<CourseMasteryTier, CourseMasteryPin>& pins, float percentageCompleted) {
    // The order matters, since the first tier whose threshold is not exceeded wins. With
    // thresholds of 25, 50 and 75, 25 is still BRONZE, 26 is SILVER and 80 is MASTERED. A tier
    // without a pin is passed over.
    for (auto tier : {CourseMasteryTier::BRONZE, CourseMasteryTier::SILVER, CourseMasteryTier::GOLD})
        if (const auto* pin = pins.get(tier); pin && percentageCompleted <= float(pin->threshold)) return tier;
    return CourseMasteryTier::MASTERED;
}

void CourseMasteryInfo::Challenge::describe(Fields<Challenge>& f) {
    f("id", &Challenge::id), f("missionType", &Challenge::missionType), f("scoreType", &Challenge::scoreType);
    f("parameterType", &Challenge::parameterType), f("parameters", &Challenge::parameters);
    f("requirements", &Challenge::requirements), f("coursePoints", &Challenge::coursePoints);
}
void CourseMasteryInfo::describe(Fields<CourseMasteryInfo>& f) {
    f("course", &CourseMasteryInfo::course), f("holeCount", &CourseMasteryInfo::holeCount);
    f("challengeList", &CourseMasteryInfo::challengeList);
}

}
