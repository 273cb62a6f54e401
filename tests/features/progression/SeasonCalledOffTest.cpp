/*
 * Follows one player who buys the season pass with gems, then has the season called off under her
 * by a change to the server's events file. The price has to come back with one letter, and later
 * visits must not repeat either; the next season starts without a pass.
 */
#include "../../server/OwnEvents.h"
#include "MissionVisit.h"
#include "features/store/StoreServiceApi.h"

using namespace Game;

// By the host, in the file, while one player is in it and another one is away.
TEST(SeasonCalledOff, GivesBackWhatThePassHadCost) {
    const std::string file = "events/seasons.json";
    std::string text = *Folder("content").read(file);
    OwnEvents own("seasons.json", text);
    MissionVisit ada(seasonStart + 18h, {.server = &*own});
    const auto gems = [&] { return ada.user().globalProgress->premium; };
    const auto passOnSale = [&] { return getService<StoreServiceApi>().getItemDefn("store.rewardSeason.pass"); };
    const auto letters = [&] {
        const auto& all = ada.user().userMessageData;
        return all ? all->messages.size() : 0;
    };
    ada.asServer([](ServerCall& call) { call.player.change<User>().globalProgress->premium = 1'000; });
    const auto pass = passOnSale();
    ASSERT_TRUE(pass);
    ada.answer(getService<StoreServiceApi>().purchaseItem(*pass, CurrencyType::Premium, pass->costs[0].price));
    const std::string season = ada.season().seasonId;
    ASSERT_TRUE(ada.season().boughtSeasonPass);
    ASSERT_LT(gems(), 1'000);

    // The new key goes right before "first"; without that key, find would give npos and insert
    // would throw.
    text.insert(text.find("\"first\""), "\"calledOff\": [\"" + toText(seasonStart) + "\"], ");
    Folder((*own).settings().content).write(file, text);
    // Written content reaches players within a minute, so 65 seconds are enough.
    ada.run(65);
    EXPECT_EQ(gems(), 1'000);
    EXPECT_FALSE(ada.seasons().activeEntry);
    EXPECT_FALSE(passOnSale()) << "there is no season to buy it for";
    EXPECT_EQ(letters(), 1u);
    ada.comesBack(seasonStart + std::chrono::days(2));
    EXPECT_EQ(gems(), 1'000) << "once";
    EXPECT_EQ(letters(), 1u);
    ada.comesBack(seasonStart + std::chrono::days(28) + 1h);
    ASSERT_TRUE(ada.seasons().activeEntry);
    // The id was copied before the calling off, so it can still be compared here.
    EXPECT_NE(ada.season().seasonId, season);
    EXPECT_FALSE(ada.season().boughtSeasonPass);
    EXPECT_TRUE(passOnSale());
}
