// Launches that need no club: towards a point, or with a given velocity. All spin back with 2800 turns a minute.
#include "engine/math/Functions.h"
#include "engine/physics/PhysicsScene.h"
#include "engine/world/World.h"
#include "physics/ground/GolfPhysicsUtils.h"
#include "physics/ground/Tolerance.h"
#include "physics/shots/ShotSetupDataModel.h"

namespace Game {

static Vec3 flatDirection(const Vec3& way) { return normalized(Vec3(way.x, 0, way.z)); }

// The axis lies level and across the flight: for a shot along +z it is -x, about which the top of
// the ball turns back against the flight. A way straight up or down has no flat direction to build
// it from.
static Vec3 backSpin(const Vec3& way) {
    constexpr float rpm = 2800;
    return glm::cross(flatDirection(way), up) * GolfPhysicsUtils::RPMToOmega(rpm);
}

// Reads gravity from the current world at each call, so a world must exist when the impulse is
// asked for. Only the size of the downward pull is passed on, hence the abs.
static Vec3 impulseTo(const Vec3& way, float angle) {
    float gravity = std::abs(World::current().part<PhysicsScene>().gravity.y);
    return GolfPhysicsUtils::RangeImpulse(angle * engine::degrees, gravity, way);
}

// Flies to the target without air, at this elevation, give or take an inaccuracy.
struct ShotPowerAccuracy final : ShotImpulseSpinBase {
    Vec3 source, target, modifiedTarget;
    float angle = 0;     // degrees up
    float power = 0;     // scales the velocity that would reach the target
    float accuracy = 0;  // feet beside the target, to the right

    ShotPowerAccuracy() = default;
    ShotPowerAccuracy(const Vec3& source, const Vec3& target, float power, float accuracy, float angle)
        : source(source), target(target), modifiedTarget(target), angle(angle), power(power), accuracy(accuracy) {
        if (isZero(accuracy)) return;
        // For a shot along +z the cross product is -x, so the minus turns a positive accuracy
        // towards +x: from the origin to (0, 0, 300) with accuracy 10, the ball is sent to (10, 0,
        // 300). The offset is level, so the target keeps its height.
        Vec3 aside = glm::cross(flatDirection(target - source), up) * -accuracy;
        modifiedTarget.x += aside.x;
        modifiedTarget.z += aside.z;
    }
    const Vec3& OriginalTarget() const { return target; }
    Vec3 getImpulse(const ShotSetupDataModel&) const override {
        // Power scales speed, not distance: over level ground 0.5 carries a quarter as far,
        // because range without air grows with the square of the speed.
        return power * impulseTo(modifiedTarget - source, angle);
    }
    // Uses the true target, so an inaccuracy turns the flight but not the spin axis.
    Vec3 getSpin(const ShotSetupDataModel&) const override { return backSpin(target - source); }

    static void describe(auto& f) {
        f("source", &ShotPowerAccuracy::source);
        f("target", &ShotPowerAccuracy::target);
        // Listed beside accuracy because only the constructor derives it, and getImpulse reads it
        // as it stands.
        f("modifiedTarget", &ShotPowerAccuracy::modifiedTarget);
        f("angle", &ShotPowerAccuracy::angle);
        f("power", &ShotPowerAccuracy::power);
        f("accuracy", &ShotPowerAccuracy::accuracy);
    }
};

struct ShotTarget final : ShotImpulseSpinBase {
    Vec3 source, target;
    float angle = 0;

    ShotTarget() = default;
    ShotTarget(const Vec3& source, const Vec3& target, float angle) : source(source), target(target), angle(angle) {}
    Vec3 getImpulse(const ShotSetupDataModel&) const override { return impulseTo(target - source, angle); }
    Vec3 getSpin(const ShotSetupDataModel&) const override { return backSpin(target - source); }

    static void describe(auto& f) {
        f("source", &ShotTarget::source);
        f("target", &ShotTarget::target);
        f("angle", &ShotTarget::angle);
    }
};

struct ShotVelocity final : ShotImpulseSpinBase {
    Vec3 velocity;

    ShotVelocity() = default;
    explicit ShotVelocity(const Vec3& velocity) : velocity(velocity) {}
    // Here power is the launch speed itself, not a factor. The angle comes on top of any slope
    // that dir already has: a dir along +z turns about -x, towards +y. A vertical dir gives no
    // axis to turn about.
    ShotVelocity(const Vec3& dir, float power, float angle)
        : velocity(power * (rotation(angle, glm::cross(dir, up)) * normalized(dir))) {}
    Vec3 getImpulse(const ShotSetupDataModel&) const override { return velocity; }
    Vec3 getSpin(const ShotSetupDataModel&) const override { return backSpin(velocity); }

    static void describe(auto& f) { f("velocity", &ShotVelocity::velocity); }
};

static const SubtypeOf<ShotImpulseSpinBase, ShotPowerAccuracy> shotPowerAccuracy("ShotPowerAccuracy");
static const SubtypeOf<ShotImpulseSpinBase, ShotTarget> shotTarget("ShotTarget");
static const SubtypeOf<ShotImpulseSpinBase, ShotVelocity> shotVelocity("ShotVelocity");

}
