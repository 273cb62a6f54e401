/*
 * Walks through the tournament screens as a player does, by taps, drags and the back key, and
 * checks which window is on show along the way. The fixture carries the phone and the finger, new
 * for each test. Where touches are not enough, tests reach behind the screen: they hold back or
 * alter answers, set coins or gems on the server and move the clock. Steps build on one another,
 * so a failed ASSERT ends the test.
 */
#include "TournamentWays.h"
#include "core/text/Translation.h"
#include "features/progression/SeasonPassWindow.h"
#include "features/store/server/Rewards.h"
#include "features/tournaments/info/TournamentWays.h"

using namespace Game;

TEST_F(TournamentWays, FromHomeToTheTeeAndBack) {
    openHub();
    openTournament();
    if (HasFatalFailure()) return;
    phone.tap("continueButton");
    ASSERT_TRUE(standsOnTheCourse()) << phone.whatIsThere();
    finger.shoot();
    for (int i = 0; i < 600 && !finger.canSwing(); ++i) phone.frame();
    finger.swing();
    ASSERT_TRUE(phone.runUntil([&] { return finger.canAim() || finger.canPutt(); }, 90)) << phone.whatIsThere();

    // The pause menu leads to the table and back, and home by way of the tournament, where the round waits.
    phone.press(Key::Back);
    ASSERT_TRUE(phone.shows(pauseModal)) << phone.whatIsThere();
    phone.tap("viewStandingsButton");
    ASSERT_TRUE(phone.shows(standingsScorecardModal)) << phone.whatIsThere();
    EXPECT_TRUE(phone.canTap("TournamentStandingsRow"));
    phone.tap("backButton");
    phone.press(Key::Back);
    phone.tap("saveExitButton", 4);
    ASSERT_TRUE(phone.shows(tournamentInfoScreen)) << phone.whatIsThere();
    EXPECT_TRUE(phone.findsText("Continue round")) << phone.whatIsThere();
    phone.tap("leadersButton");
    EXPECT_TRUE(phone.shows(tournamentLeadersModal)) << phone.whatIsThere();
    // The first Back closes the leaders, the second leaves the tournament for the hub.
    phone.press(Key::Back);
    phone.press(Key::Back);
    EXPECT_TRUE(phone.shows(tournamentHubScreen)) << phone.whatIsThere();
    phone.press(Key::Back);
    EXPECT_TRUE(phone.shows(mainMenuScreen)) << phone.whatIsThere();
}

// A server that answers late keeps nobody from the tournament of the round that they have left.
TEST_F(TournamentWays, HowARoundStandsMayComeLater) {
    openHub();
    openTournament();
    phone.tap("continueButton");
    ASSERT_TRUE(standsOnTheCourse()) << phone.whatIsThere();
    auto& held = phone.server.faults.heldCommands;
    // The page must open without this answer, its progress left empty, and fill in once the answer
    // comes.
    held.insert("GetMatchInfoCommand");
    phone.press(Key::Back);
    phone.tap("saveExitButton", 12);
    ASSERT_TRUE(phone.shows(tournamentInfoScreen)) << phone.whatIsThere();
    EXPECT_EQ(phone.textOf("progressLabel"), "");
    // Cleared first, so that later commands of this kind are not held, and then the waiting ones
    // are let go.
    held.clear(), phone.server.releaseCommands();
    phone.rest(2);
    EXPECT_TRUE(phone.shows("tournaments", "round-in-progress")) << phone.whatIsThere();
}

// The page of a tournament for holders of the season's pass says so, and follows when the pass is bought meanwhile.
TEST_F(TournamentWays, ThePassOpensItsTournamentWhileThePageIsOpen) {
    phone.killAndStart(7h);  // its three days have begun
    // The pass is paid for with these gems, so they are given before the page is opened.
    phone.asServer([](ServerCall& call) {
        RewardedItem gems;
        gems.premium = 1000;
        giveReward(call, gems);
    });
    openHub();
    openTournament("The Season Round");
    if (HasFatalFailure()) return;
    const auto flagSays = [&](const char* key) { return phone.shows("tournaments", key); };
    EXPECT_TRUE(flagSays("not-qualified-crestal-pass")) << phone.whatIsThere();
    {
        // The test itself loads the window here, with the phone's world in scope; the braces end
        // that scope before the next tap.
        World::Scope inHand(phone.world);
        loadWindow(missionsPurchasePassModal, {});
    }
    phone.tap("passPrice", 4);
    // The page was not opened again: its flag has to change by itself.
    EXPECT_TRUE(flagSays("play-round")) << phone.whatIsThere();
    phone.tap("continueButton");
    EXPECT_TRUE(standsOnTheCourse()) << phone.whatIsThere();
}

TEST_F(TournamentWays, FromTheBannerAndBackByTheKey) {
    for (auto [caption, screen] :
         {std::pair("hub.title", tournamentInfoScreen.path), {"vip.title", tournamentInfoVipScreen.path}}) {
        ASSERT_TRUE(phone.runUntil([&] { return phone.canTap(translate("tournaments", caption)); }, 120)) << caption;
        phone.tapText("tournaments", caption);
        ASSERT_TRUE(phone.shows(screen)) << phone.whatIsThere();
        phone.press(Key::Back);
        EXPECT_TRUE(phone.shows(mainMenuScreen)) << phone.whatIsThere();
    }
}

// From the pause menu and from the tournament's screen. It costs what the window says, once. A player who closes the
// window goes on where they were. When time runs out under the question, nothing is taken.
TEST_F(TournamentWays, ARoundIsBegunAnew) {
    // The coins are set on the server, and the phone is started anew afterwards so that it begins
    // with them.
    phone.onServer().change<User>().globalProgress->virtualCoins = 5000;
    phone.startAnew();
    openHub();
    openTournament();
    if (HasFatalFailure()) return;
    phone.tap("continueButton");
    ASSERT_TRUE(standsOnTheCourse()) << phone.whatIsThere();
    auto coins = [&] { return phone.onServer().get<User>().globalProgress->virtualCoins; };
    const auto info = getService<TournamentServiceApi>().getActiveTournaments().at(0);
    const auto entry = getService<TournamentServiceApi>().getUserTournamentEntry(info->id);
    // The price hangs on the division that the player has entered, so it is read after the round
    // has begun.
    const DivisionOf<TournamentConfigItem> division(info->config, entry->division);
    const auto price = std::int64_t(division->replayCost->price);
    for (const bool isPlaying : {true, false}) {
        SCOPED_TRACE(isPlaying ? "pause menu" : "tournament's screen");
        // Taken once for both answers: closing the window must leave the coins as they were, and
        // agreeing must cost one price. The pause menu starts from 5000, the tournament's screen
        // from 5000 less one price.
        const std::int64_t before = coins();
        for (const bool isWanted : {false, true}) {
            // On the course the button sits in the pause menu, which has to be opened again for
            // the second answer.
            if (isPlaying) phone.press(Key::Back);
            phone.tap("restartButton");
            ASSERT_TRUE(phone.shows(restartModal)) << phone.whatIsThere();
            phone.tap(isWanted ? "restartButton" : "closeButton", isWanted ? 4 : 1);
            EXPECT_EQ(coins(), before - isWanted * price);
            // Closing the window on the tournament's screen stays there; in the other three cases
            // the player stands on the course.
            if (!isWanted && !isPlaying)
                EXPECT_TRUE(phone.canTap("continueButton")) << phone.whatIsThere();
            else
                ASSERT_TRUE(standsOnTheCourse()) << phone.whatIsThere();
        }
        EXPECT_EQ(round()->getStrokes(), 0);
        phone.press(Key::Back);
        phone.tap("saveExitButton", 4);
        phone.tap("backButton");  // the table, since a round was given up
    }
    const std::int64_t before = coins();
    phone.tap("restartButton");
    ASSERT_TRUE(phone.shows(restartModal)) << phone.whatIsThere();
    // Three seconds are left while the question is open, so the end comes within the rest of 20,
    // and the table must then be on show.
    setClock(info->config->getEndTime() - 3s);
    phone.rest(20);
    ASSERT_TRUE(phone.shows(standingsScorecardModal)) << phone.whatIsThere();
    goBackTo(phone);
    EXPECT_TRUE(phone.canTap("playButton")) << phone.whatIsThere();
    EXPECT_EQ(coins(), before);
}

TEST_F(TournamentWays, AWindowThatDoesNotOpenIsTold) {
    openHub();
    // The answer stays well-formed JSON, but topPlayers becomes the number 7 and its list moves to
    // x, so the window does not find the list it needs.
    phone.way.said = "topPlayers\":[", phone.way.heard = "topPlayers\":7,\"x\":[";
    phone.tapText("tournaments", "leaders");
    EXPECT_TRUE(phone.shows("common", "we-sorry.body")) << phone.whatIsThere();
    phone.tap("closeButton");
    // With nothing left to replace, the same tap must open the window: the failure before may not
    // stick.
    phone.way.said.clear();
    phone.tapText("tournaments", "leaders");
    EXPECT_TRUE(phone.shows(tournamentLeadersModal)) << phone.whatIsThere();
}
