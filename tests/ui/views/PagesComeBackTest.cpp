/*
 * Opens each screen that has tabs on a simulated phone and goes through its pages as a player
 * would, by tapping the labels. The first test returns to every page and expects content each
 * time. The second lets the server hang while a screen or page loads, and expects the pages to
 * load properly once it answers again. Each screen is closed through its layer before the next one
 * opens.
 */
#include "PageTexts.h"
#include "Phone.h"
#include "engine/interface/Label.h"
#include "features/equipment/ClubWindows.h"
#include "features/leaderboards/league/LeagueLeaderboardsController.h"
#include "features/progression/Deeds.h"
#include "features/progression/missions/MissionsScreenController.h"
#include "features/social/FriendWindows.h"
#include "server/GameServer.h"
#include "ui/views/TabPages.h"
#include "ui/views/ViewExample.h"

using namespace Game;

static const std::initializer_list<const char*> screensWithTabs{missionsScreen, friendsScreen, leagueLeaderboardsModal,
                                                                bagInventoryScreen};

// Whatever a page hears of ends when the player leaves it, and begins again: else it would be empty from then on.
TEST(TabPages, ShowAsMuchWhenThePlayerComesBack) {
    Phone phone;
    World::Scope inHand(phone.world);
    for (const char* path : screensWithTabs) {
        SCOPED_TRACE(path);
        const ViewPromise opened = ViewExample::open(path);
        ASSERT_TRUE(phone.runUntil([&] { return opened.isResolved(); }, 10));
        phone.rest(2);
        const Ref<UIView> screen = opened.value();
        TabPages* pages = screen->node().findBelow<TabPages>();
        ASSERT_TRUE(pages);
        // Kept through all three turns, so that a page is looked at under the same tab name when
        // the player returns. The first turn opens the pages, the other two come back to them.
        PageTexts seen;
        for (int turn = 0; turn < 3; ++turn)
            for (std::size_t i = 0; i < pages->tabs->toggles().size(); ++i) {
                phone.tap(pages->tabs->toggles()[i]->node().findBelow<Label>()->text());
                ASSERT_TRUE(pages->getCurrentView());
                EXPECT_EQ(pages->tabs->selected(), int(i)) << phone.whatIsThere();
                const std::string tab = "tab " + std::to_string(i + 1);
                EXPECT_GT(seen.look(tab, *pages->getCurrentView()), 0) << tab;
            }
        screen->layer->unloadAndHideView(screen.get(), false);
        phone.rest(1);
    }
}

// The server is silent for so long that the first page, or another one, fails to load. Its answers come later.
TEST(TabPages, LoadAnewAfterASilence) {
    Phone phone;
    World::Scope inHand(phone.world);
    phone.asServer([](ServerCall& call) {  // the player has a league
        call.server.tell(call, MatchPlayed{.end = MatchPlayed::End::Won, .coins = 200});
    });
    // Asks for something while the link hangs and waits 11 seconds, long enough for the request to
    // be given up. The message is closed before the link recovers; then the late answers get 2
    // seconds to arrive. Tells whether there was a message.
    const auto waitInSilence = [&](const std::function<void()>& ask) {
        phone.link->weather().isHanging = true;
        ask();
        phone.rest(11);
        const std::string ok = "flagButton";  // of the message that it did not work
        const bool isTold = phone.canTap(ok);
        if (isTold) phone.tap(ok);
        phone.link->weather().isHanging = false;
        phone.rest(2);
        return isTold;
    };
    // Counts the screens whose first page failed to load. Without at least one, the branch with
    // "Try again" would never have run and the test would prove little.
    int missing = 0;
    for (const char* path : screensWithTabs) {
        SCOPED_TRACE(path);
        ViewPromise opened;
        waitInSilence([&] { opened = ViewExample::open(path); });
        // A screen that needs the server to open has no value yet, so it is opened once more with
        // the link working.
        if (!opened.isResolved()) {  // the screen itself asks the server
            opened = ViewExample::open(path);
            phone.rest(2);
        }
        ASSERT_TRUE(opened.isResolved());
        const Ref<UIView> screen = opened.value();
        TabPages* pages = screen->node().findBelow<TabPages>();
        const auto nameOf = [&](int tab) { return pages->tabs->toggles()[tab]->node().findBelow<Label>()->text(); };
        // Expects one page in sight: the children of the pages node stand in the order of the
        // tabs, so only the child with the tab's index may be active.
        const auto expectPage = [&](int tab) {
            SCOPED_TRACE("tab " + std::to_string(tab + 1));
            phone.tap(nameOf(tab));
            EXPECT_EQ(pages->tabs->selected(), tab);
            int place = 0;
            for (const Node* page : pages->node().children())
                EXPECT_EQ(page->isActive(), place++ == tab) << page->name();
            ASSERT_TRUE(pages->getCurrentView());
            EXPECT_TRUE(pages->getCurrentView()->doneShowing);
        };
        if (!pages->getCurrentView()) {
            ++missing;
            EXPECT_TRUE(waitInSilence([&] { phone.tap(nameOf(0), 0); })) << "the tab loads nothing";
            phone.tap("Try again");
            EXPECT_TRUE(pages->getCurrentView());
        }
        expectPage(0);
        const int last = int(pages->tabs->toggles().size()) - 1;
        // Goes down to tab 1, so that tab - 1 is always a valid index. With three tabs the visits
        // are 2, 1, 2 and then 1, 0, 1; from the second round on, the page asked for in silence
        // has been shown before.
        for (int tab = last; tab > 0; --tab) {
            waitInSilence([&] { phone.tap(nameOf(tab), 0); });
            for (int each : {tab, tab - 1, tab}) expectPage(each);
        }
        screen->layer->unloadAndHideView(screen.get(), false);
        phone.rest(1);
    }
    EXPECT_GT(missing, 0) << "no first page has failed";
}
