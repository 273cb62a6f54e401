#include "Phone.h"
#include "assets/BlueprintPaths.h"
#include "engine/interface/Label.h"
#include "ui/views/TabPages.h"
#include "ui/views/ViewExample.h"

using namespace Game;

namespace {

int textsOn(const UIView& page) {
    return int(std::ranges::count_if(page.node().findAllBelow<Label>(), [](auto* label) { return !label->isEmpty(); }));
}

}

// Whatever a page hears of ends when the player leaves it, and begins again: else it would be empty from then on.
TEST(TabPages, ShowAsMuchWhenThePlayerComesBack) {
    Phone phone;
    World::Scope inHand(phone.world);
    for (const char* path : {BlueprintPaths::MissionsScreen, BlueprintPaths::FriendsScreen,
                             BlueprintPaths::LeagueLeaderboardsModal, BlueprintPaths::BagInventoryScreen}) {
        SCOPED_TRACE(path);
        const ViewPromise opened = ViewExample::open(path);
        ASSERT_TRUE(phone.runUntil([&] { return opened.isResolved(); }, 10));
        phone.rest(2);
        const Ref<UIView> screen = opened.value();
        TabPages* pages = screen->node().findBelow<TabPages>();
        ASSERT_TRUE(pages);
        std::map<std::size_t, int> atFirst;
        for (int turn = 0; turn < 3; ++turn)
            for (std::size_t i = 0; i < pages->tabs->toggles().size(); ++i) {
                phone.tap(pages->tabs->toggles()[i]->node().findBelow<Label>()->text());
                ASSERT_TRUE(pages->getCurrentView());
                EXPECT_EQ(pages->tabs->selected(), int(i)) << phone.whatIsThere();
                const int texts = textsOn(*pages->getCurrentView());
                const int before = atFirst.try_emplace(i, texts).first->second;
                EXPECT_GT(texts, 0) << "tab " << i + 1;
                EXPECT_GE(2 * texts, before) << "tab " << i + 1 << " on turn " << turn + 1;
            }
        screen->layer->unloadAndHideView(screen.get(), false);
        phone.rest(1);
    }
}
