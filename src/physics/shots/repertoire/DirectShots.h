#pragma once
#include "physics/shots/ShotImpulseSpinBase.h"

// Launches that need no club: towards a point, or with a given velocity. All spin back with 2800 turns a minute.
namespace Game {

// Flies to the target without air, at this elevation, give or take an inaccuracy.
struct ShotPowerAccuracy final : ShotImpulseSpinBase {
    Vec3 source, target, modifiedTarget;
    float angle = 0;     // degrees up
    float power = 0;     // scales the velocity that would reach the target
    float accuracy = 0;  // feet beside the target, to the right

    ShotPowerAccuracy() = default;
    ShotPowerAccuracy(const Vec3& source, const Vec3& target, float power, float accuracy, float angle);
    const Vec3& OriginalTarget() const { return target; }
    Vec3 getImpulse(const ShotSetupDataModel& model) const override;
    Vec3 getSpin(const ShotSetupDataModel& model) const override;
    static void describe(Fields<ShotPowerAccuracy>& f);
};

struct ShotTarget final : ShotImpulseSpinBase {
    Vec3 source, target;
    float angle = 0;

    ShotTarget() = default;
    ShotTarget(const Vec3& source, const Vec3& target, float angle) : source(source), target(target), angle(angle) {}
    Vec3 getImpulse(const ShotSetupDataModel& model) const override;
    Vec3 getSpin(const ShotSetupDataModel& model) const override;
    static void describe(Fields<ShotTarget>& f);
};

struct ShotVelocity final : ShotImpulseSpinBase {
    Vec3 velocity;

    ShotVelocity() = default;
    explicit ShotVelocity(const Vec3& velocity) : velocity(velocity) {}
    ShotVelocity(const Vec3& dir, float power, float angle);
    Vec3 getImpulse(const ShotSetupDataModel& model) const override;
    Vec3 getSpin(const ShotSetupDataModel& model) const override;
    static void describe(Fields<ShotVelocity>& f);
};

}
