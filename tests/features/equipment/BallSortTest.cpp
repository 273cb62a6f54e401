/*
 * Sorts six made-up balls with the real sort control and compares the order of their ids for
 * several options, one of them in both directions. The table is turned into the two inputs of the
 * sort: what a ball is, and what the player has of it.
 */
#include "engine/blueprint/Blueprint.h"
#include "engine/interface/Canvas.h"
#include "features/equipment/balls/BallInventorySortController.h"
#include "net/LocalGame.h"

using namespace Game;

namespace {

struct OwnBall {
    const char* id;
    float power;
    int spin;
    std::optional<int> quantity;  // none: the player has never had it
    std::optional<int> lastUsed;
    int released;  // day
    RefillType refill = RefillType::refillable;
};
// `unknown` and `newer` differ only in id and day, and `old` and `last` share their power, so ties
// have to be decided too.
constexpr OwnBall ownBalls[] = {
    {"plain", 1, 10, 1, std::nullopt, 1, RefillType::unlimited},
    {"old", 1.03f, 40, 5, 2, 2},
    {"last", 1.03f, 20, 2, 1, 3},
    {"full", 1.01f, 40, 30, std::nullopt, 4},
    {"unknown", 1.05f, 20, std::nullopt, std::nullopt, 6},
    {"newer", 1.05f, 20, std::nullopt, std::nullopt, 7},
};

}

TEST(BallSort, EachOptionHasItsOrder) {
    LocalGame game;
    Node& root = Node::create("Canvas");
    root.add<Canvas>();
    auto& sort =
        *Blueprint::load(root.world(), "Components/BallSort")->instantiate(&root).get<BallInventorySortController>();
    sort.setup();
    Balls balls;
    Inventory inventory;
    for (const OwnBall& each : ownBalls) {
        auto& ball = *balls.emplace_back(std::make_shared<BallProgressionItem>());
        ball.ballId = each.id, ball.powerMult = each.power, ball.bounceSideSpin = each.spin;
        ball.refillType = each.refill;
        ball.dateReleased = Instant::min() + Duration(std::chrono::hours(24 * each.released));
        // A ball the player has never had gets no entry at all, which is different from an entry
        // with quantity 0.
        if (each.quantity)
            inventory.balls[each.id] = std::make_shared<InventoryBall>(
                InventoryBall{.ballId = each.id, .quantity = *each.quantity, .lastUsedIndex = each.lastUsed});
    }
    auto order = [&](const Balls& list) {
        std::string ids;
        for (auto& ball : sort.getSortedBalls(list, inventory)) ids += ball->ballId + " ";
        return ids;
    };
    // Option 0 by example: `last` with index 1 comes before `old` with 2, then the unlimited
    // `plain` before the 30 of `full`, then day 7 before day 6. Turned round, it is the exact
    // reverse.
    struct {
        int option;
        bool ascending;
        const char* ids;
    } expected[] = {
        {0, true, "last old plain full newer unknown "},  // played last, then the largest number, then the newest
        {0, false, "unknown newer full plain old last "}, {1, true, "newer unknown full last old plain "},
        {2, true, "unknown newer old last full plain "},  // power; equal ones keep their places
        {4, true, "full old last unknown newer plain "},  // spin
        {9, true, "plain old last full unknown newer "},  // no such option
    };
    for (auto& [option, ascending, ids] : expected) {
        // The direction comes first here and the option second, the other way round than in the
        // table.
        sort.handleBallSort(ascending, option);
        EXPECT_EQ(order(balls), ids) << option << (ascending ? "" : " turned round");
    }
}
