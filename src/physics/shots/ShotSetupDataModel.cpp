/*
 * Copies, compares and describes the set-up of a shot and hands out its launch. The launch is a
 * shared object behind a base class, and the set-up passes itself to it, so the result can depend
 * on what the set-up holds at the time of the call. Copy construction goes through copyFrom, so
 * its rules hold there too. copyFrom and describe list the members by hand: a new member has to be
 * added to both to be copied and recorded.
 */
#include "physics/shots/ShotSetupDataModel.h"

#include <stdexcept>

#include "physics/ground/Tolerance.h"

namespace Game {

// Ties the subtype to its name in JSON, so that a shot read with this type becomes a
// ShotImpulseSpin.
static const SubtypeOf<ShotImpulseSpinBase, ShotImpulseSpin> shotImpulseSpin("ShotImpulseSpin");

template <class T>
static bool areEqual(const std::optional<T>& a, const std::optional<T>& b) {
    // Two empty values are equal, an empty and a filled one are not; only two filled ones are
    // compared by content.
    return a && b ? a->isEquals(*b) : a.has_value() == b.has_value();
}

ShotImpulseSpin ShotImpulseSpinBase::getImpulseAndSpin(const ShotSetupDataModel& model) const {
    // Asks for the two separately; a subtype that has both at hand can override this, as
    // ShotImpulseSpin does.
    return {getImpulse(model), getSpin(model)};
}

void ShotSetupDataModel::copyFrom(const ShotSetupDataModel& other) {
    // If the other has no shot, the present one stays.
    if (other.shot) shot = other.shot;
    lieParameters = other.lieParameters;
    playerParameters = other.playerParameters;
    shotParameters = other.shotParameters;
    clubParameters = other.clubParameters;
    flightParameters = other.flightParameters;
    bounceParameters = other.bounceParameters;
    ballParameters = other.ballParameters;
    pinParameters = other.pinParameters;
    spinnaBounceParameters = other.spinnaBounceParameters;
    // Not a plain copy: the wind goes through forNextShot, and once more for a copy of the copy.
    // If the other has no wind, the present one is removed.
    wind = other.wind ? std::optional(other.wind->forNextShot()) : std::nullopt;
    windIndicatorParameters = other.windIndicatorParameters;
    aimPosition = other.aimPosition;
    IsTeeShot = other.IsTeeShot;
}

bool ShotSetupDataModel::isEquals(const ShotSetupDataModel& other) const {
    // The shot, the course override, the starting position and IsTeeShot are not compared.
    return isNear(aimPosition, other.aimPosition) && clubParameters.Equals(other.clubParameters) &&
           &pinParameters == &other.pinParameters && shotParameters.isEquals(other.shotParameters) &&
           flightParameters.isEquals(other.flightParameters) && ballParameters.isEquals(other.ballParameters) &&
           bounceParameters.isEquals(other.bounceParameters) && playerParameters.isEquals(other.playerParameters) &&
           spinnaBounceParameters.isEquals(other.spinnaBounceParameters) &&
           areEqual(lieParameters, other.lieParameters) && areEqual(wind, other.wind) &&
           windIndicatorParameters.isEquals(other.windIndicatorParameters);
}

const ShotImpulseSpinBase& ShotSetupDataModel::launch() const {
    // The getters for impulse and spin all come through here, so none of them follows a null
    // pointer. The returned reference is good only while something still owns the shot.
    if (!shot) throw std::logic_error("a shot set-up without a shot cannot be launched");
    return *shot;
}

void ShotSetupDataModel::describe(Fields<ShotSetupDataModel>& f) {
    f("shot", &ShotSetupDataModel::shot);
    // Recorded although copyFrom leaves it out, as is startingPosition: a record keeps both, a
    // copy does not get them.
    f("courseOverride", &ShotSetupDataModel::courseOverride);
    f("lieParameters", &ShotSetupDataModel::lieParameters);
    f("playerParameters", &ShotSetupDataModel::playerParameters);
    f("shotParameters", &ShotSetupDataModel::shotParameters);
    f("clubParameters", &ShotSetupDataModel::clubParameters);
    f("flightParameters", &ShotSetupDataModel::flightParameters);
    f("bounceParameters", &ShotSetupDataModel::bounceParameters);
    f("ballParameters", &ShotSetupDataModel::ballParameters);
    f("pinParameters", &ShotSetupDataModel::pinParameters);
    f("spinnaBounceParameters", &ShotSetupDataModel::spinnaBounceParameters);
    f("wind", &ShotSetupDataModel::wind);
    f("windIndicatorParameters", &ShotSetupDataModel::windIndicatorParameters);
    f("aimPosition", &ShotSetupDataModel::aimPosition);
    f("startingPosition", &ShotSetupDataModel::startingPosition);
    f("IsTeeShot", &ShotSetupDataModel::IsTeeShot);
}

}
