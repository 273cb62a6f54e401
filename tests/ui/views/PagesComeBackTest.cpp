#include "PageTexts.h"
#include "Phone.h"
#include "engine/interface/Label.h"
#include "features/equipment/ClubWindows.h"
#include "features/leaderboards/league/LeagueLeaderboardsController.h"
#include "features/progression/missions/MissionsScreenController.h"
#include "features/social/FriendWindows.h"
#include "ui/views/TabPages.h"
#include "ui/views/ViewExample.h"

using namespace Game;

// Whatever a page hears of ends when the player leaves it, and begins again: else it would be empty from then on.
TEST(TabPages, ShowAsMuchWhenThePlayerComesBack) {
    Phone phone;
    World::Scope inHand(phone.world);
    for (const char* path : std::initializer_list<const char*>{missionsScreen, friendsScreen, leagueLeaderboardsModal,
                                                               bagInventoryScreen}) {
        SCOPED_TRACE(path);
        const ViewPromise opened = ViewExample::open(path);
        ASSERT_TRUE(phone.runUntil([&] { return opened.isResolved(); }, 10));
        phone.rest(2);
        const Ref<UIView> screen = opened.value();
        TabPages* pages = screen->node().findBelow<TabPages>();
        ASSERT_TRUE(pages);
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
