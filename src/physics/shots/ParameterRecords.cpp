#include "physics/shots/ParameterRecords.h"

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

void PinParameters::describe(Fields<PinParameters>& f) { f("pinIds", &PinParameters::pinIds); }

}
