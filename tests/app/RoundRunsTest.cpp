/*
 * Repeats rounds of two halves. First HastyPlayer acts at random while FailingScreens lets views
 * fail, and settles() waits, closes and confirms until the menu or a hole can be used. Then, with
 * the failures turned off, the game must get through a hole and back to the menu. Player and
 * failures draw from the same Random, so one seed feeds the choices of both.
 */
#include "../Switches.h"
#include "FailingScreens.h"
#include "app/GameStart.h"
#include "engine/files/Preferences.h"
#include "engine/input/Input.h"
#include "engine/log/Log.h"
#include "engine/random/Random.h"
#include "ui/views/FlowManager.h"

// Into a hole and back to the menu by an impatient player, while a quarter of all screens fails to load.
// `ROUND_RUNS="4711 50" ./test RoundRuns` plays fifty rounds with these random numbers; otherwise it is a few.
using namespace Game;

namespace {

struct HastyPlayer {
    HastyPlayer(GameStart& game, FailingScreens& failing) : game(game), random(failing.random), failing(failing) {}

    void pressBack() {
        game.world.part<Input>().push({.kind = InputKind::KeyDown, .key = Key::Back});
        game.world.part<Input>().push({.kind = InputKind::KeyUp, .key = Key::Back});
    }
    void doSomething() {
        auto* flow = FlowManager::instance();
        if (!flow || !UIManager::instance()) return;  // the game starts anew
        // Followed anew at each step, since a restart of the game may have put another UIManager
        // in place.
        failing.follow(*UIManager::instance());
        static constexpr const char* links[] = {"modes", "store/coins", "nowhere", "nosocial"};
        // The upper bound is not reached, as the index into the four links shows, so this gives 0
        // to 6 and the Back key gets the 6.
        switch (random.between(0, 7)) {
            case 0: game.press(LayerType::Screen, "playButton"); break;
            case 1: game.press(LayerType::Screen, "practiceButton"); break;
            case 2: game.press(LayerType::Gameplay, "exitButton"); break;
            case 3: flow->loadFrontEndScreen(mainMenuScreen).ifPossible(); break;
            case 4: flow->loadHyperlink(links[random.between(0, 4)]).ifPossible(); break;
            case 5: game.press(LayerType::Screen, "settings"); break;
            default: pressBack();
        }
    }
    // In the menu or on a hole, with nothing in front of it.
    bool isSomewhere() const {
        return (game.isInMenu() || game.isPlaying()) && !game.shown(LayerType::Popups) && !game.messageButton();
    }
    // A player who waits, closes what lies in front and says OK to messages gets there.
    bool settles() {
        for (int tries = 0; tries < 12; ++tries) {
            // A message ends the wait too, so isSomewhere() is asked once more to tell the two
            // apart.
            if (game.runUntil([this] { return isSomewhere() || game.messageButton(); }, 10) && isSomewhere())
                return true;
            if (auto* message = game.messageButton()) {
                ++messages;
                // No more failures from here on, so the new start behind the button can succeed;
                // the next round sets the share again.
                failing.share = 0;
                game.world.part<Preferences>().set("lastPlayedHole", "heron/3");
                message->click();
                game.run(1);
            } else {
                pressBack();
            }
        }
        return false;
    }
    std::string whereabouts(const LogCapture& log) const {
        std::string all;
        // Begins at most 25 lines before the end without going below zero in unsigned numbers: 40
        // lines start at 15, and 10 lines start at 0.
        for (std::size_t i = log.lines.size() - std::min<std::size_t>(log.lines.size(), 25); i < log.lines.size(); ++i)
            all += log.lines[i].second + "\n";
        for (LayerType type : {LayerType::Screen, LayerType::Gameplay, LayerType::Popups, LayerType::Notification})
            all += (game.shown(type) ? game.shown(type)->name() : "-") + " ";
        if (auto* locks = InputLockManager::instance(); locks && locks->isLocked()) all += "locked";
        return all;
    }

    GameStart& game;
    Random& random;
    FailingScreens& failing;
    int messages = 0;
};

struct RoundRunsTest : testing::Test {
    StartServer server;
    std::filesystem::path device = server.disk.part<DataFolder>().at("player");
    LogCapture log;
};

}

TEST_F(RoundRunsTest, WhateverFailsThePlayerGetsToAScreenThatTheyCanUse) {
    unsigned seed = 1, rounds = 4;
    switches::roundRuns.read(seed, rounds);
    GameStart game(server, device);
    game.begin();
    ASSERT_TRUE(game.reachesTheMenu());
    FailingScreens failing(seed);
    failing.beforeEach = [](UIView& view) {  // the server has the next hole only
        view.world().part<Preferences>().set("lastPlayedHole", "heron/3");
    };
    HastyPlayer player(game, failing);
    int holes = 0;
    for (unsigned round = 0; round < rounds; ++round) {
        SCOPED_TRACE("round " + std::to_string(round));
        failing.share = 0.25f;
        // Two to six actions with up to three seconds between them, so that one can fall into a
        // load that the last has begun.
        for (int steps = failing.random.between(2, 7); steps > 0; --steps) {
            player.doSomething();
            game.run(failing.random.between(0.0f, 3.0f));
        }
        ASSERT_TRUE(player.settles()) << player.whereabouts(log);
        failing.share = 0;
        failing.follow(*UIManager::instance());
        // settles() may also end on a hole; then only the way out is left to check.
        if (game.isInMenu()) {
            ASSERT_TRUE(game.playsTheHole()) << player.whereabouts(log);
            ++holes;
        }
        ASSERT_TRUE(game.press(LayerType::Gameplay, "exitButton")) << player.whereabouts(log);
        ASSERT_TRUE(game.reachesTheMenu()) << player.whereabouts(log);
    }
    if (rounds > 3) {
        EXPECT_GT(holes, 0);
        // The default of 4 rounds gives 4 / 4 = 1, so at least two screens must have failed; 50
        // rounds give 12 and need thirteen.
        EXPECT_GT(failing.failed, int(rounds) / 4);
    }
    RecordProperty("failed", failing.failed), RecordProperty("messages", player.messages);
}
