#pragma once
#include "engine/describe/Fields.h"

namespace Game {

using namespace engine;

struct ShotSetupDataModel;
struct ShotImpulseSpin;

// What a ball's launch is computed from. Travels in JSON with a "type".
struct ShotImpulseSpinBase {
    virtual ~ShotImpulseSpinBase() = default;
    virtual Vec3 getImpulse(const ShotSetupDataModel& model) const = 0;  // feet per second
    virtual Vec3 getSpin(const ShotSetupDataModel& model) const = 0;     // about this axis
    virtual ShotImpulseSpin getImpulseAndSpin(const ShotSetupDataModel& model) const;
};

// A launch that is known already: the same whatever the set-up.
struct ShotImpulseSpin final : ShotImpulseSpinBase {
    Vec3 impulse, spin;

    ShotImpulseSpin() = default;
    ShotImpulseSpin(const Vec3& impulse, const Vec3& spin) : impulse(impulse), spin(spin) {}
    Vec3 getImpulse(const ShotSetupDataModel&) const override { return impulse; }
    Vec3 getSpin(const ShotSetupDataModel&) const override { return spin; }
    ShotImpulseSpin getImpulseAndSpin(const ShotSetupDataModel&) const override { return *this; }
    static void describe(Fields<ShotImpulseSpin>& f);
};

}
