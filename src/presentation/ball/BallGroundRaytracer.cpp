/*
 * Casts a ray straight down from the ball and keeps the result, so that later questions can often
 * be met without another ray. The variants by time and by distance end in
 * getRaytraceWithinTimeAndDist, which holds the kept result against the caller's limits. The
 * references handed out all lead to this one result, so the next ray also changes what an earlier
 * caller still holds.
 */
#include "presentation/ball/BallGroundRaytracer.h"

#include "physics/ground/GolfGameLayers.h"
#include "physics/ground/GolfPhysicsUtils.h"

namespace Game {

static const ComponentClass<BallGroundRaytracer> ballGroundRaytracer("BallGroundRaytracer");

constexpr float ballRadius = 0.1f;

const GroundRaytraceResult& BallGroundRaytracer::getNewRaytrace(float traceRange) {
    static const LayerMask ground = layerMask({GolfGameLayers::LAYER_PLAYABLE_AREA});
    const Vec3 from = node().position();
    GroundRaytraceResult found;
    found.timestamp = world().time.game;
    found.rangeUsed = traceRange;
    found.startPoint = from;
    ColliderHit hit;
    found.hasGroundInfo = world().part<PhysicsScene>().rayCast(from, -engine::up, traceRange, ground, hit);
    if (found.hasGroundInfo) {
        found.terrain = GolfPhysicsUtils::GetTerrainType(hit, found.terrain);
        found.groundNormal = hit.normal;
        found.groundHitPoint = hit.point;
        found.distFromCenter = glm::distance(from, hit.point);
        // The ray starts at the centre: with the ground 0.15 below it, the ball's lowest point is
        // 0.05 above the ground.
        found.distFromBottom = found.distFromCenter - ballRadius;
    }
    // A miss is kept as well, so ground that is out of reach does not cost a ray per question.
    return cachedRaytrace = found;
}

const GroundRaytraceResult& BallGroundRaytracer::getRaytraceWithinTimeAndDist(float maxAge, float maxDist,
                                                                              float traceRange) {
    const auto& last = cachedRaytrace;
    // A ray of range 0.25 cannot answer for a range of 1.
    const bool isGood = traceRange <= last.rangeUsed && world().time.game - last.timestamp <= maxAge &&
                        glm::distance(node().position(), last.startPoint) <= maxDist;
    return isGood ? last : getNewRaytrace(traceRange);
}

const GroundRaytraceResult& BallGroundRaytracer::getRaytraceWithinTime(float maxAge, float traceRange) {
    return getRaytraceWithinTimeAndDist(maxAge, INFINITY, traceRange);
}

const GroundRaytraceResult& BallGroundRaytracer::getRaytraceWithinDistance(float maxDist, float traceRange) {
    return getRaytraceWithinTimeAndDist(INFINITY, maxDist, traceRange);
}

std::optional<float> BallGroundRaytracer::getGroundDistanceWithinTime(float maxAge, float traceRange) {
    const auto& below = getRaytraceWithinTime(maxAge, traceRange);
    return below.hasGroundInfo ? std::optional(below.distFromBottom) : std::nullopt;
}

}
