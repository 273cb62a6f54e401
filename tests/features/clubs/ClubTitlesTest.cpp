/*
 * Checks that a title's picture which can't be fetched leaves the earlier sprite in place, and
 * logs nothing as grave as an error.
 */
#include "../../Phone.h"
#include "engine/interface/Picture.h"
#include "engine/log/Log.h"
#include "features/clubs/season/ClubTitles.h"

using namespace Game;

TEST(ClubTitles, APictureThatCannotBeHadLeavesTheOldOne) {
    LogCapture log;
    Phone ada;
    World::Scope inHand(ada.world);
    Picture& picture = Node::create("title").add<Picture>();
    auto shows = [&](GuildSeasonTitle title) {
        showTitlePicture(picture, title);
        ada.rest(2);
        return picture.sprite();
    };
    const SpritePointer first = shows(GuildSeasonTitle::FIRST_H2H);
    ASSERT_TRUE(first);
    ada.link->weather().isDown = true;
    EXPECT_EQ(shows(GuildSeasonTitle::FIRST_BATTLE), first);
    ada.link->weather() = {};
    // The same title as during the outage: its failure must not be remembered, or the old sprite
    // would stay for good.
    const SpritePointer second = shows(GuildSeasonTitle::FIRST_BATTLE);
    EXPECT_TRUE(second && second != first) << "the next time it comes";
    for (auto& [level, line] : log.lines) EXPECT_LT(level, LogLevel::Error) << line;
}
