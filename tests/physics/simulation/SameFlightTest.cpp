// The same shot gives the same bits in every build, on every processor, in one go or spread over frames and threads.
#include <gtest/gtest.h>

#include <bit>
#include <thread>

#include "engine/math/ContentHash.h"
#include "engine/math/Functions.h"
#include "physics/Range.h"
#include "physics/simulation/SimulationManager.h"

using namespace Game;

namespace {

constexpr int shotCount = 200;
// Changes only when a formula of the flight, a value of the range below or a number of the generator changes on
// purpose.
constexpr std::uint64_t expectedHash = 943566526703989120u;

// Goes on by a tenth of a millisecond with each look: every frame holds only a few steps.
struct ImpatientClock final : Clock {
    Instant utc() const override { return {}; }
    double monotonic() const override { return looks++ * 1e-4; }
    // The count goes up inside a const method, hence mutable, and is atomic so that looks from
    // several threads do not race.
    mutable std::atomic<int> looks = 0;
};

// Hills, patches of all kinds of ground, a wood with leaves.
struct Wilderness : Range {
    // The clock is passed on to Range, so the same course can run with time standing still or with
    // the impatient clock.
    explicit Wilderness(std::shared_ptr<Clock> clock = std::make_shared<ManualClock>()) : Range(std::move(clock)) {
        constexpr int cells = 120;
        constexpr float cell = 15;
        std::vector<Vec3> points;
        std::vector<std::uint32_t> corners[5];
        for (int z = 0; z <= cells; ++z)
            for (int x = 0; x <= cells; ++x) {
                // The grid spans x from -900 to 900 and z from -150 to 1650, so the tee has ground
                // on every side.
                float wx = float(x - cells / 2) * cell, wz = float(z - 10) * cell;
                // The engine's own sine and cosine are used, as those of the standard library may
                // differ in the last bits between platforms. Heights stay within 17 feet of 0.
                points.push_back({wx, sine(wx * 0.006f) * 10 + cosine(wz * 0.009f) * 7, wz});
                if (x == cells || z == cells) continue;
                auto a = std::uint32_t(z * (cells + 1) + x), c = a + cells + 1;
                // A patch is 5 cells wide and 4 long, 75 by 60 feet. Cell x = 12, z = 9 gives 2 +
                // 2 = 4, which is RoughDeep.
                corners[(x / 5 + z / 4) % 5].insert(corners[(x / 5 + z / 4) % 5].end(), {a, c, a + 1, a + 1, c, c + 1});
            }
        const char* kinds[] = {"Green", "Fairway", "Fringe", "RoughShallow", "RoughDeep"};
        // Every mesh gets the whole list of points but only its own corners, so neighbouring
        // patches meet without gaps.
        for (int i = 0; i < 5; ++i)
            scene.add(kinds[i], std::make_shared<CollisionMesh>(points, corners[i]), kinds[i],
                      layerNamed("Playable Area"));
        Random random(3);
        for (int i = 0; i < 300; ++i) {
            // Declarators are evaluated from left to right, so along is drawn first with every
            // compiler. As two arguments of one call the order would be open, and the wood with
            // it.
            const float along = random.between(60.0f, 900.0f), aside = random.between(-300.0f, 300.0f);
            const Vec3 foot(aside, -10, along);
            Collider& trunk = scene.add("trunk");
            trunk.material = &PhysicMaterial::named("Trunk");
            // Trunks reach from -10 to 20 and the leaves sit around 25 to 32, whatever the height
            // of the ground there.
            trunk.setShape(foot, foot + up * 30.0f, 0.8f);
            trunk.setLayer(layerNamed("Trunk Physics"));
            Collider& leaves = scene.add("leaves");
            leaves.setShape(foot + up * 35.0f, foot + up * 42.0f, 9);
            leaves.setLayer(layerNamed("Foliage Physics"));
        }
        hole = {20, 0, 600};
        GolfGameSettings::instance()->setPhysicsTuningData(nullptr);  // what designers tune must not change the hash
    }

    // Makes shot number n from a generator of its own, so it is the same whichever thread asks and
    // whatever was played before. The order of the draws is part of the result: moving, adding or
    // dropping one changes the later values and so expectedHash.
    std::shared_ptr<ShotSetupDataModel> shot(int number) {
        Random random(std::uint64_t(number) + 1);
        const float clubs[][3] = {
            {170, 12, 4750}, {154, 9.5f, 6750}, {128, 13.5f, 7250}, {106, 20, 7000}, {70, 28, 8750}};
        // There are five rows, so the whole-number draw must leave out its upper end.
        auto& club = clubs[random.between(0, 5)];
        auto model = std::make_shared<ShotSetupDataModel>();
        model->clubParameters.speed = club[0], model->clubParameters.launchAngle = club[1];
        model->clubParameters.backspinMin = model->clubParameters.backspinMax = club[2];
        model->playerParameters.power = random.between(0.4f, 1.1f);
        model->shot = std::make_shared<ShotDefault>(Vec3(0, 8, 0), Vec3(random.between(-200.0f, 200.0f), 8, 600));
        // Only every third shot curls; the others skip this draw, which is repeatable because it
        // depends on the number alone.
        if (number % 3 == 0) model->playerParameters.curl = random.between(-8.0f, 8.0f);
        model->playerParameters.pushPull = random.between(-3.0f, 3.0f);
        model->playerParameters.drawFade = random.between(-0.3f, 0.3f);
        model->spinnaBounceParameters.forwardAngle = random.between(-10.0f, 9.0f);
        model->spinnaBounceParameters.sideAngle = random.between(-8.0f, 8.0f);
        model->wind->speed = random.between(0.0f, 20.0f);
        model->wind->setAngle(random.between(0.0f, 360.0f), forward);
        return model;
    }
    BallSimConfig config(SimSpeed speed) {
        BallSimConfig config = BallSimConfig::createDefault();
        config.speed = speed;
        return config;
    }
};

// Reduces the end of a flight to one number without any rounding, so a difference in the last bit
// of a float shows. Two simulations can be compared only if the fields are added in the same
// order.
std::uint64_t hashOf(const BallSimulation& sim) {
    ContentHash hash;
    for (auto& vector : {sim.position(), sim.spin(), sim.closestPositionToHole})
        for (int axis = 0; axis < 3; ++axis) hash.add(vector[axis]);
    // Reason and bounces share one number: reason 2 with 5 bounces is 205. They stay apart as long
    // as there are fewer than 100 bounces.
    hash.add(sim.elapsed).add(std::uint32_t(sim.stopReason) * 100 + std::uint32_t(sim.curState.bounceCount));
    return hash.value();
}

const Vec3 highTee(0, 8, 0);

// Plays every step-th shot from first on, each to its end. Entry k of the result belongs to shot
// first + k * step, which callers need to match results with shots.
std::vector<std::uint64_t> playBlocking(Wilderness& course, int first, int step) {
    std::vector<std::uint64_t> hashes;
    for (int i = first; i < shotCount; i += step) {
        BallSimulation sim("test", highTee, course.config(SimSpeed::Blocking), course.hole, course.shot(i));
        sim.advance(1);
        hashes.push_back(hashOf(sim));
    }
    return hashes;
}

}

TEST(SameFlight, InOneGoOverFramesAndOnEightThreads) {
    Wilderness course;
    auto inOneGo = playBlocking(course, 0, 1);
    std::uint64_t hash = 0;
    // Multiplying before adding makes the order of the shots count. The overflow is well defined,
    // as the type is unsigned.
    for (auto one : inOneGo) hash = hash * 31 + one;
    EXPECT_EQ(hash, expectedHash) << "all builds must agree; see expectedHash";

    Wilderness slow(std::make_shared<ImpatientClock>());
    // The manager has to live in the slow world, since that world's frames are what moves its
    // simulations on.
    auto& manager = Node::create("manager").add<SimulationManager>();
    std::vector<std::shared_ptr<BallSimulation>> sims;
    for (int i = 0; i < shotCount; ++i)
        sims.push_back(manager.simulate("test", slow.config(SimSpeed::FlatOut), slow.shot(i), highTee, slow.hole));
    int frames = 0;
    for (; !manager.registeredSimulations().empty(); ++frames) slow.world.frame();
    // Shows that the work was really spread out; finishing in a few frames would repeat the first
    // part of the test.
    EXPECT_GT(frames, 50);
    for (int i = 0; i < shotCount; ++i) EXPECT_EQ(hashOf(*sims[i]), inOneGo[i]) << i;

    std::vector<std::thread> threads;
    // Sized before the threads need it, and each thread writes only its own element, so no lock is
    // needed.
    std::vector<std::vector<std::uint64_t>> parts(8);
    for (int t = 0; t < 8; ++t)
        threads.emplace_back([&, t] {
            // Each thread opens its own scope on the course's world before it plays.
            World::Scope scope(course.world);
            parts[t] = playBlocking(course, t, 8);
        });
    for (auto& thread : threads) thread.join();
    // Thread t played t, t + 8, t + 16 and so on: shot 21 is found in parts[5][2].
    for (int i = 0; i < shotCount; ++i) EXPECT_EQ(parts[i % 8][i / 8], inOneGo[i]) << i;
}

// A curl, or a target far uphill, is worked out from the line of play, which does not travel: such a shot is written as
// the launch that it gave.
TEST(SameFlight, AShotThatTravelledFliesTheSame) {
    Wilderness course;
    for (int i = 0; i < 60; ++i) {
        auto model = course.shot(i);
        BallSimulation played("test", highTee, course.config(SimSpeed::Blocking), course.hole, model);
        // A copy, because the shot is replaced below and the model belongs to the simulation
        // already made. The copy resets the wind's mult and the starting position, which shot()
        // never sets.
        auto sent = std::make_shared<ShotSetupDataModel>(*model);
        if (model->playerParameters.curl != 0)
            sent->shot = std::make_shared<ShotImpulseSpin>(played.shotImpulseAndSpin);
        auto received = std::make_shared<ShotSetupDataModel>();
        // The text must carry every float exactly, since the hashes below allow no tolerance.
        readJsonInto(*received, writeJson(*sent));
        BallSimulation again("test", highTee, course.config(SimSpeed::Blocking), course.hole, received);
        played.advance(1);
        again.advance(1);
        EXPECT_EQ(hashOf(played), hashOf(again)) << i;
    }
}
