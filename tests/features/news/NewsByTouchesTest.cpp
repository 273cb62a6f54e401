/*
 * Plays through the news as a player would, by taps and the back key, and compares what the phone
 * shows with what the server has stored. The fixture starts on the player's second day with the
 * first steps done, since messages of the day need both before they come up at home. `openNews`
 * and `comeHome` move between the list and home, and arriving there is what brings up the messages
 * of the day. Later tests live through several days or starts to see what comes again and when.
 */
#include "../../Phone.h"
#include "OwnNews.h"
#include "PassTime.h"
#include "features/equipment/ClubWindows.h"
#include "features/news/WebPages.h"
#include "features/news/alerts/Alerts.h"
#include "features/news/inbox/NewsScreenController.h"
#include "features/news/inbox/NewsWindows.h"
#include "features/news/motd/MOTDModalController.h"
#include "features/news/motd/ShownMessages.h"
#include "features/news/server/Letters.h"
#include "features/progression/GolfFTUEManager.h"
#include "features/store/server/Rewards.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"

using namespace Game;

namespace {

// Somebody who has known the game since yesterday, with one message of each kind.
struct NewsByTouches : testing::Test {
    // Fixtures built on this one pass their own messages as JSON; the others get one of each kind.
    explicit NewsByTouches(const char* messages = oneOfEach) : content(messages) {}
    OwnNews content;
    // Declared after the content, so the server is there before the phone connects and goes only
    // after it.
    Phone ada{*content};

    void SetUp() override {
        nextDay();
        GolfFTUEManager::instance()->debugMarkAllStepsComplete();
        ada.rest();
    }
    // Moves the clock of the world and then lets three seconds run, so that the game can react to
    // the new day.
    void nextDay() {
        passTimeUntil(ada.world, ada.world.clock().utc() + std::chrono::days(1));
        ada.rest(3);
    }
    void openNews() {
        // The managers are reached through `instance()`, so the world of this phone has to be in
        // hand first. A failed check below ends only this method and not the test that called it.
        World::Scope inHand(ada.world);
        FlowManager::instance()->loadHyperlink("news");
        ASSERT_TRUE(ada.shows(newsScreen)) << ada.whatIsThere();
    }
    const User& onServer() { return ada.onServer().get<User>(); }
    // Reads the server's record and not the phone's. A message without a state counts as 0, so an
    // unknown id looks the same as one not yet seen.
    int timesSeen(const std::string& id) {
        const auto* state = onServer().messagingUserStates.get(id);
        return state ? (*state)->timesSeen : 0;
    }
    // From another screen, so that the player arrives.
    void comeHome(double thenRest = 2) {
        // With 0 for `thenRest`, the player can leave again before anything has had time to open.
        openNews();
        ada.press(Key::Back);
        ada.rest(thenRest);
    }
    std::string badge() { return ada.textOf("newsCount"); }  // what the button at home says that is new
    // True if no popup is open; the screen below does not matter.
    bool isAlone() {
        World::Scope inHand(ada.world);
        return !UIManager::instance()->getUILayer(LayerType::Popups)->getCurrentView();
    }
};

}

TEST_F(NewsByTouches, ReadFetchedAndDeletedIsSoAfterANewStart) {
    ada.asServer([](ServerCall& call) {
        writeLetter(call, {.header = "A letter", .description = "To you alone", .isPlainText = true});
    });
    // Three, as many as the story, the letter and the gift looked for in the list below.
    EXPECT_EQ(badge(), "3");
    openNews();
    for (const char* text : {"A story", "A letter", "A gift"}) EXPECT_TRUE(ada.findsText(text)) << text;
    ada.tap("A story");
    ASSERT_TRUE(ada.shows(newsModal)) << ada.whatIsThere();
    ada.press(Key::Back);
    // Opening and closing the story is enough for the server to count it.
    EXPECT_EQ(timesSeen("story-0"), 1);
    const auto coins = ada.user()->globalProgress->virtualCoins;
    ada.tap("A gift");
    ASSERT_TRUE(ada.shows(newsRewardModal)) << ada.whatIsThere();
    ada.tapText("common", "collect");
    EXPECT_EQ(ada.user()->globalProgress->virtualCoins, coins + 250);
    // The letter goes with the tap itself, without a button to delete it.
    ada.tap("A letter");
    EXPECT_FALSE(ada.findsText("A letter"));
    EXPECT_FALSE(ada.findsText("A gift"));

    // After the restart the phone has to rely on what the server kept. The story is still listed
    // but no longer new, so the badge is empty.
    ada.killAndStart();
    EXPECT_EQ(badge(), "");
    openNews();
    EXPECT_TRUE(ada.findsText("A story"));
    EXPECT_FALSE(ada.findsText("A letter") || ada.findsText("A gift"));
    EXPECT_EQ(ada.user()->globalProgress->virtualCoins, onServer().globalProgress->virtualCoins);
    EXPECT_EQ(ada.user()->messagingUserStates.size(), onServer().messagingUserStates.size());
}

// The one with the broken picture is left out, and was not seen.
TEST_F(NewsByTouches, TheBackKeyClosesTheMessageOfTheDayForGood) {
    comeHome();
    ASSERT_TRUE(ada.shows(motdModal)) << ada.whatIsThere();
    EXPECT_TRUE(ada.findsText("A tip"));
    EXPECT_FALSE(ada.findsText("A broken tip"));
    // An open window does not count yet; the message is recorded as seen when it closes.
    EXPECT_EQ(timesSeen("tip-0"), 0);
    ada.press(Key::Back);
    ada.rest();
    EXPECT_EQ(timesSeen("tip-0"), 1);
    EXPECT_EQ(timesSeen("broken-0"), 0);
    // Five seconds instead of two, so that a window that comes late would be noticed too.
    comeHome(5);
    EXPECT_TRUE(isAlone()) << ada.whatIsThere();
    EXPECT_TRUE(ada.canTap("playButton"));
}

TEST_F(NewsByTouches, WhoLeavesHomeIsNotFollowedAndHasSeenNothing) {
    // No rest after arriving, so the news are opened before the message of the day appears. The
    // five seconds there show that it does not follow the player, and nothing is counted.
    comeHome(0);
    openNews();
    ada.rest(5);
    EXPECT_TRUE(isAlone()) << ada.whatIsThere();
    EXPECT_EQ(timesSeen("tip-0"), 0);
    ada.press(Key::Back);
    EXPECT_TRUE(ada.shows(motdModal)) << "it comes again";
    // Following the link counts as seen, just as the back key does.
    ada.tapText("common", "button-continue");
    EXPECT_TRUE(ada.shows(bagInventoryScreen)) << "where its link leads";
    EXPECT_EQ(timesSeen("tip-0"), 1);
}

struct GiftOfADay : NewsByTouches {
    // The gift lasts one day, the very one that `SetUp` moves to. One more `nextDay` ends it.
    GiftOfADay()
        : NewsByTouches(R"({"gift": {"first": "2026-05-02T00:00:00Z", "length": "P1D", "entries": [{
              "type": "RewardMessageItem", "iconURL": "/images/news/nobody.png", "header": {"en": "A gift"},
              "body": {"en": "For you"}, "rewardId": "coins_small", "rewardType": "coins"}]}})") {}
};

TEST_F(GiftOfADay, SaysThatItIsOverWhereItsWindowIsStillOpen) {
    openNews();
    ada.tap("A gift");
    ASSERT_TRUE(ada.shows(newsRewardModal)) << ada.whatIsThere();
    const auto coins = ada.user()->globalProgress->virtualCoins;
    // The day passes while the window stays open, so the phone still offers a gift that the server
    // no longer gives. The button must lead to a message and not to coins.
    nextDay();
    ada.tapText("common", "collect");
    EXPECT_TRUE(ada.shows("news", "gift-over")) << ada.whatIsThere();
    EXPECT_EQ(ada.user()->globalProgress->virtualCoins, coins);
}

// One without a time cannot be shown; the other one can.
TEST_F(NewsByTouches, GiftsOfTheClubhouseAreFetched) {
    // This grant is added to the phone's copy of the user only, and no time is set in it.
    auto timeless = std::make_shared<AdminRewardGrant>();
    timeless->grantId = 70'000, timeless->reason = GrantReason::adminGrant;
    ada.user()->rewards->rewardsToClaim.push_back(timeless);
    ada.asServer([](ServerCall& call) {
        auto grant = std::make_shared<AdminRewardGrant>();
        grant->reason = GrantReason::adminGrant, grant->messageBody = "For your patience";
        Reward coins;
        coins.things.virtualCoins = 70;
        addGrant(call, grant, coins);
    });
    const auto before = ada.user()->globalProgress->virtualCoins;
    openNews();
    // Both grants have the same header, so the check for the message body shows which one was
    // opened.
    ada.tapText("news", "adminGrant-header");
    ASSERT_TRUE(ada.shows(newsRewardModal)) << ada.whatIsThere();
    EXPECT_TRUE(ada.findsText("For your patience"));
    ada.tapText("common", "collect");
    // The 70 coins of the grant that the server made, and nothing for the other one.
    EXPECT_EQ(ada.user()->globalProgress->virtualCoins, before + 70);
    EXPECT_FALSE(ada.shows("news", "adminGrant-header"));
}

TEST_F(NewsByTouches, AnAlertThatComesLaterJoinsHome) {
    // Waits at home without leaving it: the alert has to appear there by itself within ten
    // seconds.
    EXPECT_TRUE(ada.runUntil([&] { return ada.findsText("Tonight"); }, 10)) << ada.whatIsThere();
    ada.tap("alertButton");
    EXPECT_TRUE(ada.shows(qorMessageDetails)) << ada.whatIsThere();
    ada.tapText("common", "button-continue");
    EXPECT_TRUE(ada.shows(bagInventoryScreen)) << "where its link leads: " << ada.whatIsThere();
    EXPECT_TRUE(isAlone());
}

TEST_F(NewsByTouches, AnAlertStaysUntilItWasOpened) {
    comeHome();
    // The popup has to go first, as it lies over home and the button tapped below.
    ada.press(Key::Back);  // the message of the day
    ada.rest();
    EXPECT_TRUE(ada.runUntil([&] { return ada.findsText("Windy week"); }, 60)) << "on the strip, in its turn";
    ada.tap("alertButton");
    ASSERT_TRUE(ada.shows(qorMessageDetails)) << ada.whatIsThere();
    EXPECT_TRUE(ada.findsText("Tonight"));
    ada.press(Key::Back);
    // That the alert was opened is kept in the player's settings on the server, so it holds after
    // a restart as well.
    EXPECT_TRUE(onServer().clientSettings->alertsSeen.contains("alert-0"));
    ada.killAndStart();
    ada.rest(3);
    EXPECT_FALSE(ada.findsText("Tonight"));
}

// Screens that ask the network for something to show wait with `inTime`, for three seconds at most.
TEST_F(NewsByTouches, NobodyWaitsLongForAnAnswer) {
    World::Scope inHand(ada.world);
    const Promise<> never;
    // One promise is never settled and the other has already failed. `inTime` resolves in both
    // cases, the second at once, so a caller needs no path for errors.
    const auto wait = inTime(never, longestWait), failed = inTime(Promise<>::rejected(NonFatalException("gone")));
    EXPECT_TRUE(failed.isResolved());
    // The checks stand at 2.8 s and 3.3 s, on either side of the limit of three seconds.
    ada.rest(2.8);
    EXPECT_TRUE(wait.isPending());
    ada.rest(0.5);
    EXPECT_TRUE(wait.isResolved());
}

TEST_F(NewsByTouches, APageIsReadInTheGame) {
    openNews();
    World::Scope inHand(ada.world);
    loadWindow(webViewModal, {.rulesURL = "/pages/terms"});
    ASSERT_TRUE(ada.shows(webViewModal));
    EXPECT_TRUE(ada.findsText("What you own")) << ada.whatIsThere();
    // Either mark will do: a number or a bullet in front of an item.
    EXPECT_TRUE(ada.findsText("1.") || ada.findsText("\u2022"));
}

struct PagesOfTheDay : NewsByTouches {
    // Both messages may be shown at the same time and rest for 2880 minutes, or two days, after
    // they were seen. One is a picture and the other a web page.
    PagesOfTheDay()
        : NewsByTouches(R"({
            "tip": {"first": "1970-01-01T00:00:00Z", "length": "P100000D", "entries": [{
                "type": "MOTDMessageItem", "channels": ["Main Menu"], "cooldownInMin": 2880, "header": {"en": "A tip"},
                "imageURL": "/images/news/wind.png"}]},
            "page": {"first": "1970-01-02T00:00:00Z", "length": "P100000D", "entries": [{
                "type": "MOTDMessageItem", "channels": ["Main Menu"], "cooldownInMin": 2880, "header": {"en": "A page"},
                "webViewURL": "/pages/help", "disableSound": true, "link": "bag"}]}})") {}
};

TEST_F(PagesOfTheDay, TurnByThemselvesAndCountOnceTheyWereSeen) {
    comeHome();
    ASSERT_TRUE(ada.shows(motdModal)) << ada.whatIsThere();
    EXPECT_TRUE(ada.findsText("How do I swing?")) << "the web page is set in the game";
    // Closed before the pages turn, so only the page on show is counted and the tip stays due for
    // the next visit.
    ada.press(Key::Back);
    ada.rest();
    EXPECT_EQ(timesSeen("page-0"), 1);
    EXPECT_EQ(timesSeen("tip-0"), 0) << "its turn had not come";
    comeHome();
    ASSERT_TRUE(ada.shows(motdModal)) << "for the other one";
    ada.press(Key::Back);
    ada.rest();
    // Three days are 4320 minutes, more than the cooldown of 2880, so both messages are due again.
    nextDay();
    nextDay();
    nextDay();
    comeHome();
    ASSERT_TRUE(ada.shows(motdModal)) << "both are due again";
    // Six seconds without a touch are enough for the window to turn to the second page. Closing it
    // then counts both, which takes each from 1 to 2.
    ada.rest(6);
    ada.press(Key::Back);
    ada.rest();
    EXPECT_EQ(timesSeen("page-0"), 2);
    EXPECT_EQ(timesSeen("tip-0"), 2);
}

// What comes by itself at home, day after day, with the calendar that players have: one window each time that they
// come.
TEST(NewsOfTheFirstDays, IsOneWindowADayAndOffersComeLater) {
    Phone ada;
    World::Scope inHand(ada.world);
    GolfFTUEManager::instance()->debugMarkAllStepsComplete();
    // One visit: away to the news, back home, and then each window that opens is noted and closed
    // until none follows. The result holds the last part of each window's path with a space after
    // it, as in "MOTDModal ".
    auto visit = [&] {
        std::string windows;
        FlowManager::instance()->loadHyperlink("news");
        ada.rest();
        ada.press(Key::Back);
        for (ada.rest(3);; ada.rest(3)) {
            const auto* window = UIManager::instance()->getUILayer(LayerType::Popups)->getCurrentView();
            // The limit on the length ends the loop if windows kept coming, so the test would fail
            // and not hang.
            if (!window || windows.size() > 200) return windows;
            windows += window->path.substr(window->path.rfind('/') + 1) + " ";
            ada.press(Key::Back);
        }
    };
    std::set<std::string> kinds;
    for (int day = 0; day < 12; ++day) {
        SCOPED_TRACE("day " + std::to_string(day));
        // The declarations run from left to right, so `first` and `second` are in the order of the
        // visits. With the one inside `windows` there are three, and the fourth must find nothing
        // left.
        const std::string first = visit(), second = visit(), windows = first + second + visit();
        EXPECT_EQ(visit(), "") << "nothing comes twice";
        // Each name ends with a space, so counting spaces counts windows.
        for (const std::string& each : {first, second}) EXPECT_LE(std::ranges::count(each, ' '), 1) << each;
        if (day == 0) EXPECT_EQ(windows, "");
        // On days 1 to 6 the three visits together bring exactly one window, and no interstitial
        // yet. From day 7 on, the first visit has to bring something.
        if (day > 0 && day < 7) EXPECT_TRUE(windows == "MOTDModal " || windows == "LuckyShotMOTD ") << windows;
        if (day >= 7) EXPECT_FALSE(first.empty());
        kinds.insert(windows);
        passTimeUntil(ada.world, ada.world.clock().utc() + std::chrono::days(1));
        ada.rest(3);
    }
    // The order within the text matters: on at least one day the message of the day came first and
    // the offer on a later visit.
    EXPECT_TRUE(kinds.contains("MOTDModal Interstitial ")) << ::testing::PrintToString(kinds);
    EXPECT_TRUE(kinds.contains("LuckyShotMOTD ") || kinds.contains("LuckyShotMOTD Interstitial ") ||
                kinds.contains("Interstitial LuckyShotMOTD "))
        << ::testing::PrintToString(kinds);
}

// It has its own day again once everybody has read what the host has to say all month.
TEST(NewsOfTheFirstDays, ALongMessageLeavesRoomForTheLuckyShot) {
    // Current on all three days and without a cooldown of its own, yet it may take up only the
    // first of them.
    OwnNews content(R"({"may": {"first": "1970-01-01T00:00:00Z", "length": "P100000D", "entries": [{
        "type": "MOTDMessageItem", "channels": ["Main Menu"], "webViewURL": "/pages/wind"}]}})");
    Phone ada{*content};
    World::Scope inHand(ada.world);
    GolfFTUEManager::instance()->debugMarkAllStepsComplete();
    std::string windows;
    for (int day = 1; day < 4; ++day) {
        passTimeUntil(ada.world, ada.world.clock().utc() + std::chrono::days(1));
        ada.startAnew();
        ada.rest(8);
        const auto* window = UIManager::instance()->getUILayer(LayerType::Popups)->getCurrentView();
        // A day without a window is written as "- ", so it could not go unnoticed in the
        // comparison below.
        windows += window ? window->path.substr(window->path.rfind('/') + 1) + " " : "- ";
        ada.press(Key::Back);
        ada.rest(3);
    }
    EXPECT_EQ(windows, "MOTDModal LuckyShotMOTD LuckyShotMOTD ");
}

// A greeting stands between the start and home, and the phone closes it as a player would.
TEST(NewsAtTheStart, GreetsOnceAndThenHomeComes) {
    OwnNews content(R"({"greeting": {"first": "1970-01-01T00:00:00Z", "length": "P100000D", "entries": [{
        "type": "MOTDMessageItem", "channels": ["Boot Flow"], "cooldownInMin": 20160, "header": {"en": "A good year"},
        "imageURL": "/images/news/morning.png"}]}})");
    Phone ada{*content};
    GolfFTUEManager::instance()->debugMarkAllStepsComplete();
    ada.rest();
    // The cooldown of 20160 minutes is 14 days, and the two starts are only nine hours apart. The
    // count must therefore be 1 in both rounds.
    for (int start = 0; start < 2; ++start) {
        ada.killAndStart(9h);  // on the next day, the lucky shot has something to say
        EXPECT_TRUE(ada.shows(mainMenuScreen)) << ada.whatIsThere();
        EXPECT_TRUE(ada.canTap("playButton"));
        const auto* seen = ada.onServer().get<User>().messagingUserStates.get("greeting-0");
        // Checked before it is used, as there is no state if the greeting was never recorded.
        ASSERT_TRUE(seen);
        EXPECT_EQ((*seen)->timesSeen, 1);
    }
}
