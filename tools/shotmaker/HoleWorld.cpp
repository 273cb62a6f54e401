/*
 * Builds a small world with only the managers that a hole needs, loads the hole into it and stands
 * a golfer there. Each `begin` ends in `place`, which sets pin, clubs, shot and ball anew, so one
 * loaded hole serves for many starts. Loading and the computer golfer's play both go on only while
 * frames are run here, as the world has a manual clock and no threads.
 */
#include "HoleWorld.h"

#include "core/events/EventBus.h"
#include "core/events/EventHub.h"
#include "core/services/ServiceLocator.h"
#include "physics/course/CourseManager.h"
#include "physics/course/LoadHoleManager.h"
#include "physics/simulation/SimulationManager.h"
#include "play/computer/CPUGolferController.h"
#include "play/input/ShotSetupManager.h"

namespace Game::shotmaker {

static constexpr auto ballForAll = "basic";

// Skill is used twice for each type of club: to choose the club, and then to choose its level.
Inventory clubsFor(float skill, const GlobalGameData& data) {
    std::map<ClubType, std::vector<const GlobalGameData::ClubLevels*>> known;
    // The first level speaks for the whole club: a club without levels or with a hidden first one
    // is left out.
    for (auto& [id, levels] : data.clubProgressionConfig)
        if (!levels.empty() && !levels.front()->hidden) known[levels.front()->clubType].push_back(&levels);
    auto reached = [skill](const auto& list) -> auto& {
        // Of 5 entries, skill 0.5 takes number 2, counted from 0. Skill 1 would give 5, which is
        // past the end, so it is held at 4. The list must not be empty.
        return list[std::min(std::size_t(skill * float(list.size())), list.size() - 1)];
    };
    Inventory inventory;
    InventoryBag& bag = inventory.bags.emplace_back();
    for (auto& [type, clubs] : known) {
        // Clubs found equally early keep the order in which the configuration lists them, so the
        // same skill always gives the same bag.
        std::ranges::stable_sort(clubs, {}, [](auto* levels) { return levels->front()->metadata.foundInTour; });
        const auto& config = reached(*reached(clubs));
        inventory.clubs[config->clubId] = std::make_shared<InventoryClub>(
            InventoryClub{.clubId = config->clubId, .level = config->level, .config = config});
        bag.selectedClubIds.insert(config->clubId);
    }
    return inventory;
}

HoleWorld::HoleWorld(const std::string& course, int number, const GlobalGameData& data)
    : world{{.clock = std::make_shared<ManualClock>(), .usesThreads = false}}, data(data) {
    // The nodes below are created in the world of this scope. It ends with the constructor, which
    // is why callers need one of their own.
    const World::Scope scope(world);
    Node& managers = Node::create("managers");
    managers.add<EventBusRef>();
    managers.add<EventHub>();
    managers.add<ServiceLocator>();
    auto& settings = managers.add<GolfGameSettings>();
    // Tuning, course and number have to be set before the hole is loaded further down.
    settings.setPhysicsTuningData(data.physicsTuningsData);
    settings.currentCourseAssetName = course;
    settings.currentHoleNumber = number;
    managers.add<SimulationManager>();
    managers.add<LoadHoleManager>();
    auto& courses = managers.add<CourseManager>();
    managers.add<ShotSetupManager>();

    // Empty means still loading, false that it failed. Both end in the exception below, the first
    // after 100 frames.
    std::optional<bool> isLoaded;
    courses.startRoutine(courses.loadHole([&](bool success) { isLoaded = success; }));
    constexpr int mostFrames = 100;
    for (int i = 0; i < mostFrames && !isLoaded; ++i) world.frame();
    world.frame();
    if (!isLoaded.value_or(false))
        throw std::runtime_error("cannot load hole " + std::to_string(number) + " of " + course);

    golfer = Node::create("golfer").add<Golfer>();
    golfer->ball = Ball::createDefaultBall();
    golfer->inventoryBall = std::make_shared<InventoryBall>();
    golfer->inventoryBall->ballId = ballForAll;
    // Throws if the configuration does not have this ball.
    golfer->inventoryBall->config = data.ballProgressionConfig.at(ballForAll);
}

Hole& HoleWorld::hole() const { return *CourseManager::instance()->CurrentHole; }

void HoleWorld::begin(int tee, int pin, float skill) { begin(tee, pin, clubsFor(skill, data)); }
void HoleWorld::begin(const Vec3& start, int pin, float skill) { place(start, pin, clubsFor(skill, data)); }

// The tee is checked before the settings or the golfer are touched.
void HoleWorld::begin(int tee, int pin, const Inventory& clubs) {
    if (tee < 0 || tee >= int(hole().Tees.size())) throw std::runtime_error("there is no tee " + std::to_string(tee));
    GolfGameSettings::instance()->startingTee = tee;
    place(hole().Tees[std::size_t(tee)]->position(), pin, clubs);
    // This has to follow `place`, which makes a new shot setup and would lose the mark.
    golfer->shotSetupData->IsTeeShot = true;
}

void HoleWorld::place(const Vec3& start, int pin, const Inventory& clubs) {
    if (pin < 0 || pin >= int(hole().Pins.size())) throw std::runtime_error("there is no pin " + std::to_string(pin));
    GolfGameSettings::instance()->startingPin = pin;
    hole().PlaceFlagAtPin(pin, CourseManager::instance()->flag.get());
    // The bag of an earlier start goes with its node, or bags would pile up from start to start.
    if (golfer->clubBag) golfer->clubBag->node().destroy();
    golfer->clubBag = ClubFactory::createClubBag(clubs, *golfer);
    // The selected club belonged to the old bag.
    golfer->selectedClub = nullptr;
    golfer->shotSetupData = std::make_shared<ShotSetupDataModel>();
    // The pin is set above, so this is the hole position of the new one.
    golfer->ball->holePosition = hole().CurrentPin()->position();
    golfer->ball->placeBallAtPosition(start);
    world.frame();  // the flag stands where it is
}

void HoleWorld::setWind(float speed, float angle) {
    Wind wind;
    wind.setAngle(angle, hole().GetNorth());
    wind.setSpeed(speed);
    golfer->setEffectiveWind(wind);
}

// Tee and pin come from the settings that `begin` has left, so a start has to be chosen first.
std::vector<BallSimulationShotData> HoleWorld::playToOrder(int par, int strokes) {
    const auto& settings = *GolfGameSettings::instance();
    const ShotContext::CourseParams course{settings.currentCourseAssetName, settings.currentHoleNumber, par,
                                           settings.startingTee, settings.startingPin};
    // Stays empty until one of the two callbacks comes, and the loop below runs frames until then.
    // Failure puts in an empty list, which ends the wait as well. Both write to this local, so the
    // function must not return earlier.
    std::optional<CPUGolferSimToScore::Shots> played;
    auto& computer = golfer->node().add<CPUGolferController>();
    computer.simulateToScore(
        std::make_shared<ShotContext>(ShotContext::AiRules::DESIRED_STROKES, course, 0, 0.0f, nullptr, strokes, -1.0f,
                                      -1.0f),
        [&](const auto& shots) { played = shots; }, [&](const auto&) { played.emplace(); });
    while (!played) world.frame();
    computer.destroy();
    return *played;
}

}
