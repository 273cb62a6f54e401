#pragma once
#include "engine/describe/Fields.h"
#include "engine/math/Curve.h"

namespace Game {

using namespace engine;

// How closely a trail follows the flight. A new point comes when one of these is reached.
struct BallTrailResolution {
    int maxLinePoints = 300;      // the ball's own place included
    float maxSegmentLength = 4;   // feet
    float maxDegreeAngle = 10;    // of a turn
    float minTimeOffset = 0.01f;  // seconds between two points, at least

    static void describe(auto& f) {
        f("maxLinePoints", &BallTrailResolution::maxLinePoints);
        f("maxSegmentLength", &BallTrailResolution::maxSegmentLength);
        f("maxDegreeAngle", &BallTrailResolution::maxDegreeAngle);
        f("minTimeOffset", &BallTrailResolution::minTimeOffset);
    }
};

// Seconds; widths in units of the screen, so that the line is seen from any distance.
struct BallTrailScriptableData {
    BallTrailResolution resolution;
    float trailLifeTime = 2;  // how much of the flight a line behind the ball shows
    float trailFadeTime = 2;  // of a whole line, after the ball has stopped
    float width = 12, puttWidth = 6, hem = 1.6f;
    Curve animationCurve;  // of the width, from the ball to the tail
    Gradient gradient;

    static void describe(auto& f) {
        f("resolution", &BallTrailScriptableData::resolution);
        f("trailLifeTime", &BallTrailScriptableData::trailLifeTime);
        f("trailFadeTime", &BallTrailScriptableData::trailFadeTime);
        f("width", &BallTrailScriptableData::width);
        f("puttWidth", &BallTrailScriptableData::puttWidth);
        f("hem", &BallTrailScriptableData::hem);
        f("animationCurve", &BallTrailScriptableData::animationCurve);
        f("gradient", &BallTrailScriptableData::gradient);
    }
};

}
