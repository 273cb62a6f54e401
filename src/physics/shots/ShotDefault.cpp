/*
 * Turns club, swing, lie and player input into a launch velocity and a spin. Without a curl the
 * two are worked out directly. With one, getImpulseAndSpin first estimates where the straight ball
 * would bounce, then searches for the side spin and extra club speed that bring the turned ball
 * back to the line of play, and launches with what it found. The search flies a trial ball through
 * FlightComputer at each step, so it costs far more than a plain shot.
 */
#include "physics/shots/ShotDefault.h"

#include "physics/ground/GolfPhysicsUtils.h"
#include "physics/ground/Tolerance.h"
#include "physics/shots/FlightComputer.h"

namespace Game {

namespace {

const SubtypeOf<ShotImpulseSpinBase, ShotDefault> shotDefault("ShotDefault");

constexpr float steepestLaunch = 89;    // degrees
constexpr float loftSpeedLoss = 0.15f;  // of the speed, at the full range of loft
constexpr float closeToLine = 0.5f;     // feet from the line at which a curl counts as brought back
constexpr float fastClub = 75;          // mph; slower clubs may curl twice as much
constexpr float veryFastClub = 250;     // mph

}

// The curl search builds its planes from pathLine, Source and Target, which only this constructor
// fills; a shot made from a direction alone leaves them at their defaults.
ShotDefault::ShotDefault(const Vec3& source, const Vec3& target) : ShotDefault(target - source) {
    Source = source;
    Target = target;
    pathLine = target - source;
}

// Keeps the slope in sourceToTargetDir, which getAccessoryAngle needs, and flattens it out of dir.
// pathLine, Source and Target stay as they were.
void ShotDefault::updateDir(const Vec3& newDir) {
    sourceToTargetDir = newDir;
    dir = normalized(Vec3(newDir.x, 0, newDir.z));
}

Vec3 ShotDefault::getImpulse(const ShotSetupDataModel& model) const {
    return getImpulse(model, *this, 0, false, 0, model.playerParameters.curl + model.playerParameters.pushPull);
}

Vec3 ShotDefault::getImpulse(const ShotSetupDataModel& model, const ShotDefault& shot, float extraClubSpeed,
                             bool ignorePushPullAndCurl, float power, float pushPullAndCurl) {
    auto& club = model.clubParameters;
    auto& player = model.playerParameters;
    auto& lie = model.lieParameters;
    if (isZero(power)) power = player.power;

    float lift = getAccessoryAngle(shot, club.clubType) + getAccessoryAngleBasedOnPower(power, club.clubType) +
                 club.launchAngle + player.loftMod;
    float elevation = model.shotParameters.angleMod * (lie ? lie->lieAngleMod : 1) * lift;
    // A negative loftMod could push the angle below the ground, and a steep lie past the vertical;
    // both ends are cut off here.
    elevation = glm::clamp(elevation, 0.0f, steepestLaunch);

    Vec3 direction = rotation(ignorePushPullAndCurl ? 0 : pushPullAndCurl, up) * shot.dir;
    direction = rotation(elevation, glm::cross(shot.dir, up)) * direction;

    float speed = power * (lie ? lie->lieSpeedMod : 1) * (club.speed + extraClubSpeed);
    if (std::abs(player.loftMod) > 0.001f) {
        float range = model.shotParameters.swingType == SwingType::Full ? PlayerParameters::LOFT_RANGE_FULL_SWING_MAX
                                                                        : PlayerParameters::LOFT_RANGE_PITCH_SWING_MAX;
        // Loft costs speed whichever way it goes. In a full swing a loftMod of 2 or -2 is half the
        // range of 4, so the speed is multiplied by 1 - 0.15 * 0.5 = 0.925.
        speed *= 1 - loftSpeedLoss * std::abs(player.loftMod) / range;
    }
    return direction * speed * GolfPhysicsUtils::MPH_TO_FPS;
}

float ShotDefault::getAccessoryAngleBasedOnPower(float power, ClubType clubType) {
    if (clubType != ClubType::RoughIron && clubType != ClubType::SandWedge && clubType != ClubType::Wedge) return 0;
    // The bounds are strict: a power of 0.25 adds 6 degrees, and 0.5 or more adds nothing.
    return power < 0.1f ? 10 : power < 0.2f ? 8 : power < 0.3f ? 6 : power < 0.4f ? 4 : power < 0.5f ? 2 : 0;
}

// Reads the slope from sourceToTargetDir, as dir is level. Only the part above 5 degrees counts: a
// target 12 degrees uphill adds 7, one 4 degrees uphill or any downhill one adds 0.
float ShotDefault::getAccessoryAngle(const ShotDefault& shot, ClubType clubType) {
    if (clubType == ClubType::Putter) return 0;
    Vec3 way = normalized(shot.sourceToTargetDir);
    float uphill = angleBetween(way, Vec3(way.x, 0, way.z));
    if (way.y < 0) uphill = -uphill;
    return uphill >= MIN_SHOT_ELEVATION_ANGLE_BEFORE_SUPPLEMENTING
               ? uphill - MIN_SHOT_ELEVATION_ANGLE_BEFORE_SUPPLEMENTING
               : 0;
}

Vec3 ShotDefault::getSpin(const ShotSetupDataModel& model, const ShotDefault& shot, float extraDrawFade, float power) {
    auto& player = model.playerParameters;
    if (isZero(power)) power = player.power;
    float magnitude =
        getBaseSpin(model, power) * (model.lieParameters ? model.lieParameters->lieSpinMod : 1) * player.spinPct;
    if (isZero(player.curl)) magnitude *= model.shotParameters.spinMod;
    // A side spin found by the curl search replaces both the club's and the player's own instead
    // of adding to them.
    float drawFade = isZero(extraDrawFade) ? model.clubParameters.sideSpinPct + player.drawFade : extraDrawFade;
    float side = clampSideSpinPct(model, drawFade);
    // Back spin turns about the level axis across the shot, side spin about the upright one. A
    // magnitude of 0.8 with a side of 0.2 gives 0.8 about the first and -0.16 about the second.
    return magnitude * glm::cross(shot.dir, up) - magnitude * side * up;
}

float ShotDefault::getBaseSpin(const ShotSetupDataModel& model, float playerPower) {
    auto& club = model.clubParameters;
    float range = club.backspinFullPower - club.backspinMinPower;
    // Equal ends would divide by zero; the part is then 0, which gives backspinMin.
    float part = isZero(range) ? 0 : glm::clamp((playerPower - club.backspinMinPower) / range, 0.0f, 1.0f);
    return club.backspinMin + part * (club.backspinMax - club.backspinMin);
}

// Serves both as the end of the curl search and as the limit in getSpin, so a side spin that was
// found is not cut afterwards. With a curl, a 177 mph club at power 1 may reach 5, and a 60 mph
// club at power 0.4 may reach 2 * 10 = 20.
float ShotDefault::getMaxSideSpinPct(const ShotSetupDataModel& model) {
    if (isZero(model.playerParameters.curl)) return 1;
    float power = model.playerParameters.power;
    return (model.clubParameters.speed > fastClub ? 1 : 2) * (power > 0.5f ? 5 : power > 0.3f ? 10 : 20);
}

float ShotDefault::clampSideSpinPct(const ShotSetupDataModel& model, float pct) {
    float most = getMaxSideSpinPct(model);
    return glm::clamp(pct, -most, most);
}

ShotImpulseSpin ShotDefault::getImpulseAndSpin(const ShotSetupDataModel& model) const {
    auto& player = model.playerParameters;
    if (isZero(player.curl) || model.IsPutting()) return {model.getImpulse(), getSpin(model)};
    Vec3 straight = FlightComputer::getEstimatedFirstBouncePosition(model, *this, 0, 0, true, 0, 0);
    float extraClubSpeed;
    float drawFade =
        getDrawFadeRequiredForCurl(model, getTerrainPathPlane(), getTerrainTargetPlane(straight), extraClubSpeed);
    // A drawFade of 0, returned when no side spin is enough, makes getSpin fall back to the club's
    // and player's own side spin.
    return {getImpulse(model, *this, extraClubSpeed, false, 0, player.curl + player.pushPull),
            getSpin(model, *this, drawFade, 0)};
}

// Crossing with up twice flattens the path and reverses it, so the normal points back towards the
// source. With a point 600 feet out, a ball at 590 has distance 10 and one at 610 has -10.
ShotPlane ShotDefault::getTerrainTargetPlane(const Vec3& target) const {
    return ShotPlane::through(target, normalized(glm::cross(up, normalized(glm::cross(up, pathLine)))));
}

bool ShotDefault::isCloseToPlane(const ShotPlane& plane, const Vec3& position, float tolerance) {
    return std::abs(plane.distance(position)) < tolerance;
}

// Looks for the side spin by halves. Curling costs length, so club speed is added on the way.
float ShotDefault::getDrawFadeRequiredForCurl(const ShotSetupDataModel& model, const ShotPlane& pathPlane,
                                              const ShotPlane& targetPlane, float& extraClubSpeed) const {
    // Must be set before the first trial, because bounceWith reads it by reference and so flies
    // each later ball with the speed gathered so far.
    extraClubSpeed = 0;
    auto bounceWith = [&](float drawFade) {
        return FlightComputer::getEstimatedFirstBouncePosition(model, *this, drawFade, extraClubSpeed, false, 0, 0);
    };
    bool side = pathPlane.getSide(bounceWith(0));
    float most = getMaxSideSpinPct(model), low = 0, high = side ? most : -most;
    if (pathPlane.getSide(bounceWith(high)) == side) return 0;  // not even full spin brings it back
    // The low end leaves the ball on the side where it started and the high end carries it over
    // the line. With a limit of 5 the first try is 2.5, the next 1.25 or 3.75. After MAXITER tries
    // the latest middle is returned, close or not.
    for (int count = 1;; ++count) {
        float middle = (low + high) / 2;
        Vec3 bounce = bounceWith(middle);
        if (isCloseToPlane(pathPlane, bounce, closeToLine)) return middle;
        if (pathPlane.getSide(bounce) != side) {
            high = middle;
        } else {
            extraClubSpeed += guessExtraClubSpeed(targetPlane, bounce, model.clubParameters.speed + extraClubSpeed);
            low = middle;
        }
        if (count >= MAXITER) return middle;
    }
}

// Scales the speed by the share of the length that is missing: 20 feet short of 600 at 150 mph
// asks for 5 mph more. At 40 feet short the 10 mph would be cut to 8. A ball that lands long gives
// a negative guess, hence 0.
float ShotDefault::guessExtraClubSpeed(const ShotPlane& targetPlane, const Vec3& bounce, float clubSpeed) const {
    float guess = targetPlane.distance(bounce) * clubSpeed / targetPlane.distance(Source);
    return guess > 0 ? std::min(guess, getMaxExtraClubSpeedForCurl(clubSpeed))
                     : 0;  // 0 also when source and target are one
}

float ShotDefault::getMaxExtraClubSpeedForCurl(float clubSpeed) { return clubSpeed > veryFastClub ? 12 : 8; }

// Halves the range of extra speed for a fixed side spin. A ball that lands short raises the low
// end, a long one lowers the high end: from 0 to 8 it tries 4, then 6 or 2. After MAX_Z_ITER tries
// the last middle stands.
float ShotDefault::getExtraClubSpeedRequiredForCurl(const ShotSetupDataModel& model, const ShotPlane& targetPlane,
                                                    float drawFade) const {
    float low = 0, high = getMaxExtraClubSpeedForCurl(model.clubParameters.speed);
    for (int count = 1;; ++count) {
        float middle = (low + high) / 2;
        Vec3 bounce = FlightComputer::getEstimatedFirstBouncePosition(model, *this, drawFade, middle, false, 0, 0);
        if (isCloseToPlane(targetPlane, bounce, closeToLine) || count >= MAX_Z_ITER) return middle;
        (targetPlane.getSide(bounce) ? low : high) = middle;
    }
}

}
