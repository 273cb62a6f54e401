/*
 * Computes what drag and lift do to a flying ball, and steps a shot through the air until it falls
 * through the level of its target. The search for a power runs that flight again and again,
 * halving the range of powers until the bounce lies close to the aimer. Step and gravity come from
 * settings that each thread has for itself, so the background version takes the caller's along,
 * together with its own copy of the set-up.
 */
#include "physics/shots/FlightComputer.h"

#include "engine/async/Background.h"
#include "engine/math/Functions.h"
#include "engine/world/World.h"
#include "physics/shots/ShotDefault.h"

namespace Game {

namespace {

constexpr float closeToAimer = 0.2f;   // feet
constexpr float longestEstimate = 60;  // seconds; without a pull to the ground a ball never comes down

// A vector too short to have a direction gives zero instead of a division by almost nothing.
Vec3 directionOf(const Vec3& v, float length) { return length > 1e-5f ? v / length : Vec3(0); }

// Spin acts like additional speed before squaring: a speed of 100 with an extra of 10 brakes like
// 110, with 12100 times the factor.
Vec3 dragOf(float speed, const Vec3& ahead, float turning, const FlightParameters& parameters) {
    float extra = engine::power(turning * (parameters.spinPreExpMult + 1), parameters.spinExponent);
    return -parameters.dragSquareFactor * ((speed + extra) * (speed + extra)) * ahead;
}

}

// One object for each thread, so no lock is needed; but a change made on one thread is not seen on
// another.
FlightComputer::Settings& FlightComputer::shared() {
    thread_local Settings settings;
    return settings;
}

Vec3 FlightComputer::getDragVelocity(const Vec3& velocity, const Vec3& spin, const FlightParameters& parameters) {
    float speed = glm::length(velocity);
    if (speed <= 0) return Vec3(0);
    return dragOf(speed, directionOf(velocity, speed), glm::length(spin), parameters);
}

Vec3 FlightComputer::getLiftVelocity(const Vec3& velocity, const Vec3& spin, const ShotSetupDataModel& model) {
    return getAir(velocity, spin, model).lift;
}

FlightComputer::Air FlightComputer::getAir(const Vec3& velocity, const Vec3& spin, const ShotSetupDataModel& model) {
    auto& flight = model.flightParameters;
    float speed = glm::length(velocity), turning = glm::length(spin);
    if (speed <= 0) return {};
    Vec3 axis = directionOf(spin, turning), ahead = directionOf(velocity, speed);
    // Drag has to come before the next line turns `ahead`: it works against the true direction of
    // flight, and only lift uses the turned one.
    Vec3 drag = dragOf(speed, ahead, turning, flight);
    if (flight.liftAngleMod != 0) ahead = rotation(flight.liftAngleMod, axis) * ahead;
    float size = turning * (flight.spinPreExpMult + 1) * speed * flight.ballLiftFactor;
    // Lift stands at right angles to both the spin axis and `ahead`, and without spin there is
    // none. The mass divides lift only, not drag.
    return {drag, size * glm::cross(axis, ahead) / model.ballParameters.mass};
}

Vec3 FlightComputer::getEstimatedFirstBouncePosition(const ShotSetupDataModel& model, const ShotDefault& shot,
                                                     float drawFade, float extraClubSpeed, bool ignorePushPullAndCurl,
                                                     float power, int skipSteps) {
    Settings settings = shared();
    int steps = skipSteps == 0 ? SKIP_STEPS : skipSteps;
    // With 4 steps of 0.02 seconds one round covers 0.08, and the limit below comes to 750 rounds.
    float time = float(steps) * settings.step, decay = model.clubParameters.backspinDecay;
    Vec3 spin = ShotDefault::getSpin(model, shot, drawFade, power);
    Vec3 velocity =
        ShotDefault::getImpulse(model, shot, extraClubSpeed, ignorePushPullAndCurl, power, model.playerParameters.curl);
    ShotPlane level = ShotPlane::through(shot.Source + shot.sourceToTargetDir, up);

    Vec3 position = shot.Source + velocity * settings.step, next = position;
    bool isDescending = false;
    int most = time > 0 ? int(longestEstimate / time) : 0;
    for (int i = 0; i < most; ++i) {
        Air air = getAir(velocity, spin, model);
        // The new velocity already moves the ball in this round; swapping the two lines would
        // shift the estimates.
        velocity += (air.drag + air.lift + settings.gravity) * time;
        next = position + velocity * time;
        // Stays true once set. A shot at a raised target starts below the level, and without this
        // the flight would end while the ball still climbs.
        isDescending |= next.y < position.y;
        // Leaves before `position` moves on, so the level lies between `position` and `next`, as
        // the way back below needs.
        if (isDescending && level.distance(next) < 0) break;
        spin *= 1 - time * decay;
        position = next;
    }
    // Back along the last step to the level itself.
    Vec3 back = normalized(position - next);
    // If the ball is 2 feet below the level and `back` rises 0.8 for each foot, it goes back 2.5
    // feet.
    float approach = glm::dot(back, level.normal), distance = -level.distance(next) / approach;
    return approach != 0 && distance > 0 ? next + back * distance : next;
}

// Halves the range of powers until the bounce is within 0.2 feet of the plane or maxIter is used
// up; then the last middle is the answer, close or not. maxIter must be at least 1, or the result
// is 0.
float FlightComputer::getEstimatedPowerToReachAimer(const ShotSetupDataModel& model, const Vec3& ballPosition,
                                                    const Vec3& aimerPosition, int skipSteps, int maxIter,
                                                    std::stop_token token) {
    auto stopIfAsked = [&] {
        if (token.stop_requested()) throw Cancelled();
    };
    ShotDefault shot(ballPosition, aimerPosition);
    ShotPlane plane = shot.getTerrainTargetPlane(aimerPosition);
    auto bounceAt = [&](float power) {
        return getEstimatedFirstBouncePosition(model, shot, 0, 0, true, power, skipSteps);
    };
    auto [low, high] = getPowerRange();
    Vec3 lowest = bounceAt(low), highest = bounceAt(high);
    // With both ends on one side of the plane there is nothing to halve, and the nearer end is
    // taken: 0.025 comes out as 0.5, 1.75 as 35.
    if (plane.getSide(lowest) == plane.getSide(highest))
        return (std::abs(plane.distance(lowest)) < std::abs(plane.distance(highest)) ? low : high) / POWER_NORMALIZER;
    float middle = 0;
    for (int i = 1; i <= maxIter; ++i) {
        stopIfAsked();
        middle = (low + high) * 0.5f;
        Vec3 bounce = bounceAt(middle);
        // A bounce on the plane's true side asks for more power, so the lower end moves up;
        // otherwise the upper end comes down. The first middle is 0.8875.
        if (ShotDefault::isCloseToPlane(plane, bounce, closeToAimer)) break;
        (plane.getSide(bounce) ? low : high) = middle;
    }
    // Asks once more, so that a request made during the last round still ends in Cancelled and not
    // in a result.
    stopIfAsked();
    return middle / POWER_NORMALIZER;
}

Promise<float> FlightComputer::runEstimatedPowerToReachAimerTask(const ShotSetupDataModel& model,
                                                                 const Vec3& ballPosition, const Vec3& aimerPosition,
                                                                 std::stop_token token) {
    auto copy = std::make_shared<ShotSetupDataModel>(model);
    // Later changes of the player's ball must not reach the copy while it is read.
    copy->ballParameters.updateBallConfig(model.ballParameters.ballId, model.ballParameters.terrainBounceCORMult());
    // `shared()` is read here on the calling thread; inside the work it means the settings of the
    // thread that runs it, which are therefore set first.
    auto work = [copy, ballPosition, aimerPosition, token, settings = shared()] {
        shared() = settings;
        return getEstimatedPowerToReachAimer(*copy, ballPosition, aimerPosition, 1, 20, token);
    };
    return inBackground(World::current(), work, token);
}

}
