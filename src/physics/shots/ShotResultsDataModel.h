#pragma once
#include <string>
#include <vector>

#include "engine/describe/Fields.h"

namespace Game {

using namespace engine;

// One bounce as the ball reported it.
struct BounceData {
    Vec3 position;
    float magnitude = 0;                  // feet per second after it
    std::optional<std::string> material;  // what was hit

    static void describe(auto& f) {
        f("position", &BounceData::position);
        f("magnitude", &BounceData::magnitude);
        f("material", &BounceData::material);
    }
};

// What came of a shot. Feet and seconds of the simulation. Its names are what server and spectators read.
struct ShotResultsDataModel {
    static constexpr int BouncesToRecord = 5;  // of a shot by the golf simulation; of mini golf, all

    bool isBallInCup = false, isBallInWater = false;
    bool didBallHitCartPath = false, didBallHitTree = false, didBallHitBush = false, didBallHitRock = false;
    bool didBallHitFlag = false, didBallHitBird = false, didBallLandInBunker = false;
    Vec3 startPosition, stopPosition;  // where it rests: the hole once sunk
    float distanceToHole = 0;          // from there
    float totalTime = 0, slideTime = 0;
    float distanceToCurrentTargetInFeet = 0;
    float closestDistanceToHole = 0;
    Vec3 ClosestPositionToHole;
    float maxHeight = 0;                     // above the start
    float rollSpeed = 0;                     // the greatest
    float carryTime = 0, carryDistance = 0;  // to the first bounce
    float totalDistance = 0;
    std::shared_ptr<std::vector<BounceData>> bounces = std::make_shared<std::vector<BounceData>>();
    bool isPerfectShot = false;
    bool isOutOfBound = false, isOutOfCurrentHole = false;
    int inHazardIndex = -1, inNonPlayableGreenIndex = -1;  // -1 for none
    bool isLoomSimulation = false;                         // mini golf

    bool isInHazard() const { return inHazardIndex != -1; }
    bool isInNonPlayableGreen() const { return inNonPlayableGreenIndex != -1; }
    // Whether the shot has to be played again from where it started.
    bool isNonPlayable() const { return isOutOfBound || isInHazard() || isInNonPlayableGreen(); }
    float distanceTravelled() const { return glm::distance(startPosition, stopPosition); }
    float distanceTravelledInYards() const { return distanceTravelled() * 0.33333334f; }

    // Shares the list of bounces.
    ShotResultsDataModel shallowCopy() const { return *this; }

    static void describe(Fields<ShotResultsDataModel>& f);

private:
    std::vector<BounceData> readBounces() const { return *bounces; }
    void writeBounces(std::vector<BounceData> read) {
        bounces = std::make_shared<std::vector<BounceData>>(std::move(read));
    }
    void ignoreFlag(bool) {}  // derived members are written only
    void ignoreNumber(float) {}
};

}
