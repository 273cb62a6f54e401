/*
 * Launches short recorded rolls under players' names and checks whose balls RemoteShotManager
 * shows. The first number given to initialize limits how many ghosts there are, the second sets
 * whether and how soon a resting ball fades. The fixture needs a loaded hole and a teed-up player,
 * because each roll starts from that player's ball and copies the shot setup.
 */
#include "play/modes/RemoteShotManager.h"

#include <gtest/gtest.h>

#include "../PlayedHole.h"
#include "core/tasks/TaskManager.h"

namespace Game {

namespace {

struct GhostsTest : testing::Test, PlayedHole {
    GhostsTest() {
        load("whisper", 1);
        teeUp();
        Node::create("timer").add<AutoPromiseTimer>();
        ghosts = Node::create("ghosts").add<RemoteShotManager>();
    }

    // A short roll, into the cup or not.
    void shoot(const std::string& who, bool isHoled = false) {
        auto flight = std::make_shared<ShotReplayDataModel>();
        // Two snapshots: the ball's own place at 0 s, then a point 10 ft along z at 1 s, which
        // ends the flight.
        for (int i = 0; i < 2; ++i) {
            auto snapshot = std::make_shared<SnapshotData>();
            snapshot->time = float(i);
            snapshot->position = player->ball->position() + Vec3(0, 0, float(10 * i));
            if (i) snapshot->type = SnapshotType::End;
            flight->snapshotAdd(snapshot);
        }
        flight->settleTime = 1;
        flight->sunk = flight->results.isBallInCup = isHoled;
        ghosts->launchBall({who, std::make_shared<ShotSetupDataModel>(*player->shotSetupData), flight},
                           RemoteShotManager::Avatar::Hidden);
    }
    void run(double seconds) {
        // The end is fixed once and whole frames are run up to it, so the time may overshoot by
        // part of a frame.
        for (double end = world.time.real + seconds; world.time.real < end;) world.frame();
    }
    // Whose balls are seen.
    std::string seen() {
        // Names are asked for in a fixed order, so the answer doesn't depend on who shot first.
        // Players without a ghost are passed over.
        std::string names;
        for (const char* who : {"ada", "bob", "cid", "dan"})
            if (auto* ghost = ghosts->getRemotePlayer(who); ghost && ghost->golfer->ball->node().isActive())
                names += std::string(who) + " ";
        return names;
    }
    Ref<RemoteShotManager> ghosts;
};

TEST_F(GhostsTest, WhoHasHoledOutMakesRoom) {
    shoot("ada");
    EXPECT_EQ(seen(), "") << "nobody asked for ghosts";
    ghosts->initialize(3, 0);
    for (const char* who : {"ada", "bob", "cid"}) shoot(who);
    // Three places and three players, so the fourth gets none. A place is freed by holing out, not
    // by lying still.
    shoot("dan");
    EXPECT_EQ(seen(), "ada bob cid ");
    run(2);
    shoot("dan");
    EXPECT_EQ(seen(), "ada bob cid ") << "their balls lie still, but they play on";
    shoot("bob", true);
    run(2);
    EXPECT_EQ(seen(), "ada cid ");
    shoot("dan");
    EXPECT_EQ(seen(), "ada cid dan ");
    EXPECT_FALSE(ghosts->getRemotePlayer("bob"));
    ghosts->cleanup();
    run(0.1);
    EXPECT_EQ(world.findAll<Golfer>(true).size(), 1u) << "the player";
}

TEST_F(GhostsTest, ABallFadesUnlessItFliesAgain) {
    ghosts->initialize(1, 1);
    shoot("ada");
    run(1.5);
    EXPECT_EQ(seen(), "ada ");
    shoot("ada");  // before it has gone
    // This is 3 s after the first shot but 1.5 s after the second: the new flight has to cancel
    // the earlier fade.
    run(1.5);
    EXPECT_EQ(seen(), "ada ");
    run(1.5);
    EXPECT_EQ(seen(), "");
    shoot("ada");
    shoot("bob");  // a ghost in mid-air makes no room
    EXPECT_EQ(seen(), "ada ");
}

}

}
