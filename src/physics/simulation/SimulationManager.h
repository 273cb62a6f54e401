#pragma once
#include <memory>
#include <string>
#include <vector>

#include "core/services/SceneBehaviourSingleton.h"
#include "physics/finders/IIterable.h"
#include "physics/simulation/BallSimulation.h"

namespace Game {

class BallLoomPhysics;
class BallLoomPhysicsSimulation;

enum class SuggestedSimFrameTime { Light = 4, Medium = 8, Intensive = 32 };

// Where a search measures what a shot gives.
enum class ShotFinderLocation { BALL_RESTING_POSITION, FIRST_BOUNCE_POSITION };

// Drives every ball simulation and every search, within a budget of milliseconds a frame.
class SimulationManager : public Qorvane::SceneBehaviourSingleton<SimulationManager> {
public:
    double frameMS = 8;  // 0 holds all but the simulations in real time

    // Registers a simulation; it takes its first step in the next frame. `reason` shows in logs.
    std::shared_ptr<BallSimulation> simulate(std::string reason, const BallSimConfig& config,
                                             std::shared_ptr<ShotSetupDataModel> shotSetupData, const Vec3& start,
                                             const Vec3& holePos);
    std::shared_ptr<BallLoomPhysicsSimulation> simulateLoomPhysics(std::string reason, const BallSimConfig& config,
                                                                   std::shared_ptr<ShotSetupDataModel> shotSetupData,
                                                                   const Vec3& start, const Vec3& holePos,
                                                                   BallLoomPhysics& ballLoomPhysics);
    // Runs the whole shot before it returns, without registering or completing it. Sets the speed of `config` to
    // Blocking.
    std::shared_ptr<BallSimulation> simulateImmediately(
        std::string reason, BallSimConfig& config, std::shared_ptr<ShotSetupDataModel> shotSetupData, const Vec3& start,
        const Vec3& holePos, ShotRecorder* shotRecorder = nullptr,
        std::function<void(BallSimulation&, const BallSimulationCollide&)> onCollision = nullptr,
        std::function<void(BallSimulation&)> onFoliageCollision = nullptr);
    void addIterable(std::shared_ptr<IIterable> iterable);

    std::vector<Vec3> getAllPinLocations() const;  // of the current hole; empty without one

    // What is cancelled is neither stepped nor completed any more.
    void cancelSim(const BallSimulation* sim);
    void cancelIterable(const IIterable* iterable);
    void cancelAll();
    void cleanup() { cancelAll(); }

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
};

}
