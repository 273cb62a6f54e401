/*
 * Putts on the mini golf lanes by touches and checks where the ball ends, what it pays and what
 * stays on the ring board. The day given to a visit moves the clock and with it the lane, and the
 * table intoTheCup supplies angle and speed for the lane, tee and pin found there. After a putt,
 * goesOn has to bring the play screen back before the next one. Visits within one test share the
 * server and its player.
 */
#include "../../../Switches.h"
#include "../../../account/SkipTutorial.h"
#include "../../../server/OwnContent.h"
#include "MiniGameVisit.h"
#include "core/services/ServiceLocator.h"

using namespace Game;

namespace {

struct MiniGolfMode : testing::Test {
    StartServer server;
};
}

// Each day brings another lane. Its best ring pays what the play screen promises, and is gone from the board.
TEST_F(MiniGolfMode, EachLaneIsHoledByTouches) {
    std::set<int> lanes;
    // One day for each lane in the table, four in all; the set of lanes shows at the end that none
    // came twice.
    for (int day = 0; day < int(std::size(MiniGameVisit::intoTheCup)); ++day) {
        MiniGameVisit visit(server, MiniGames::MINI_GOLF, day);
        ASSERT_TRUE(visit.enter());
        const int lane = visit.lane();
        SCOPED_TRACE("lane " + std::to_string(lane + 1));
        lanes.insert(lane);
        const auto coins = visit.user().globalProgress->virtualCoins;
        const int left = visit.golfState().freeShotsRemaining;
        bool hasOwnCamera = false;
        const auto& checkpoints = visit.start.world.find<MiniGameHoleManager>()->holes[std::size_t(lane)].checkpoints;
        ASSERT_TRUE(visit.putt());
        ASSERT_TRUE(visit.runUntil([&] {
            const Vec3 eye = GolfCameraManager::instance()->CurrentCameraTransform()->position();
            // Looked at in each frame, since the camera may have left the checkpoint again before
            // the ball stops.
            hasOwnCamera |=
                !checkpoints.empty() && glm::distance(eye, checkpoints[0]->stationaryCamera->position()) < 0.3f;
            return !visit.ball().isBallInMotion();
        }));
        EXPECT_TRUE(visit.ball().shotResultsData->isBallInCup);
        EXPECT_EQ(hasOwnCamera, lane == 1);
        // Becomes true if at least one bounce was on the boost material; a bounce without a
        // material is compared as an empty name.
        const bool isPushed = std::ranges::count(*visit.ball().shotResultsData->bounces, MiniGolfBoost::material,
                                                 [](const BounceData& bounce) { return bounce.material.value_or(""); });
        EXPECT_EQ(isPushed, lane >= 2);
        ASSERT_TRUE(visit.goesOn());
        EXPECT_EQ(visit.golfState().freeShotsRemaining, left - 1);
        EXPECT_EQ(visit.golfState().targetIndexesAchieved, std::set<int>{0});
        EXPECT_EQ(visit.user().globalProgress->virtualCoins, coins + 150);
        visit.run(4);
        EXPECT_FALSE(visit.start.world.find<LuckyShotRingsController>()->isOnBoard(0));
    }
    EXPECT_EQ(lanes.size(), std::size(MiniGameVisit::intoTheCup));
}

// As a host may write it for all rings.
TEST_F(MiniGolfMode, ARingThatStaysIsWonAgainAtOnce) {
    const char* file = "gamedata/luckyshot.json";
    std::string rings = *Folder("content").read(file);
    const std::string rows = "\"rows\": [";
    // The search for the rows starts at miniGamesRewards, so that the new row does not land in an
    // earlier table. It is put first, and its comma parts it from the rows that follow.
    rings.insert(rings.find(rows, rings.find("miniGamesRewards")) + rows.size(), "{\"repeatable\": true},");
    const Folder& disk = server.disk.part<DataFolder>();
    // The old server goes first; plain assignment would build the new one on the same folder while
    // the old one still lived.
    server.server.reset();
    server.server = std::make_shared<GameServer>(GameServer::Settings{.folder = disk.inside("server"),
                                                                      .content = contentWith(disk, {{file, rings}}),
                                                                      .made = server.made.at(""),
                                                                      .bundles = disk.at("bundles")});
    skipTutorial(*server.server);
    MiniGameVisit visit(server, MiniGames::MINI_GOLF);
    ASSERT_TRUE(visit.enter());
    const auto coins = visit.user().globalProgress->virtualCoins;
    for (int putts = 1; putts <= 2; ++putts) {
        ASSERT_TRUE(visit.putt());
        ASSERT_TRUE(visit.goesOn());
        EXPECT_EQ(visit.user().globalProgress->virtualCoins, coins + 150 * putts);
        EXPECT_TRUE(visit.rings().isOnBoard(0));
    }
}

// Softer putts end between the rings around the cup. A player who learns from each of them gets into all rings.
// GOLF_LANES=3 plays each lane.
TEST_F(MiniGolfMode, EachRingCanBeReached) {
    const char* wish = switches::golfLanes.text();
    for (int day = 0; day < (wish ? std::atoi(wish) : 1); ++day) {
        MiniGameVisit visit(server, MiniGames::MINI_GOLF, day);
        ASSERT_TRUE(visit.enter());
        visit.shotsOnServer().freeShotsRemaining = 100;
        const auto radii = getService<MiniGamesServiceApi>().getCurrentMiniGamesEventData()->config.ringRadii;
        const auto& [angle, holed] =
            MiniGameVisit::intoTheCup[visit.lane()][visit.golfState().assignedTee][visit.golfState().assignedPin];
        const Vec3 onwards = visit.lane() == 1 ? right : forward;  // where the ball rolls near the cup
        std::string story = "lane " + std::to_string(visit.lane() + 1) + ": ";
        // Ring 0 is left to the putts into the cup. From ring 1 on, a band lies between two radii,
        // and its middle is the goal.
        for (std::size_t ring = 1; ring < radii.size(); ++ring) {
            const float wanted = (radii[ring] + radii[ring - 1]) / 2;
            // Halves the range between a putt too soft and the one that holes. From 10.5 feet a
            // second the first try is 7.875; if it ends short, the next is 9.1875. far begins at
            // 0, inside the band's inner edge, so that at least one putt is made.
            float soft = holed * 0.5f, hard = holed, far = 0;
            for (int putts = 0; putts < 12 && (far < radii[ring - 1] || far > radii[ring]); ++putts) {
                const float speed = (soft + hard) / 2;
                ASSERT_TRUE(visit.putt(speed / MiniGameVisit::hardest, angle));
                ASSERT_TRUE(visit.goesOn());
                // Measured along the roll, left is positive short of the cup and negative past it.
                // A ball that rolled by therefore lowers hard, which its bare distance could not
                // decide.
                const Vec3 left = visit.ball().holePosition - visit.ball().shotResultsData->stopPosition;
                far = glm::length(Vec2(left.x, left.z));
                (glm::dot(left, onwards) > wanted ? soft : hard) = speed;
                story += std::to_string(far).substr(0, 4) + " ft, ";
            }
            EXPECT_TRUE(far >= radii[ring - 1] && far <= radii[ring]) << story;
        }
        if (wish) std::printf("%s\n", story.c_str());
    }
}

TEST_F(MiniGolfMode, APuttOutOfTheLaneEndsAndTheNextOneBeginsAtTheTee) {
    MiniGameVisit visit(server, MiniGames::MINI_GOLF);
    ASSERT_TRUE(visit.enter());
    const Vec3 tee = visit.ball().position();
    ASSERT_TRUE(visit.start.press(LayerType::Screen, "playButton"));
    ASSERT_TRUE(visit.runUntil([&] { return visit.finger.canPuttMiniGolf(); }));
    visit.run(0.5f);
    // The view is turned first and given half a second, as this putt goes away from the hole.
    visit.finger.turnAroundInMiniGolf();
    visit.run(0.5f);
    visit.finger.puttMiniGolf(-forward, 1);
    ASSERT_TRUE(visit.runUntil([&] { return !visit.ball().isBallInMotion(); }, 10));
    // Checked before goesOn, while the ball still lies where it stopped, more than two feet behind
    // the tee.
    EXPECT_LT(visit.ball().position().z, tee.z - 2);
    ASSERT_TRUE(visit.goesOn());
    EXPECT_TRUE(visit.golfState().targetIndexesAchieved.empty());
    ASSERT_TRUE(visit.start.press(LayerType::Screen, "playButton"));
    visit.run(0.5f);
    EXPECT_LT(glm::distance(visit.ball().position(), tee), 0.01f);
}
