/*
 * Types codes into the promo screen of a whole phone and checks the answer: an error that leaves
 * the code in its field, coins that go straight to the wallet, or a message followed by the reward
 * window. The first test depends on its order, since a code that was redeemed is refused later on.
 * The second reads codes out of the news and redeems them, week by week.
 */
#include <regex>

#include "../../Phone.h"
#include "PassTime.h"
#include "features/news/inbox/NewsScreenController.h"
#include "features/store/OpenMysteryRewards.h"
#include "features/store/PromoCodeServiceApi.h"
#include "models/User.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UILayer.h"
#include "ui/views/UIManager.h"
#include "ui/views/UIScreen.h"

using namespace Game;

TEST(PromoCodes, BringWhatTheyPromise) {
    Phone ada;
    ada.reachMenu();
    const auto open = [&ada] {
        (void)loadWindow(promoCodeScreen);
        EXPECT_TRUE(ada.shows(promoCodeScreen)) << ada.whatIsThere();
    };
    open();
    EXPECT_FALSE(ada.canTap("submitButton"));
    auto redeem = [&](const std::string& code) {
        ada.write("inputField", code);
        // The field drops spaces at the end: of "GoodMorning " 11 characters stay. A text of
        // spaces only would give npos + 1, which is 0, and so an empty string.
        EXPECT_EQ(ada.textOf("inputField"), code.substr(0, code.find_last_not_of(' ') + 1));
        ada.tap("submitButton");
    };
    auto isRefused = [&](const char* code, const char* key) {
        redeem(code);
        EXPECT_TRUE(ada.shows("common", key)) << code << ada.whatIsThere();
        ada.tapText("common", "ok");
        EXPECT_EQ(ada.textOf("inputField"), code) << "to be corrected";
    };
    isRefused("WONDERFUL", "promo-error-invalid-code-title");
    isRefused("SUMMER", "promo-error-expired-title");
    isRefused("BIGSCREEN", "promo-error-wrong-platform-title");

    const auto coins = ada.user()->globalProgress->virtualCoins;
    // Case does not matter: GOODMORNING is refused further down as the same code on cooldown.
    redeem("GoodMorning ");
    EXPECT_EQ(ada.user()->globalProgress->virtualCoins, coins + 250);
    EXPECT_FALSE(UIManager::instance()->getUILayer(LayerType::Popups)->getCurrentView()) << "coins fly to the wallet";
    open();
    isRefused("GOODMORNING", "promo-error-cooldown-title");

    const auto bags = ada.user()->inventory->clubs.size();
    ada.server.faults.heldCommands = {"RedeemPromoCodeCommand"};
    redeem("FIRSTLIGHT"), ada.rest(4);
    // The player stops waiting and submits again while the first request is still held. Both go
    // out on release, but only one reward window may follow.
    ada.tap("goOnButton"), ada.tap("submitButton");
    ada.server.faults.heldCommands.clear(), ada.server.releaseCommands();
    ada.rest();
    EXPECT_TRUE(ada.shows("common", "promo-code-first-light")) << "first its message";
    ada.tapText("common", "ok");
    EXPECT_TRUE(ada.shows(openMysteryRewardsModal));
    EXPECT_GT(ada.user()->inventory->clubs.size(), bags);
    dynamic_cast<UIScreen&>(*UIManager::instance()->getUILayer(LayerType::Popups)->getCurrentView()).dismiss();
    ada.rest();
    EXPECT_TRUE(ada.shows(promoCodeScreen)) << "it was sent twice, and comes once: " << ada.whatIsThere();
    isRefused("FIRSTDEW", "promo-error-cat-conflict-title");
}

// "You find codes in our news": in whichever week.
TEST(PromoCodes, StandInTheNewsAndWork) {
    constexpr int weeks = 5;  // then the same news come again
    static const std::regex capitals("[A-Z]{6,}");
    for (int week = 0; week < weeks; ++week) {
        SCOPED_TRACE(week);
        // A new player for each week, so that codes redeemed in an earlier round cannot get in the
        // way.
        Phone ada;
        passTimeUntil(ada.world, ada.world.clock().utc() + std::chrono::days(7 * week));
        ada.rest(3);
        FlowManager::instance()->loadHyperlink("news");
        ASSERT_TRUE(ada.shows(newsScreen)) << ada.whatIsThere();
        std::set<std::string> codes;
        for (std::size_t row = 0; row < ada.world.findAll<NewsRow>().size(); ++row) {
            ada.world.findAll<NewsRow>()[row]->handleRowPress();
            ada.rest();
            // Needs a name of its own, because the iterators below point into this string.
            const std::string text = ada.textOf("bodyField");
            codes.insert(std::sregex_token_iterator(text.begin(), text.end(), capitals), {});
            ada.press(Key::Back);
        }
        // Without this, news that hold no code would pass, as the loop below would have nothing to
        // try.
        EXPECT_FALSE(codes.empty());
        for (auto& code : codes) {
            ada.drag("NewsCard", {0, -900});
            ada.tap("promoCode");
            ada.write("inputField", code);
            ada.tap("submitButton");
            ada.tapText("common", "ok");
            EXPECT_TRUE(ada.shows(openMysteryRewardsModal)) << code << ada.whatIsThere();
        }
    }
}
