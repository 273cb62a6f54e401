#pragma once
#include "../SampleTuning.h"  // beside this file: benchmarks use it too
#include "core/events/EventBus.h"
#include "engine/random/Random.h"
#include "physics/course/CourseManager.h"
#include "physics/course/LoadHoleManager.h"
#include "physics/finders/ShotFinder.h"
#include "physics/finders/ShotTargetFinder.h"
#include "physics/ground/GolfPhysicsUtils.h"
#include "physics/shots/ShotDefault.h"
#include "physics/simulation/SimulationManager.h"

namespace Game {

// A golfer with the sample clubs, who plays by the searches alone.
class SampleGolfer : public GolferBase {
public:
    struct Sample {
        ClubType type;
        int yards;
    };
    static constexpr Sample samples[] = {
        {ClubType::Driver, 250},    {ClubType::Wood, 230},     {ClubType::LongIron, 190}, {ClubType::ShortIron, 151},
        {ClubType::RoughIron, 151}, {ClubType::SandWedge, 80}, {ClubType::Wedge, 110},    {ClubType::Putter, 33}};

    ClubType selected = ClubType::Driver;

    bool isPutting() const override { return shotSetupData->IsPutting(); }
    float getClubStat(ClubStatType stat, const ClubProgressionItem* club) const override {
        const ClubType type = club ? club->clubType : selected;
        for (const Sample& sample : samples)
            if (sample.type == type && stat == ClubStatType::CarryDistance) return float(sample.yards);
        return stat == ClubStatType::TopSpin || stat == ClubStatType::BackSpin ? 50.0f : 0.0f;
    }

    void created() override {
        Node& ballNode = Node::create("ball");
        ballNode.add<SphereCollider>().radius = 0.1f;
        ballNode.layer = layerNamed("Ball");
        ball = ballNode.add<Ball>();
        ball->initialize();
        clubBag = Node::create("bag").add<ClubBag>();
        for (auto& club : ClubFactory::fullSetOfClubs()) {
            club->inventoryClub = std::make_shared<InventoryClub>();
            club->inventoryClub->config = std::make_shared<ClubProgressionItem>();
            club->inventoryClub->config->clubType = club->clubType;
            clubBag->clubs.push_back(club);
        }
    }

    // Takes the club and swing for a shot from here to the aim.
    void setUp(const Vec3& aim) {
        const TerrainType terrain = GolfPhysicsUtils::GetTerrainBelowPosition(ball->position());
        SwingType swing{};
        ClubFinder::getRecommendedClub(*this, glm::distance(aim, ball->position()), 0, 0, 0, terrain, false, false,
                                       selected, swing);
        auto& setup = *shotSetupData;
        for (const auto& club : clubBag->clubs)
            if (club->clubType == selected) setup.clubParameters = *club->clubPhysicsParams;
        const PhysicsTuningData& tuning = *GolfGameSettings::instance()->physicsTuningData();
        for (const auto& row : tuning.swingTypeTunings)
            if (row.swingType == swing) setup.shotParameters = ShotParameters(row);
        for (const auto& row : tuning.terrainTunings)
            if (row.terrainType == terrain) setup.lieParameters = TerrainParameters(row);
        setup.aimPosition = aim;
        setup.shot = std::make_shared<ShotDefault>(ball->position(), aim);
    }
};

// A game with the course's managers and a golfer, on a clock that moves with the frames.
struct Links {
    explicit Links(std::uint64_t seed = 1)
        : world{{.clock = std::make_shared<ManualClock>(), .seed = seed, .usesThreads = false}} {
        Node& managers = Node::create("managers");
        managers.add<EventBusRef>();
        auto& settings = managers.add<GolfGameSettings>();
        settings.setPhysicsTuningData(sampleTuning());
        managers.add<SimulationManager>();
        managers.add<LoadHoleManager>();
        managers.add<CourseManager>();
        golfer = Node::create("golfer").add<SampleGolfer>();
    }

    World world;
    World::Scope scope{world};
    Ref<SampleGolfer> golfer;

    CourseManager& courses() { return *CourseManager::instance(); }
    Hole& hole() { return *courses().CurrentHole; }

    bool load(const std::string& course, int number) {
        auto& settings = *GolfGameSettings::instance();
        settings.currentCourseAssetName = course;
        settings.currentHoleNumber = number;
        bool isLoaded = false, isDone = false;
        courses().startRoutine(courses().loadHole([&](bool success) { isLoaded = success, isDone = true; }));
        for (int i = 0; i < 100 && !isDone; ++i) world.frame();
        world.frame();
        return isLoaded;
    }

    // Steps frames until the search has answered. The shot that it found, or the best it had; none when it never
    // answers.
    std::shared_ptr<BallSimulation> wait(const ShotFinder::Result& search, int frames = 2000) {
        for (int i = 0; i < frames && search.isPending(); ++i) world.frame();
        if (search.isResolved()) return search.value();
        if (search.isPending()) return nullptr;
        const auto* failure = search.failure().as<NoShotFoundException>();
        return failure ? failure->bestSimulation : nullptr;
    }
};

}
