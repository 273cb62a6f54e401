/*
 * Plays through the testers' menu on simulated phones, each with its own world and joined to a
 * game server. Actions go in as taps and typed text, and results are read from the screens, from
 * the phone's copy of the user and from the server's records. The later tests turn to the limits:
 * who gets the menu, what outlasts a restart, and that the commands do nothing for a player
 * without the permission.
 */
#include "Tester.h"
#include "core/events/EventHub.h"
#include "core/services/ServiceLocator.h"
#include "core/time/TimeUtil.h"
#include "debug/DebugHudScreen.h"
#include "debug/DebugServiceApi.h"
#include "features/battles/BattleServiceApi.h"
#include "features/clubs/service/GuildCommands.h"
#include "features/equipment/CourseMasteryUserData.h"
#include "features/equipment/service/CourseMasteryCommands.h"
#include "features/h2h/H2HServiceApi.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/leaderboards/server/LeagueGroup.h"
#include "features/social/FriendData.h"
#include "features/store/FakeReward.h"
#include "features/store/MysteryBoxUserData.h"
#include "features/store/service/MysteryBoxCommands.h"
#include "features/store/service/StoreCommands.h"
#include "menu/ModeSelectScreenController.h"
#include "models/User.h"
#include "net/services/ConnectionServiceApi.h"
#include "physics/shots/GolfGameSettings.h"
#include "server/GameServer.h"
#include "ui/views/FlowManager.h"

using namespace Game;

namespace {

// When the next battle begins, as the player's screens show it.
std::optional<Instant> nextBattle(Phone& phone) {
    // EventHub::instance() takes no world, so the phone's own must be the current one.
    World::Scope inHand(phone.world);
    std::optional<Instant> start;
    Object listener;
    // The schedule is not asked for but awaited: the result is empty if no event with battles
    // comes during the short rest. If several come, the last one counts.
    EventHub::instance()->subscribe<BattleScheduleUpdatedEvent>(&listener, [&](const auto& event) {
        if (event.scheduledBattles && !event.scheduledBattles->empty())
            start = event.scheduledBattles->front()->config->startTime;
    });
    phone.rest(0.2);
    return start;
}

// Takes any User, so that the server's record and the phone's copy can be counted alike.
std::ptrdiff_t goldBags(const User& user) {
    const auto& bags = user.mysteryBoxUserData->entries;
    return std::ranges::count(bags, BagType::gold, [](auto& bag) { return bag->bagType; });
}

}

TEST(DebugHud, BringsANewPlayerAnywhere) {
    Phone ada({.player = Phone::Player::IsNew});
    beginAsTester(ada);
    ada.tap("testersButton");
    ASSERT_TRUE(ada.shows(debugHudScreen)) << ada.whatIsThere();
    // Read before anything is given, because a new player may already own coins.
    const auto coins = ada.user()->globalProgress->virtualCoins;
    press(ada, "Give", "Coins, such as 100000");
    press(ada, "Give", "Bag that waits in a slot, such as gold 1");
    press(ada, "Battles", "The next one begins in so many seconds, such as 120");
    // The answer must begin with these words, as find() gives 0 only for a match at the start.
    EXPECT_EQ(press(ada, "League", "Take the first place").find("Place 1 of"), 0u) << ada.textOf("answer");

    const User& onServer = ada.onServer().get<User>();
    // A gift has to arrive on both sides: on the server, and in the copy that the phone shows.
    for (const User* user : {&onServer, const_cast<const User*>(ada.user().get())}) {
        EXPECT_EQ(user->globalProgress->virtualCoins, coins + 100000);
        EXPECT_EQ(goldBags(*user), 1);
    }
    const std::string league = ada.user()->leagueUserData->currentLeague->leagueId;
    // The table is worked out from the server's own group, so the first place is more than
    // something the phone displays.
    const auto table = tableOf(ada.server, league, ada.server.shared().get<LeagueGroup>(league), ada.server.now());
    EXPECT_EQ(table.entries.front().userId, ada.user()->id);
    const auto battle = nextBattle(ada);
    ASSERT_TRUE(battle);
    // The battle was set to begin in 120 s. It may not be later than that, and the lower bound
    // leaves 30 s for the steps in between.
    EXPECT_LE(*battle - ada.server.now(), std::chrono::minutes(2));
    EXPECT_GT(*battle - ada.server.now(), std::chrono::seconds(90));

    press(ada, "Places", "Home");
    EXPECT_TRUE(ada.shows(mainMenuScreen)) << ada.whatIsThere();
}

TEST(DebugHud, EndsTheTutorialForGood) {
    // Either button has to end the tutorial, each tried with a fresh player.
    for (const char* button : {"End all lessons", "Open everything"}) {
        Phone ada({.player = Phone::Player::IsNew});
        beginAsTester(ada);
        ASSERT_TRUE(ada.shows(tutorialGameMode)) << ada.whatIsThere();
        ada.tap("testersButton");
        press(ada, "Account", button);
        EXPECT_TRUE(ada.shows(mainMenuScreen)) << button << ada.whatIsThere();
        // After a restart the game would begin with the tutorial again if its end had not been
        // stored.
        ada.killAndStart();
        EXPECT_TRUE(ada.shows(mainMenuScreen)) << button << ada.whatIsThere();
    }
}

// The tutorial's first words go on with a tap anywhere, but not with one that is meant for the menu.
TEST(DebugHud, KeepsItsTouches) {
    Phone ada({.player = Phone::Player::IsNew});
    beginAsTester(ada);
    ASSERT_TRUE(ada.shows(tutorialGameMode)) << ada.whatIsThere();
    ASSERT_TRUE(ada.runUntil([&] { return ada.shows("ftue", "intro.welcome"); }));
    // Opens the menu, touches two entries and closes it, all while the tutorial waits for a tap
    // anywhere.
    for (const char* touched : {"testersButton", "Give", "Account", "backButton"}) ada.tap(touched);
    EXPECT_TRUE(ada.shows("ftue", "intro.welcome")) << ada.whatIsThere();
    // Shows that the tutorial was still listening, and that only the menu's touches were kept from
    // it.
    ada.tap("next");
    EXPECT_TRUE(ada.shows("ftue", "intro.goal"));
}

TEST(DebugHud, AHoleForTestersHasAWayOutOrNone) {
    Phone ada;
    beginAsTester(ada);
    // The order matters: a hole has a way out at first, and the button at the end of the first
    // round takes it away for the second.
    for (const bool hasWayOut : {true, false}) {
        ada.tap("testersButton");
        ada.write("textForButtons", "heron 3");
        press(ada, "Places", "Play: course, hole, tee and pin, such as heron 4 2 1");
        ASSERT_TRUE(ada.shows(testSinglePlayerGameMode)) << ada.whatIsThere();
        EXPECT_EQ(ada.canTap("exitButton"), hasWayOut) << ada.whatIsThere();
        ada.tap("testersButton");
        press(ada, "Round", "Way out of a hole for testers, or none");
        // Closes the menu, so that the next round can open it again.
        ada.press(Key::Back);
    }
}

TEST(DebugHud, IsThereForTestersAlone) {
    Phone ada;
    // Asks the server's record, since what the phone believes gives no rights.
    auto isTester = [&] { return ada.onServer().get<User>().hasPermission(UserPermission::SUPERUSER); };
    EXPECT_FALSE(ada.canTap("testersButton"));
    EXPECT_FALSE(isTester());

    beginAsTester(ada);
    EXPECT_TRUE(isTester());
    ada.tap("testersButton");
    ASSERT_TRUE(ada.shows(debugHudScreen)) << ada.whatIsThere();
    // Testers count tees and pins from 1 and the settings from 0, so tee 2 is stored as 1. Pin 9
    // would be 8, but the hole has fewer and a lower one is taken.
    ada.write("textForButtons", "heron 3 2 9");
    press(ada, "Places", "Play: course, hole, tee and pin, such as heron 4 2 1");
    ASSERT_TRUE(ada.shows(testSinglePlayerGameMode)) << ada.whatIsThere();
    {
        World::Scope inHand(ada.world);
        const auto& settings = *GolfGameSettings::instance();
        EXPECT_EQ(settings.currentHoleNumber, 3);
        EXPECT_EQ(settings.startingTee, 1);
        EXPECT_LT(settings.startingPin, 8) << "the hole has not so many";
    }
    ada.tap("testersButton");
    ada.tap("Shots");
    for (const char* text : {"No curl", "Always the power that was aimed", "Always straight", "Keep the preview line",
                             "Most curl and spin"})
        ada.tap(text, 0.2);
    ada.write("textForButtons", "90 12");
    press(ada, "Round", "Wind: degrees and speed, such as 90 12 (without: the hole's own)");
    // Five switches and the wind count one each, so 6 means that every one is on and 0 that none
    // is.
    auto switchesThatAreOn = [&] {
        World::Scope inHand(ada.world);
        const auto& s = GolfGameSettings::instance()->debugSettings;
        return s.disableCurl + s.disablePower + s.disableAccuracy + s.leaveShotPreviewLine + s.maxAttribs +
               s.wind.has_value();
    };
    EXPECT_EQ(switchesThatAreOn(), 6);
    ada.press(Key::Back);
    EXPECT_TRUE(ada.shows(testSinglePlayerGameMode)) << "the key closes the menu alone";
    // Beginning anew in the same process must not carry the switches over.
    ada.startAnew();
    EXPECT_EQ(switchesThatAreOn(), 0);

    // Being a tester lasts only as long as the running game: after a restart both the button and
    // the permission on the server are gone.
    ada.killAndStart();
    EXPECT_FALSE(ada.canTap("testersButton"));
    EXPECT_FALSE(isTester());
}

TEST(DebugHud, ChangesNothingOnAServerThatIsNotForTesters) {
    // Here the phone joins a plain GameServer instead of bringing its own. The button appears, but
    // the server does not grant the permission.
    GameServer server;
    Phone ada(server);
    beginAsTester(ada);
    EXPECT_TRUE(ada.canTap("testersButton"));
    EXPECT_FALSE(ada.onServer().get<User>().hasPermission(UserPermission::SUPERUSER));
}

// A reset begins a new account, in the game that is running.
TEST(DebugHud, BeginsAnew) {
    Phone ada;
    beginAsTester(ada);
    // A copy, because the user behind the pointer is replaced by the reset.
    const std::string before = ada.user()->id;
    ada.tap("testersButton");
    press(ada, "Account", "Begin as a new player");
    ada.reachMenu();
    ada.rest(5);
    ASSERT_TRUE(ada.user());
    EXPECT_NE(ada.user()->id, before);
    // The old account may be gone or left empty; either way nothing of it remains.
    EXPECT_TRUE(!ada.server.findPlayer(before) || ada.server.player(before).isEmpty());
}

// All commands for testers at once, each so that it would change something.
TEST(DebugHud, CommandsChangeNothingForOthers) {
    // Bob plays on Ada's server and never becomes a tester.
    Phone ada, bob({.with = &ada});
    // Gives resetFriendData something to clear; with an empty list its refusal could not be told
    // from success.
    bob.asServer([](ServerCall& call) { call.player.change<FriendData>().blockedIds = {"somebody"}; });
    // Both records are compared as whole texts, so a change in any written field shows.
    auto all = [&] { return writeJson(bob.onServer().get<User>()) + writeJson(bob.onServer().get<FriendData>()); };
    auto sendAll = [&] {
        World::Scope inHand(bob.world);
        auto& commands = getService<DebugServiceApi>();
        auto& connection = getService<ConnectionServiceApi>();
        commands.fakeRewardCommand("Virtual", "", 5);
        commands.setUserValue("Premium", "", 5);
        commands.setLeagueProgress(1000, 5);
        commands.scheduleBattleCommand(60);
        commands.resetFriendData();
        commands.setTournamentRatingHistory(DivisionType::Pro, {0.5f});
        commands.setCrestalCupRanks(1, 1);
        commands.toggleH2HDebugForceCpuHoleOut("h2h-1").ifPossible();
        getService<H2HServiceApi>().debugSetTourValuesCommand(*bob.user(), 2, 50, {});
        connection.runCommand<AddMysteryBoxCommand>({.bagType = BagType::gold, .tier = 1});
        connection.runCommand<GrantPassivePCBonusDebugCommand>({20, {}});
        connection.runCommand<AddGuildPointsDebugCommand>({"MISSION", 5});
        connection.runCommand<CompleteCourseMasteryTierChallengesDebugCommand>({CourseMasteryTier::SILVER, true});
        // If this were obeyed, Bob would get a new account, which the comparison of ids at the end
        // would reveal.
        commands.resetUser();
        // Gives the commands time to reach the server and any change time to come back.
        bob.rest(5);
    };
    // The schedule is not part of the two records and has to be compared on its own.
    const auto scheduled = nextBattle(bob);
    const std::string before = all(), id = bob.user()->id;
    sendAll();
    EXPECT_EQ(all(), before);
    EXPECT_EQ(nextBattle(bob), scheduled);
    // Refused commands must not throw the player out of the game either.
    bob.tap("settings");
    EXPECT_TRUE(bob.shows(settingsScreen)) << "they play on";
    EXPECT_EQ(bob.user()->id, id);
}
