#pragma once
#include "engine/physics/PhysicsScene.h"
#include "physics/ball/Ball.h"

namespace Game {

// The ground below a ball, as the last ray found it. Feet.
struct GroundRaytraceResult {
    bool hasGroundInfo = false;
    TerrainType terrain = TerrainType::Tee;  // kept instead of what was hit, which goes with its hole
    Vec3 groundNormal{0, 1, 0}, groundHitPoint{0};
    Vec3 startPoint{0};  // of the ball at that time
    double timestamp = 0;
    float rangeUsed = 0;
    float distFromCenter = 0, distFromBottom = 0;
};

// Tells which ground lies below a ball, with one ray for as many callers as possible. Each caller says how old an
// answer may be, or how far the ball may have moved since. They all get the same object: read it at once.
class BallGroundRaytracer : public Component, public BallGroundRaytracerApi {
public:
    const GroundRaytraceResult& getNewRaytrace(float traceRange);
    const GroundRaytraceResult& getRaytraceWithinTime(float maxAge, float traceRange);
    const GroundRaytraceResult& getRaytraceWithinDistance(float maxDist, float traceRange);
    const GroundRaytraceResult& getRaytraceWithinTimeAndDist(float maxAge, float maxDist, float traceRange);
    // From the ball's lowest point.
    std::optional<float> getGroundDistanceWithinTime(float maxAge, float traceRange) override;

    static void describe(Fields<BallGroundRaytracer>&) {}

private:
    GroundRaytraceResult cachedRaytrace;
};

}
