#pragma once
#include <memory>
#include <optional>

#include "physics/ground/PhysicsTuning.h"
#include "physics/ground/Wind.h"
#include "physics/shots/ParameterRecords.h"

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
    static void describe(auto& f) {
        f("impulse", &ShotImpulseSpin::impulse);
        f("spin", &ShotImpulseSpin::spin);
    }
};

// Everything that one shot is launched and flown from. A golfer has one and changes it while aiming; simulations and
// searches get copies, and it travels in the record of the shot.
struct ShotSetupDataModel {
    std::shared_ptr<ShotImpulseSpinBase> shot;
    std::optional<TerrainParameters> courseOverride;  // counts for every contact, whatever is touched
    std::optional<TerrainParameters> lieParameters = TerrainParameters();
    PlayerParameters playerParameters;
    ShotParameters shotParameters;
    ClubParameters clubParameters;
    FlightParameters flightParameters;
    BounceParameters bounceParameters;
    BallParameters ballParameters;
    PinParameters pinParameters;
    SpinnaBounceParameters spinnaBounceParameters;
    std::optional<Wind> wind = Wind();
    WindIndicatorParameters windIndicatorParameters;
    Vec3 aimPosition, startingPosition;
    bool IsTeeShot = false;

    ShotSetupDataModel() = default;
    // As copyFrom, onto an empty set-up.
    ShotSetupDataModel(const ShotSetupDataModel& other) { copyFrom(other); }
    ShotSetupDataModel& operator=(const ShotSetupDataModel&) = delete;

    // Takes over all but the course override and the starting position. The shot itself and the ball's bounce table are
    // shared with the other.
    void copyFrom(const ShotSetupDataModel& other);
    // Whether the player changed anything. The pins are equal only to themselves: a copy never equals its source.
    bool isEquals(const ShotSetupDataModel& other) const;

    bool IsPutting() const { return shotParameters.swingType == SwingType::Putt; }

    // Throw std::logic_error without a shot.
    Vec3 getImpulse() const { return launch().getImpulse(*this); }
    Vec3 getSpin() const { return launch().getSpin(*this); }
    ShotImpulseSpin getImpulseAndSpin() const { return launch().getImpulseAndSpin(*this); }

    static void describe(Fields<ShotSetupDataModel>& f);

private:
    const ShotImpulseSpinBase& launch() const;
};

}
