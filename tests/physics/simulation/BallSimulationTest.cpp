/*
 * Flies whole shots through BallSimulation on small made-up courses and compares where the ball
 * lands, rolls and stops with expected numbers. Each case builds a Range with ground and
 * obstacles, makes a simulation from a set-up, subscribes to its tick and collision events where
 * the path matters, and then advances it. The end is judged by position and stopReason together,
 * since a ball can stop in the right place for the wrong reason. Lengths are in feet unless a yard
 * is named.
 */
#include <gtest/gtest.h>

#include <bit>
#include <thread>

#include "engine/log/Log.h"
#include "engine/math/Functions.h"
#include "physics/Range.h"
#include "physics/simulation/ShotRecorder.h"
#include "physics/simulation/SimulationManager.h"

using namespace Game;

namespace {

// Watches one simulation and notes the highest point and the z of the first hit. It must exist
// before advance, or the flight has already gone by. The callbacks hold its address, so it may not
// be copied or moved while the simulation runs.
struct Landing {
    float carry = 0, apex = 0;
    Landing(BallSimulation& sim) {
        sim.onTick.subscribe(&owner, [this](BallSimulation& sim) { apex = std::max(apex, sim.position().y); });
        sim.onCollision.subscribe(&owner, [this](BallSimulation& sim, const BallSimulationCollide&) {
            // Zero means that nothing was hit yet, so later bounces leave the carry alone.
            if (!carry) carry = sim.position().z;
        });
    }
    Object owner;
};

}

TEST(BallSimulation, SampleClubsLandWhereTheirRowSays) {
    struct Row {
        ClubType type;
        float carryYards, apex, run;
    };
    const Row rows[] = {{ClubType::Driver, 250, 90, 62},    {ClubType::Wood, 230, 89, 49},
                        {ClubType::LongIron, 190, 91, 36},  {ClubType::ShortIron, 151, 88, 29},
                        {ClubType::RoughIron, 151, 84, 32}, {ClubType::SandWedge, 80, 57, 27},
                        {ClubType::Wedge, 110, 80, 26}};
    Range range;
    range.addGround("Green");
    for (auto& row : rows) {
        auto sim = range.simulation(range.setup(row.type));
        Landing landing(*sim);
        sim->advance(1);
        SCOPED_TRACE(enumText(row.type));
        // Carry is measured in feet and compared in yards: the driver's 250 yards are 750 feet,
        // with 15 feet of tolerance. Apex and run are in feet on both sides.
        EXPECT_NEAR(landing.carry / 3, row.carryYards, row.carryYards * 0.02f);
        EXPECT_NEAR(landing.apex, row.apex, row.apex * 0.02f);
        EXPECT_NEAR(sim->position().z - landing.carry, row.run, 1);
        EXPECT_EQ(sim->stopReason, BallSimStop::Natural);
    }
}

TEST(BallSimulation, PuttsRollAsFarAsTheAimSays) {
    Range range;
    range.addGround("Green");
    for (int i = 1; i <= 10; ++i) {
        float power = i * 0.1f;
        auto sim = range.simulation(range.setup(ClubType::Putter, power));
        sim->advance(1);
        // The expected roll grows mostly with the square of the power: 0.5 gives 23.25 + 3.5 =
        // 26.75 feet, full power 100.
        EXPECT_NEAR(sim->position().z, 93 * power * power + 7 * power, 2) << power;
    }
}

TEST(BallSimulation, SoftPuttDropsHardOneRunsOverAndOneAtTheEdgeLipsOut) {
    // The range ends with the call and only the simulation is returned, so the checks below use
    // nothing but what it has stored.
    auto putt = [](float power, float beside) {
        Range range;
        range.addGreenWithCup({0, 0, 10});
        auto sim = range.simulation(range.setup(ClubType::Putter, power), {beside, 0.0843f, 0},
                                    [](BallSimConfig& config) { config.recordInternally = true; });
        sim->advance(1);
        sim->complete();
        return sim;
    };
    // Both putts would roll only a few feet past the cup at 10 feet, slowly enough to fall in.
    for (float power : {0.35f, 0.4f}) {
        auto sunk = putt(power, 0);
        EXPECT_EQ(sunk->stopReason, BallSimStop::ForcedInCup);
        EXPECT_TRUE(sunk->isSunk());
        // The green lies at 0, so the ball must really be down in the cup and not merely marked as
        // sunk.
        EXPECT_LT(sunk->position().y, -0.2f);
        EXPECT_TRUE(sunk->internalRecorder->replay->sunk);
    }
    auto hard = putt(0.9f, 0);
    EXPECT_FALSE(hard->isSunk());
    // Still on the green and well past the cup at 10 feet.
    EXPECT_GT(hard->position().z, 12);
    // The start is 0.2 feet beside the middle, so the ball meets the rim instead of the opening.
    auto edge = putt(0.4f, 0.2f);
    EXPECT_FALSE(edge->isSunk());
    EXPECT_GT(std::abs(edge->position().x - 0.2f), 0.5f);  // thrown off its line
    EXPECT_TRUE(edge->internalRecorder->replay->didBallLipOut());
}

// On its way to rest or into the cup, and never up the pole.
TEST(BallSimulation, FallsBesideThePoleThatItMeets) {
    constexpr float poleRadius = 0.04f, rolls = 0.2f;  // feet
    int met = 0, sunk = 0;
    // Soft to hard, and from the middle of the pole to just beside it: with a radius of 0.04, an
    // offset of 0.03 lies within the pole's width and 0.08 outside it, where only the ball's own
    // width can touch.
    for (const float power : {0.35f, 0.45f, 0.55f, 0.65f, 0.8f, 0.95f})
        for (const float beside : {0.0f, 0.03f, 0.08f}) {
            Range range;
            range.addGreenWithCup({0, 0, 10});
            Collider& pole = range.scene.add("pole");
            pole.material = &PhysicMaterial::named("FlagPin");
            pole.setShape({0, 0, 10}, {0, 7, 10}, poleRadius);
            pole.setLayer(layerNamed("Flag"));
            auto sim = range.simulation(range.setup(ClubType::Putter, power), {beside, 0.0843f, 0});
            float highest = 0;
            Object owner;
            sim->onTick.subscribe(&owner, [&](BallSimulation& sim) {
                // Only heights close to the pole count, so a hop elsewhere on the green does not
                // matter.
                if (std::abs(sim.position().z - 10) < 0.3f) highest = std::max(highest, sim.position().y);
            });
            sim->onCollision.subscribe(&owner, [&](BallSimulation&, const BallSimulationCollide& hit) {
                met += hit.layer == layerNamed("Flag");
            });
            sim->advance(1);
            EXPECT_LT(highest, rolls) << power << ", " << beside;
            sunk += sim->isSunk();
        }
    // Without a single hit on the pole the height check would prove nothing.
    EXPECT_GT(met, 0);
    // There are 18 putts, so more than half of them must drop.
    EXPECT_GT(sunk, 9);
}

namespace {

// Level ground that goes over into a bank at z = 0, as one mesh with blended normals.
void addBank(Range& range, float degreesUp) {
    constexpr int half = 40;
    constexpr float cell = 2;
    std::vector<Vec3> points;
    std::vector<std::uint32_t> corners;
    for (int z = -half; z <= half; ++z)
        for (int x = -half; x <= half; ++x) {
            // A row holds 2 * 40 + 1 = 81 points, so next is the point one row further along z.
            const auto at = std::uint32_t(points.size()), next = at + 2 * half + 1;
            const float along = float(z) * cell;
            // Level up to z = 0, then rising with z: on a 45 degree bank the height at z = 20 is
            // 20.
            points.push_back({float(x) * cell, std::max(along, 0.0f) * tangent(degreesUp * degrees), along});
            // The last row and column only close the cells before them. The corners run so that
            // both triangles face up.
            if (x < half && z < half) corners.insert(corners.end(), {at, next, at + 1, at + 1, next, next + 1});
        }
    range.scene.add("bank", std::make_shared<CollisionMesh>(std::move(points), std::move(corners)), "RoughDeep",
                    layerNamed("Playable Area"));
}

}

TEST(BallSimulation, ComesToRestOnASteepBankOrRollsDownButDoesNotCreep) {
    constexpr float slow = 1.2f, longest = 3;  // feet a second; seconds
    for (const float bank : {30, 40, 44, 46, 48, 50, 55, 60}) {
        Range range;
        addBank(range, bank);
        auto setup = range.setup(ClubType::Wedge);
        // A slow push along the bank without spin, so the slope and not the swing decides what
        // happens.
        setup->shot = std::make_shared<ShotImpulseSpin>(Vec3(3, 0, 0), Vec3(0));
        // The bank is 20 * tan(bank) high at z = 20, so the ball starts one foot above it.
        auto sim = range.simulation(setup, {0, 20 * tangent(bank * degrees) + 1, 20});
        float creeps = 0;
        Object owner;
        sim->onTick.subscribe(&owner, [&](BallSimulation& sim) {
            // Adds one time step for each tick spent rolling slower than 1.2 feet a second. The
            // limit of 3 seconds is reached after 150 such ticks.
            creeps += sim.state() == BallSimState::Rolling && glm::length(sim.velocity()) < slow ? 0.02f : 0;
        });
        sim->advance(1);
        EXPECT_LT(creeps, longest) << bank;
        EXPECT_EQ(sim->stopReason, BallSimStop::Natural) << bank;
    }
}

TEST(BallSimulation, ClosedLidTellsWhetherTheBallWouldHaveDropped) {
    // The same two powers as on an open cup, where 0.4 drops and 0.9 runs over. The lid keeps both
    // out, yet the answer must differ.
    for (float power : {0.4f, 0.9f}) {
        Range range;
        range.addGreenWithCup({0, 0, 10});
        range.scene.add("lid", CollisionMesh::box({0, -0.05f, 10}, {0.4f, 0.1f, 0.4f}), "Green",
                        layerNamed("OpenCupLid"));
        auto sim = range.simulation(range.setup(ClubType::Putter, power), {0, 0.0843f, 0},
                                    [](BallSimConfig& config) { config.ignoreOpenCup = true; });
        sim->advance(1);
        EXPECT_FALSE(sim->isSunk());
        EXPECT_TRUE(sim->wasOverCup);
        EXPECT_EQ(sim->willSinkIfCupIsOpen, power < 0.5f) << power;
    }
}

TEST(BallSimulation, TellsATrunkFromTheGroundBelowItsWood) {
    Range range;
    range.addGround("Fairway");
    Object wood;  // owns the trunks and the ground
    Collider& trunk = range.scene.add("trunk");
    trunk.owner = &wood;
    trunk.material = &PhysicMaterial::named("Trunk");
    // An upright trunk 40 feet down the line, 80 feet high, so a wedge shot cannot clear it before
    // it gets there.
    trunk.setShape({0, 0, 40}, {0, 80, 40}, 3);
    trunk.setLayer(layerNamed("Trunk Physics"));
    auto sim = range.simulation(range.setup(ClubType::Wedge));
    std::vector<int> layers;
    sim->onCollision.subscribe(&wood, [&](BallSimulation&, const BallSimulationCollide& hit) {
        // Hits on one layer in a row are written once, so the number of bounces on the ground does
        // not matter, only the order.
        if (layers.empty() || layers.back() != hit.layer) layers.push_back(hit.layer);
    });
    sim->advance(1);
    EXPECT_EQ(layers, std::vector<int>({layerNamed("Trunk Physics"), layerNamed("Playable Area")}));
}

// The order of the parts counts: the first three need a range without ground, and the water is
// added only after them.
TEST(BallSimulation, LimitsWaterAndMissingGroundEndAShot) {
    Range range;
    auto full = range.setup(ClubType::Driver);
    int ticks = 0;
    Object owner;

    auto falling = range.simulation(full);
    falling->onTick.subscribe(&owner, [&](BallSimulation& sim) { ticks += sim.elapsed >= 0; });
    LogCapture log;
    falling->advance(1);
    EXPECT_EQ(falling->stopReason, BallSimStop::FellThroughWorld);
    EXPECT_TRUE(log.contains("because the ball fell through the world"));
    EXPECT_EQ(ticks, int(std::lround(falling->elapsed / 0.02f)) + 1);  // one before the first step, none for the last

    // Without gravity the ball never comes down, so only the time limit can end the shot. That
    // counts as an issue of the simulation, but not as an error stop.
    auto floating = range.simulation(full, Vec3(0), [](BallSimConfig& config) { config.gravity = Vec3(0); });
    floating->advance(1);
    EXPECT_EQ(floating->stopReason, BallSimStop::Over30Seconds);
    EXPECT_FALSE(floating->shouldStopBasedOnError());
    EXPECT_TRUE(floating->encounteredSimIssue());

    auto putt = range.simulation(range.setup(ClubType::Putter));
    EXPECT_THROW(putt->advance(1), std::runtime_error);
    EXPECT_EQ(putt->stopReason, BallSimStop::NoTerrainRoll);
    // After the throw the simulation is settled, so advancing it again must not throw a second
    // time.
    putt->advance(1);
    EXPECT_TRUE(putt->isSettled());

    range.addGround("Water deep");
    auto wet = range.simulation(full);
    wet->advance(1);
    EXPECT_EQ(wet->stopReason, BallSimStop::None);
    // Water ends the flight without a bounce and without a stop reason.
    EXPECT_EQ(wet->curState.bounceCount, 0);
    auto bounce =
        range.simulation(full, {0, 0.0843f, 0}, [](BallSimConfig& config) { config.type = BallSimType::Bounce; });
    bounce->advance(1);
    // A simulation that ends at the first bounce must come down where the water swallowed the
    // other one.
    EXPECT_NEAR(bounce->position().z, wet->position().z, 0.01f);
}

TEST(BallSimulation, SpinAndWindBendAShotAsMuchAsTheyShould) {
    Range range;
    range.addGround("Green");
    auto run = [&](auto change) {
        auto model = range.setup(ClubType::ShortIron);
        change(*model);
        auto sim = range.simulation(model);
        Landing landing(*sim);
        sim->advance(1);
        // Packs sideways drift, carry and run, so the z read below is the run. Without any change
        // it is about 29 feet for this club.
        return Vec3(sim->position().x, landing.carry, sim->position().z - landing.carry);
    };
    EXPECT_NEAR(run([](auto& m) { m.spinnaBounceParameters.forwardAngle = -10.5f; }).z, 1, 1.5f);
    EXPECT_NEAR(run([](auto& m) { m.spinnaBounceParameters.forwardAngle = 9.8f; }).z, 104, 3);
    // Only the size of the drift is checked, not its side.
    EXPECT_NEAR(std::abs(run([](auto& m) { m.spinnaBounceParameters.sideAngle = 8; }).x), 13, 1.5f);

    auto drive = [&](const Vec3& wind) {
        auto model = range.setup(ClubType::Driver);
        model->wind->dir = wind, model->wind->speed = 20;
        auto sim = range.simulation(model);
        Landing landing(*sim);
        sim->advance(1);
        // Mixed units: x is the drift in feet, y the carry in yards.
        return Vec2(sim->position().x, landing.carry / 3);
    };
    // Against 250 yards in still air, the wind from behind adds about 34 and the same wind from
    // the front takes about 32.
    EXPECT_NEAR(drive(forward).y, 284, 4);
    EXPECT_NEAR(drive(-forward).y, 218, 4);
    EXPECT_NEAR(drive(right).x, 133, 3);
}

TEST(BallSimulation, AimIsAssistedOnGreensOnly) {
    auto putt = [](const char* ground, bool assists) {
        Range range;
        range.addGround(ground);
        // The putt goes straight along z and the hole lies 2 feet beside that line. Without help
        // the ball therefore passes about 2 feet away, which is why 1.9 is the limit below. Power
        // 0.6 rolls about 38 feet, enough to get past z = 30.
        range.hole = {2, 0, 30};
        auto sim = range.simulation(range.setup(ClubType::Putter, 0.6f), {0, 0.0843f, 0},
                                    [&](BallSimConfig& config) { config.assistAim = assists; });
        sim->advance(1);
        return sim->closestDistanceToHole;
    };
    EXPECT_LT(putt("Green", true), 0.5f);
    EXPECT_GT(putt("Green", false), 1.9f);
    EXPECT_GT(putt("Fairway", true), 1.9f);
}

TEST(BallSimulation, DebugToolsStepForwardAndBack) {
    Range range;
    range.addGround("Green");
    auto sim = range.simulation(range.setup(ClubType::Wedge), {0, 0.1f, 0},
                                [](BallSimConfig& config) { config.speed = SimSpeed::Step; });
    sim->debugSim = true;
    sim->stepCount = 30;
    sim->advance(1);
    Vec3 there = sim->position();
    // Thirty steps of 0.02 make 0.6 seconds; the tolerance allows for one step more or less.
    EXPECT_NEAR(sim->elapsed, 29 * 0.02f + 0.02f, 0.021f);
    sim->stepTime = 0.2f;
    sim->advance(1);
    EXPECT_GT(sim->position().z, there.z);
    sim->reverse = true;
    // Going back by all but 30 of the stored steps has to end exactly where the first 30 led, so
    // the positions are compared without tolerance.
    sim->stepCount = int(sim->ballSimData.size()) - 30;
    sim->advance(1);
    EXPECT_EQ(sim->position(), there);
    sim->stepState = true;
    sim->advance(1);  // on to the first bounce
    EXPECT_NE(sim->state(), BallSimState::Flying);
    EXPECT_TRUE(range.world.findNode("DebugData"));
    BallSimConfig plain;
    plain.speed = SimSpeed::Blocking;
    // A config made directly is refused even though its speed is set; the other simulations here
    // start from a default config that is then changed.
    EXPECT_THROW(BallSimulation("test", Vec3(0), plain, Vec3(0), range.setup(ClubType::Wedge)), std::logic_error);
}
