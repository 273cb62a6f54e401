/*
 * Checks what home tells the player and when, and how the bar, the badges and the ways between the
 * screens behave. Most tests about windows let a GuestFeature join, set its due and results, move
 * the player about and then compare the diary with the expected order. The others work on the
 * phone alone. Where the outcome depends on time, the seconds given to tap() and rest() are part
 * of what is tested.
 */
#include "GuestFeature.h"
#include "core/services/ServiceLocator.h"
#include "engine/files/Preferences.h"
#include "engine/tween/MotionSetting.h"
#include "features/equipment/ClubWindows.h"
#include "features/h2h/MatchScreens.h"
#include "features/progression/FtueServiceApi.h"
#include "features/progression/GolfFTUEManager.h"
#include "features/store/MysteryBoxUserData.h"
#include "features/store/StoreWindows.h"
#include "features/store/server/Rewards.h"
#include "menu/HudController.h"
#include "menu/MainMenuToasterController.h"
#include "server/GameServer.h"
#include "ui/views/FlowManager.h"
#include "ui/widgets/BadgeController.h"
#include "ui/widgets/OwnCurrency.h"

using namespace Game;

namespace {

// Reads a window and closes it, until none comes any more.
void readAll(Phone& phone) {
    // Three seconds in a row without a window end the loop. A window sets quiet to -1, which the
    // loop's step makes 0, so the count starts again after each one.
    for (int quiet = 0; quiet < 3; ++quiet) {
        if (phone.canTap("closeButton")) phone.tap("closeButton"), quiet = -1;
        phone.rest(1);
    }
}

void goAwayAndComeHome(Phone& phone) {
    phone.tap("bag", 2);
    phone.tap("home", 2);
}

bool isBarThere(Phone& phone) {
    auto* bar = phone.world.find<HudController>();
    return bar && bar->isShowing && phone.canTap("home");
}

}

// A feature that nobody knows fills each place, and all that it has to tell comes in its order, once.
TEST(Home, OnTheHundredthDayTellsOneThingAfterTheOther) {
    Phone phone;
    GuestFeature guest(phone);
    // Nothing of the guest may be there before it joins, or the checks below would prove nothing.
    for (const char* name : {"Button", "Larkmoor Dawn Open"}) EXPECT_FALSE(phone.canTap(name)) << name;
    // Given in another order than the one expected below, so the order in the diary must come from
    // the menu and not from this list.
    guest.due = {"challenge", "offer", "message"};
    guest.results = {"tournament 1", "tournament 2", "unlock"};
    guest.joins();
    EXPECT_TRUE(phone.findsText("News")) << phone.whatIsThere();
    readAll(phone);
    EXPECT_EQ(guest.seen(), "tournament 1, tournament 2, unlock, challenge, ") << "they are here to play";
    // The guest never takes a result off its list by itself, so without this each visit would tell
    // all three again.
    guest.results.clear();
    // Message and offer share one moment, and a visit tells one of them; that is why it takes two
    // visits.
    for (int visit = 0; visit < 2; ++visit) goAwayAndComeHome(phone), readAll(phone);
    EXPECT_EQ(guest.seen(), "tournament 1, tournament 2, unlock, challenge, message, offer, ");
    phone.rest(20);
    EXPECT_FALSE(phone.canTap("closeButton")) << "what is over does not come again by itself";
    EXPECT_TRUE(phone.findsText("Spring season"));
    EXPECT_TRUE(phone.findsText("The server rests at noon."));
    EXPECT_TRUE(phone.canTap("Button")) << phone.whatIsThere();

    EXPECT_TRUE(phone.runUntil([&] { return phone.findsText("Larkmoor Dawn Open"); }, 120)) << "each has its turn";
    phone.rest(1);
    phone.tap("toasterButton");
    EXPECT_EQ(guest.diary.back(), "banner");
    phone.tap("friends", 2);
    EXPECT_TRUE(phone.shows("Guest/House")) << phone.whatIsThere();
    EXPECT_TRUE(isBarThere(phone));
    phone.tap("home", 2);
    readAll(phone);
    phone.tap("playButton");
    EXPECT_TRUE(phone.findsText("Something else to play"));

    // The guest does not join again after this start, so nothing may be left of its entries.
    phone.startAnew();  // without its line
    EXPECT_FALSE(phone.canTap("Button"));
    EXPECT_FALSE(phone.findsText("Spring season"));
}

// It can be read first. With less motion it ends in an ellipsis.
TEST(Home, ALongTitleRunsThroughItsStrip) {
    Phone phone;
    World::Scope inHand(phone.world);
    const std::string title = "The longest night of golf at Heron Lake and in Whisper Vale";
    const auto banners = [&] {
        return std::vector<MenuEntries::Banner>{{.id = "night", .title = title}, {.id = "day", .title = "Day"}};
    };
    // Sets everything up by itself, because a new start drops the entries. It first waits for the
    // title to have its turn, then says whether a running copy of it appears within five seconds.
    const auto runs = [&] {
        GolfFTUEManager::instance()->debugMarkAllStepsComplete();
        phone.world.part<MenuEntries>().banners = {{"a long one", banners}};
        EXPECT_TRUE(phone.runUntil([&] { return phone.textOf("titleLabel") == title; }, 60)) << phone.whatIsThere();
        return phone.runUntil([&] { return !phone.textOf("longTitle").empty(); }, 5);
    };
    EXPECT_TRUE(runs());
    phone.rest(10.5);  // longer than the turn of a short one
    EXPECT_FALSE(phone.textOf("longTitle").empty()) << "it has gone before its end was there";
    phone.world.part<MotionSetting>().setReduced(true);
    phone.startAnew();
    EXPECT_FALSE(runs());
}

// Nobody answers while a screen opens that hides the bar. Home comes back with all of it.
TEST(Home, HasItsBarWhenAScreenDidNotOpen) {
    Phone phone;
    phone.link->weather().isHanging = true;
    phone.tap("replaysButton", 12);
    phone.link->weather().isHanging = false;
    // The failed opening may leave windows behind. Up to three are closed with Back, and the loop
    // stops as soon as the bar is there, so that Back does not go further than needed.
    for (int windows = 0; windows < 3 && !isBarThere(phone); ++windows) phone.press(Key::Back), phone.rest(2);
    EXPECT_TRUE(isBarThere(phone)) << phone.whatIsThere();
    EXPECT_TRUE(phone.canTap("coins")) << phone.whatIsThere();
}

// What the player looks at when it arrives does not matter: it is told once home is free.
TEST(Home, TellsAResultThatComesWhileThePlayerIsThere) {
    Phone phone;
    GuestFeature guest(phone);
    guest.joins();
    readAll(phone);
    // The result is listed before the grant is added, so it is already there when the server's
    // change reaches the game. The grant itself holds an empty reward.
    auto arrives = [&](const std::string& what) {
        guest.results.push_back(what);
        phone.asServer([](ServerCall& call) { addGrant(call, std::make_shared<MysteryBoxRewardGrant>(), Reward()); });
    };
    arrives("tournament 1");
    EXPECT_TRUE(phone.findsText("News")) << phone.whatIsThere();
    arrives("tournament 2");
    readAll(phone);
    phone.tap("settings");
    arrives("unlock");
    phone.press(Key::Back);
    readAll(phone);
    EXPECT_EQ(guest.seen(), "tournament 1, tournament 2, unlock, ");
}

TEST(Home, AWindowDoesNotFollowThePlayerAndComesAgain) {
    Phone phone;
    GuestFeature guest(phone);
    guest.joins();
    phone.tap("bag", 2);
    guest.due = {"message", "offer"};
    // No waiting after the tap: the window has to be caught while it is open, before anybody
    // closes it.
    phone.tap("home", 0);
    ASSERT_TRUE(phone.runUntil([&] { return phone.findsText("News"); }));
    World::Scope inHand(phone.world);
    FlowManager::instance()->loadFrontEndScreen(bagInventoryScreen);  // a link from outside
    phone.rest(3);
    // The window went away with the screen, and the player did not close it. It must not be in the
    // diary, so the message is still due on the next visit.
    EXPECT_FALSE(phone.findsText("News")) << phone.whatIsThere();
    EXPECT_EQ(guest.seen(), "");
    phone.tap("home", 2);
    readAll(phone);
    EXPECT_EQ(guest.seen(), "message, ");
    goAwayAndComeHome(phone);
    readAll(phone);
    EXPECT_EQ(guest.seen(), "message, offer, ");

    guest.due = {"message", "offer"}, guest.windowsFail = true;
    goAwayAndComeHome(phone);
    EXPECT_TRUE(phone.canTap("playButton")) << "what cannot be opened counts as closed";
}

// A feature that doesn't answer keeps nobody waiting, and joins when it does.
TEST(Home, GoesOnWithoutAnAnswer) {
    Phone phone;
    GuestFeature guest(phone);
    guest.joins();
    // Nobody ever resolves this promise. It is put before all other arrivals, so whatever follows
    // can only come if home stops waiting for it.
    Promise<> answer;
    phone.world.part<MenuEntries>().arrivals.insert(
        phone.world.part<MenuEntries>().arrivals.begin(),
        {MenuEntries::Moment::BagGrants, "a silent server", [answer](UIView&) { return answer; }});
    guest.due = {"message"};
    phone.tap("bag", 2);
    phone.tap("home", 1);
    EXPECT_TRUE(phone.canTap("playButton"));
    EXPECT_FALSE(phone.findsText("News"));
    // After one second home can be used but still waits for the silent entry; within the next
    // three and a half it must have given up and shown the message.
    phone.rest(3.5);
    EXPECT_TRUE(phone.findsText("News"));
}

TEST(MenuBar, FollowsTheScreensAndSettlesEachSlide) {
    Phone phone;
    auto& bar = *phone.world.find<HudController>();
    World::Scope inHand(phone.world);
    EXPECT_TRUE(isBarThere(phone));
    const ViewPromise gone("gone"), back("back");
    bar.hide(gone, false);
    // Two frames let the bar start to slide out, so that show() meets a slide on its way and not
    // one that is over.
    phone.frame(), phone.frame();
    bar.show(back, false);
    phone.rest(0.1);
    // The stopped slide does not settle at once: 0.1 seconds later both promises are still open,
    // and 0.2 seconds after that both must be resolved.
    EXPECT_TRUE(gone.isPending() && back.isPending());
    phone.rest(0.2);
    EXPECT_TRUE(gone.isResolved() && back.isResolved()) << "a slide that was stopped keeps nobody waiting";
    EXPECT_EQ(bar.displayState(), HudController::HudDisplayState::FULLY_SHOWN);

    const struct {
        const char *tap, *screen;
        bool hasBar, hasPlayer;
    } ways[] = {{"bag", bagInventoryScreen, true, false},
                {"home", mainMenuScreen, true, true},
                {"playButton", modeSelectScreen, false, false},
                {"backButton", mainMenuScreen, true, true},
                {"store", storeScreen, true, true},
                {"backButton", mainMenuScreen, true, true}};
    // Each row starts on the screen where the one before it has ended, so rows cannot be moved or
    // left out alone.
    for (auto& way : ways) {
        SCOPED_TRACE(std::string(way.tap) + " to " + way.screen);
        phone.tap(way.tap, 2);
        EXPECT_TRUE(phone.shows(way.screen)) << phone.whatIsThere();
        EXPECT_EQ(bar.isShowing, way.hasBar);
        const auto names = phone.world.findAll<Label>();
        // A hidden label may still be found in the world, so it counts only if it and all above it
        // are active.
        EXPECT_EQ(
            std::ranges::any_of(
                names, [](auto* label) { return label->name() == "nameLabel" && label->node().isActiveInTree(); }),
            way.hasPlayer);
    }
}

// The ball stands beside the wallet.
TEST(MenuBar, ManyCoinsLeaveTheBallInSight) {
    Phone phone;
    for (const auto& [coins, told] : {std::pair{128'450, "128K"}, {1'234'567, "1.23M"}}) {
        // Changed on the server and then read by a new start. The amounts are cut and not rounded
        // up: 1,234,567 becomes 1.23M.
        auto& owned = *phone.onServer().change<User>().globalProgress;
        owned.virtualCoins = coins, owned.premium = 1250;
        phone.startAnew();
        EXPECT_EQ(phone.textOf("coins"), told);
        const Node& bar = phone.world.find<HudController>()->node();
        const auto *wallet = Element::of(bar.findBelow<OwnCurrency>()->node()),
                   *ball = Element::of(*bar.child("area/player/ballInPlay/ball"));
        // The wallet's left edge may touch the ball's right edge but not lie over it.
        EXPECT_GE(wallet->worldRect().min.x, ball->worldRect().max.x) << told;
    }
}

// Also after a new start; what the device has kept badly counts as never seen.
TEST(Badges, TellWhatIsNewUntilThePlayerHasBeenThere) {
    Phone phone;
    // Looks for the badge that hangs below the tab of this name. Without such a badge the answer
    // is false, which is why each place is first expected to be new.
    auto isNew = [&](const std::string& place) {
        for (auto* badge : phone.world.findAll<BadgeController>(true))
            if (auto* tab = badge->node().findAbove<MenuTab>(); tab && tab->name() == place)
                return badge->node().isActive();
        return false;
    };
    for (const char* place : {"store", "bag"}) {
        SCOPED_TRACE(place);
        EXPECT_TRUE(isNew(place));
        phone.tap(place, 2);
        if (place == std::string("bag")) phone.tapText("game", "pins");  // which are as new
        phone.press(Key::Back);
        EXPECT_FALSE(isNew(place));
    }
    phone.killAndStart();
    EXPECT_FALSE(isNew("store") || isNew("bag"));
    // A list that breaks off in the middle and cannot be read as JSON.
    phone.world.part<Preferences>().set("StoreBadge." + phone.user()->id, "[1, {");
    phone.startAnew();
    EXPECT_TRUE(isNew("store"));
}

// From a match back through the tours, the way leads over the mode selection.
TEST(ModeSelection, LeadsToAMatchInThreeTapsAndBackAgain) {
    Phone phone;
    phone.play("headToHeadButton");
    EXPECT_TRUE(phone.shows(tourSelectionScreen));
    phone.press(Key::Back);
    EXPECT_TRUE(phone.shows(modeSelectScreen)) << phone.whatIsThere();
    phone.press(Key::Back);
    EXPECT_TRUE(phone.shows(mainMenuScreen)) << phone.whatIsThere();
    {
        World::Scope inHand(phone.world);
        // The link jumps from home past the mode selection, yet Back must lead there, just as it
        // did when the player came by tapping.
        FlowManager::instance()->loadHyperlink("h2h");  // as news do
    }
    EXPECT_TRUE(phone.shows(tourSelectionScreen)) << phone.whatIsThere();
    phone.press(Key::Back);
    EXPECT_TRUE(phone.shows(modeSelectScreen)) << phone.whatIsThere();
}
