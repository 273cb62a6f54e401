// How a step moves the ball: sweeps against the course, the ground under a rolling ball, and the cup.
#include "core/math/MathUtil.h"
#include "physics/ground/GolfGameLayers.h"
#include "physics/ground/GolfPhysicsUtils.h"
#include "physics/shots/FlightComputer.h"
#include "physics/simulation/BallSimulation.h"

namespace Game {

// A sweep starts this much higher, so that the ground a ball rests on lies ahead of it.
static constexpr Vec3 lift{0, GolfPhysicsUtils::PHYSX_SHPERECAST_OFFSET, 0};
static constexpr float followReach = 0.15f;  // feet that a rolling ball is pulled down at most, besides falling

static float square(const Vec3& v) { return glm::dot(v, v); }

LayerMask BallSimulation::getRaycastLayers(bool includeFlag) const {
    return includeFlag ? GolfGameLayers::ballRayCast() : GolfGameLayers::ballRayCastWithoutFlag();
}

// Copies a contact into the simulation's own record. hit.surface is null without a collider and
// otherwise points into surfaces, so the record must not be used after those are gone.
void BallSimulation::take(const ColliderHit& from, ModifiableHitInfo& hit) {
    hit.normal = from.normal;
    hit.point = from.point;
    hit.distance = from.distance;
    hit.material = GolfPhysicsUtils::getSafePhysicsMaterial(from.collider);
    hit.surface = from.collider ? &surfaces.of(hit.material) : nullptr;
    hit.transform = from.collider ? from.collider->owner : Ref<Object>();
    hit.layer = from.collider ? from.collider->layer() : 0;
}

bool BallSimulation::sweepBall(const Vec3& origin, const Vec3& direction, float length, LayerMask layers,
                               ModifiableHitInfo& hit) {
    if (simConfig.virtualTerrain) return spherecastVirtual(origin, direction, length, hit);
    ColliderHit found;
    bool isHit = surroundings.sphereCast(scene, origin, getRadius(), direction, length, layers, found);
    take(found, hit);
    // isHit comes first, since hit.surface may be null on a miss. Near the hole or a pin the plain
    // normal stays, even on smooth ground.
    if (isHit && hit.surface->isSmooth && hit.layer != GolfGameLayers::trunks() && isSafeToUseWeightedNormal(hit.point))
        hit.normal = GolfPhysicsUtils::GetSphereCastHitSurfaceNormal(found);
    return isHit;
}

// What the ball falls in a step, and a little more.
float BallSimulation::groundReach() const {
    // With a fall of 2, a step of 0.01 and a gravity of 32, this is 0.02 + 0.0032 + 0.15 = 0.1732.
    float step = simConfig.step;
    return std::abs(curState.velocity.y) * step + step * step * std::abs(simConfig.gravity.y) + followReach;
}

// Finds where a move from start to end leaves the ball. The way itself is swept first; a rolling
// ball that meets nothing is then swept down, to follow falling ground; failing that, the ball
// goes to end. The result lives in collResult, so the next call overwrites it.
CollisionResult& BallSimulation::findCollisions(const Vec3& start, const Vec3& end) {
    const LayerMask lid = simConfig.ignoreOpenCup ? GolfGameLayers::openCupLid() : 0;
    const LayerMask layers = getRaycastLayers(!simConfig.ignoreOpenCup && !simConfig.ignoreFlag) | lid;
    auto& coll = collResult;
    auto& hit = coll.final;

    // The start alone is lifted, so the sweep leans down slightly and meets the ground under a
    // resting ball.
    Vec3 origin = start + lift, way = end - origin, direction = normalized(way);
    const float length = glm::length(way);
    coll.hitSomething = sweepBall(origin, direction, length, layers, hit);
    if (coll.hitSomething && hit.surface && hit.surface->type == TerrainType::FlagPin) {
        // Without the lift: with each step against the pole, the ball would climb by it.
        const float share = hit.distance / std::max(length, CONTACT_OFFSET);
        // share is the part of the way before the pole: 0.5 out of 2 gives 0.25. The lower bound
        // on length avoids a division by zero, and the push along the normal keeps the ball off
        // the pole.
        coll.restPos = start + (end - start) * share + hit.normal * CONTACT_OFFSET;
    } else if (coll.hitSomething) {
        coll.restPos = origin + direction * (hit.distance - CONTACT_OFFSET);
    } else if (curState.state == BallSimState::Rolling) {
        origin = end + lift;
        coll.hitSomething = sweepBall(origin, -up, groundReach(), layers, hit);
        if (coll.hitSomething) coll.restPos = origin - up * (hit.distance - CONTACT_OFFSET);
    }
    if (!coll.hitSomething) coll.restPos = end;

    bool isOnLid = coll.hitSomething && !simConfig.virtualTerrain && (maskOf(hit.layer) & lid);
    if (isOnLid) {
        // Once true, the answer is kept and not worked out again; wasOverCup is kept in the same
        // way.
        if (!willSinkIfCupIsOpen) checkIfBallWillSinkIfCupLidIsOpen(start, end, way);
        wasOverCup = willSinkIfCupIsOpen || wasOverCup || isOnCupLid(hit.point) ||
                     MathUtil::isLineSegmentIntersectingWithCircleOnXZPlane(holePos, Cup::passedRadius, start, end);
    }
    return coll;
}

// Would the ball have dropped, had the lid been open? Nothing may be in its way, no ground near below, and the next
// move must lead down.
void BallSimulation::checkIfBallWillSinkIfCupLidIsOpen(const Vec3& start, const Vec3& end, const Vec3& way) {
    // The lid is not added to these layers, unlike in findCollisions. The casts use a local hit,
    // so collResult stays as it is, and an early return leaves willSinkIfCupIsOpen false, since
    // the caller asks only while it is false.
    const LayerMask layers = getRaycastLayers(!simConfig.ignoreOpenCup && !simConfig.ignoreFlag);
    ColliderHit hit;
    if (scene.sphereCast(start + lift, getRadius(), normalized(way), glm::length(way), layers, hit)) return;
    if (scene.sphereCast(end + lift, getRadius(), -up, groundReach(), layers, hit)) return;
    auto& model = *shotSetupData;
    Vec3 velocity = curState.velocity, spin = curState.spin;
    auto air = FlightComputer::getAir(velocity, spin, model);
    Vec3 acceleration = air.drag + air.lift + simConfig.gravity;
    // Predicts the position one step after end from drag, lift and gravity, without wind. The dot
    // product below is 1 for a move straight down, about 0.71 at 45 degrees and 0 on the level.
    Vec3 next = end + simConfig.step * (velocity + simConfig.step * acceleration);
    willSinkIfCupIsOpen = glm::dot(normalized(next - curState.position), -up) > SINK_DOT_PRODUCT_THRESHOLD;
}

bool BallSimulation::isNotNearAnyPin(const Vec3& point) const {
    for (auto& pin : pinPositions)
        if (square(point - pin) < MIN_DIST_SQR_FROM_CUP_TO_USE_WEIGHTED_NORMAL) return false;
    return true;
}

bool BallSimulation::isSafeToUseWeightedNormal(const Vec3& point) const {
    return square(point - holePos) > MIN_DIST_SQR_FROM_CUP_TO_USE_WEIGHTED_NORMAL && isNotNearAnyPin(point);
}

bool BallSimulation::isOnCupLid(const Vec3& point) const {
    return square(point - holePos) <= Cup::passedRadius * Cup::passedRadius;
}

// The ray reaches two radii down, so a ball close above the cup layer counts as in the cup before
// it touches.
bool BallSimulation::isInCup(const Vec3& endPos, float radius) const {
    ColliderHit hit;
    return scene.overlapsSphere(endPos, radius, GolfGameLayers::cup()) ||
           scene.rayCast(endPos, -up, 2 * radius, GolfGameLayers::cup(), hit);
}

bool BallSimulation::collidedWithBottomOfCup(const CollisionResult& coll) const {
    return coll.hitSomething && (maskOf(coll.final.layer) & GolfGameLayers::cup());
}

bool BallSimulation::isBallBelowGround() const {
    return GolfPhysicsUtils::GetBallHeightAboveGround(curState.position) < getRadius();
}

// An override wins over whatever was touched. Null means neither an override nor a surface, and
// the state methods then stop the simulation.
const TerrainParameters* BallSimulation::getTerrain(const CollisionResult& coll) const {
    if (shotSetupData->courseOverride) return &*shotSetupData->courseOverride;
    return coll.final.surface ? coll.final.surface->terrain : nullptr;
}

// Sweeps against a level plane at virtualHeight. A ball whose underside starts below it, or does
// not get down to it, misses. With the plane at 0, a radius of 0.1 and a start.y of 1, straight
// down gives a distance of (0.1 + 0 - 1) / -1 = 0.9. Material, surface and layer in hit stay as
// they were.
bool BallSimulation::spherecastVirtual(const Vec3& start, const Vec3& dir, float len, ModifiableHitInfo& hit) const {
    float height = simConfig.virtualHeight, radius = getRadius();
    if (height > start.y - radius || height < start.y + dir.y * len - radius) return false;
    hit.distance = dir.y != 0 ? (radius + height - start.y) / dir.y : 0;
    hit.normal = up;
    hit.point = start + dir * hit.distance - up * radius;
    return true;
}

bool BallSimulation::raycastVirtual(const Vec3& start, const Vec3& dir, float len, ModifiableHitInfo& hit) const {
    float height = simConfig.virtualHeight;
    // The 0.001 lets a ray that starts just under the plane still hit, with a slightly negative
    // distance. dir.y must not be zero, as the next line divides by it; raycastDown passes -up.
    if (height >= start.y + 0.001f || height < start.y + dir.y * len) return false;
    hit.distance = (height - start.y) / dir.y;
    hit.normal = up;
    hit.point = start + dir * hit.distance;
    return true;
}

bool BallSimulation::raycastDown(float length, LayerMask layers, ModifiableHitInfo& hit) {
    if (simConfig.virtualTerrain) return raycastVirtual(curState.position, -up, length, hit);
    ColliderHit found;
    if (!scene.rayCast(curState.position, -up, length, layers, found)) return false;
    take(found, hit);
    return true;
}

// Entries are filled on first use and found by number + 1, so material number 4 is at index 5 and
// null at 0.
const ContactSurface& ContactSurfaces::of(const PhysicMaterial* material) {
    std::size_t index = material ? std::size_t(material->number) + 1 : 0;
    if (index >= surfaces.size()) surfaces.resize(index + 1);
    ContactSurface& surface = surfaces[index];
    if (surface.isKnown) return surface;
    surface.isKnown = true;
    surface.terrain =
        tuning && material ? &tuning->getTerrainFromMaterial(material->name) : &PhysicsTuning::defaultTerrain();
    if (!material) return surface;
    surface.type = GolfPhysicsUtils::GetTerrainType(material->name, TerrainType::Tee);
    surface.isWater = material->name.find("Water") != std::string::npos;
    surface.isGreen = material->name.starts_with("Green");
    using enum TerrainType;
    surface.isSmooth = surface.type != Concrete && surface.type != Trunk && surface.type != Foliage &&
                       surface.type != Water && surface.type != FlagPin;
    return surface;
}

}
