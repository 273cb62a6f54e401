// What air and ground do to speed and spin: launch, flight, bounce, roll and cup. Players feel each of these formulas;
// they are computed in this order and in single precision.
#include <stdexcept>

#include "engine/math/Functions.h"
#include "physics/ground/GolfGameLayers.h"
#include "physics/ground/GolfPhysicsUtils.h"
#include "physics/ground/Tolerance.h"
#include "physics/shots/FlightComputer.h"
#include "physics/shots/GolfGameSettings.h"
#include "physics/simulation/BallSimulation.h"

namespace Game {

namespace {

constexpr float groundBelowPutt = 3;    // feet
constexpr float slidesAbove = 0.04f;    // squared speed of the ball's surface over the ground
constexpr float slidingStep = 0.0005f;  // seconds
constexpr float slidesTooFast = 100;    // squared speed from which whole steps are good enough
constexpr float steepCupWall = 25;      // degrees

float sizeSquare(const Vec3& v) { return glm::dot(v, v); }
float part(float value) { return glm::clamp(value, 0.0f, 1.0f); }
// The part along the surface.
Vec3 alongSurface(const Vec3& v, const Vec3& normal) { return glm::cross(glm::cross(normal, v), normal); }

}

float BallSimulation::stopForMissingTerrain(BallSimStop reason) {
    stopSim(reason);
    return 0;
}

// Picks the first moving state and uses no time itself. A putt needs ground within
// groundBelowPutt, since its velocity is laid along that slope before it rolls; other shots go
// straight to Flying.
float BallSimulation::advanceLaunching(CollisionResult& coll) {
    if (simConfig.type != BallSimType::Putt) {
        curState.state = BallSimState::Flying;
        return 0;
    }
    ModifiableHitInfo ground;
    if (!raycastDown(groundBelowPutt, getRaycastLayers(!shotSetupData->IsPutting()), ground)) {
        stopSim(BallSimStop::NoTerrainRoll);
        throw std::runtime_error(
            "Couldn't find ground in a putt?!;;; Course: " + GolfGameSettings::getCurrentCourseHoleInfoString() +
            ", currentPosition: (" + GolfPhysicsUtils::vec3Str(curState.position) + "); startingPosition: (" +
            GolfPhysicsUtils::vec3Str(startPos) +
            "); collidedWithSomething: " + (coll.hitSomething ? "True" : "False") +
            " and DebugInfo: " + GolfPhysicsUtils::getDebugInfo(curState.position, getRadius()));
    }
    curState.velocity = project(curState.velocity, alongSurface(curState.velocity, ground.normal));
    // advanceRolling adds gravity at the end of its step, for the next one, so the first rolling
    // step has to get its share here.
    curState.velocity += simConfig.gravity * simConfig.step;
    curState.state = BallSimState::Rolling;
    return 0;
}

float BallSimulation::advanceFlying() {
    const float step = simConfig.step;
    auto& model = *shotSetupData;

    if (!simConfig.virtualTerrain) {
        bool isInLeaves = scene.overlapsSphere(curState.position, getRadius(), GolfGameLayers::foliage());
        // Entering is what counts: the flag from the last step keeps a ball that is still among
        // the leaves from being turned and slowed again.
        if (isInLeaves && !curState.foliage)
            curState.velocity = foliageDeflect(normalized(curState.velocity), glm::length(curState.velocity));
        curState.foliage = isInLeaves;
    }

    Vec3 wind(0);
    if (model.wind && simConfig.useWind) {
        auto& band = model.flightParameters;
        float height = curState.position.y - startPos.y - band.windMinHeight;
        float thickness = band.windMaxHeight - band.windMinHeight;
        float part = thickness > 0 ? glm::clamp(height / thickness, 0.0f, 1.0f) : height > 0 ? 1.0f : 0.0f;
        wind = normalized(model.wind->dir) * model.wind->mult * model.wind->speed * part;
    }
    auto air = FlightComputer::getAir(curState.velocity, curState.spin, model);
    curState.velocity += (air.drag + wind + air.lift + simConfig.gravity) * step;
    curState.spin *= 1 - model.clubParameters.backspinDecay * step;
    return step;
}

// Leaves leave the ball up to 80 % of its speed: the more it is turned aside, the more it keeps.
Vec3 BallSimulation::foliageDeflect(const Vec3& direction, float speed) {
    // The path is tilted by aside, then turned about its old direction by around, so that the tilt
    // can point up, down or to either side. With an aside of 15 and a speed of 40, the ball keeps
    // 15 * 40 / 30 * 0.8 = 16.
    constexpr float widest = 30, most = 0.8f;
    float aside = random.between(0.0f, widest), around = random.between(0.0f, 360.0f);
    Vec3 axis = normalized(glm::cross(direction, up));
    Vec3 deflected = rotation(around, direction) * (rotation(aside, axis) * direction);
    return deflected * (aside * speed / widest * most);
}

// Turns an impact into a rebound. The early exits for a bounce-only run, missing terrain and the
// cup leave bounceCount as it was. Past them, the velocity is thrown back along a tilted normal,
// the spin is changed and decayed, and the ball goes on as Flying or Rolling.
float BallSimulation::advanceBouncing(CollisionResult& coll) {
    const float step = simConfig.step;
    auto& model = *shotSetupData;
    auto& bounce = model.bounceParameters;
    auto& ball = model.ballParameters;

    if (curState.bounceCount < 1 && model.playerParameters.curl != 0) curState.spin.y = 0;  // a curl ends here
    if (simConfig.type == BallSimType::Bounce) {
        stopSim(BallSimStop::NaturalBounce);
        return 0;
    }
    const TerrainParameters* terrain = getTerrain(coll);
    if (!terrain) return stopForMissingTerrain(BallSimStop::NoTerrainBounce);
    if (maskOf(coll.final.layer) & GolfGameLayers::cup()) {
        curState.state = BallSimState::InTheCup;
        return 0;
    }

    Vec3 velocity = curState.velocity, direction = normalized(velocity);
    TerrainType touched = coll.final.surface ? coll.final.surface->type : TerrainType::Tee;
    // bounceCount is raised further down, so this bounce has a number one higher. That also keeps
    // the divisor in getAdjustedCollisionNormal from being zero.
    Vec3 normal = getAdjustedCollisionNormal(coll.final.normal, direction, curState.bounceCount + 1, touched);
    Vec3 along = normalized(alongSurface(velocity, normal));
    // Scales the speed into the ground to a range of 0 to 1: with limits of 10 and 50, a speed of
    // 30 gives 0.5.
    float impact = part((std::abs(glm::dot(normal, velocity)) - bounce.impactMinSpeed) /
                        (bounce.impactMaxSpeed - bounce.impactMinSpeed));

    float cor = terrain->bounceCor2, spinDecay = terrain->bounceSpinDecay2;
    // The first bounce has its own pair of terrain values, a multiplier from the ball, and extra
    // decay from the player's spin. Later bounces start from the second pair as it stands.
    if (curState.bounceCount == 0) {
        TerrainType type = GolfPhysicsUtils::GetTerrainType(terrain->terrainname, TerrainType::Tee);
        cor = part(ball.getBounceMult(type) * terrain->bounceCor1);
        spinDecay = terrain->bounceSpinDecay1 + getSpinnaDecay();
    }
    ++curState.bounceCount;
    cor = getAdjustedCoefRest(cor);

    // Soft ground turns the rebound towards where the ball came from.
    float mush = part(impact * terrain->mush);
    Vec3 rebound = normal * (1 - mush) + -direction * mush;
    // Both parts cancel when the ball moves out along the normal and mush is 0.5. The negated test
    // also catches a length that is not a number.
    if (!(glm::length(rebound) > 8 * std::numeric_limits<float>::denorm_min())) rebound = normal;
    rebound = normalized(rebound);
    Vec3 into = project(velocity, rebound);
    Vec3 across = project(velocity, alongSurface(velocity, rebound));
    Vec3 spinAxis = normalized(glm::cross(project(velocity, alongSurface(velocity, normal)), normal));
    Vec3 missingSpin = spinAxis * glm::length(across) / ball.radius - curState.spin;
    Vec3 spinChange = (1 - cor) * bounce.spinLossFactor * missingSpin;

    // One length of into stops the ball and cor of it sends the ball back: at 10 into the ground
    // with a cor of 0.4, 14 is added and 4 remains outward.
    velocity += (1 + cor) * glm::length(into) * rebound;
    float kick = (1 - cor) * glm::length(missingSpin) * bounce.spinImpactFactor * ball.momentOfInertia() / ball.radius /
                 ball.mass;
    velocity += (normalized(glm::cross(normal, spinChange)) * kick + simConfig.gravity) * step;
    // Where a bank begins, blended normals can say that the ball is leaving what it has just met. The rebound then turns
    // it, but must not push it on.
    if (glm::dot(curState.velocity, coll.final.normal) > 0)
        velocity = normalized(velocity) * std::min(glm::length(velocity), glm::length(curState.velocity));
    curState.velocity = velocity;
    curState.spin = (curState.spin + spinChange) * (1 - spinDecay);

    // The extra velocity belongs to a single bounce, so it is cleared once added. into was
    // measured earlier, so this has no say in whether the ball starts to roll.
    if (velOnCollide != Vec3(0)) {
        addVelocity();
        velOnCollide = Vec3(0);
    }
    if (glm::length(into) < ROLL_TRANSITION_MIN_VELOCITY) {
        curState.velocity = project(curState.velocity, along);
        curState.state = BallSimState::Rolling;
    } else {
        curState.state = BallSimState::Flying;
    }
    return step;
}

// The player's spin tilts the ground for the first three bounces: forward or back, and to the side.
Vec3 BallSimulation::getAdjustedCollisionNormal(const Vec3& normal, const Vec3& direction, int bounce,
                                                TerrainType terrain) const {
    auto& spinna = shotSetupData->spinnaBounceParameters;
    // The tilt fades with the number of the bounce: an angle of 12 counts as 12, 6 and 4, and as 0
    // from the fourth bounce on.
    float fwd = bounce >= 4 ? 0 : -spinna.forwardAngle / float(bounce),
          side = bounce >= 4 ? 0 : spinna.sideAngle / float(bounce);
    if (terrain == TerrainType::Bunker) fwd *= 0.5f;
    Vec3 across = glm::cross(direction, normal), ahead = glm::cross(across, normal);
    return normalized(rotation(side, ahead) * (rotation(fwd, across) * normal));
}

// Adds the player's scales to the restitution: one for back or top spin, chosen by the sign of
// forwardAngle, and one for side spin if it exceeds EPSILON. The cap of 1 keeps the rebound from
// returning more speed than came in: 0.8 + 0.3 becomes 1.
float BallSimulation::getAdjustedCoefRest(float coefRest) const {
    auto& spinna = shotSetupData->spinnaBounceParameters;
    float scale = isZero(spinna.forwardAngle) ? 0
                  : spinna.forwardAngle < 0   ? spinna.backSpinScale
                                              : spinna.topSpinScale;
    float side = std::abs(spinna.sideSpinScale) > EPSILON ? spinna.sideSpinScale : 0;
    return std::min(scale + coefRest + side, 1.0f);
}

// The decay grows linearly with the angle, with separate limits for forward and back spin. Half
// the largest angle gives half the decay, and angles beyond the largest are held at the full
// decay.
float BallSimulation::getSpinnaDecay() const {
    using S = SpinnaBounceParameters;
    float angle = shotSetupData->spinnaBounceParameters.forwardAngle;
    if (angle > 0) return S::MaxForwardSpinDecay * std::min(angle / S::MaxForwardSpinAngle, 1.0f);
    if (angle < 0) return S::MaxBackSpinDecay * std::min(std::abs(angle) / S::MaxBackSpinAngle, 1.0f);
    return 0;
}

// velOnCollide is relative to the ball's path: x to the side, z ahead, and y is not used. The path
// is worked out again once the velocity has changed, so that the spin is aligned with the new
// direction. The spin then waits in spinOnCollide until advanceRolling takes it.
void BallSimulation::addVelocity() {
    Vec3 ahead = normalized(curState.velocity), side = normalized(glm::cross(ahead, up));
    curState.velocity += side * velOnCollide.x + ahead * velOnCollide.z;
    ahead = normalized(curState.velocity), side = normalized(glm::cross(ahead, up));
    spinOnCollide = side * spinOnCollide.x + ahead * spinOnCollide.z;
}

// Takes velocity and spin through one rolling step: the velocity is laid along the surface,
// friction acts on a sliding or a rolling ball, rest is tested, and gravity is added for the next
// step. The returned dt tells how much time the change covers, as it varies with the slide.
float BallSimulation::advanceRolling(const Vec3& endPos, CollisionResult& coll) {
    auto& ball = shotSetupData->ballParameters;
    const TerrainParameters* terrain = getTerrain(coll);
    if (!terrain) return stopForMissingTerrain(BallSimStop::NoTerrainRoll);
    if (spinOnCollide != Vec3(0)) curState.spin = std::exchange(spinOnCollide, Vec3(0));
    if (!simConfig.virtualTerrain) {
        if (!endsInCup) endsInCup = isInCup(endPos, getRadius());
        if (*endsInCup) {
            curState.state = BallSimState::InTheCup;
            return 0;
        }
    }

    const Vec3& normal = coll.final.normal;
    const bool isPutt = simConfig.type == BallSimType::Putt;
    const bool isSmooth = isSafeToUseWeightedNormal(coll.final.point);
    const float skid = isPutt ? terrain->skidDecayPutt : terrain->skidDecay;
    const float roll = isPutt ? terrain->rollFrictionPutt : terrain->rollFriction;

    curState.velroll = getRadius() * glm::cross(curState.spin, normal);
    Vec3 along = alongSurface(curState.velocity, normal), velocity = along;
    // On smooth ground, speed into the surface is turned downhill instead of being dropped. The
    // sum of normal and gravity direction is zero on level ground; with a normal of (0.28, 0.96,
    // 0) and gravity straight down it is (0.28, -0.04, 0).
    if (isSmooth) velocity += (normal + normalizedGravityDir) * -glm::dot(normal, curState.velocity);
    Vec3 slide = velocity - curState.velroll;  // of the ball's surface over the ground
    float slideSquare = sizeSquare(slide);
    // The limits are squares, so sliding speeds between 0.2 and 10 get the fine step.
    const float dt = slideSquare > slidesAbove && slideSquare < slidesTooFast ? slidingStep : simConfig.step;

    Vec3 friction(0), spinChange(0);
    if (slideSquare > slidesAbove && along != Vec3(0)) {
        float force = std::abs(glm::dot(simConfig.gravity, normal)) * skid;
        // The cap lets one step end the slide but not reverse it: with a slide of 1 and a dt of
        // 0.0005 it is 2000.
        if (force >= 0) friction = -std::min(force, glm::length(slide) / dt) * normalized(slide);
        spinChange =
            force * ball.radius / ball.massLessMoment() * normalized(glm::cross(-normal, normalized(friction)));
    } else if (sizeSquare(curState.spin) > 0) {
        float slowing = roll * ball.radius / ball.massLessMoment();
        if (slowing >= 0) spinChange = -std::min(slowing, glm::length(curState.spin) / dt) * normalized(curState.spin);
        // Derived from the loss of spin in the same way as velroll is from the spin, so that speed
        // and spin slow down together.
        friction = getRadius() * glm::cross(spinChange, normal);
    }
    // Fires once, and before the results of this step are stored, so the callback sees the
    // velocity and spin from before the friction.
    if (slideSquare < slidesAbove && !slideEnded) {
        slideEnded = true;
        onSlideEnd(*this);
    }
    curState.velocity = velocity + dt * friction;
    curState.spin += dt * spinChange;

    // Tested before gravity goes in, since its pull would add speed to a ball that lies still.
    if (isAtRest()) {
        stopSim(BallSimStop::Natural);
        return dt;
    }
    // On level smooth ground this pull is zero. Elsewhere full gravity goes in, and alongSurface
    // drops the part into the ground at the next rolling step.
    curState.velocity += dt * (isSmooth ? (normalizedGravityDir + normal) * gravityMagnitude : simConfig.gravity);
    return dt;
}

// Slow enough, and with ground right below: measured across it, since on a steep bank straight down is far.
bool BallSimulation::isAtRest() {
    if (sizeSquare(curState.velocity) >= 0.09f || sizeSquare(curState.spin) >= 1) return false;
    LayerMask layers =
        getRaycastLayers(!shotSetupData->IsPutting()) | (simConfig.ignoreOpenCup ? GolfGameLayers::openCupLid() : 0);
    ModifiableHitInfo below;
    // A slow ball with no ground found below counts as resting. Otherwise normal.y turns the drop
    // into the distance across the slope: 0.1 straight down with a normal.y of 0.8 is 0.08.
    return !raycastDown(INFINITY, layers, below) ||
           (curState.position.y - below.point.y) * below.normal.y <= 1.5f * shotSetupData->ballParameters.radius;
}

// Needs a single call: it changes the spin alone, then stops the simulation and marks the ball as
// sunk. Without terrain it stops before that mark is set.
float BallSimulation::advanceInTheCup(CollisionResult& coll) {
    const float step = simConfig.step;
    auto& ball = shotSetupData->ballParameters;
    const TerrainParameters* terrain = getTerrain(coll);
    if (!terrain) return stopForMissingTerrain(BallSimStop::NoTerrainInCup);

    const Vec3& normal = coll.final.normal;
    const Vec3 spin = curState.spin;
    const float moment = ball.massLessMoment(), weight = std::abs(glm::dot(simConfig.gravity, normal)),
                turning = glm::length(spin);
    Vec3 change(0);
    if (turning > 0) {
        float friction = std::max(
            terrain->rollFriction + turning * terrain->rollFriction1 + turning * turning * terrain->rollFriction2,
            0.001f);
        // Held to turning / step, so that friction can end the spin but not turn it round.
        change = -std::min(weight * friction * ball.radius / moment, turning / step) * normalized(spin);
    }
    Vec3 along = alongSurface(curState.velocity, normal);
    float sliding = glm::length(along);
    float friction =
        weight * (terrain->skidDecay + sliding * terrain->slideFriction1 + sliding * sliding * terrain->slideFriction2);
    if (sliding > 0 && friction > 0) {
        Vec3 force = -std::min(friction, sliding / step) * normalized(along);
        change += glm::length(force) * ball.radius / moment * normalized(glm::cross(normalized(force), normal));
    }
    float slope = angleBetween(normal, -normalizedGravityDir);
    if (slope > steepCupWall) {
        TerrainType type = GolfPhysicsUtils::GetTerrainType(terrain->terrainname, TerrainType::Tee);
        float cor = part(ball.getBounceMult(type) * terrain->bounceCor1);
        // Adds spin in the sense of rolling down the wall.
        change += ball.radius * weight * cosine(slope * engine::degrees) * cor / moment *
                  glm::cross(normal, normalizedGravityDir);
    }
    curState.spin += step * change;
    stopSim(BallSimStop::ForcedInCup);
    curState.isSunk = true;
    return step;
}

}
