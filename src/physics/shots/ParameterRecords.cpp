/*
 * Compares the records that describe a shot and fills some of them from the game data. Player,
 * swing, flight, bounce and ball values are equal within a fixed tolerance; clubs use one relative
 * to their size. Ball multipliers live in a table behind a shared pointer, so it matters whether a
 * method replaces that table or writes into it.
 */
#include "physics/shots/ParameterRecords.h"

#include <cmath>

#include "physics/ground/Tolerance.h"

namespace Game {

// Each pair may differ by less than 0.00001, whatever its size: 1 and 1.000005 match. A NaN
// matches nothing, not even itself.
bool PlayerParameters::isEquals(const PlayerParameters& other) const {
    using P = PlayerParameters;
    return areNear(*this, other, &P::power, &P::pushPull, &P::drawFade, &P::curl, &P::spinPct, &P::loftMod);
}

// Swing types bring only the two modifiers; the name is the text of the type.
void ShotParameters::CopyFrom(const SwingTypeInfo& info) {
    name = enumText(info.swingType);
    angleMod = info.angleMod;
    spinMod = info.spinMod;
    swingType = info.swingType;
}

// The name is not compared, as CopyFrom derives it from the swing type.
bool ShotParameters::isEquals(const ShotParameters& other) const {
    return areNear(*this, other, &ShotParameters::angleMod, &ShotParameters::spinMod) && swingType == other.swingType;
}

// A new flight value has to be added to this list, or changes to it go unnoticed.
bool FlightParameters::isEquals(const FlightParameters& other) const {
    using P = FlightParameters;
    return areNear(*this, other, &P::spinExponent, &P::dragSquareFactor, &P::ballLiftFactor, &P::liftAngleMod,
                   &P::spinPreExpMult, &P::windMinHeight, &P::windMaxHeight);
}

bool BounceParameters::isEquals(const BounceParameters& other) const {
    using P = BounceParameters;
    return areNear(*this, other, &P::impactMinSpeed, &P::impactMaxSpeed, &P::spinImpactFactor, &P::spinLossFactor);
}

bool SpinnaBounceParameters::isEquals(const SpinnaBounceParameters& other) const {
    using P = SpinnaBounceParameters;
    return areNear(*this, other, &P::forwardAngle, &P::sideAngle, &P::topSpinScale, &P::backSpinScale,
                   &P::sideSpinScale);
}

// `get` gives null for a terrain without an entry, and the neutral factor 1 takes its place.
float BallParameters::getBounceMult(TerrainType terrain) const {
    const float* found = bounceMult->get(terrain);
    return found ? *found : DEFAULT_COR_MULT;
}

// Only this ball moves to the new table; copies made earlier go on with the one they shared.
void BallParameters::updateBallConfig(std::string newBallId, TerrainMultipliers multipliers) {
    ballId = std::move(newBallId);
    bounceMult = std::make_shared<TerrainMultipliers>(std::move(multipliers));
}

bool BallParameters::isEquals(const BallParameters& other) const {
    return areNear(*this, other, &BallParameters::mass, &BallParameters::radius) && ballId == other.ballId;
}

// Merges: a terrain that was read replaces its entry, the others keep theirs. Balls that share the
// table change too.
void BallParameters::addMultipliers(TerrainMultipliers read) {
    for (auto& [terrain, multiplier] : read) (*bounceMult)[terrain] = multiplier;
}

// Takes over every club value, so nothing of an earlier club is left behind.
void ClubParameters::CopyFrom(const ClubInfo& info) {
    name = enumText(info.clubType);
    clubType = info.clubType;
    clubId = info.id;
    speed = info.initialSpeed;
    speedPitch = info.speedPitch;
    pitchAngle = info.pitchAngle;
    launchAngle = info.launchAngle;
    backspinDecay = info.backSpinDecay;
    sideSpinPct = info.sideSpin;
    backspinMin = info.backSpinMin;
    backspinMax = info.backSpinMax;
    backspinMinPower = info.backSpinMinPower;
    backspinFullPower = info.backSpinMaxPower;
}

bool ClubParameters::Equals(const ClubParameters& other) const {
    if (this == &other) return true;
    using P = ClubParameters;
    // All ten numbers have to match, then the name; a number missing from this list would not
    // count.
    static constexpr float P::*values[] = {
        &P::backspinDecay, &P::backspinFullPower, &P::backspinMax, &P::backspinMin, &P::backspinMinPower,
        &P::sideSpinPct,   &P::launchAngle,       &P::speed,       &P::pitchAngle,  &P::speedPitch};
    for (auto value : values)
        if (!nearlyEquals(this->*value, other.*value)) return false;
    return name == other.name;
}

// Goes through the values in order of weight: a launch angle of 10 comes before 12 whatever the
// speeds, and speed decides only between equal launch angles. No tolerance applies.
int ClubParameters::CompareTo(const ClubParameters& other) const {
    using P = ClubParameters;
    for (auto value : {&P::launchAngle, &P::speed, &P::pitchAngle, &P::speedPitch}) {
        if (this->*value < other.*value) return -1;
        if (this->*value > other.*value) return 1;
    }
    return 0;
}

bool ClubParameters::nearlyEquals(float a, float b) {
    if (a == b) return true;
    if (!std::isfinite(a) || !std::isfinite(b)) return false;
    // Computed in double, so that the small difference is not lost to rounding. For two negative
    // values this is the one nearer to 0.
    double size = std::max(a, b);
    // For 0 and -2 the size becomes -2 and the ratio 1, so they differ.
    if (size == 0) size = std::min(a, b);
    return std::abs(double(a) - double(b)) / std::abs(size) <= 0.00001;
}

}
