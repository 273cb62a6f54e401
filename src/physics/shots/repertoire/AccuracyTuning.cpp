#include "physics/shots/repertoire/AccuracyTuning.h"

#include "physics/ground/GolfPhysicsUtils.h"

namespace Game {

namespace {

const ComponentClass<AccuracyTuning> accuracyTuning("AccuracyTuning");

}

void AccuracyTuning::generateTuningTables() {
    drawFadeValues.clear();
    pushPullValues.clear();
    auto valueOf = [](int gradation, float minimum, float maximum) {
        return GolfPhysicsUtils::MapRange(float(gradation), 0, NUMBER_OF_TUNING_GRADATIONS, minimum, maximum);
    };
    int gradation = NUMBER_OF_TUNING_GRADATIONS;  // one less for each club
    for (auto club : {ClubType::Driver, ClubType::Wood, ClubType::LongIron, ClubType::ShortIron, ClubType::RoughIron,
                      ClubType::SandWedge, ClubType::Wedge}) {
        drawFadeValues[club] = valueOf(gradation, DRAW_FADE_MIN, DRAW_FADE_MAX);
        pushPullValues[club] = valueOf(gradation, PUSH_PULL_MIN, PUSH_PULL_MAX);
        --gradation;
    }
}

ShotValues AccuracyTuning::getShotValues(SwingType swingType) const {
    if (swingType == SwingType::Putt) return PuttShotValues(getDrawFade(), getPushPull());
    return FullSwingShotValues(getDrawFade(), getPushPull());
}

}
