#pragma once
#include <functional>
#include <optional>
#include <string>

#include "engine/random/Random.h"
#include "physics/ground/Wind.h"
#include "physics/shots/ParameterRecords.h"

namespace Game {

// What a computer golfer wants from its next shot.
struct ShotContext {
    static constexpr float DEFAULT_THINKING_DELAY = 15;  // seconds
    static constexpr int DESIRED_STROKES_DEFAULT = -1;   // none
    static constexpr float DESIRED_DISTANCE_DEFAULT = -1;

    // How a game mode makes it play worse than it could, or to a plan.
    enum class AiRules {
        NONE,
        BOGEY_OR_WORSE,
        CLOSEST_TO_PIN_ERROR,
        MUST_MISS,
        MUST_LOSE,
        DESIRED_STROKES,
        DESIRED_DISTANCE,
    };
    struct CourseParams {
        std::string courseId;
        int hole = 0, par = 0, teeIndex = 0, pinIndex = 0;
        std::string ToString() const;
    };
    using WindForShotDelegate = std::function<Wind()>;

    ShotContext() = default;
    ShotContext(AiRules aiRules, const CourseParams& courseParams, int shotNumber, float thinkingDelay,
                WindForShotDelegate windForShotDelegate, int desiredStrokes, float desiredDistanceMin,
                float desiredDistanceMax);
    void copy(const ShotContext& other) { *this = other; }

    AiRules aiRules = AiRules::NONE;
    int par = 0;
    int shotNumber = 0;                            // 0 is the tee shot
    float thinkingDelay = DEFAULT_THINKING_DELAY;  // from the ball's rest to the shot, at least
    WindForShotDelegate windForShotDelegate;       // may be missing
    int desiredStrokes = DESIRED_STROKES_DEFAULT;  // for the hole; grows when the planned last stroke misses
    int origDesiredStrokes = DESIRED_STROKES_DEFAULT;
    float desiredDistanceMin = DESIRED_DISTANCE_DEFAULT,
          desiredDistanceMax = DESIRED_DISTANCE_DEFAULT;  // feet to the hole
    CourseParams courseParams;

    // Bends an attempt as the rule says; `tryCount` is 1 to 3, `holePar` that of the hole being played. True when the
    // ball must not drop. The same generator gives the same bend: the order of its draws is fixed.
    bool applyRuleAdjustments(PlayerParameters& player, int tryCount, int holePar, Random& random) const;

    std::string ToString() const;
};

}
