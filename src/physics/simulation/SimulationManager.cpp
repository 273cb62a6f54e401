/*
 * Shares a few milliseconds of each frame among the registered ball simulations and shot searches.
 * update() first steps the simulations in real time, then goes round the others in passes until
 * the budget is spent or nothing is left to do. Listeners may start or cancel work in the middle
 * of a step, so the loops run over copies and look up each worker in the member lists before
 * touching it. A worker that throws rests until the next frame.
 */
#include "physics/simulation/SimulationManager.h"

#include <algorithm>

#include "engine/world/World.h"
#include "physics/ground/BoundaryManager.h"
#include "physics/simulation/ShotRecorder.h"

namespace Game {

namespace {

const ComponentClass<SimulationManager> simulationManager("SimulationManager");

// The most passes in a frame. No simulation or search that ends needs as many. Where the clock stands still during a
// frame, the time limit alone would never end the passes.
constexpr int mostPasses = 10000;
// Milliseconds that each simulation gets once the budget is used up: it moves in every frame.
constexpr double leastTime = 0.05;

// Finds by address, so a pointer that is no longer registered is just not found; it is never
// dereferenced here.
template <class List>
auto placeOf(List& list, const void* item) {
    return std::find_if(list.begin(), list.end(), [&](auto& one) { return one.get() == item; });
}
template <class List>
bool isRegistered(const List& list, const void* item) {
    return placeOf(list, item) != list.end();
}

}

// The state of one update(): when it began, what it may use, and who has to sit out the rest of
// it.
struct SimulationManager::Frame {
    const Clock& clock;
    double budget, start = clock.monotonic();
    std::vector<const void*> resting;  // threw in this frame
    std::size_t waiting = 0;           // that want a share of what is left, in this pass

    double usedMS() const { return (clock.monotonic() - start) * 1000; }
    bool isResting(const void* worker) const {
        return std::find(resting.begin(), resting.end(), worker) != resting.end();
    }
};

std::shared_ptr<BallSimulation> SimulationManager::simulate(std::string reason, const BallSimConfig& config,
                                                            std::shared_ptr<ShotSetupDataModel> shotSetupData,
                                                            const Vec3& start, const Vec3& holePos) {
    auto sim = std::make_shared<BallSimulation>(std::move(reason), start, config, holePos, std::move(shotSetupData),
                                                getAllPinLocations());
    addSimulation(sim);
    return sim;
}

std::shared_ptr<BallSimulation> SimulationManager::simulateImmediately(
    std::string reason, BallSimConfig& config, std::shared_ptr<ShotSetupDataModel> shotSetupData, const Vec3& start,
    const Vec3& holePos, ShotRecorder* shotRecorder,
    std::function<void(BallSimulation&, const BallSimulationCollide&)> onCollision,
    std::function<void(BallSimulation&)> onFoliageCollision) {
    // Written into the caller's own config, which keeps this speed afterwards.
    config.speed = SimSpeed::Blocking;
    // This shot does not go through update(), which otherwise refreshes the physics scene.
    world().part<PhysicsScene>().refresh();
    auto sim = std::make_shared<BallSimulation>(std::move(reason), start, config, holePos, std::move(shotSetupData),
                                                getAllPinLocations());
    // Everyone has to listen before advance(), because the shot is played within that one call.
    if (shotRecorder) shotRecorder->hookSim(*sim);
    if (onCollision) sim->onCollision.subscribe(this, std::move(onCollision));
    if (onFoliageCollision) sim->onFoliageCollision.subscribe(this, std::move(onFoliageCollision));
    sim->advance(frameMS / 1000);
    return sim;
}

std::vector<Vec3> SimulationManager::getAllPinLocations() const {
    auto& current = world().part<CurrentHole>();
    return current.hole ? current.pinPositions : std::vector<Vec3>();
}

void SimulationManager::cancelSim(const BallSimulation* sim) {
    auto place = placeOf(simulations, sim);
    if (place == simulations.end()) return;
    // Holds the simulation while it leaves the list, so dropped() runs on a live object and sees a
    // list without it.
    auto cancelled = std::move(*place);
    simulations.erase(place);
    cancelled->dropped();
}

void SimulationManager::cancelIterable(const IIterable* iterable) {
    auto place = placeOf(iterators, iterable);
    if (place != iterators.end()) iterators.erase(place);
}

void SimulationManager::cancelAll() {
    // Waiting code compares this count with the one it noted at the start; that is how it learns
    // that its search will not finish.
    ++cancelledAll;
    // The lists are emptied before anyone is told, so work that a listener starts from dropped()
    // stays registered.
    auto cancelled = std::exchange(simulations, {});
    auto searches = std::exchange(iterators, {});
    for (auto& sim : cancelled) sim->dropped();
}

// One that throws is reported and left out for the rest of the frame; the others go on.
template <class Work>
void SimulationManager::guarded(const void* worker, std::string_view where, Frame& frame, Work work) {
    try {
        work();
    } catch (...) {
        frame.resting.push_back(worker);
        world().report(Failure::current(), where);
    }
}

// Returns true when the simulation has ended and left the list. False also covers one that rests
// or was cancelled, so the caller checks the list as well.
bool SimulationManager::advance(const std::shared_ptr<BallSimulation>& sim, Frame& frame) {
    bool isInRealTime = sim->speed() == SimSpeed::RealTime;
    if (frame.isResting(sim.get()) || !isRegistered(simulations, sim.get())) return false;
    // An even share of what is left: with a budget of 8 ms, 2 used and 2 others waiting, this one
    // gets 6 / 3 = 2 ms.
    double share = (frame.budget - frame.usedMS()) / double(frame.waiting + 1);
    // The floor is capped by the budget, so with a budget of 0 a simulation in real time is given
    // 0 and not 0.05 ms.
    double time = std::max(share, std::min(leastTime, frame.budget));
    guarded(sim.get(), "a ball simulation", frame, [&] { sim->advance(time / 1000); });
    // Asked again because the step itself may have thrown, or a listener may have cancelled the
    // simulation.
    if (frame.isResting(sim.get()) || !isRegistered(simulations, sim.get())) return false;
    // The stop based on error ends only simulations that are not in real time; those run until
    // they settle.
    if (!sim->isSettled() && (isInRealTime || !sim->shouldStopBasedOnError())) return false;
    // This comes first, so that the lists are in order when listeners start or cancel something.
    simulations.erase(placeOf(simulations, sim.get()));
    guarded(sim.get(), "the end of a ball simulation", frame, [&] { sim->complete(); });
    return true;
}

void SimulationManager::iterate(const std::shared_ptr<IIterable>& iterable, Frame& frame) {
    if (frame.isResting(iterable.get()) || !isRegistered(iterators, iterable.get())) return;
    guarded(iterable.get(), "a shot search", frame, [&] {
        iterable->iterate();
        // Inside the guard, so a search whose completion check throws rests too and stays
        // registered.
        if (iterable->isComplete()) cancelIterable(iterable.get());
    });
}

void SimulationManager::update() {
    if (simulations.empty() && iterators.empty()) return;
    world().part<PhysicsScene>().refresh();
    Frame frame{world().clock(), frameMS};

    std::vector<std::shared_ptr<BallSimulation>> frameTime;  // of this frame; new ones begin with the next
    // `waiting` is still 0 in this loop, so each of these is offered the whole remaining budget.
    for (auto& sim : std::vector(simulations)) {
        if (sim->speed() == SimSpeed::RealTime)
            advance(sim, frame);
        else
            frameTime.push_back(sim);
    }
    if (frameMS <= 0) return;
    for (int pass = 0; pass < mostPasses; ++pass) {
        // Backwards, so erasing an entry does not shift those still to come.
        for (std::size_t i = frameTime.size(); i-- > 0;) {
            // Those after this one in the pass: with three simulations and one search, the first
            // gets a quarter of the rest, the next a third, then a half.
            frame.waiting = i + iterators.size();
            if (advance(frameTime[i], frame) || !isRegistered(simulations, frameTime[i].get()))
                frameTime.erase(frameTime.begin() + std::ptrdiff_t(i));
        }
        // Copied anew in each pass, so a search added during this frame can start in the next
        // pass, unlike a new simulation.
        auto searches = iterators;
        for (std::size_t i = searches.size(); i-- > 0;) iterate(searches[i], frame);

        auto isOpen = [&](auto& worker) { return !frame.isResting(worker.get()); };
        // Resting workers do not count; otherwise one that threw would keep the passes going until
        // the time is up.
        bool isWorkLeft = std::any_of(frameTime.begin(), frameTime.end(), isOpen) ||
                          std::any_of(iterators.begin(), iterators.end(), isOpen);
        if (!isWorkLeft || frame.usedMS() >= frameMS) break;
    }
}

}
