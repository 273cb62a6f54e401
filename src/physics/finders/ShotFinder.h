#pragma once
#include <memory>
#include <optional>
#include <string>

#include "core/Failures.h"
#include "engine/async/Promise.h"
#include "physics/finders/GolferBase.h"
#include "physics/shots/ShotContext.h"
#include "physics/simulation/SimulationManager.h"

namespace Game {

// A search gave up. The best simulation it had is still a shot worth playing, if there is one.
struct NoShotFoundException : NonFatalException {
    explicit NoShotFoundException(std::shared_ptr<BallSimulation> bestSimulation, const std::string& message = {})
        : NonFatalException(message), bestSimulation(std::move(bestSimulation)) {}
    std::shared_ptr<BallSimulation> bestSimulation;
};

// What a search starts from.
struct ShotFinderSetup {
    ShotFinderSetup(std::optional<ShotContext> shotContext, GolferBase& golfer, Ref<Ball> ball, Duration maxTimeAllowed)
        : shotContext(std::move(shotContext)), golfer(&golfer), ball(ball), maxTimeAllowed(maxTimeAllowed) {}
    virtual ~ShotFinderSetup() = default;

    std::optional<ShotContext> shotContext;
    Ref<GolferBase> golfer;
    Ref<Ball> ball;
    Duration maxTimeAllowed;  // for a device that simulates sixty shots a second: others get as many shots to try
    bool isAllowedToSink = false;
    std::optional<ShotFinderLocation> ballLocationToUse;

    virtual std::string name() const { return "ShotFinder"; }  // of the search, in logs
    virtual std::string ToString() const;                      // one line for logs
};

// Searches for a shot by simulating candidates, one at a time, over as many frames as it takes. Only the simulation
// that it waits for keeps a search alive: when that is cancelled the search ends too, and its promise stays open.
class ShotFinder : public Object, public std::enable_shared_from_this<ShotFinder> {
public:
    using Result = Promise<std::shared_ptr<BallSimulation>>;

    // For all searches of the process: may a candidate end with an error?
    static inline bool failOnTimeExceeded = false, failOnFallThroughWorld = false;

    explicit ShotFinder(std::shared_ptr<ShotFinderSetup> setup);
    ShotFinder(GolferBase& golfer, Ball& ball);

    const Ref<Ball> ball;
    const Ref<GolferBase> golfer;
    const std::shared_ptr<ShotFinderSetup> setup;  // may be none
    const float maxPuttingDistanceFeet;            // the longest putt that the golfer is trusted with

    // Resolves with the simulation whose set-up is the shot to play; rejects with a NoShotFoundException. To be called
    // once, on a finder held by a shared pointer.
    virtual Result execute() = 0;
    virtual bool isValidShot(const BallSimulation* simulation) const;
    int numShotsLeft() const;

    static int getTerrainScore(TerrainType terrainType);  // throws std::out_of_range for the surfaces of mini golf
    static bool isValidTargetTerrain(TerrainType terrainType);
    static bool isGoodTargetTerrain(TerrainType terrainType);
    static TerrainType getTerrainAtTargetPosition(const Vec3& point);
    static bool isGoodTargetPosition(const Vec3& point) {
        return isGoodTargetTerrain(getTerrainAtTargetPosition(point));
    }
    static bool isValidTargetPosition(const Vec3& point) {
        return isValidTargetTerrain(getTerrainAtTargetPosition(point));
    }

protected:
    // One shot to try. All aim from where the ball lies.
    struct Candidate {
        std::string reason;
        Vec3 target;
        float power;
        Vec3 holePosition;
        std::optional<float> forwardAngle;  // of the player's spin
        bool ignoreFlag = false, ignoreOpenCup = false;
        std::optional<BallSimType> type;
    };
    std::shared_ptr<BallSimulation> simulate(const ShotSetupDataModel& model, const Candidate& candidate);
    // The simulation has run to its end.
    virtual void onSimComplete(const std::shared_ptr<BallSimulation>& simulation) = 0;

    // For a search with a set-up, which computer golfers ask for, each simulated shot takes a sixtieth of a second, so
    // that a slow or busy device finds the same shot as any other; only below twenty pictures a second it takes more.
    // All else is in real time: a player waits for it.
    Instant now() const;
    static std::string stopReasonName(const BallSimulation& simulation);
    // The angle by which a has to be turned about the upright axis to point the way b does, and a vector turned by such
    // an angle.
    static float signedAngle(const Vec3& a, const Vec3& b);
    static Vec3 turned(const Vec3& vector, float degrees);

private:
    static float puttingDistance(const GolferBase& golfer);
    int simulated = 0;
};

// The place below a position that can be aimed at: on the ground, level with the rim where there is a cup, on the
// surface where there is water. The position itself where nothing is below.
Vec3 computePositionOnGround(const Vec3& position);

}
