#pragma once
#include <memory>

#include "engine/object/Event.h"
#include "engine/world/World.h"

namespace Game {

using namespace engine;

class Ball;
enum class HoleResult;

// What a mode adds to a shot's result. Its text appears in the interface of the flight, not in the effect.
struct ShotResultData {
    virtual ~ShotResultData() = default;
};

enum class StatShotType { None, LongestDriveEligible, LongestPuttEligible };  // for a career's longest drive and putt
enum class GreenInRegulationType { NONE, SUCCEEDED, FAILED };
struct GIRData : ShotResultData {
    int tieBreakerScore = 0;
    GreenInRegulationType gir{};
};
struct ApproachShotData : ShotResultData {
    int score = 0;
    int topX = 0;  // the shot's rank among the best; below 1: none
};
struct H2HTieBreakerData : ShotResultData {};
struct WaitForGameCompleteData : ShotResultData {
    int holeIndex = 0;
};
struct TutorialShotData : ShotResultData {};

// Sent by the running mode when a ball has stopped and its result is known. The world keeps one.
struct ShotResultEvents {
    using Data = std::shared_ptr<const ShotResultData>;                // or none
    Event<Ball&, HoleResult, const Data&, int> onShotResultsComplete;  // with the shot's number

    static ShotResultEvents& current() { return World::current().part<ShotResultEvents>(); }
};

}
