/*
 * Checks the reminders that the game leaves behind when it is put aside: which ones are written,
 * when each falls due, and that none is left once the player is back. pause(true) and pause(false)
 * stand for leaving and returning, and listOf() turns what is written into lines that can be
 * compared. Two tests set the time by a ManualClock, so days pass without waiting. The last ones
 * follow the token and the player's choice to the server.
 */
#include "Phone.h"
#include "core/time/TimeUtil.h"
#include "engine/device/Device.h"
#include "engine/log/Log.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/minigames/MiniGamesUserData.h"
#include "features/store/MysteryBoxUserData.h"
#include "menu/AppNotificationsManager.h"
#include "server/GameServer.h"

using namespace Game;

static std::vector<std::string> listOf(Phone& phone) {
    std::vector<std::string> list;
    for (auto& each : phone.world.part<Reminders>().all()) {
        // Rounded to whole minutes, so the little time that passes between writing and reading
        // does not change the line.
        const auto minutes = std::chrono::round<std::chrono::minutes>(each.when - phone.world.clock().utc()).count();
        list.push_back(std::to_string(each.id) + " " + each.type + " in " + std::to_string(minutes) + " min");
    }
    return list;
}

TEST(Reminders, AreThereWhileTheGameIsPutAside) {
    Phone phone;
    const auto user = phone.user();
    const Instant now = TimeUtil::now();
    auto bags = std::make_shared<MysteryBoxUserData>();
    bags->bronzeBag = std::make_shared<MysteryBoxEntry>();
    bags->bronzeBag->openTime = now + 30min;
    for (auto wait : {-1min, 120min}) {  // the first one can be opened already
        bags->entries.push_back(std::make_shared<MysteryBoxEntry>());
        bags->entries.back()->openTime = now + wait;
    }
    user->mysteryBoxUserData = bags;
    // Together with the emptied luckyShotUserData this settles the line about the pins, whatever
    // the account held before.
    user->numberOfPinsEarned = 1000;
    *user->luckyShotUserData = {};
    user->leagueUserData->currentLeague->endTime = now + 20h;
    user->store->offers.clear();
    for (int hours : {1, 3}) {  // the first one ends too soon to remind of it
        auto& offer = user->store->offers["offer " + std::to_string(hours)];
        offer.eligibilityState = OfferState::EligibilityState::ACTIVE;
        offer.storeStartTime = now - 1h;
        // The offer has run for an hour already, so it ends half an hour after the given hours.
        // For 3 that is 4 h 30 min less 1 h, or 210 minutes from now, and the reminder at 150
        // comes an hour before the end.
        offer.durationInStore = Period{.time = std::chrono::hours(hours + 1) + 30min};
    }
    LogCapture log;
    // One feature that throws must not cost the others their reminders: the expected list is
    // complete and its numbers run from 1 to 8 without a gap.
    phone.world.part<MenuEntries>().reminders.push_back(
        {.name = "what fails", .rank = 2, .list = []() -> std::vector<MenuEntries::Reminder> {
             throw std::runtime_error("no league");
         }});

    // The league ends in 20 hours and is told after 120 minutes, 18 hours ahead. The three calls
    // to come back lie 3, 6 and 9 days away.
    const std::vector<std::string> expected{"1 FREE_PACK_AVAILABLE in 30 min",  "2 MB_AVAILABLE in 120 min",
                                            "3 PIN_CHEST_AVAILABLE in 180 min", "4 COME_BACK in 4320 min",
                                            "5 COME_BACK in 8640 min",          "6 COME_BACK in 12960 min",
                                            "7 LEAGUE_ENDING_SOON in 120 min",  "8 CONTEXTUAL_OFFER in 150 min"};
    EXPECT_EQ(listOf(phone), std::vector<std::string>());
    // The second round must give the same list with the same numbers, so nothing of the first may
    // remain.
    for (int visit = 0; visit < 2; ++visit) {
        phone.world.pause(true);
        EXPECT_EQ(listOf(phone), expected);
        phone.world.pause(false);
        EXPECT_EQ(listOf(phone), std::vector<std::string>());
    }
}

// Minimised for two weeks, the window's loop looks at the clock now and then; no frame is stepped meanwhile.
TEST(Reminders, EachIsToldAtItsTimeUntilThePlayerIsBack) {
    Phone phone;
    // The cast throws if the phone runs on another clock, since this test cannot do without one
    // that it moves itself.
    auto& clock = dynamic_cast<ManualClock&>(*phone.world.settings().clock);
    auto& reminders = phone.world.part<Reminders>();
    phone.world.pause(true);
    const auto written = reminders.all();
    // With an empty list the loop below would check nothing and still pass.
    ASSERT_GE(written.size(), 3u);
    std::size_t told = 0;
    constexpr int lookEvery = 30;  // seconds
    for (int waited = 0; waited < 14 * 24 * 3600; waited += lookEvery) {
        clock.advance(lookEvery);
        for (auto& each : reminders.takeDue()) {
            ++told;
            EXPECT_FALSE(each.text.empty());
            EXPECT_LE(each.when, clock.utc()) << each.type;
            // A reminder older than one step should have been taken at the look before. So each
            // must lie within the last 30 seconds, and the look at the exact time counts.
            EXPECT_GT(each.when, clock.utc() - std::chrono::seconds(lookEvery)) << each.type << " is late";
        }
    }
    EXPECT_EQ(told, written.size()) << "each once";
    // Leaves once more so that new reminders are written, then returns. Two weeks later none of
    // them may be due.
    phone.world.pause(false);
    phone.world.pause(true);
    EXPECT_FALSE(reminders.all().empty());
    phone.world.pause(false);
    clock.advance(14 * 24 * 3600);
    EXPECT_TRUE(reminders.takeDue().empty()) << "who plays is not reminded";
}

TEST(Reminders, ThoseThatAreDueAreTakenOnce) {
    auto clock = std::make_shared<ManualClock>();
    World world({.clock = clock});
    auto& reminders = world.part<Reminders>();
    // Those at -1 and 0 minutes are not in the future when added and are never told. After 20
    // minutes the ones at 20 and 10 are due, in the order they were added and not by time, and 30
    // stays.
    for (int minutes : {-1, 0, 20, 10, 30})
        reminders.add({.when = clock->utc() + std::chrono::minutes(minutes), .text = std::to_string(minutes)});
    clock->advance(20 * 60);
    std::string told;
    for (auto& each : reminders.takeDue()) told += each.text + " ";
    EXPECT_EQ(told, "20 10 ");
    EXPECT_TRUE(reminders.takeDue().empty());
    EXPECT_EQ(reminders.all().size(), 1u);
}

// The server keeps by which way messages reach the player.
TEST(Reminders, TheServerHearsWhereMessagesGo) {
    Phone phone;
    const auto times = [&phone] { return phone.server.timesApplied("RegisterForNotificationsCommand"); };
    // The start may have sent the command already, so only the difference counts.
    const int before = times();
    AppNotificationsManager::instance()->setNotificationToken("token-1");
    phone.rest(1);
    EXPECT_EQ(times(), before + 1);
}

// The choice is the account's: it holds on the next start, too.
TEST(Reminders, CanBeSwitchedOff) {
    Phone phone;
    // The list is filled only while the game is put aside, so this leaves and returns before it
    // answers.
    const auto wants = [&](std::string_view type) {
        phone.world.pause(true);
        const auto list = listOf(phone);
        phone.world.pause(false);
        return std::ranges::any_of(list, [&](auto& each) { return each.find(type) != each.npos; });
    };
    // Flips the switch, whichever way it stands, so a second call undoes the first.
    const auto turn = [&] {
        phone.tap("settings");
        for (int i = 0; i < 20 && !phone.canTap("remindToComeBack"); ++i) phone.drag("ScreenFrame", {0, -500});
        phone.rest(3);  // a finger on a list that moves only stops it
        phone.tap("remindToComeBack");
    };
    EXPECT_TRUE(wants("COME_BACK"));
    EXPECT_TRUE(wants("LEAGUE_ENDING_SOON"));
    turn();
    EXPECT_FALSE(wants("COME_BACK"));
    phone.killAndStart();
    EXPECT_FALSE(wants("COME_BACK"));
    // Only the one kind is switched off; the others must still be written.
    EXPECT_TRUE(wants("LEAGUE_ENDING_SOON"));
    turn();
    EXPECT_TRUE(wants("COME_BACK"));
}
