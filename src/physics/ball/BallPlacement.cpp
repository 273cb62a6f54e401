// Where a ball comes to lie.
#include "engine/log/Log.h"
#include "engine/text/PlainText.h"
#include "physics/ball/Ball.h"
#include "physics/ground/GolfGameLayers.h"
#include "physics/ground/GolfPhysicsUtils.h"
#include "physics/ground/TerrainUtils.h"
#include "physics/simulation/SimulationManager.h"

namespace Game {

namespace {

// All four are in feet.
constexpr float lookFrom = 50;           // feet above the point
constexpr float lookFromUnknown = 1500;  // for a point at height 0: it may have none
constexpr float highestStart = 15000;
constexpr float searchAbove = 500;

}

// The height of the ball's centre over the hit point: the softer the ground, the deeper the ball
// sinks in. With a radius of 0.06 it is 0.049 on a fairway and 0.031 in a bunker. The gap is part
// of both.
float Ball::getYOffsetToPlaceBall(TerrainType terrain) const {
    constexpr float gap = 0.001f;
    float radius = getRadius();
    switch (terrain) {
        case TerrainType::Fairway:
        case TerrainType::Fringe:
        case TerrainType::Mulch: return radius - radius / 5 + gap;
        case TerrainType::RoughDeep:
        case TerrainType::Sand:
        case TerrainType::Bunker: return radius - radius / 2 + gap;
        case TerrainType::RoughShallow:
        case TerrainType::Gravel: return radius - radius / 3 + gap;
        default: return (TerrainUtils::isGreen(terrain) ? radius - radius / 6 : radius) + gap;
    }
}

// Finds where the ball would rest on the ground below. That ground becomes the terrain under the ball.
std::optional<Vec3> Ball::findGround(const Vec3& from, float length) {
    ColliderHit hit;
    if (!world().part<PhysicsScene>().rayCast(from, -up, length, GolfGameLayers::ballPlacement(), hit))
        return std::nullopt;
    // The terrain has to be set before the next line, which reads it for the offset. Ground of no
    // known type counts as a tee, where the ball does not sink in.
    setCurrentTerrainUnderBall(GolfPhysicsUtils::GetTerrainType(hit, TerrainType::Tee));
    return hit.point + up * getYOffsetToPlaceBall(terrainUnderBall);
}

void Ball::placeBallAtPosition(const Vec3& requested) {
    if (isBallInMotion()) {
        // Ends the flight without telling anybody. Otherwise its record would put the ball back into the air, and its
        // simulation would look for ground that may be gone.
        if (auto* manager = SimulationManager::instance()) manager->cancelSim(ballSimulation.get());
        ballState = BallStates::BALLSTATE_IDLE;
        isPlayingBack = false;
        ballFlightPredicate = nullptr;
        setFlightPaused(false);
    }
    node().setActive(true);
    auto& scene = world().part<PhysicsScene>();
    // The rays below have to meet the colliders where they are now.
    scene.refresh();
    auto groundBelow = [&](const Vec3& point, float length, ColliderHit& hit) {
        return scene.rayCast(point, -up, length, GolfGameLayers::ballPlacement(), hit);
    };
    auto reportMissing = [&](const Vec3& at) {
        logError("Couldn't find ground: [" + GolfGameSettings::getCurrentCourseHoleInfoString() + "] @ pos [" +
                 GolfPhysicsUtils::vec3Str(requested) +
                 "] and DebugInfo: " + GolfPhysicsUtils::getDebugInfo(at, getRadius()) + " ");
        return at;
    };

    // The ray ends 50 feet below the requested height in each case. For a height of 10 it starts
    // at 60 and is 100 long, so it reaches -40. Height 0 starts at 1500 and is 1550 long. If
    // overlapping terrain is found overhead at 22, the ray starts there and is 62 long, which
    // keeps the ball under that terrain instead of on top of it.
    Vec3 from = requested + up * lookFrom;
    ColliderHit hit;
    if (isZero(requested.y))
        from.y = lookFromUnknown;
    else if (checkForOverlappingTerrain && scene.rayCast(requested, up, lookFrom, GolfGameLayers::ballPlacement(), hit))
        from.y = hit.point.y;
    float length = std::abs(from.y - requested.y) + lookFrom;
    std::optional<Vec3> found = findGround(from, length);
    Vec3 place = found ? *found : reportMissing(from);
    // A second look from the place just found. It fails if the first search found nothing and
    // `place` is still the start of the ray, or if the ball would hang over a gap.
    if (!groundBelow(place, length, hit)) {
        Vec3 highest(requested.x, highestStart, requested.z);
        found = findGround(highest, INFINITY);
        place = found ? *found : reportMissing(highest);
        // `hit` is written again here, so the log shows the ground below the second place and not
        // that of the first search.
        bool isGround = groundBelow(place, INFINITY, hit);
        logError("Ball::placeBallAtPosition --> SECOND PLACEMENT " + std::string(isGround ? "SUCCEEDED" : "FAILED") +
                 " on [" + GolfGameSettings::getCurrentCourseHoleInfoString() + "] at [" +
                 GolfPhysicsUtils::vec3Str(requested) + "]\n cast point = [" + GolfPhysicsUtils::vec3Str(highest) +
                 "] raycastLength = [" + numberText(length) + "]\n hit position = [" +
                 (isGround ? GolfPhysicsUtils::vec3Str(hit.point) : "null") +
                 "\n ball position = " + GolfPhysicsUtils::vec3Str(place) +
                 "] and DebugInfo: " + GolfPhysicsUtils::getDebugInfo(highest, getRadius()));
        if (!isGround) place = requested;  // play goes on where it was wanted, not high in the air
    }
    // The marks are told before the node moves, while position() still gives the old place.
    for (auto& mark : {groundDecalHandler, groundTrailHandler})
        if (mark) mark->onBallMoved(position(), place);
    initPos = place;
    node().setPosition(place);
    enableShadow(true);
}

// Answers where a ball would lie without moving this one. It casts its own ray instead of calling
// findGround, which would change the terrain under the ball.
Vec3 Ball::getValidBallPosition(const Vec3& position) const {
    auto& scene = world().part<PhysicsScene>();
    scene.refresh();
    // A point at height 10 gives a ray from 510 down to -1000, and one at -800 a ray from -300
    // down to -1300. Without a hit the start of the ray is returned.
    Vec3 from = position + up * searchAbove;
    ColliderHit hit;
    // As far below the point as above it, and down to height 0 at least.
    float length = std::max(from.y, 0.0f) + 2 * searchAbove;
    if (!scene.rayCast(from, -up, length, GolfGameLayers::ballPlacement(), hit)) return from;
    return hit.point + up * getYOffsetToPlaceBall(GolfPhysicsUtils::GetTerrainType(hit, TerrainType::Tee));
}

void Ball::placeBallInHole() {
    auto& scene = world().part<PhysicsScene>();
    scene.refresh();
    // Starts a little below the hole's position and tests all layers, not just those for placing a
    // ball. The ball is put on the hit point itself, with no offset for its radius.
    Vec3 from = holePosition - up * 0.2f;
    ColliderHit hit;
    node().setPosition(scene.rayCast(from, -up, INFINITY, allLayers, hit) ? hit.point : from);
    enableShadow(false);
}

}
