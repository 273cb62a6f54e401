/*
 * Goes the ways of a player around a battle by touch: from the menu into the lobby, out of it
 * again, through the end and the prize, and home after an absence. The tests of BattleWays share
 * its helpers, which tap what is on the screen, while coins and rewards are read from the server,
 * so that both sides are checked. Tests that need special server files or another device build
 * their own Phone. Where a test changes the player's record on the server, it starts the game
 * again before it relies on the change.
 */
#include "../../LookAway.h"
#include "../../server/OwnEvents.h"
#include "BattleByTouches.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "engine/device/Device.h"
#include "features/battles/BattleScreens.h"
#include "features/battles/home/BattleMenu.h"
#include "features/battles/windows/BattleWindows.h"
#include "features/equipment/BallWindows.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/progression/Deeds.h"
#include "features/store/server/Rewards.h"
#include "features/tournaments/TournamentWindows.h"
#include "server/GameServer.h"
#include "ui/widgets/LabelWidgets.h"

using namespace Game;

namespace {

// Battles from the menu and back to it.
struct BattleWays : BattleTest {
    std::int64_t coins() { return phone.onServer().get<User>().globalProgress->virtualCoins; }
    bool openBattles() {
        // Ready once a row's flag can be tapped: the screen may be there before its list is.
        phone.reachMenu();
        phone.play("BattleWidget");
        return phone.shows(battleHomeScreen) && phone.runUntil([&] { return phone.canTap("flag"); }, 10);
    }
    // A player who has no pins to play for is not asked: the tap takes the fee.
    bool enterLobby() {
        phone.tap("flag", 3);
        return phone.shows(battleStagingScreen);
    }
    void answer(const char* key) { phone.tap(translate("battle", key), 2); }
    // Goes on through all that the player has won, by whatever button leads on.
    void goOnTo(const std::string& there) {
        // Up to 30 steps, each of which waits up to 3 s for a button. The goal is looked for
        // first, so a "next" that is visible beside it is left alone. Back is the way out of a
        // window that offers neither.
        for (int i = 0; i < 30; ++i) {
            phone.runUntil([&] { return phone.canTap(there) || phone.canTap("next"); }, 3);
            if (phone.canTap(there)) return;
            if (phone.canTap("next"))
                phone.tap("next");
            else
                phone.press(Key::Back);
        }
        // A failure here ends this helper but not the test that called it, which goes on to its
        // own checks.
        ASSERT_TRUE(phone.canTap(there)) << phone.whatIsThere();
    }
};

}

TEST_F(BattleWays, FromTheMenuToTheEndAndTheNextBattle) {
    ASSERT_TRUE(openBattles() && enterLobby()) << phone.whatIsThere();
    ASSERT_TRUE(phone.runUntil([&] { return battle.mode(); }, 60)) << phone.whatIsThere();
    // This test gets in through the menu and not through battle.enter(), so it sets the id itself,
    // from the session.
    battle.id = battle.session()->division.config->id;
    const auto session = battle.session();
    while (battle.waitForTurn(90)) battle.playStage();
    ASSERT_TRUE(phone.runUntil([&] { return phone.canTap("continueButton"); }, 60)) << phone.whatIsThere();
    phone.tap("continueButton", 3);
    ASSERT_TRUE(phone.shows(battleEventEndFlow)) << phone.whatIsThere();

    // The prize is given once. The player has seen the table, so the next battle follows.
    goOnTo("BattleEventItem");
    // goOnTo() has gone through the prize on its way, so no battle reward may be left to claim.
    const auto& waiting = phone.onServer().get<User>().rewards->rewardsToClaim;
    EXPECT_EQ(std::ranges::count(waiting, GrantReason::battleComplete, [](auto& grant) { return grant->reason; }), 0);
    ASSERT_TRUE(phone.shows(battleHomeScreen)) << phone.whatIsThere();
    phone.press(Key::Back);
    EXPECT_TRUE(phone.canTap("BattleWidget")) << phone.whatIsThere();
}

TEST_F(BattleWays, OutOfTheLobbyAndBack) {
    phone.reachMenu();
    phone.onServer().change<User>().leagueUserData->maxDivisionIdReached = 2;
    // Enough for one fee of 100 and no second. The balance must read 50 inside, stay 50 through
    // leaving and coming back, and be 150 again after quitting.
    phone.onServer().change<User>().globalProgress->virtualCoins = 150;
    // The record was changed on the server only. The phone starts anew to work with it.
    phone.startAnew();
    ASSERT_TRUE(openBattles() && enterLobby()) << phone.whatIsThere();
    EXPECT_EQ(coins(), 50);

    // A player who looks around stays in the battle: their row leads back.
    phone.press(Key::Back);
    answer("lobby-leave");
    ASSERT_TRUE(phone.shows(battleHomeScreen)) << phone.whatIsThere();
    EXPECT_EQ(coins(), 50);
    // The same flag that took the fee now leads back in. The coins are compared below, after the
    // player has also asked to quit and stayed.
    phone.tap("flag", 2);
    ASSERT_TRUE(phone.shows(battleStagingScreen)) << phone.whatIsThere();
    phone.tapText("battle", "lobby-quit");
    answer("lobby-stay");
    ASSERT_TRUE(phone.shows(battleStagingScreen)) << phone.whatIsThere();
    EXPECT_EQ(coins(), 50);
    phone.tapText("battle", "lobby-quit");
    answer("lobby-quit");
    ASSERT_TRUE(phone.shows(battleHomeScreen)) << phone.whatIsThere();
    EXPECT_EQ(coins(), 150);
}

// Who quits, comes back and quits again before the server has answered is out, and reads nothing else.
TEST_F(BattleWays, OutOfTheLobbyTwiceWhileTheLinkHangs) {
    ASSERT_TRUE(openBattles() && enterLobby()) << phone.whatIsThere();
    // Requests get no answer from here on, so both quits and the return between them happen before
    // the server has said a word.
    phone.link->weather().isHanging = true;
    for (int i = 0; i < 2; ++i) {
        phone.tapText("battle", "lobby-quit");
        answer("lobby-quit");
        ASSERT_TRUE(phone.shows(battleHomeScreen)) << phone.whatIsThere();
        // Only after the first quit, so that the loop ends with the player outside.
        if (i == 0) phone.tap("flag", 2);
    }
    phone.link->weather().isHanging = false;
    EXPECT_TRUE(phone.runUntil([&] { return phone.shows("battle", "notif-quit-succeed"); }, 5)) << phone.whatIsThere();
    // The watch goes on for 8 s after the good news, because the answer to the other quit may come
    // later and must not show as a failure.
    EXPECT_FALSE(phone.runUntil([&] { return phone.shows("battle", "notif-quit-failed"); }, 8)) << phone.whatIsThere();
}

// The first prize and the time to join, also for players who want less motion: the words change in their place.
TEST(BattlesHome, ItsLineTakesTurns) {
    struct CalmDevice : Device {
        bool wantsLessMotion() const override { return true; }
        Network network() const override { return Network::Wifi; }
    };
    Phone phone({.device = std::make_shared<CalmDevice>()});
    phone.reachMenu();
    phone.play("BattleWidget");
    const auto* line = phone.world.find<TurningText>();
    ASSERT_TRUE(line) << phone.whatIsThere();
    // Taken once, before the words change. look() compares the line with this place in each frame.
    const Vec2 place = Element::of(line->node())->worldRect().center();
    std::set<std::string> seen;
    const auto look = [&] {
        // Only fully visible words are collected; while they fade, the text may be about to
        // change.
        if (line->node().get<Label>()->alpha() == 1) seen.insert(phone.textOf("headerInfoField"));
        return Element::of(line->node())->worldRect().center() != place;
    };
    // look() is true as soon as the line has moved, so false after 13 s means that it stood still.
    // By then exactly two different texts must have been seen.
    EXPECT_FALSE(phone.runUntil(look, 13)) << "it moves";
    EXPECT_EQ(seen.size(), 2u) << testing::PrintToString(seen);
}

// What the player has can be chosen there; nothing else lies about that would cost gems or do nothing.
TEST_F(BattleWays, TheLobbySellsNothing) {
    phone.asServer([](ServerCall& call) {
        auto& gear = *call.player.change<User>().inventory;
        for (const char* id : {"songbird_1", "falcon_1"})
            gear.pins[id] = std::make_shared<InventoryPin>(InventoryPin{.pinId = id, .quantity = 2});
        gear.balls["dewdrop"] = std::make_shared<InventoryBall>(InventoryBall{.ballId = "dewdrop", .quantity = 2});
    });
    // The gifts were made on the server. After the new start the phone has them too.
    phone.killAndStart(60s);
    ASSERT_TRUE(openBattles() && enterLobby()) << phone.whatIsThere();
    phone.tap("SecondaryButton");
    // Breeze is a ball that the player was not given, while Dewdrop, tapped next, is one of the
    // gifts.
    EXPECT_FALSE(phone.canTap("Breeze")) << "not the player's";
    phone.tap("Dewdrop");
    ASSERT_TRUE(phone.shows(ballInfoModal)) << phone.whatIsThere();
    // Even the window of a ball that the player owns must not offer more of it here.
    EXPECT_FALSE(phone.canTap("purchaseButton"));
    phone.press(Key::Back);
    phone.tapText("common", "done");
    phone.tap(translate("game", "pins"));
    phone.tap(translate("pins", "tab-props"));
    EXPECT_TRUE(phone.canTap("Falcon")) << phone.whatIsThere();
    // The player has both pins, so it is the tab that must keep Songbird out.
    EXPECT_FALSE(phone.canTap("Songbird"));
    phone.tapText("common", "done");
    phone.tapText("battle", "leaders");
    EXPECT_TRUE(phone.shows(battleLeadersModal)) << phone.whatIsThere();
}

// The schedule comes again soon after the list has appeared, and the finger lies on a row for a third of a second.
TEST_F(BattleWays, ARowStaysUnderTheFingerWhileTheScheduleComesAgain) {
    // The moment at which the schedule comes again is not known exactly. Seven waits, 0.3 s apart,
    // let the finger come down at different points around it.
    for (const double wait : {0.0, 0.3, 0.6, 0.9, 1.2, 1.5, 1.8}) {
        ASSERT_TRUE(openBattles()) << phone.whatIsThere();
        phone.rest(wait);
        // A drag without a distance: the finger goes down, rests and lifts at the same place,
        // which must still count as a tap on the row.
        phone.drag("flag", {});
        ASSERT_TRUE(phone.shows(battleStagingScreen)) << wait << " s: " << phone.whatIsThere();
        phone.tapText("battle", "lobby-quit");
        // Quitting gives the next round a row that can be entered afresh.
        answer("lobby-quit");
        for (int i = 0; i < 2; ++i) phone.press(Key::Back);
    }
}

TEST_F(BattleWays, TheLobbyStillLeadsOutAfterAScreenThatFails) {
    ASSERT_TRUE(openBattles() && enterLobby()) << phone.whatIsThere();
    World::Scope inHand(phone.world);
    const auto failed = FlowManager::instance()->loadFrontEndScreen({tournamentInfoScreen});
    failed.ifPossible();
    phone.rest(3);
    // If this screen could be shown after all, the checks below would prove nothing about a
    // failure.
    EXPECT_TRUE(failed.isRejected()) << "there is no tournament to show";
    ASSERT_TRUE(phone.shows(battleStagingScreen)) << phone.whatIsThere();
    // Back must still raise the lobby's question, and its answer must still lead out.
    phone.press(Key::Back);
    answer("lobby-leave");
    EXPECT_FALSE(phone.shows(battleStagingScreen)) << phone.whatIsThere();
}

// The battle went on without the player. Their prize is told and given at the next start, once.
TEST_F(BattleWays, APlayerWhoWasAwayFindsTheirPrizeAtTheNextStart) {
    ASSERT_TRUE(battle.enter()) << phone.whatIsThere();
    const std::string id = battle.id;
    ASSERT_TRUE(battle.waitForTurn()) << phone.whatIsThere();
    battle.playStage();
    // One stage has been played. The rest of the battle goes by during these 20 minutes.
    battle.goAway(20min);
    ASSERT_TRUE(phone.shows(battleEventResultsModal)) << phone.whatIsThere();
    goOnTo("playButton");
    // goOnTo() has taken the prize, so a second start must not offer it again.
    phone.killAndStart();
    EXPECT_FALSE(phone.canTap("continueButton")) << phone.whatIsThere();
}

// They have entered, gone elsewhere, and forgotten it.
TEST_F(BattleWays, WhoHasMissedABattleHearsOfItAtHome) {
    ASSERT_TRUE(openBattles() && enterLobby()) << phone.whatIsThere();
    phone.press(Key::Back);
    answer("lobby-leave");
    // The first leads from the list of battles to the menu, and the second finds nothing more to
    // close.
    phone.press(Key::Back), phone.press(Key::Back);
    phone.tap("friends", 2);
    const auto hears = [&] { return phone.shows("battle", "widget-playing"); };
    ASSERT_TRUE(phone.runUntil(hears, 60)) << phone.whatIsThere();
    // The notice must first go away, or the next check would see the old one and take it for a
    // second.
    ASSERT_TRUE(phone.runUntil([&] { return !hears(); }, 10));
    EXPECT_FALSE(phone.runUntil(hears, 10)) << "once on a page";
    // Another page may tell it once more.
    phone.tap("store");
    EXPECT_TRUE(phone.runUntil(hears, 10)) << "and on the next one: " << phone.whatIsThere();
    phone.press(Key::Back);
    lookAway(phone, 900);
    phone.rest(5);
    // The player is still away from the home page, so the results must wait.
    EXPECT_FALSE(phone.findsText(translate("battle", "event-results-no-reward"))) << phone.whatIsThere();
    phone.tap("home", 3);
    EXPECT_TRUE(phone.shows(battleEventResultsModal)) << phone.whatIsThere();
    goOnTo("playButton");
    // Leaving the home page and coming back must not bring the results a second time.
    phone.tap("friends", 2), phone.tap("home", 3);
    EXPECT_TRUE(phone.canTap("playButton")) << "once: " << phone.whatIsThere();
    const auto& waiting = phone.onServer().get<User>().rewards->rewardsToClaim;
    EXPECT_EQ(std::ranges::count(waiting, GrantReason::battleComplete, [](auto& grant) { return grant->reason; }), 0);
}

// A player who goes away in the first stage and is cut there must be told as ended in stage 0,
// however far the battle went on meanwhile.
TEST_F(BattleWays, WhoIsCutWhileAwayHasSeenNoLaterStage) {
    std::vector<int> last;
    server.hear<EventEnded>([&](ServerCall&, const EventEnded& ended) { last.push_back(ended.on.stage); });
    ASSERT_TRUE(battle.enter()) << phone.whatIsThere();
    battle.goAway(20min);  // without a single stroke
    // The whole list is compared, so this also requires a single end: {0, 0} would fail as {1}
    // would.
    EXPECT_EQ(last, std::vector{0});
}

// It begins in some seconds, long before its time in the calendar.
TEST_F(BattleWays, NoReminderComesAfterTheBattleHasBegun) {
    ASSERT_TRUE(openBattles()) << phone.whatIsThere();
    // The calendar's time must lie more than two minutes ahead. Otherwise its reminder could be
    // missing merely because it was past, and the test would show nothing.
    ASSERT_GT(battle.open()->config->startTime, server.now() + 2min);
    ASSERT_TRUE(enterLobby()) << phone.whatIsThere();
    // The reminders are read after the game has gone to the background, so what is set on that
    // occasion is among them.
    phone.world.pause(true);
    for (auto& reminder : phone.world.part<Reminders>().all())
        EXPECT_NE(reminder.text, translate("notification", "battleSoon-body"));
}

TEST_F(BattleWays, RemindersComeBeforeTheNextBattle) {
    phone.reachMenu();
    const auto info = battle.open();
    ASSERT_TRUE(info);
    const std::vector schedule{info};
    const Instant start = info->config->startTime, now = TimeUtil::now();
    EXPECT_TRUE(battleReminders(schedule).empty());  // this player has never played one

    // One finished battle an hour ago makes this a player who has played before.
    BattleEntry entry{.battleId = "earlier", .startTime = now - 1h};
    auto& data = phone.user()->battleUserData;
    data = std::make_shared<BattleUserData>();
    data->completedEntries = {entry};
    // The info and its config are both copied. With a shared config the new start would move the
    // first battle as well.
    auto later = std::make_shared<BattleInfo>(*info);
    auto config = std::make_shared<BattleConfig>(*info->config);
    config->startTime = start + 1h;
    later->config = config;
    const auto list = [&] {
        std::string all;
        // Times are given relative to the first battle's start, so the expected text does not
        // depend on when the test runs.
        for (auto& each : battleReminders({info, later}))
            all += each.type + " " + std::to_string(std::lround(toSeconds(each.when - start))) + "s ";
        return all;
    };
    // The later battle starts at 3600 s and its reminder comes 120 s earlier, at 3480. The first
    // battle, not entered, has none.
    EXPECT_EQ(list(), "BATTLE_STARTING_SOON 3480s ");
    entry = {.battleId = info->id, .startTime = start};
    data->activeEntries[info->id] = entry;
    // Once entered, the first battle has its own reminder one minute before the start, and the
    // later one keeps its two minutes.
    EXPECT_EQ(list(), "BATTLE_STARTING_SOON -60s BATTLE_STARTING_SOON 3480s ");
}

// The game has started anew since, and knows nothing of the battle.
TEST(BattleRounds, AreAllInTheStandings) {
    const std::string last = R"({"stage": 3, "secondsPerRound": 60, "stageType": "approach"})";
    std::string four = *Folder("content/events").read("battles.json");
    // Gives the battle a fourth round in three places: the numbers of players, the holes and the
    // list of stages. The search goes on behind the inserted text, since two of the replacements
    // contain what they replace and would otherwise be found again without end.
    for (const auto& [usual, more] :
         std::map<std::string, std::string>{{"[18, 5, 1]", "[18, 12, 5, 1]"},
                                            {"}]]", R"(}, {"course": "heron", "hole": 1}]])"},
                                            {last, last + R"(, {"stage": 4, "secondsPerRound": 60})"}})
        for (auto at = four.find(usual); at != four.npos; at = four.find(usual, at + more.size()))
            four.replace(at, usual.size(), more);
    OwnEvents server("battles.json", four);
    Phone phone(*server);
    BattleByTouches battle(phone);
    ASSERT_TRUE(battle.enter()) << phone.whatIsThere();
    // The player does not take a stroke and is out within two minutes.
    ASSERT_TRUE(phone.runUntil([&] { return battle.session()->isEliminated; }, 120));
    phone.killAndStart();
    phone.play("BattleWidget", 3);
    phone.tap(translate("common", "button-standings"), 3);
    // The tab of the fourth round must be there although this player was cut.
    EXPECT_TRUE(phone.findsText(translate("battle", "tab-round", {{"number", "4"}}))) << phone.whatIsThere();
}

TEST(BattlesHome, TakesNoOtherFeeThanTheOneInTheWindow) {
    const std::string usual = *Folder("content/events").read("battles.json");
    const std::string fee = R"("price": 200,)", other = R"("price": 900,)";
    std::string dearer = usual;
    // Here the search may go on from the same place, as the new price does not match the old one.
    for (auto at = dearer.find(fee); at != dearer.npos; at = dearer.find(fee, at))
        dearer.replace(at, fee.size(), other);
    OwnEvents own("battles.json", usual);
    Phone phone(*own);
    const auto coins = [&] { return phone.onServer().get<User>().globalProgress->virtualCoins; };
    phone.asServer([](ServerCall& call) {  // so that the window asks for course pins
        RewardedItem pins;
        pins.masteryPins = 50;
        giveReward(call, pins);
    });
    phone.play("BattleWidget", 3);
    phone.tap("flag", 3);
    // Noted while the window is open, before the price changes under it.
    const auto had = coins();
    // Writes the new prices into the content of the running server, while the window still shows
    // the old fee. The rest that follows gives the server time to take them up.
    Folder((*own).settings().content).write("events/battles.json", dearer);
    phone.rest(70);
    // The first tap agrees to a fee that no longer holds: it must bring the notice and take no
    // coins.
    phone.tap("fee", 3);
    EXPECT_TRUE(phone.shows("battle", "alert-fee-changed")) << phone.whatIsThere();
    EXPECT_EQ(coins(), had);
    phone.rest(5);
    // The window, opened again, knows the new fee. Now the tap may take the 900.
    phone.tap("flag", 3);
    phone.tap("fee", 3);
    EXPECT_TRUE(phone.shows(battleStagingScreen)) << phone.whatIsThere();
    EXPECT_EQ(coins(), had - 900);
}

TEST(BattlesHome, ABannerLeadsIntoTheBattleThatIsOpen) {
    // The message is given a length of 100000 days, so it does not run out between one run of the
    // test and another.
    OwnServer server(
        OwnServer::Files{{"events/messages.json", R"({"rush": {"first": "2026-01-05T00:00:00Z", "length": "P100000D",
        "entries": [{"type": "EventMessageItem", "channels": ["Battle"], "linkedId": "royale",
                     "imageURL": "/images/battles/stars.png", "header": {"en": "Come and play"}}]}})"}});
    Phone phone(*server);
    BattleByTouches battle(phone);
    ASSERT_TRUE(battle.enter()) << phone.whatIsThere();
    // The player must be out of the first battle, so that the banner has to lead into another
    // lobby and not back to the one they know.
    ASSERT_TRUE(phone.runUntil([&] { return battle.session()->isEliminated; }, 120));
    battle.mode()->exitMode();
    phone.tap("Come and play", 3);
    EXPECT_TRUE(phone.shows(battleStagingScreen)) << phone.whatIsThere();
}
