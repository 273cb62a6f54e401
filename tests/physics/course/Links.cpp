/*
 * Sets up a small golf world for tests and steps it by hand. The constructor creates the managers
 * and a golfer, load() brings in a hole, setUp() fills the shared shot setup for the ball's
 * present place, and wait() runs frames until a search answers. The ball must be placed before
 * setUp(), because club, swing and lie all follow from its position.
 */
#include "Links.h"

namespace Game {

float SampleGolfer::getClubStat(ClubStatType stat, const ClubProgressionItem* club) const {
    // Null means the selected club: with the putter selected, the carry is 33 yards. A type
    // without a sample carries 0.
    const ClubType type = club ? club->clubType : selected;
    for (const Sample& sample : samples)
        if (sample.type == type && stat == ClubStatType::CarryDistance) return float(sample.yards);
    return stat == ClubStatType::TopSpin || stat == ClubStatType::BackSpin ? 50.0f : 0.0f;
}

void SampleGolfer::created() {
    Node& ballNode = Node::create("ball");
    ballNode.add<SphereCollider>().radius = 0.1f;
    ballNode.layer = layerNamed("Ball");
    ball = ballNode.add<Ball>();
    ball->initialize();
    clubBag = Node::create("bag").add<ClubBag>();
    for (auto& club : ClubFactory::fullSetOfClubs()) {
        // The clubs get an inventory entry with their type, which is what getClubStat reads from a
        // club's config.
        club->inventoryClub = std::make_shared<InventoryClub>();
        club->inventoryClub->config = std::make_shared<ClubProgressionItem>();
        club->inventoryClub->config->clubType = club->clubType;
        clubBag->clubs.push_back(club);
    }
}

void SampleGolfer::setUp(const Vec3& aim) {
    const TerrainType terrain = GolfPhysicsUtils::GetTerrainBelowPosition(ball->position());
    SwingType swing{};
    // The last two arguments are filled by the call; the loops below look up their rows by them.
    // Where no row matches, the setup keeps its earlier values.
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
    // A new shot each time, so one that a caller put into the setup does not last into the next.
    setup.shot = std::make_shared<ShotDefault>(ball->position(), aim);
}

Links::Links(std::uint64_t seed)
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

bool Links::load(const std::string& course, int number) {
    auto& settings = *GolfGameSettings::instance();
    settings.currentCourseAssetName = course;
    settings.currentHoleNumber = number;
    bool isLoaded = false, isDone = false;
    courses().startRoutine(courses().loadHole([&](bool success) { isLoaded = success, isDone = true; }));
    // A load that has not finished after 100 frames counts as failed.
    for (int i = 0; i < 100 && !isDone; ++i) world.frame();
    // One more frame lets the new hole do its first work, such as giving pins their cup boxes.
    world.frame();
    return isLoaded;
}

std::shared_ptr<BallSimulation> Links::wait(const ShotFinder::Result& search, int frames) {
    for (int i = 0; i < frames && search.isPending(); ++i) world.frame();
    if (search.isResolved()) return search.value();
    if (search.isPending()) return nullptr;
    // Only a search that found no good shot carries a best attempt; any other failure gives null.
    const auto* failure = search.failure().as<NoShotFoundException>();
    return failure ? failure->bestSimulation : nullptr;
}

}
