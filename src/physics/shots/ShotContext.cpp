/*
 * Bends a computer golfer's attempt to the rule its game mode sets, and puts the situation into
 * words. The rule decides whether an error in power, or in both power and direction, is drawn from
 * the caller's generator. The error goes straight into the caller's player record, so a second
 * call on the same record adds to the first.
 */
#include "physics/shots/ShotContext.h"

#include <algorithm>

namespace Game {

static float randomSign(Random& random) { return random.between(0, 10) % 2 == 1 ? 1.0f : -1.0f; }

ShotContext::ShotContext(AiRules aiRules, const CourseParams& courseParams, int shotNumber, float thinkingDelay,
                         WindForShotDelegate windForShotDelegate, int desiredStrokes, float desiredDistanceMin,
                         float desiredDistanceMax)
    : aiRules(aiRules),
      par(courseParams.par),
      shotNumber(shotNumber),
      thinkingDelay(thinkingDelay),
      windForShotDelegate(std::move(windForShotDelegate)),
      desiredStrokes(desiredStrokes),
      origDesiredStrokes(desiredStrokes),
      desiredDistanceMin(desiredDistanceMin),
      desiredDistanceMax(desiredDistanceMax),
      courseParams(courseParams) {}

bool ShotContext::applyRuleAdjustments(PlayerParameters& player, int tryCount, int holePar, Random& random) const {
    float pushPull = 0, power = 0;
    bool mustMiss = false;
    switch (aiRules) {
        case AiRules::NONE:
        case AiRules::MUST_LOSE: break;
        // The tee shot is number 0, so holing this one takes shotNumber + 1 strokes. On a par 4,
        // shotNumber 3 would make 4 and has to miss, while shotNumber 4 would make 5 and may drop.
        case AiRules::BOGEY_OR_WORSE: mustMiss = shotNumber + 1 <= holePar; break;  // holing now would be too good
        case AiRules::CLOSEST_TO_PIN_ERROR:
            power = random.between(0.025f, 0.05f);
            power *= randomSign(random);
            break;
        case AiRules::MUST_MISS:
        case AiRules::DESIRED_STROKES:
        case AiRules::DESIRED_DISTANCE: mustMiss = true; break;
    }
    if (mustMiss) {
        // The error widens with the tries: 2.5 to 5 degrees on the first, 7.5 to 15 on the third.
        pushPull = random.between(2.5f * float(tryCount), 5.0f * float(tryCount));
        pushPull *= randomSign(random);
        power = player.power * random.between(0.01f, 0.1f);
        power *= randomSign(random);
    }
    player.pushPull += pushPull;
    // This holds under every rule, NONE included: a power of 0.05 leaves as 0.1.
    player.power = std::clamp(player.power + power, 0.1f, 1.1f);
    return mustMiss;
}

std::string ShotContext::CourseParams::ToString() const {
    return courseId + "-" + std::to_string(hole) + " - par=" + std::to_string(par) +
           " teeIndex=" + std::to_string(teeIndex) + " pinIndex=" + std::to_string(pinIndex);
}

std::string ShotContext::ToString() const {
    return "ShotContext(aiRules=" + std::string(enumText(aiRules)) + ")(par=" + std::to_string(par) +
           ")(shotNumber=" + std::to_string(shotNumber) + ")(desiredStrokes=" + std::to_string(desiredStrokes) +
           ")(courseParams=" + courseParams.ToString() + ")";
}

}
