/*
 * Plays random shots in the game's simulation and has ShotLanding judge each from its recorded
 * data, then compares the two results. JudgedHole owns the world, the flag pole and the referee's
 * own picture of the hole; play() sets up and completes one shot. The test passes the recording
 * through JSON, so the referee sees only what survives the sending. Each shot has its own seed, so
 * a failure can be repeated from the numbers in its trace.
 */
#include <gtest/gtest.h>

#include "../../Switches.h"
#include "AllHoles.h"
#include "Links.h"
#include "engine/log/Log.h"
#include "features/matches/server/ShotLanding.h"
#include "features/replay/ReplayShotData.h"

using namespace Game;

namespace {

// The order matters: the test takes everything from Putt onwards as shots of which many must go
// in.
enum class Way { Drive, Chip, Putt, DownThePole };

// A hole with its flag in the first cup, and the referee who knows only its ground.
struct JudgedHole : Links {
    JudgedHole(const std::string& course, int number) : place("build/content", course, number, 0, 0) {
        EXPECT_TRUE(load(course, number));
        hole().PlaceFlagAtPin(0, &Node::create("flag"));
        golfer->ball->holePosition = cup = hole().CurrentPin()->position();
        auto& pole = Node::create("pole").add<CapsuleCollider>();
        pole.radius = 0.04f, pole.height = 7, pole.material = "FlagPin";
        pole.node().layer = layerNamed("Flag");
        // A capsule is placed by its centre, so the pole is raised by half its height, 3.5 ft, to
        // stand on the cup.
        pole.node().setPosition(cup + pole.height / 2 * up);
    }

    std::shared_ptr<BallSimulation> play(Way way, Random& luck) {
        const Vec3 ahead = rotation(luck.between(0.0f, 360.0f), up) * forward;
        const float feet = way == Way::Putt ? luck.between(1.0f, 40.0f) : luck.between(20.0f, 120.0f);
        Vec3 from = way == Way::Drive ? hole().Tees[0]->position() : cup - feet * ahead;
        golfer->ball->placeBallAtPosition(computePositionOnGround(from + 100.0f * up));
        // The start is read back from the ball, since placing it may settle it away from the point
        // asked for.
        from = golfer->ball->position();
        golfer->setUp(from + rotation(luck.between(-8.0f, 8.0f), up) * (cup - from));
        auto& setup = *golfer->shotSetupData;
        setup.IsTeeShot = way == Way::Drive;
        setup.playerParameters.power = luck.between(0.3f, 1.0f);
        // Power grows with the root of the distance: 25 ft gives about 0.50, which the spread
        // turns into 0.45 to 0.70. Some putts thus fall short and others run past.
        if (setup.IsPutting()) setup.playerParameters.power = std::sqrt(feet / 99) * luck.between(0.9f, 1.4f);
        auto& bounce = setup.spinnaBounceParameters;
        if (way != Way::Putt)
            bounce.forwardAngle = luck.between(-10.0f, 10.0f), bounce.sideAngle = luck.between(-8.0f, 8.0f);
        if (way == Way::DownThePole) {
            const Vec3 aside = glm::cross(up, ahead);
            // Starts within 0.4 ft of the cup's middle and at most 6 ft up, beside the 7 ft pole,
            // with a push towards it and down. Only the simulation's start moves; the ball stays
            // where it was placed.
            from = cup - luck.between(0.1f, 0.4f) * ahead + luck.between(0.3f, 6.0f) * up;
            setup.shot = std::make_shared<ShotImpulseSpin>(
                luck.between(0.0f, 6.0f) * ahead + luck.between(-0.5f, 0.5f) * aside - luck.between(0.0f, 40.0f) * up,
                luck.between(-900.0f, 300.0f) * aside);
        }
        BallSimConfig config = golfer->ball->setupBallSimConfig(setup, SimType::SimRecord);
        // Set after the config is made, so that the full simulation with the flag replaces
        // whatever was chosen from the setup.
        if (way == Way::DownThePole) config.type = BallSimType::Full, config.ignoreFlag = false;
        // Without this there would be no internal recording to send to the referee.
        config.recordInternally = true;
        const auto shot =
            SimulationManager::instance()->simulateImmediately("judged", config, golfer->shotSetupData, from, cup);
        shot->complete();
        return shot;
    }

    const HoleInPlay place;
    Vec3 cup{0};
};

}

// Nobody can win a hole on which they disagree about a ball. RANDOM_SHOTS=2000 plays so many of each sort on all holes.
TEST(JudgedShots, AreTheSameForGameAndServer) {
    int count = 400;
    switches::randomShots.read(count);
    LogCapture quiet;
    // Without the switch two holes are played: 2 holes, 4 ways and 400 shots make 3200.
    for (const CourseHole& where : switches::randomShots ? allHoles : std::vector{allHoles[2], allHoles[10]}) {
        JudgedHole hole(where.course, where.number);
        for (const Way way : {Way::Drive, Way::Chip, Way::Putt, Way::DownThePole}) {
            int holed = 0;
            for (int i = 0; i < count; ++i) {
                SCOPED_TRACE(where.path() + ", way " + std::to_string(int(way)) + ", shot " + std::to_string(i));
                Random luck{std::uint64_t(i)};
                const auto shot = hole.play(way, luck);
                const auto sent = readJson<ShotReplayDataModel>(writeJson(*shot->internalRecorder->replay));
                const ShotLanding landing(sent, hole.place);
                EXPECT_EQ(landing.isHoled, shot->isSunk());
                EXPECT_EQ(landing.isLost, sent.results.isNonPlayable());
                // For a lost ball only the loss itself has to agree, not a distance.
                if (!landing.isLost) EXPECT_NEAR(landing.feet, sent.results.distanceToHole, 0.01f);
                holed += landing.isHoled;
            }
            // With 400 shots more than 20 must drop. Otherwise both sides could agree simply
            // because no ball ever went in.
            if (way >= Way::Putt) EXPECT_GT(holed, count / 20);
        }
    }
}
