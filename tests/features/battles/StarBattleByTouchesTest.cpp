/*
 * Plays the star battle as a player meets it, by taps on the screens of simulated phones, and
 * checks what is shown against the server's records. Each test restarts the phone some time before
 * the battle, gives the player a ticket on the server and opens the entry window. From there it
 * pays the fee and plays, looks on, or backs out. The helpers that open the window and find the
 * watched mode are static and take the phone, so that they serve a second player too.
 */
#include "BattleByTouches.h"
#include "HeardSounds.h"
#include "core/text/Translation.h"
#include "engine/files/Preferences.h"
#include "features/battles/BattleScreens.h"
#include "features/battles/server/BattleReferee.h"
#include "features/battles/windows/BattleWindows.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/replay/play/ReplayBattleGameModeController.h"
#include "features/store/server/Rewards.h"

using namespace Game;

namespace {

// The star battle at half past, from the battles' home on.
struct StarBattleByTouches : BattleTest {
    // The division is changed on the server before the restart, and the ticket is given after it,
    // once the menu is there; the entry window comes last. False means that a screen did not show
    // up.
    bool openEntry() {
        phone.reachMenu();
        phone.onServer().change<User>().leagueUserData->maxDivisionIdReached = 1;  // to reach the last stage
        phone.killAndStart(29min);
        battle.listen();
        phone.reachMenu();
        winTicket();
        return openEntryOf(phone);
    }
    void winTicket() {
        phone.asServer([](ServerCall& call) {
            RewardedItem ticket;
            ticket.sponsorshipTicketsBattle = 1;
            giveReward(call, ticket);
        });
    }
    // Without the home screen it gives up before the tap, and the caller's assertion prints what
    // is there instead.
    static bool openEntryOf(Phone& phone) {
        phone.play("BattleWidget");
        if (!phone.shows(battleHomeScreen)) return false;
        phone.tap("Star Battle", 3);
        return phone.shows(battleEnterModal);
    }
    // Null until the current mode is a replay that has its golfer, and null again once that mode
    // is gone, so callers ask anew after the phone has run rather than keep the pointer. The scope
    // makes the given phone's world the current one for the static lookup.
    static ReplayBattleGameModeController* watchingMode(Phone& phone) {
        World::Scope inHand(phone.world);
        auto* mode = dynamic_cast<ReplayBattleGameModeController*>(GameModeManager::getCurrentGameMode());
        return mode && mode->getGolfer() ? mode : nullptr;
    }
    int tickets() { return phone.onServer().get<User>().globalProgress->sponsorshipTicketsBattle; }
};

}

TEST_F(StarBattleByTouches, IsComparedWithTheStarAtTheEnd) {
    ASSERT_TRUE(openEntry()) << phone.whatIsThere();
    // The window alone costs nothing: the ticket count goes from 1 to 0 only with the tap on the
    // fee.
    EXPECT_EQ(tickets(), 1);  // a player who may watch as well is asked first
    phone.tap("fee", 3);
    EXPECT_EQ(tickets(), 0);
    ASSERT_TRUE(phone.shows(battleStagingScreen)) << phone.whatIsThere();
    ASSERT_TRUE(phone.runUntil([&] { return battle.mode(); }, 60)) << phone.whatIsThere();
    const auto session = battle.session();
    HeardSounds heard(phone.world);
    while (battle.waitForTurn(90)) battle.playStage();
    ASSERT_TRUE(phone.shows(battleEventEndFlow)) << phone.whatIsThere();
    const auto own = session->getCurrentStageLBEntry(),
               star = session->getAnyCurrentStageLBEntry(session->division.config->featuredUserIds.front());
    ASSERT_TRUE(own && star);
    // The smaller rank is the better one: 2 against the star's 3 is a win over the star.
    EXPECT_TRUE(phone.shows("battle", own->rank < star->rank ? "vip.won" : "vip.lost")) << phone.whatIsThere();
    EXPECT_TRUE(phone.shows("battle", "vip.stat-score")) << phone.whatIsThere();
    using Sounds = std::vector<std::string>;
    EXPECT_EQ(heard.take("VIP"), Sounds{own->rank < star->rank ? "sfx_ui_VIP_reveal_win" : "sfx_ui_VIP_reveal_lose"});
    // Each take has to hand over the sounds since the last one and forget them, as each of the
    // three taps below expects a single transition sound and not a growing list.
    const Sounds turned{"sfx_ui_VIP_eventResults_transition"};
    phone.tapText("battle", "wall-of-fame");
    EXPECT_EQ(heard.take("VIP"), turned);
    phone.tap("backButton");
    EXPECT_EQ(heard.take("VIP"), turned);
    phone.tapText("battle", "vip.stars");
    EXPECT_EQ(heard.take("VIP"), turned);
    phone.tapText("common", "button-continue");
    // To beat the star is not yet to win the battle. Rank 2 before a star at 3 shows vip.won
    // above, but only rank 1 brings one more window to continue from.
    const bool hasWon = own->rank == 1;
    if (hasWon) phone.tap("continueButton", 3);
    int windows = 0;  // the bag, the cup, and whether the player likes the game
    // Each turn tries the three buttons that may lead on and taps those that are there. The limit
    // of 5 ends the loop if home never shows; windows is then 5, and the check for at most 3 fails
    // with the contents of the screen.
    for (phone.rest(3); !phone.shows(battleHomeScreen) && windows < 5; ++windows) {
        EXPECT_FALSE(phone.canTap("continueButton")) << "their place once more";
        for (const char* way : {"next", "goOn", "closeButton"})
            if (phone.canTap(way)) phone.tap(way, 3);
    }
    EXPECT_LE(windows, 3) << phone.whatIsThere();
}

TEST_F(StarBattleByTouches, WhoeverWaitsInAnotherBattleHearsWhyTheyCannotJoin) {
    ASSERT_TRUE(openEntry()) << phone.whatIsThere();
    phone.press(Key::Back), phone.rest(1);
    phone.tap("flag", 3);
    ASSERT_TRUE(phone.shows(battleStagingScreen)) << phone.whatIsThere();
    // Going out of the lobby leaves its screen but not the battle. The place kept there is what
    // makes the star battle refuse.
    phone.press(Key::Back), phone.tapText("battle", "lobby-leave"), phone.rest(1);
    phone.tap("Star Battle", 2);
    EXPECT_TRUE(phone.shows("battle", "alert-in-another")) << phone.whatIsThere();
    EXPECT_EQ(tickets(), 1);
}

// The others play on, and the star with them: there is nothing yet to compare one's own result with. The table of the
// round has said that the player is out.
TEST_F(StarBattleByTouches, WhoIsOutEarlyIsBackInTheLobby) {
    ASSERT_TRUE(openEntry()) << phone.whatIsThere();
    phone.tap("fee", 3);
    // The match has to be seen first. Before it begins there is no mode either, and the next wait
    // would end at once.
    ASSERT_TRUE(phone.runUntil([&] { return battle.mode(); }, 60)) << phone.whatIsThere();
    ASSERT_TRUE(phone.runUntil([&] { return !battle.mode(); }, 130)) << phone.whatIsThere();  // without a shot
    phone.rest(5);
    EXPECT_TRUE(phone.canTap("BattleEventItem")) << phone.whatIsThere();
}

// Alone, the player watches the resident, with the points of the table, and is home again.
TEST_F(StarBattleByTouches, IsWatchedFromTheWaitingScreenToTheEnd) {
    ASSERT_TRUE(openEntry()) << phone.whatIsThere();
    phone.tap("spectateButton", 2);
    ASSERT_TRUE(phone.shows(loadingVipRoyaleMatch)) << phone.whatIsThere();
    EXPECT_EQ(tickets(), 1);
    ASSERT_TRUE(phone.runUntil([&] { return watchingMode(phone); }, 100)) << phone.whatIsThere();
    // Overwritten at each look, so that what stays for a stage is the last total seen in it.
    std::map<int, int> points;  // by stage
    // Ends with the comparison or with the mode gone, whichever comes first; the assertion after
    // it tells the two apart.
    phone.runUntil(
        [&] {
            auto* mode = watchingMode(phone);
            if (mode) points[mode->getCurrentStage()] = mode->getStagePoints();
            return !mode || phone.shows("battle", "vip.better-than");
        },
        400);
    ASSERT_TRUE(phone.shows("battle", "vip.better-than")) << phone.whatIsThere();
    EXPECT_FALSE(phone.world.part<Preferences>().has("SwingLearned")) << "they have only looked on";
    phone.rest();
    // Read before the button leads away from the window. The name is what ties the star on the
    // screen to an id in the server's match.
    const std::string name = phone.textOf("vipProfileName");
    phone.tapText("common", "button-continue");
    EXPECT_TRUE(phone.runUntil([&] { return phone.canTap("playButton"); }, 20)) << phone.whatIsThere();

    const auto matches = server.shared().names<BattleMatch>();
    ASSERT_EQ(matches.size(), 1u);
    const auto& match = server.shared().get<BattleMatch>(matches.front());
    const auto resident =
        std::ranges::find_if(match.residents, [&](auto& id) { return findResident(server, id)->name == name; });
    ASSERT_NE(resident, match.residents.end()) << name;
    // A stage missed while looking on would leave fewer entries here than the server has completed
    // tables.
    ASSERT_EQ(points.size(), match.complete.size());
    for (auto& [stage, shown] : points)
        EXPECT_EQ(shown, match.complete[std::size_t(stage)].find(*resident)->points) << stage;
}

// Ada enters while Bob waits for the resident. Now Bob can watch Ada, and need not wait any longer.
TEST_F(StarBattleByTouches, WhoWatchesChoosesWhom) {
    // Eight minutes earlier than in openEntry, so the battle would not begin soon by itself. The
    // 80 seconds allowed for it below can be enough only because Ada's entry brings the start
    // forward.
    phone.killAndStart(21min);
    battle.listen();
    phone.reachMenu();
    winTicket();
    Phone bob({.with = &phone});
    // Ada's world is the current one for the whole test. The blocks with a scope of Bob's switch
    // to his and give hers back at their end.
    World::Scope inAdasHand(phone.world);
    {
        World::Scope inHand(bob.world);
        bob.reachMenu();
        ASSERT_TRUE(openEntryOf(bob)) << bob.whatIsThere();
        bob.tap("spectateButton", 2);
        ASSERT_TRUE(bob.shows(loadingVipRoyaleMatch)) << bob.whatIsThere();
        // With the resident alone there is nobody to choose from; the button can be tapped once
        // Ada has entered.
        EXPECT_FALSE(bob.canTap("settingsButton"));
    }
    const std::string ada = phone.user()->username;
    ASSERT_TRUE(openEntryOf(phone)) << phone.whatIsThere();
    phone.tap("fee", 3);
    ASSERT_TRUE(phone.shows(battleStagingScreen)) << phone.whatIsThere();
    {
        World::Scope inHand(bob.world);
        // Her entry does not change whom Bob watches. He has to pick her in the settings.
        EXPECT_NE(bob.textOf("vipName"), ada);
        bob.tap("settingsButton", 2);
        bob.tap(ada);
        bob.tapText("common", "done");
        EXPECT_EQ(bob.textOf("vipName"), ada);
    }
    ASSERT_TRUE(phone.runUntil([&] { return battle.mode(); }, 80)) << phone.whatIsThere();
    // Running Ada's phone moves Bob's on as well, since his was made with hers.
    ASSERT_TRUE(phone.runUntil([&] { return watchingMode(bob); }, 40)) << bob.whatIsThere();
    ASSERT_TRUE(battle.waitForTurn()) << phone.whatIsThere();
    battle.playStage();
    const auto row = [&] { return battle.session()->getCurrentStageLBEntry(); };
    ASSERT_TRUE(phone.runUntil([&] { return row().has_value(); }));
    // With 0 points, the comparison below could hold before anything of her play had reached Bob.
    EXPECT_GT(row()->points, 0);
    // What Bob sees may lag behind the table, so his total gets 8 seconds to reach hers. The mode
    // is looked up each time and may be null; the message then prints -1.
    EXPECT_TRUE(
        phone.runUntil([&] { return watchingMode(bob) && watchingMode(bob)->getStagePoints() == row()->points; }, 8))
        << row()->points << " " << (watchingMode(bob) ? watchingMode(bob)->getStagePoints() : -1);
}
