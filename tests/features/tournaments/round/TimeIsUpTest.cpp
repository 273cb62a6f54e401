/*
 * Lets a tournament run out while the player is at various places in the game, with everything
 * done by touches on a phone. For each place a new LastMinute enters a round, opens the window in
 * question and moves the clock to just before the end. The game then runs on, the notices are
 * counted, and Back leads home. The looping sounds and the cameras noted at the start must be the
 * same at the end, which shows that nothing of the hole is left over.
 */
#include "PassTime.h"
#include "RoundByTouches.h"
#include "core/time/TimeUtil.h"
#include "engine/log/Log.h"
#include "engine/sound/AudioSource.h"
#include "features/tournaments/round/TournamentTimesUpModalController.h"

using namespace Game;

namespace {

// A round whose tournament ends while the player looks at something.
struct LastMinute {
    LogCapture log;
    Phone phone;
    RoundByTouches round{phone};
    // Taken while the object is built, after phone and round and before the round is entered, so
    // it describes the menus. It has to stay below phone, whose world it reads.
    const std::multiset<std::string> home = heardAndSeen();

    // The sounds that play without end, and the cameras.
    std::multiset<std::string> heardAndSeen() {
        // A multiset, because a second copy of the same music or camera is a leftover too, and a
        // set would hide it.
        std::multiset<std::string> names;
        for (auto* source : phone.world.findAll<AudioSource>())
            if (source->isPlaying() && source->isLooping()) names.insert(source->clipName().path);
        for (auto* camera : phone.world.findAll<Camera>()) names.insert(camera->node().name());
        return names;
    }
    void choose(const char* button) {
        // The other buttons lie in the pause menu, so it has to be opened first.
        phone.tap("pauseButton");
        phone.tap(button);
    }
    void endTournament() {
        const Instant end = getService<TournamentServiceApi>().getActiveTournaments().at(0)->config->getEndTime();
        // Stops one second early, so that the end itself comes while the game runs with the window
        // open.
        passTimeUntil(phone.world, end - 1s);
    }
    // How many notices the player reads until they stand in the menus.
    int readNotices() {
        int notices = 0;
        // Goes through the whole forty seconds even after a notice has been read, as a second one
        // could still follow.
        for (double end = phone.world.time.real + 40; phone.world.time.real < end;) {
            phone.rest(0.5);
            if (phone.world.find<TournamentTimesUpModalController>() && phone.canTap("goOn"))
                phone.tap("goOn"), ++notices;
        }
        return notices;
    }
};

}

// Under each window there is one notice and one way back, and then the player goes home; nothing of the hole stays.
TEST(TournamentByTouches, TimeRunsOutUnderEachWindow) {
    const struct {
        const char* name;
        std::function<void(LastMinute&)> open;
    } moments[] = {
        {"loading", [](LastMinute&) {}},
        {"aim", [](LastMinute& it) { it.round.waitForTurn(); }},
        {"flight", [](LastMinute& it) { it.round.waitForTurn(), it.round.hit(), it.phone.rest(0.5); }},
        {"pause menu", [](LastMinute& it) { it.round.waitForTurn(), it.phone.tap("pauseButton"); }},
        {"standings", [](LastMinute& it) { it.round.waitForTurn(), it.choose("viewStandingsButton"); }},
        {"scorecard", [](LastMinute& it) { it.round.waitForTurn(), it.choose("viewScorecardButton"); }},
        {"restart", [](LastMinute& it) { it.round.waitForTurn(), it.choose("restartButton"); }},
        {"giving up", [](LastMinute& it) { it.round.waitForTurn(), it.choose("forfeitButton"); }},
        {"spin", [](LastMinute& it) { it.round.waitForTurn(), it.phone.tap("ballAdjustButton"); }},
        {"card",
         [](LastMinute& it) {
             // The condition plays as well: it hits whenever it is the player's turn and reports
             // false, until the button of the card can be tapped. A whole hole has to fit into the
             // limit of 200.
             it.phone.runUntil(
                 [&] { return it.round.isTurn() ? (it.round.hit(), false) : it.phone.canTap("continueButton"); }, 200);
         }},
    };
    for (auto& [name, open] : moments) {
        SCOPED_TRACE(name);
        LastMinute it;
        ASSERT_TRUE(it.round.enter()) << it.phone.whatIsThere();
        open(it);
        it.endTournament();
        EXPECT_EQ(it.readNotices(), 1) << it.phone.whatIsThere();
        EXPECT_FALSE(it.round.mode());
        // How many windows lie above the menu depends on the moment, so Back is pressed up to four
        // times and no longer than needed.
        for (int i = 0; i < 4 && !it.phone.canTap("playButton"); ++i) it.phone.press(Key::Back);
        // Gives sounds and cameras time to come and go before they are compared.
        it.phone.rest(3);
        EXPECT_TRUE(it.phone.canTap("playButton")) << it.phone.whatIsThere();
        EXPECT_EQ(it.heardAndSeen(), it.home);
    }
}
