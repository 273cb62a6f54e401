/*
 * Checks when notices may appear, in what order, and where a toast lies. Two tests put a Kind into
 * the notices of MenuEntries: its counters tell what was shown or lost, and its promise decides
 * when a shown one has gone. The last test shows a real toast and measures its place and its time.
 */
#include "../features/h2h/EndedHole.h"
#include "../features/h2h/PhoneInMatch.h"
#include "engine/log/Log.h"
#include "features/h2h/results/MatchResults.h"
#include "menu/MenuEntries.h"
#include "ui/views/UIManager.h"

using namespace Game;

namespace {

// A kind of notice that only this test knows.
struct Kind {
    std::string name;
    int waiting = 0, shown = 0, lost = 0;
    Promise<> gone = Promise<>::resolved();  // what the next one gives back

    // The callbacks work on this Kind itself, so a test can change waiting or gone after the
    // notice was handed over. Showing or losing one takes it off waiting.
    MenuEntries::Notice notice(int rank, MenuEntries::Notice::WrongMoment wrongMoment) {
        return {.name = name,
                .rank = rank,
                .wrongMoment = wrongMoment,
                .isWaiting = [this] { return waiting > 0; },
                .showNext = [this] { return --waiting, ++shown, gone; },
                .loseNext = [this] { --waiting, ++lost; }};
    }
};

}

TEST(GameNotifications, WaitForAGoodMomentAndTakeTurns) {
    using enum MenuEntries::Notice::WrongMoment;
    LogCapture log;
    Phone phone;
    Kind missions{"missions"}, friends{"friends"};
    auto& notices = phone.world.part<MenuEntries>().notices;
    // Added against their rank: missions, with the lower number, gets its turn first although it
    // comes later in the list.
    notices.push_back(friends.notice(2, IsLost));
    notices.push_back(missions.notice(0, Waits));

    phone.tap("settings");
    missions.waiting = 2, friends.waiting = 1;
    phone.rest(5);
    // friends is not lost here although its wrong moment is IsLost, while missions waits as well.
    // At the end of the test it waits alone behind the same window, and then it is lost.
    EXPECT_EQ(missions.shown + friends.lost, 0) << "something is open";
    const Promise<> first;
    missions.gone = first;
    phone.tap("backButton", 3);
    EXPECT_EQ(missions.shown, 1) << "the second one waits until the first has gone";
    // showNext gives back gone as it is at that call. The first mission keeps its open promise,
    // and only the second gets this rejected one.
    missions.gone = Promise<>::rejected(std::runtime_error("cannot be shown"));
    // Copies of a promise share their state, so resolving this copy also ends the one the first
    // mission gave back.
    Promise<>(first).resolve();
    phone.rest(3);
    EXPECT_EQ(missions.shown, 2);
    EXPECT_EQ(friends.shown, 1) << "one that failed counts as gone";

    phone.tap("settings");
    friends.waiting = 1;
    phone.rest(2);
    EXPECT_EQ(friends.lost, 1) << "nobody wants to hear later that a friend was here";
}

// What comes next stands there for some seconds only, where a toast would lie.
TEST(GameNotifications, LeaveTheNewsOfATieAlone) {
    Phone ada, bob({.with = &ada});
    for (Phone* phone : {&ada, &bob}) phone->play("headToHeadButton");
    for (Phone* phone : {&ada, &bob}) phone->tap("playFlag", 0);
    // Two phones without a match would be equal as well, hence the check for empty.
    ASSERT_TRUE(ada.runUntil([&] { return !matchOf(ada).empty() && matchOf(ada) == matchOf(bob); }, 10));
    ada.rest(8);
    endHole(ada.server, ada.user()->id, 0);
    ASSERT_TRUE(ada.shows(holeResultsScreen)) << ada.whatIsThere();
    Kind missions{"missions"};
    // Replaces the whole list, so no other notice can take the turn.
    ada.world.part<MenuEntries>().notices = {missions.notice(0, MenuEntries::Notice::WrongMoment::Waits)};
    missions.waiting = 1;
    ada.rest(4);
    EXPECT_TRUE(ada.shows(holeResultsScreen));
    EXPECT_EQ(missions.shown, 0);
}

// Whatever there is to tell in passing, it stands alone, and neither wallet nor back button is under it.
TEST(GameNotifications, AToastLeavesTheHeadOfTheScreenFree) {
    Phone phone;
    const auto thanks = UIManager::instance()->showNotification(
        std::make_shared<NotificationLoadData>("Heron Lake", "Your friend Ken is online, and they have time.", 0, 3));
    phone.rest(1);
    const auto boxOf = [&](const char* name) {
        for (const Element* element : phone.world.findAll<Element>())
            if (element->node().name() == name) return element->worldRect();
        // A missing element is reported by name, and the default Rect lets the comparison go on.
        ADD_FAILURE() << name;
        return Rect();
    };
    // The ranges of y do not meet, so the two cannot overlap, however wide the toast is.
    EXPECT_LT(boxOf("toast").max.y, boxOf("coins").min.y);
    EXPECT_TRUE(phone.canTap("coins"));
    phone.rest(4);
    // Two words in the title and nine in the text: after 1 + 4 = 5 the toast still stands, after 8
    // it has gone.
    EXPECT_TRUE(thanks.isPending()) << "there are eleven words to read";
    phone.rest(3);
    EXPECT_TRUE(thanks.isResolved());
}
