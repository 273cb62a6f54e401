/*
 * Gives a shot its power, curve and sideways push. The component fills two tables, one value per
 * club, when it starts; they must be filled before a getter is called, since both getters look up
 * the driver's entry. getShotValues picks the power by swing type and adds those two driver values
 * to it.
 */
#include "engine/world/Component.h"
#include "models/PhysicsTuningData.h"
#include "physics/ground/GolfPhysicsUtils.h"

namespace Game {

// What shapes one kind of shot.
struct ShotValues {
    float power = 1, pushPull = 0, drawFade = 0, loft = 0;

    ShotValues() = default;
    // Takes drawFade before pushPull, while the fields stand the other way round. Both are floats,
    // so swapped arguments would compile unnoticed.
    ShotValues(float power, float drawFade, float pushPull, float loft = 0)
        : power(power), pushPull(pushPull), drawFade(drawFade), loft(loft) {}
};
struct FullSwingShotValues : ShotValues {
    FullSwingShotValues(float drawFade, float pushPull) : ShotValues(0.9144f, drawFade, pushPull) {}
};
struct PuttShotValues : ShotValues {
    PuttShotValues(float drawFade, float pushPull) : ShotValues(0.95f, drawFade, pushPull) {}
};
struct ChipShotValues : ShotValues {
    ChipShotValues(float drawFade, float pushPull) : ShotValues(0.893f, drawFade, pushPull, 2.1414f) {}
};
struct PitchShotValues : ShotValues {
    PitchShotValues(float drawFade, float pushPull) : ShotValues(0.85f, drawFade, pushPull, 2.1414f) {}
};

// How strongly an inaccurate swing curves the ball and pushes it aside, for each club but the putter.
class AccuracyTuning : public Component {
public:
    // The draw-fade maximum is the lower number but the stronger curve. Both push-pull bounds are
    // 0, so that range has no width.
    static constexpr float DRAW_FADE_MIN = -0.5f, DRAW_FADE_MAX = -0.9f, PUSH_PULL_MIN = 0, PUSH_PULL_MAX = 0;
    static constexpr int NUMBER_OF_TUNING_GRADATIONS = 12;

    OrderedMap<ClubType, float> drawFadeValues, pushPullValues;

    void generateTuningTables();
    // Those of the driver, whatever the club.
    float getDrawFade() const { return drawFadeValues.at(ClubType::Driver); }
    float getPushPull() const { return pushPullValues.at(ClubType::Driver); }
    ShotValues getShotValues(SwingType swingType) const;

private:
    void started() override { generateTuningTables(); }
};

static const ComponentClass<AccuracyTuning> accuracyTuning("AccuracyTuning");

void AccuracyTuning::generateTuningTables() {
    drawFadeValues.clear();
    pushPullValues.clear();
    auto valueOf = [](int gradation, float minimum, float maximum) {
        return GolfPhysicsUtils::MapRange(float(gradation), 0, NUMBER_OF_TUNING_GRADATIONS, minimum, maximum);
    };
    int gradation = NUMBER_OF_TUNING_GRADATIONS;  // one less for each club
    // The order of this list sets the values: the driver gets gradation 12, the end at the
    // maximum, and the Wedge, seventh in line, gets 6. Thirteen clubs fit before the count falls
    // below 0.
    for (auto club : {ClubType::Driver, ClubType::Wood, ClubType::LongIron, ClubType::ShortIron, ClubType::RoughIron,
                      ClubType::SandWedge, ClubType::Wedge}) {
        drawFadeValues[club] = valueOf(gradation, DRAW_FADE_MIN, DRAW_FADE_MAX);
        pushPullValues[club] = valueOf(gradation, PUSH_PULL_MIN, PUSH_PULL_MAX);
        --gradation;
    }
}

ShotValues AccuracyTuning::getShotValues(SwingType swingType) const {
    // Any swing but a putt gets the full swing's power.
    if (swingType == SwingType::Putt) return PuttShotValues(getDrawFade(), getPushPull());
    return FullSwingShotValues(getDrawFade(), getPushPull());
}

}
