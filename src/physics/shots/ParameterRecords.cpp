#include "physics/shots/ParameterRecords.h"

#include <cmath>

#include "physics/ground/Tolerance.h"

namespace Game {

bool PlayerParameters::isEquals(const PlayerParameters& other) const {
    using P = PlayerParameters;
    return areNear(*this, other, &P::power, &P::pushPull, &P::drawFade, &P::curl, &P::spinPct, &P::loftMod);
}

void PlayerParameters::describe(Fields<PlayerParameters>& f) {
    f("power", &PlayerParameters::power);
    f("pushPull", &PlayerParameters::pushPull);
    f("drawFade", &PlayerParameters::drawFade);
    f("curl", &PlayerParameters::curl);
    f("spinPct", &PlayerParameters::spinPct);
    f("loftMod", &PlayerParameters::loftMod);
}

void ShotParameters::CopyFrom(const SwingTypeInfo& info) {
    name = enumText(info.swingType);
    angleMod = info.angleMod;
    spinMod = info.spinMod;
    swingType = info.swingType;
}

bool ShotParameters::isEquals(const ShotParameters& other) const {
    return areNear(*this, other, &ShotParameters::angleMod, &ShotParameters::spinMod) && swingType == other.swingType;
}

void ShotParameters::describe(Fields<ShotParameters>& f) {
    f("name", &ShotParameters::name);
    f("angleMod", &ShotParameters::angleMod);
    f("spinMod", &ShotParameters::spinMod);
    f("swingType", &ShotParameters::swingType);
}

bool FlightParameters::isEquals(const FlightParameters& other) const {
    using P = FlightParameters;
    return areNear(*this, other, &P::spinExponent, &P::dragSquareFactor, &P::ballLiftFactor, &P::liftAngleMod,
                   &P::spinPreExpMult, &P::windMinHeight, &P::windMaxHeight);
}

void FlightParameters::describe(Fields<FlightParameters>& f) {
    f("spinExponent", &FlightParameters::spinExponent);
    f("dragSquareFactor", &FlightParameters::dragSquareFactor);
    f("ballLiftFactor", &FlightParameters::ballLiftFactor);
    f("liftAngleMod", &FlightParameters::liftAngleMod);
    f("spinPreExpMult", &FlightParameters::spinPreExpMult);
    f("windMinHeight", &FlightParameters::windMinHeight);
    f("windMaxHeight", &FlightParameters::windMaxHeight);
}

bool BounceParameters::isEquals(const BounceParameters& other) const {
    using P = BounceParameters;
    return areNear(*this, other, &P::impactMinSpeed, &P::impactMaxSpeed, &P::spinImpactFactor, &P::spinLossFactor);
}

void BounceParameters::describe(Fields<BounceParameters>& f) {
    f("impactMinSpeed", &BounceParameters::impactMinSpeed);
    f("impactMaxSpeed", &BounceParameters::impactMaxSpeed);
    f("spinImpactFactor", &BounceParameters::spinImpactFactor);
    f("spinLossFactor", &BounceParameters::spinLossFactor);
}

bool SpinnaBounceParameters::isEquals(const SpinnaBounceParameters& other) const {
    using P = SpinnaBounceParameters;
    return areNear(*this, other, &P::forwardAngle, &P::sideAngle, &P::topSpinScale, &P::backSpinScale,
                   &P::sideSpinScale);
}

void SpinnaBounceParameters::describe(Fields<SpinnaBounceParameters>& f) {
    f("forwardAngle", &SpinnaBounceParameters::forwardAngle);
    f("sideAngle", &SpinnaBounceParameters::sideAngle);
    f("topSpinScale", &SpinnaBounceParameters::topSpinScale);
    f("backSpinScale", &SpinnaBounceParameters::backSpinScale);
    f("sideSpinScale", &SpinnaBounceParameters::sideSpinScale);
}

float BallParameters::getBounceMult(TerrainType terrain) const {
    const float* found = bounceMult->get(terrain);
    return found ? *found : DEFAULT_COR_MULT;
}

void BallParameters::updateBallConfig(std::string newBallId, TerrainMultipliers multipliers) {
    ballId = std::move(newBallId);
    bounceMult = std::make_shared<TerrainMultipliers>(std::move(multipliers));
}

bool BallParameters::isEquals(const BallParameters& other) const {
    return areNear(*this, other, &BallParameters::mass, &BallParameters::radius) && ballId == other.ballId;
}

void BallParameters::addMultipliers(TerrainMultipliers read) {
    for (auto& [terrain, multiplier] : read) (*bounceMult)[terrain] = multiplier;
}

void BallParameters::describe(Fields<BallParameters>& f) {
    f("mass", &BallParameters::mass);
    f("radius", &BallParameters::radius);
    f("ballId", &BallParameters::ballId);
    f.property("terrainBounceCORMult", &BallParameters::readMultipliers, &BallParameters::addMultipliers);
}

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
    static constexpr float P::*values[] = {
        &P::backspinDecay, &P::backspinFullPower, &P::backspinMax, &P::backspinMin, &P::backspinMinPower,
        &P::sideSpinPct,   &P::launchAngle,       &P::speed,       &P::pitchAngle,  &P::speedPitch};
    for (auto value : values)
        if (!nearlyEquals(this->*value, other.*value)) return false;
    return name == other.name;
}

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
    double size = std::max(a, b);
    if (size == 0) size = std::min(a, b);
    return std::abs(double(a) - double(b)) / std::abs(size) <= 0.00001;
}

void ClubParameters::describe(Fields<ClubParameters>& f) {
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

}
