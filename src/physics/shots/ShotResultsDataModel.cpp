/*
 * Ties the results of a shot to the names under which they are written and read: stored values by
 * pointer to the member, the bounces and the derived values through a pair of methods.
 */
#include "physics/shots/ShotResultsDataModel.h"

namespace Game {

void ShotResultsDataModel::describe(Fields<ShotResultsDataModel>& f) {
    using M = ShotResultsDataModel;
    f("isBallInCup", &M::isBallInCup);
    f("isBallInWater", &M::isBallInWater);
    f("didBallHitCartPath", &M::didBallHitCartPath);
    f("didBallHitTree", &M::didBallHitTree);
    f("didBallHitBush", &M::didBallHitBush);
    f("didBallHitRock", &M::didBallHitRock);
    f("didBallHitFlag", &M::didBallHitFlag);
    f("didBallHitBird", &M::didBallHitBird);
    f("didBallLandInBunker", &M::didBallLandInBunker);
    f("startPosition", &M::startPosition);
    f("stopPosition", &M::stopPosition);
    f("distanceToHole", &M::distanceToHole);
    f("totalTime", &M::totalTime);
    f("slideTime", &M::slideTime);
    f("distanceToCurrentTargetInFeet", &M::distanceToCurrentTargetInFeet);
    f("closestDistanceToHole", &M::closestDistanceToHole);
    f("ClosestPositionToHole", &M::ClosestPositionToHole);
    f("maxHeight", &M::maxHeight);
    f("rollSpeed", &M::rollSpeed);
    f("carryTime", &M::carryTime);
    f("carryDistance", &M::carryDistance);
    f("totalDistance", &M::totalDistance);
    // Writing copies the list out, so bounces must not be null. Reading sets a new list instead of
    // filling the old one, so a shallowCopy that shares the old list keeps its bounces.
    f.property("bounces", &M::readBounces, &M::writeBounces);
    f("isPerfectShot", &M::isPerfectShot);
    f("isOutOfBound", &M::isOutOfBound);
    f("isOutOfCurrentHole", &M::isOutOfCurrentHole);
    f("inHazardIndex", &M::inHazardIndex);
    f("inNonPlayableGreenIndex", &M::inNonPlayableGreenIndex);
    f("isLoomSimulation", &M::isLoomSimulation);
    // From here on the values are computed from members above, and what is read for them is
    // dropped. With start and stop 300 feet apart, this gives about 100.
    f.property("distanceTravelledInYards", &M::distanceTravelledInYards, &M::ignoreNumber);
    f.property("distanceTravelled", &M::distanceTravelled, &M::ignoreNumber);
    f.property("isNonPlayable", &M::isNonPlayable, &M::ignoreFlag);
    // Index 0 already counts as a hazard; only -1 does not.
    f.property("isInHazard", &M::isInHazard, &M::ignoreFlag);
    f.property("isInNonPlayableGreen", &M::isInNonPlayableGreen, &M::ignoreFlag);
}

}
