#pragma once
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
    static void describe(Fields<PlayerParameters>& f);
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
    static void describe(Fields<ShotParameters>& f);
};

struct FlightParameters {
    float spinExponent = 0.439f, dragSquareFactor = 0.000955f, ballLiftFactor = 0.000000123f;
    float liftAngleMod = 0, spinPreExpMult = 0;
    float windMinHeight = 0, windMaxHeight = 60;  // above the start: no wind below, full wind above

    bool isEquals(const FlightParameters& other) const;
    static void describe(Fields<FlightParameters>& f);
};

struct BounceParameters {
    float impactMinSpeed = 3, impactMaxSpeed = 80, spinImpactFactor = 0.7f, spinLossFactor = 0.5f;

    bool isEquals(const BounceParameters& other) const;
    static void describe(Fields<BounceParameters>& f);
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
    static void describe(Fields<SpinnaBounceParameters>& f);
};

struct PinParameters {
    std::optional<std::vector<std::string>> pinIds;  // of the pins in play

    void updatePinConfig(std::vector<std::string> newPinIds) { pinIds = std::move(newPinIds); }
    static void describe(Fields<PinParameters>& f);
};

}
