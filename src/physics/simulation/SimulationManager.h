#pragma once
#include <memory>
#include <string>
#include <vector>

#include "core/services/SceneBehaviourSingleton.h"
#include "engine/async/Promise.h"
#include "physics/simulation/BallSimulation.h"

namespace Game {

class ArcFinder;
class Ball;
class GolferBase;
class PuttFinder;
class SpinArcFinder;
struct ShotContext;

class ICompletable : public engine::Object {
public:
    engine::Event<> onComplete;
    virtual bool isComplete() const = 0;
};

// A search that the simulation manager steps, once in each pass of a frame, until it is complete.
class IIterable : public ICompletable {
public:
    virtual void iterate() = 0;
};

enum class ShotFinderResult { None, Success, Blocked, Fail };

enum class SuggestedSimFrameTime { Light = 4, Medium = 8, Intensive = 32 };

// Where a search measures the result of a shot.
enum class ShotFinderLocation { BALL_RESTING_POSITION, FIRST_BOUNCE_POSITION };

// Drives every ball simulation and every search, within a budget of milliseconds a frame.
class SimulationManager : public SceneBehaviourSingleton<SimulationManager> {
public:
    double frameMS = 8;  // 0 holds all but the simulations in real time

    // Registers a simulation; it takes its first step in the next frame. `reason` shows in logs.
    std::shared_ptr<BallSimulation> simulate(std::string reason, const BallSimConfig& config,
                                             std::shared_ptr<ShotSetupDataModel> shotSetupData, const Vec3& start,
                                             const Vec3& holePos);
    // The same for one that the caller has made.
    void addSimulation(std::shared_ptr<BallSimulation> simulation) { simulations.push_back(std::move(simulation)); }
    // Runs the whole shot before it returns, without registering or completing it. Sets the speed of `config` to
    // Blocking.
    std::shared_ptr<BallSimulation> simulateImmediately(
        std::string reason, BallSimConfig& config, std::shared_ptr<ShotSetupDataModel> shotSetupData, const Vec3& start,
        const Vec3& holePos, ShotRecorder* shotRecorder = nullptr,
        std::function<void(BallSimulation&, const BallSimulationCollide&)> onCollision = nullptr,
        std::function<void(BallSimulation&)> onFoliageCollision = nullptr);
    void addIterable(std::shared_ptr<IIterable> iterable) { iterators.push_back(std::move(iterable)); }

    // --- searches for a shot. Those with a promise reject with a NoShotFoundException, which may carry a shot worth
    // playing.
    using FoundShot = Promise<std::shared_ptr<BallSimulation>>;
    FoundShot findShotToSink(const ShotContext& shotContext, GolferBase& golfer, Ball& ball, Duration maxTimeAllowed);
    FoundShot findShotToSink(const ShotSetupDataModel& model, GolferBase& golfer, Duration maxTimeAllowed);
    FoundShot findShotPower(std::shared_ptr<ShotSetupDataModel> model, GolferBase& golfer, Ball& ball,
                            const Vec3& target, Duration maxTimeAllowed);
    FoundShot findTargetShot(std::shared_ptr<ShotSetupDataModel> model, GolferBase& golfer, Ball& ball,
                             Duration maxTimeAllowed, bool allowedToSink);
    FoundShot findDistanceShot(const ShotContext& shotContext, GolferBase& golfer, Duration maxTimeAllowed,
                               float maxDistance);
    FoundShot findMediumDistanceShot(const ShotContext& shotContext, GolferBase& golfer, Duration maxTimeAllowed,
                                     float maxDistance);
    FoundShot findDonutShot(const ShotContext& shotContext, GolferBase& golfer, Duration maxTimeAllowed,
                            float minDistance, float maxDistance);
    FoundShot findFullPowerShot(const ShotContext& shotContext, GolferBase& golfer, Duration maxTimeAllowed,
                                float maxDistance);
    FoundShot findFullPowerShotWithSpin(const ShotContext& shotContext, GolferBase& golfer, Duration maxTimeAllowed,
                                        float maxDistance);
    // These are stepped until they are complete: listen to onComplete. `model` may be none.
    std::shared_ptr<ArcFinder> findArc(const ShotSetupDataModel* model, float radius, const Vec3& source,
                                       const Vec3& target, const Vec3& holePos);
    std::shared_ptr<SpinArcFinder> findSpinArc(const Vec3& source, const Vec3& target, const Vec3& holePos,
                                               float radius, float loft, float drawfade, float curl);
    std::shared_ptr<PuttFinder> findPutt(float radius, const Vec3& source, const Vec3& target, const Vec3& holePos);

    std::vector<Vec3> getAllPinLocations() const;  // of the current hole; empty without one

    // What is cancelled is neither stepped nor completed any more.
    void cancelSim(const BallSimulation* sim);
    void cancelIterable(const IIterable* iterable);
    void cancelAll();
    void cleanup() { cancelAll(); }
    int cancellations() const { return cancelledAll; }  // a search begun before the last one never answers

    void setFrameTime(SuggestedSimFrameTime suggestion) { frameMS = double(suggestion); }
    void setFrameTime(int ms) { frameMS = ms; }

    const std::vector<std::shared_ptr<BallSimulation>>& registeredSimulations() const { return simulations; }
    const std::vector<std::shared_ptr<IIterable>>& registeredIterables() const { return iterators; }

    void update() override;

private:
    struct Frame;
    bool advance(const std::shared_ptr<BallSimulation>& sim, Frame& frame);
    void iterate(const std::shared_ptr<IIterable>& iterable, Frame& frame);
    template <class Work>
    void guarded(const void* worker, std::string_view where, Frame& frame, Work work);

    std::vector<std::shared_ptr<BallSimulation>> simulations;
    std::vector<std::shared_ptr<IIterable>> iterators;
    int cancelledAll = 0;
};

}
