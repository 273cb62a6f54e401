#pragma once
#include <string>

#include "engine/describe/Fields.h"
#include "models/PhysicsTuningData.h"

namespace Game {

// The club of a shot. Speeds in miles per hour, angles in degrees, spin in thousands as the flight counts it.
struct ClubParameters {
    std::string name;  // of the club type
    ClubType clubType = ClubType::Driver;
    std::string clubId;
    float speed = 177, speedPitch = 50;
    float pitchAngle = 25, launchAngle = 12;
    float backspinDecay = 0.3f;  // part of the spin that goes each second
    float sideSpinPct = 0;
    float backspinMin = 0.7f, backspinMax = 0.9f;
    float backspinMinPower = 1200, backspinFullPower = 2400;

    ClubParameters() = default;
    explicit ClubParameters(const ClubInfo& info) { CopyFrom(info); }
    void CopyFrom(const ClubInfo& info);

    bool Equals(const ClubParameters& other) const;  // whatever the club's id and type
    // By launch angle, speed, pitch angle and pitch speed: below 0 when this one comes first.
    int CompareTo(const ClubParameters& other) const;
    // To a hundred-thousandth of the larger one.
    static bool nearlyEquals(float a, float b);

    static void describe(Fields<ClubParameters>& f);
};

}
