#include "ClubOnPhones.h"
#include "core/text/Translation.h"
#include "features/clubs/ClubOverviewList.h"
#include "features/clubs/season/ClubLeaderboards.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"

using namespace Game;

// In the play-offs, a player who changes to the finals while the table is on its way sees the finals alone. A board
// that can't be had is empty, and nothing is locked.
TEST(ClubLeaderboards, ShowWhatWasAskedForLast) {
    Phone ada;
    joinBestClub(ada);
    goToClub(ada);
    ada.tapText("guilds", "tab-seasons");
    ada.tapText("guilds", "season-open");
    ada.tap("continueButton", 2);  // the play-offs have begun
    auto rows = [&] {
        std::size_t most = 0;
        for (auto* list : ada.world.findAll<ClubOverviewList>())
            if (list->node().isActiveInTree()) most = std::max(most, list->rows().size());
        return most;
    };
    EXPECT_EQ(rows(), 9u) << "eight clubs and the line: " << ada.whatIsThere();
    ada.tapText("guilds", "season-stage-finals");
    EXPECT_EQ(rows(), 0u);
    ada.link->weather().delay = 1s;
    auto text = [&](const char* key) {
        World::Scope inHand(ada.world);
        return translate("guilds", key);
    };
    ada.tap(text("season-stage-playoffs"), 0.1);
    ada.tap(text("season-stage-finals"), 4);
    EXPECT_EQ(rows(), 0u);
    EXPECT_TRUE(ada.shows("guilds", "season-finals-not-started")) << ada.whatIsThere();
    ada.link->weather() = {};

    ada.way.said = "\"topEntries\":", ada.way.heard = R"("exception":{"errorCode":"BUSY"},"topEntries":)";
    {
        World::Scope inHand(ada.world);
        loadWindow(clubLeadersModal).ifPossible();
    }
    ada.rest(2);
    EXPECT_EQ(rows(), 0u);
    World::Scope inHand(ada.world);
    EXPECT_FALSE(InputLockManager::instance()->isLocked());
    ada.way.said.clear();
    ada.tapText("guilds", "leaders-title-weekly");
    EXPECT_GT(rows(), 5u) << "the other tab: " << ada.whatIsThere();
}
