/*
 * Writes reminders into the host's file and reads what the phone has planned to say once the game
 * is put aside. The plan depends on the moment of putting it aside, so tests do that anew after
 * each change and read the plan before they bring the game back. Time is counted in whole minutes
 * from the clock of the phone.
 */
#include "HostsFiles.h"
#include "engine/device/Device.h"
#include "models/GameNotification.h"

using namespace Game;

namespace {

struct HostsReminders : HostsFiles {
    // Gives one member of the JSON object, without braces around it; callers join several with
    // commas and add the braces.
    std::string at(const std::string& name, Duration later, const std::string& text) {
        return "\"" + name + "\": {\"first\": \"" + toText(server->now() + later) +
               R"(", "length": "PT3H", "entries": [{"text": {"en": ")" + text + "\"}}]}";
    }
    // What her device will say, in so many minutes.
    std::vector<std::pair<std::string, int>> planned() {
        std::vector<std::pair<std::string, int>> all;
        // Rounded to the nearest minute, so a few seconds spent by the test don't shift a result
        // by a whole one.
        for (auto& each : ada->world.part<Reminders>().all()) {
            const Duration left = each.when - ada->world.clock().utc();
            all.emplace_back(each.text, int(std::chrono::round<std::chrono::minutes>(left).count()));
        }
        std::ranges::sort(all, {}, &std::pair<std::string, int>::second);
        return all;
    }
    // Gives -1 for a text that isn't planned. If it is planned more than once, the earliest
    // counts, as the list is sorted by time.
    int minutesUntil(const std::string& text) {
        for (auto& [said, minutes] : planned())
            if (said == text) return minutes;
        return -1;
    }
};

}

TEST_F(HostsReminders, AreSaidApartAndBringPlayersBack) {
    write(reminders, "{" + at("cup", 5h, "The cup ends") + "," + at("stars", 5h, "The stars play") + "}");
    putAside(*ada, true);
    const int cup = minutesUntil("The cup ends"), stars = minutesUntil("The stars play");
    // Both begin in 300 minutes, and a little time has gone by since they were written.
    EXPECT_NEAR(std::min(cup, stars), 299, 1);
    EXPECT_GE(std::abs(cup - stars), 60) << "one of them waits";

    // The clock can only be moved by hand if it is a ManualClock; with any other the cast throws.
    auto& clock = dynamic_cast<ManualClock&>(*ada->world.settings().clock);
    // Goes to half a minute after the later one, because the minutes are rounded. For 299 and 359
    // that is 60 * 359 + 30 = 21570 seconds.
    clock.advance(60 * std::max(cup, stars) + 30);
    EXPECT_GE(ada->world.part<Reminders>().takeDue().size(), 2u);
    putAside(*ada, false);
    ada->rest(20);
    // Coming back may need a new sign-in, and without a user the id stays empty and the test ends
    // here.
    const std::string adas = ada->user() ? ada->user()->id : "";
    ASSERT_NE(adas, "") << ada->whatIsThere();
    EXPECT_GT(server->player(adas).get<UserNotificationData>().lastNotificationClicked, server->now() - 1min);
    putAside(*ada, true);
    // The entry is still in the file, but what has been said must not be planned again.
    EXPECT_EQ(minutesUntil("The cup ends"), -1) << "once";
    putAside(*ada, false);
}

TEST_F(HostsReminders, AreNotMoreInADayThanTheHostAllows) {
    std::string all;
    // The first comes after 3 hours and the last after 19.5, so all twelve would fall into the
    // first day if nothing held them back.
    for (int i = 0; i < 12; ++i)
        all += (i ? "," : "") + at("hour-" + std::to_string(i), 3h + i * 90min, "Hour " + std::to_string(i));
    write(reminders, "{" + all + "}");
    putAside(*ada, true);
    const auto list = planned();
    putAside(*ada, false);
    const auto ofFirstDay = std::ranges::count_if(list, [](auto& each) { return each.second < 24 * 60; });
    EXPECT_EQ(ofFirstDay, 6) << testing::PrintToString(list);
}

// What the device says later is in the language that the player has chosen since, and has what they switched on again.
TEST_F(HostsReminders, FollowTheSettings) {
    write(reminders, "{\"cup\": {\"first\": \"" + toText(server->now() + 5h) +
                         R"(", "length": "PT3H", "entries": [{"type": "COME_BACK",)"
                         R"( "text": {"en": "The cup ends", "de": "Der Pokal endet"}}]}})");
    // Puts the game aside for each question, so that the plan is made with the settings of that
    // moment.
    const auto hears = [this](const char* text) {
        putAside(*ada, true);
        const bool isPlanned = minutesUntil(text) > 0;
        putAside(*ada, false);
        return isPlanned;
    };
    // Scrolls the settings until the wanted line can be tapped, at most twenty times.
    const auto choose = [this](const char* name) {
        for (int i = 0; i < 20 && !ada->canTap(name); ++i) ada->drag("ScreenFrame", {0, -500});
        ada->rest(3);  // a finger on a list that moves only stops it
        ada->tap(name);
        ada->rest(2);
    };
    EXPECT_TRUE(hears("The cup ends"));
    ada->tap("settings");
    choose("remindToComeBack");
    EXPECT_FALSE(hears("The cup ends"));
    // The choice must outlast a new start. If it were forgotten, the next tap would switch the
    // reminder off instead of on, and the check after it would fail.
    ada->killAndStart();
    ada->tap("settings");
    choose("remindToComeBack");
    EXPECT_TRUE(hears("The cup ends"));
    choose("Deutsch");
    EXPECT_TRUE(hears("Der Pokal endet"));
    EXPECT_FALSE(hears("The cup ends"));
}
