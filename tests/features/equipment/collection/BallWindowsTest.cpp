/*
 * Drives the ball collection and the ball window on a simulated phone. Rewards, career figures and
 * money are changed on the server side, the phone is then tapped like a player would, and the
 * tests read labels, open windows and both copies of the user. Some changes are made while a
 * window is open, to see that it follows them.
 */
#include "Phone.h"
#include "core/services/ServiceLocator.h"
#include "engine/interface/Label.h"
#include "features/equipment/BallWindows.h"
#include "features/equipment/ClubWindows.h"
#include "features/equipment/InventoryServiceApi.h"
#include "features/progression/server/CareerPage.h"
#include "features/store/StoreWindows.h"
#include "features/store/server/Rewards.h"
#include "ui/views/FlowManager.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"

using namespace Game;

namespace {

struct BallWindows : testing::Test {
    Phone phone;

    void give(const std::string& ball, int count) {
        RewardedItem things;
        things.ballCardPacks = {{ball, count}};
        phone.asServer([&](ServerCall& call) { giveReward(call, things); });
    }
    // The entry stays in the inventory with a quantity of 0, which is what lets a used-up ball
    // still count as collected. The sideband carries the changed entry to the phone. The ball must
    // have been given before.
    void useUp(const std::string& ball) {
        phone.asServer([&](ServerCall& call) {
            auto& owned = call.player.change<User>().inventory->balls[ball];
            owned->quantity = 0;
            call.sideband().updatedInventoryBalls = {{owned}};
        });
    }
    // The balls in sight, row by row.
    std::string ballsShown() {
        std::vector<std::pair<Vec2, std::string>> names;
        for (Label* label : phone.world.findAll<Label>())
            if (label->node().name() == "ballNameText" && label->node().isActiveInTree()) {
                const Vec2 at = Element::of(label->node())->worldRect().center();
                // The pair is turned into row and column: the height is negated so that the top
                // row sorts first, and rounded so that tiny differences do not split a row.
                // Centres (10, 200.2) and (90, 199.9) both give row -200, and x then puts 10
                // before 90.
                names.emplace_back(Vec2(std::round(-at.y), at.x), label->text());
            }
        std::ranges::sort(
            names, [](auto& a, auto& b) { return std::pair(a.first.x, a.first.y) < std::pair(b.first.x, b.first.y); });
        std::string text;
        for (auto& [place, name] : names) text += (text.empty() ? "" : ", ") + name;
        return text;
    }
    void openBag() {
        phone.tap("bag");
        phone.tapText("inventory", "balls");
    }
    // Choosing the sort that is already in use turns its order round.
    void choose(const std::string& sort) {
        phone.tap("sortFilterDropdown");
        phone.tap(sort);
    }
};

}

TEST_F(BallWindows, TheCollectionSortsAndFiltersAndForgetsNothing) {
    give("night_train", 2), give("breeze", 1);
    // Range Ball, the basic one, gets 5 birdies, Night Train 3 and Breeze none, so sorting by
    // birdies has one clear order for the three owned balls.
    phone.asServer([](ServerCall& call) {
        auto& withBall = call.player.change<Career>().withBall;
        withBall["night_train"].birdies = 3, withBall["basic"].birdies = 5;
    });
    openBag();
    phone.tap("ballCollection");
    ASSERT_TRUE(phone.shows(ballCollectionScreen)) << phone.whatIsThere();
    // Two balls were given and the basic one is there from the start, which makes 3.
    EXPECT_EQ(phone.textOf("ballStatsText"), "3/9");
    EXPECT_TRUE(ballsShown().starts_with("Range Ball, Dewdrop, Marigold, Breeze, ")) << "the oldest first";

    choose("Birdie");
    EXPECT_TRUE(ballsShown().starts_with("Range Ball, Night Train, Breeze, ")) << ballsShown();
    phone.tap("ballOwnedFilterButton");
    EXPECT_EQ(ballsShown(), "Range Ball, Night Train, Breeze") << "in the same order";
    choose("Birdie");
    EXPECT_EQ(ballsShown(), "Breeze, Night Train, Range Ball") << "turned round";
    phone.tap("categoryButton");
    phone.tap("Power");
    EXPECT_EQ(ballsShown(), "Night Train");
    phone.press(Key::Back);
    EXPECT_TRUE(phone.shows(bagInventoryScreen));

    useUp("breeze");
    phone.tap("ballCollection");
    EXPECT_EQ(phone.textOf("ballStatsText"), "3/9") << "what was once collected stays collected";
    give("dewdrop", 5);
    EXPECT_EQ(phone.textOf("ballStatsText"), "4/9") << "the screen follows";
}

TEST_F(BallWindows, ABallIsChosenAndItsWindowSaysWhatThePlayerHas) {
    give("marigold", 2);
    auto open = [&](BallInfoLoadData data) {
        // The item is fetched anew at each opening, so the second window starts from what the
        // player has by then.
        data.ballProgressionItem = getService<InventoryServiceApi>().getBallProgressionItem("marigold");
        loadWindow(ballInfoModal, std::move(data));
        EXPECT_TRUE(phone.shows(ballInfoModal));
    };
    open({});
    EXPECT_EQ(phone.textOf("quantityLabel"), "2");
    give("marigold", 3);
    EXPECT_EQ(phone.textOf("quantityLabel"), "5") << "also what has come while it is open";
    phone.tap("selectButton");
    EXPECT_TRUE(phone.shows(mainMenuScreen));
    EXPECT_EQ(phone.user()->inventory->selectedBag().selectedBallId, "marigold");
    EXPECT_EQ(phone.onServer().get<User>().inventory->selectedBag().selectedBallId, "marigold");

    open({.forceChangeQuanity = 12, .isSpecialOffer = true});
    // The forced quantity takes the place of the 5 that the player owns.
    EXPECT_EQ(phone.textOf("quantityLabel"), "12");
    EXPECT_FALSE(phone.canTap("selectButton"));
    phone.press(Key::Back);
}

TEST_F(BallWindows, InARoundAPurchaseLeavesNothingToTapThatIsTooDear) {
    phone.asServer([](ServerCall& call) {
        auto& wallet = call.player.change<User>().globalProgress;
        wallet->premium = 10;
        // Without the sideband the phone would not hear of the new balance before the window
        // opens.
        call.sideband().globalProgress = wallet;
    });
    loadWindow(ballInfoModal,
               {.ballProgressionItem = getService<InventoryServiceApi>().getBallProgressionItem("marigold"),
                .disableOOCFlow = true});
    phone.tap("purchaseButton", 3);
    EXPECT_EQ(phone.textOf("quantityLabel"), "3");
    // More than 4 of the 10 must have been paid. The button may or may not still work after that,
    // but in neither case may the window for missing money appear.
    EXPECT_LT(phone.user()->globalProgress->premium, 6);
    if (phone.canTap("purchaseButton")) phone.tap("purchaseButton");
    EXPECT_FALSE(phone.shows(oocModal)) << "it leads into the store";
}

// However the screen ends before it was seen, the player hears of it, and touches come through again.
TEST_F(BallWindows, ACollectionThatDoesNotOpenLeavesNoLock) {
    openBag();
    // The answer is altered on its way: a number stands where the collection's object is expected,
    // and the object itself moves under the key x. The braces still match, so the text remains
    // valid JSON and the failure lies in the type of that one field.
    phone.way.said = "ballCollection\":{", phone.way.heard = "ballCollection\":7,\"x\":{";
    phone.tap("ballCollection", 3);
    EXPECT_FALSE(InputLockManager::instance()->isLocked());
    EXPECT_TRUE(phone.shows("common", "we-sorry.body")) << phone.whatIsThere();
    phone.tap("closeButton");
    EXPECT_TRUE(phone.canTap("home")) << phone.whatIsThere();
}
