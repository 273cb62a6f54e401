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
    float getClubStat(ClubStatType stat, const ClubProgressionItem* club) const override;

    void created() override;

    // Takes the club and swing for a shot from here to the aim.
    void setUp(const Vec3& aim);
};

// A game with the course's managers and a golfer, on a clock that moves with the frames.
struct Links {
    explicit Links(std::uint64_t seed = 1);

    World world;
    World::Scope scope{world};
    Ref<SampleGolfer> golfer;

    CourseManager& courses() { return *CourseManager::instance(); }
    Hole& hole() { return *courses().CurrentHole; }

    bool load(const std::string& course, int number);

    // Steps frames until the search has answered. Returns the shot that it found, or the best it had; none if it never
    // answers.
    std::shared_ptr<BallSimulation> wait(const ShotFinder::Result& search, int frames = 2000);
};

}
