#include "physics/shots/repertoire/DirectShots.h"

#include "engine/math/Functions.h"
#include "engine/physics/PhysicsScene.h"
#include "engine/world/World.h"
#include "physics/ground/GolfPhysicsUtils.h"
#include "physics/ground/Tolerance.h"

namespace Game {

namespace {

const SubtypeOf<ShotImpulseSpinBase, ShotImpulseSpin> shotImpulseSpin("ShotImpulseSpin");
const SubtypeOf<ShotImpulseSpinBase, ShotPowerAccuracy> shotPowerAccuracy("ShotPowerAccuracy");
const SubtypeOf<ShotImpulseSpinBase, ShotTarget> shotTarget("ShotTarget");
const SubtypeOf<ShotImpulseSpinBase, ShotVelocity> shotVelocity("ShotVelocity");

constexpr float backSpinRpm = 2800;

Vec3 flatDirection(const Vec3& way) { return normalized(Vec3(way.x, 0, way.z)); }
Vec3 backSpin(const Vec3& way) {
    return glm::cross(flatDirection(way), up) * GolfPhysicsUtils::RPMToOmega(backSpinRpm);
}
Vec3 impulseTo(const Vec3& way, float angle) {
    float gravity = std::abs(World::current().part<PhysicsScene>().gravity.y);
    return GolfPhysicsUtils::RangeImpulse(angle * engine::degrees, gravity, way);
}

}

ShotImpulseSpin ShotImpulseSpinBase::getImpulseAndSpin(const ShotSetupDataModel& model) const {
    return {getImpulse(model), getSpin(model)};
}

ShotPowerAccuracy::ShotPowerAccuracy(const Vec3& source, const Vec3& target, float power, float accuracy, float angle)
    : source(source), target(target), modifiedTarget(target), angle(angle), power(power), accuracy(accuracy) {
    if (isZero(accuracy)) return;
    Vec3 aside = glm::cross(flatDirection(target - source), up) * -accuracy;
    modifiedTarget.x += aside.x;
    modifiedTarget.z += aside.z;
}

Vec3 ShotPowerAccuracy::getImpulse(const ShotSetupDataModel&) const {
    return power * impulseTo(modifiedTarget - source, angle);
}
Vec3 ShotPowerAccuracy::getSpin(const ShotSetupDataModel&) const { return backSpin(target - source); }

Vec3 ShotTarget::getImpulse(const ShotSetupDataModel&) const { return impulseTo(target - source, angle); }
Vec3 ShotTarget::getSpin(const ShotSetupDataModel&) const { return backSpin(target - source); }

ShotVelocity::ShotVelocity(const Vec3& dir, float power, float angle)
    : velocity(power * (rotation(angle, glm::cross(dir, up)) * normalized(dir))) {}
Vec3 ShotVelocity::getImpulse(const ShotSetupDataModel&) const { return velocity; }
Vec3 ShotVelocity::getSpin(const ShotSetupDataModel&) const { return backSpin(velocity); }

void ShotImpulseSpin::describe(Fields<ShotImpulseSpin>& f) {
    f("impulse", &ShotImpulseSpin::impulse);
    f("spin", &ShotImpulseSpin::spin);
}

void ShotPowerAccuracy::describe(Fields<ShotPowerAccuracy>& f) {
    f("source", &ShotPowerAccuracy::source);
    f("target", &ShotPowerAccuracy::target);
    f("modifiedTarget", &ShotPowerAccuracy::modifiedTarget);
    f("angle", &ShotPowerAccuracy::angle);
    f("power", &ShotPowerAccuracy::power);
    f("accuracy", &ShotPowerAccuracy::accuracy);
}

void ShotTarget::describe(Fields<ShotTarget>& f) {
    f("source", &ShotTarget::source);
    f("target", &ShotTarget::target);
    f("angle", &ShotTarget::angle);
}

void ShotVelocity::describe(Fields<ShotVelocity>& f) { f("velocity", &ShotVelocity::velocity); }

}
