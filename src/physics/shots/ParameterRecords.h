#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/describe/Fields.h"
#include "models/PhysicsTuningData.h"

// The small records of a shot's set-up. Feet, seconds and degrees.
namespace Game {

// What the player put into one shot.
struct PlayerParameters {
    static constexpr float NO_PUSH_PULL = 0, PUSH_PULL_MAX = 10, CURL_MAX = 10;
    static constexpr float DRAW_FADE_RANGE_FULL_SWING_MAX = 0.35f, DRAW_FADE_RANGE_PITCH_SWING_MAX = 0.5f;
    static constexpr float LOFT_RANGE_FULL_SWING_MAX = 4,
                           LOFT_RANGE_PITCH_SWING_MAX = 10;  // degrees that cost 15 % of the speed

    float power = 1;     // 1 is a full swing
    float pushPull = 0;  // degrees that the launch is turned, to the right
    float drawFade = 0;  // added to the club's side spin
    float curl = 0;      // degrees that the launch is turned away from a line to which the spin brings the ball back
    float spinPct = 1;   // of the back spin
    float loftMod = 0;   // degrees added to the launch angle

    void reset() { *this = {}; }
    bool isEquals(const PlayerParameters& other) const;
    static void describe(auto& f) {
        f("power", &PlayerParameters::power);
        f("pushPull", &PlayerParameters::pushPull);
        f("drawFade", &PlayerParameters::drawFade);
        f("curl", &PlayerParameters::curl);
        f("spinPct", &PlayerParameters::spinPct);
        f("loftMod", &PlayerParameters::loftMod);
    }
};

// The kind of swing.
struct ShotParameters {
    std::string name = "unknown";
    float angleMod = 1, spinMod = 1;
    SwingType swingType = SwingType::Full;

    ShotParameters() = default;
    ShotParameters(float anglePct, float spinPct, SwingType swingType)
        : angleMod(anglePct), spinMod(spinPct), swingType(swingType) {}
    explicit ShotParameters(const SwingTypeInfo& info) { CopyFrom(info); }
    void CopyFrom(const SwingTypeInfo& info);
    bool isEquals(const ShotParameters& other) const;  // whatever the names
    static void describe(auto& f) {
        f("name", &ShotParameters::name);
        f("angleMod", &ShotParameters::angleMod);
        f("spinMod", &ShotParameters::spinMod);
        f("swingType", &ShotParameters::swingType);
    }
};

struct FlightParameters {
    float spinExponent = 0.439f, dragSquareFactor = 0.000955f, ballLiftFactor = 0.000000123f;
    float liftAngleMod = 0, spinPreExpMult = 0;
    float windMinHeight = 0, windMaxHeight = 60;  // above the start: no wind below, full wind above

    bool isEquals(const FlightParameters& other) const;
    static void describe(auto& f) {
        f("spinExponent", &FlightParameters::spinExponent);
        f("dragSquareFactor", &FlightParameters::dragSquareFactor);
        f("ballLiftFactor", &FlightParameters::ballLiftFactor);
        f("liftAngleMod", &FlightParameters::liftAngleMod);
        f("spinPreExpMult", &FlightParameters::spinPreExpMult);
        f("windMinHeight", &FlightParameters::windMinHeight);
        f("windMaxHeight", &FlightParameters::windMaxHeight);
    }
};

struct BounceParameters {
    float impactMinSpeed = 3, impactMaxSpeed = 80, spinImpactFactor = 0.7f, spinLossFactor = 0.5f;

    bool isEquals(const BounceParameters& other) const;
    static void describe(auto& f) {
        f("impactMinSpeed", &BounceParameters::impactMinSpeed);
        f("impactMaxSpeed", &BounceParameters::impactMaxSpeed);
        f("spinImpactFactor", &BounceParameters::spinImpactFactor);
        f("spinLossFactor", &BounceParameters::spinLossFactor);
    }
};

// What the player's spin does to the first bounces.
struct SpinnaBounceParameters {
    static constexpr int MaxSideSpinAngle = 8;
    static constexpr float MaxBackSpinAngle = 10.5f, MaxForwardSpinAngle = 9.8f;
    static constexpr float MaxForwardSpinDecay = 0.55f, MaxBackSpinDecay = -0.23f;

    float forwardAngle = 0;  // top spin above 0, back spin below
    float sideAngle = 0;
    float topSpinScale = 0, backSpinScale = 0, sideSpinScale = 0;

    void reset() { *this = {}; }
    bool isEquals(const SpinnaBounceParameters& other) const;
    static void describe(auto& f) {
        f("forwardAngle", &SpinnaBounceParameters::forwardAngle);
        f("sideAngle", &SpinnaBounceParameters::sideAngle);
        f("topSpinScale", &SpinnaBounceParameters::topSpinScale);
        f("backSpinScale", &SpinnaBounceParameters::backSpinScale);
        f("sideSpinScale", &SpinnaBounceParameters::sideSpinScale);
    }
};

struct PinParameters {
    std::optional<std::vector<std::string>> pinIds;  // of the pins in play

    void updatePinConfig(std::vector<std::string> newPinIds) { pinIds = std::move(newPinIds); }
    static void describe(auto& f) { f("pinIds", &PinParameters::pinIds); }
};

// The ball's body and how lively it is. A copy shares the table of bounce multipliers until it gets one of its own.
struct BallParameters {
    using TerrainMultipliers = OrderedMap<TerrainType, float>;
    static constexpr float DEFAULT_COR_MULT = 1;

    float mass = 0.003f;
    float radius = 0.1f;  // feet
    std::string ballId;

    TerrainMultipliers& terrainBounceCORMult() const { return *bounceMult; }
    float getBounceMult(TerrainType terrain) const;
    void updateBallConfig(std::string newBallId, TerrainMultipliers terrainBounceCORMult);
    float momentOfInertia() const { return 0.4f * mass * radius * radius; }
    float massLessMoment() const { return 0.4f * radius * radius; }
    bool isEquals(const BallParameters& other) const;  // whatever the multipliers

    static void describe(auto& f) {
        f("mass", &BallParameters::mass);
        f("radius", &BallParameters::radius);
        f("ballId", &BallParameters::ballId);
        f.property("terrainBounceCORMult", &BallParameters::readMultipliers, &BallParameters::addMultipliers);
    }

private:
    TerrainMultipliers readMultipliers() const { return *bounceMult; }
    void addMultipliers(TerrainMultipliers read);

    std::shared_ptr<TerrainMultipliers> bounceMult = std::make_shared<TerrainMultipliers>();
};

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

    static void describe(auto& f) {
        f("name", &ClubParameters::name);
        f("clubType", &ClubParameters::clubType);
        f("clubId", &ClubParameters::clubId);
        f("speed", &ClubParameters::speed);
        f("speedPitch", &ClubParameters::speedPitch);
        f("pitchAngle", &ClubParameters::pitchAngle);
        f("launchAngle", &ClubParameters::launchAngle);
        f("backspinDecay", &ClubParameters::backspinDecay);
        f("sideSpinPct", &ClubParameters::sideSpinPct);
        f("backspinMin", &ClubParameters::backspinMin);
        f("backspinMax", &ClubParameters::backspinMax);
        f("backspinMinPower", &ClubParameters::backspinMinPower);
        f("backspinFullPower", &ClubParameters::backspinFullPower);
    }
};

}
