/*
 * Plays the life of won bags: they go into slots, one at a time is unlocked, and each is opened
 * after its wait or at once for gems. A Shopper sends requests through boxes() and gets promises;
 * run() gives the server time to answer and wait() lets the hours pass, after which values and
 * bags() are read. A refused request resolves to an empty list, or to a bag that is still locked,
 * so the checks look at values and not at failures. The free bag and the pins are tested the same
 * way.
 */
#include "Shopper.h"
#include "features/progression/Deeds.h"
#include "features/store/service/MysteryBoxCommands.h"
#include "server/GameDataPage.h"

using namespace Game;

TEST(MysteryBoxes, ThePriceFallsWithTheWait) {
    // The price is start * left / whole, rounded up and at least 1: 25 * 100 / 240 is 10.4 and
    // costs 11, 10 * 1 / 60 is 0.17 and costs 1. With nothing left it is still 1, and the last row
    // has a whole wait of 0, which must not spoil the division.
    const struct {
        float start;
        int whole, left, price;
    } cases[] = {{20, 180, 45, 5}, {25, 240, 100, 11}, {30, 180, 180, 30}, {30, 180, 120, 20},
                 {10, 60, 59, 10}, {10, 60, 1, 1},     {10, 60, 0, 1},     {99, 0, 0, 1}};
    for (auto& [start, whole, left, price] : cases) EXPECT_EQ(getSpeedUpCost(start, whole, left), price) << left;
}

TEST(MysteryBoxes, ABagIsWonUnlockedAndOpened) {
    Shopper ada;
    std::vector<BagOpened> opened;
    ada.server.hear<BagOpened>([&](ServerCall&, const BagOpened& bag) { opened.push_back(bag); });
    // The second number is the tier. Five bags are offered and the diamond one finds no slot, so
    // index 2 holds the gold bag of tier 2.
    EXPECT_EQ(ada.winBags({{BagType::silver, 1},
                           {BagType::bronze, 0},
                           {BagType::gold, 2},
                           {BagType::bronze, 1},
                           {BagType::diamond, 1}}),
              4)
        << "there are four slots";
    ASSERT_EQ(ada.bags().size(), 4u);
    EXPECT_TRUE(ada.bags()[2]->canAnimateHeaders);
    const auto third = ada.bags()[2];
    EXPECT_TRUE(third->locked && !third->canBeOpened() && !third->canBeSpeedUp());

    const auto unlocked = ada.boxes().unlockMysteryBox(ada.user(), third);
    ada.run(0.5);
    ASSERT_TRUE(unlocked.isResolved()) << ada.report();
    ASSERT_EQ(ada.bags().size(), 4u);
    for (int slot = 0; slot < 4; ++slot) EXPECT_EQ(ada.bags()[std::size_t(slot)]->slotIndex, slot);
    const auto waiting = ada.bags()[2];
    EXPECT_TRUE(waiting->canBeSpeedUp() && !waiting->locked);
    EXPECT_FALSE(ada.bags()[0]->canAnimateHeaders) << "another one waits";

    const auto second = ada.boxes().unlockMysteryBox(ada.user(), ada.bags()[0]);  // one wait at a time
    const auto early = ada.boxes().openMysteryBox(ada.user(), waiting);
    ada.run(0.5);
    EXPECT_TRUE(second.value()->locked && early.value().empty());
    EXPECT_EQ(ada.bags().size(), 4u);

    const Tally before = holdings(*ada.user());
    ada.wait(std::chrono::hours(8) - 2s);  // two seconds early, by now
    const auto clicked = ada.boxes().openMysteryBox(ada.user(), ada.bags()[2]);
    // Sent before the first click is answered, like a double tap. Both calls resolve, but only the
    // first brings a reward, so one bag does not pay twice.
    const auto again = ada.boxes().openMysteryBox(ada.user(), ada.bags()[2]);
    ada.run(0.5);
    ASSERT_TRUE(clicked.isResolved() && again.isResolved());
    ASSERT_EQ(clicked.value().size(), 1u);
    EXPECT_TRUE(again.value().empty());
    // The holdings must grow by exactly what the answer lists.
    Tally expected = before;
    addThings(expected, clicked.value()[0]);
    EXPECT_EQ(holdings(*ada.user()), expected);
    EXPECT_EQ(ada.bags().size(), 3u);
    ASSERT_EQ(opened.size(), 1u);
    EXPECT_TRUE(opened[0].type == BagType::gold && opened[0].tier == 2);

    EXPECT_EQ(ada.winBags({{BagType::platinum, 1}}), 1);
    EXPECT_EQ(ada.bags()[2]->bagType, BagType::platinum) << "in the slot that is free";
    EXPECT_THROW(ada.boxes().getUserEntry(*ada.user(), 4), std::out_of_range);
}

// "+30 %" of five cards is one more, or two: half of the time each. A prize may be claimed in another league.
TEST(MysteryBoxes, HoldWhatTheLeagueAddsAndWhatTheySay) {
    constexpr int lowest = 1, highest = 13, bags = 24;
    Shopper ada;
    ada.giveMoney(0, 100 * bags);
    const auto playIn = [](ServerCall& call, int division) {
        call.player.change<User>().leagueUserData->currentLeague->divisionId = division;
    };
    std::map<int, std::map<std::int64_t, int>> holding;  // by division: how many bags by their cards
    for (int division : {lowest, highest})
        for (int i = 0; i < bags; ++i) {
            // The prize is granted in one division and claimed in the lowest. The highest division
            // still gets its extra cards below, so the division at the time of the grant counts.
            ada.asServer([&](ServerCall& call) {
                playIn(call, division);
                Reward prize;
                prize.wonBags = {{BagType::bronze, 1}};
                const auto id = addGrant(call, std::make_shared<MysteryBoxRewardGrant>(), prize);
                playIn(call, lowest);
                claimGrants(call, {id});
            });
            ASSERT_EQ(ada.bags().size(), 1u);
            const int said = ada.bags()[0]->numClubCards, price = int(ada.boxes().getSpeedUpCost(*ada.bags()[0]).price);
            const auto opened = ada.boxes().speedUpMysteryBox(ada.user(), ada.bags()[0], price);
            ada.run(0.5);
            ASSERT_TRUE(opened.isResolved() && opened.value().size() == 1) << ada.report();
            std::int64_t cards = 0;
            for (auto& pack : opened.value()[0].clubCardPacks) cards += pack.count;
            EXPECT_EQ(cards, said);
            ++holding[division][cards];
        }
    EXPECT_EQ(holding[lowest], (std::map<std::int64_t, int>{{5, bags}}));
    EXPECT_EQ(holding[highest][6] + holding[highest][7], bags);
    // Of 24 bags about twelve should fall on each side. Only more than four are asked for, which
    // leaves chance some room.
    EXPECT_GT(holding[highest][6], bags / 6);
    EXPECT_GT(holding[highest][7], bags / 6);
}

TEST(MysteryBoxes, OpenAtOnceForWhatTheButtonSaid) {
    Shopper ada;
    ada.winBags({{BagType::bronze, 1}, {BagType::bronze, 1}, {BagType::bronze, 1}});
    auto gems = [&] { return ada.user()->globalProgress->premium; };
    const auto first = gems();
    const int price = int(ada.boxes().getSpeedUpCost(*ada.bags()[0]).price);
    EXPECT_EQ(price, 12) << "a new player's gems are enough";
    // An offer below the price buys nothing and takes no gems: the 12 for the next purchase are
    // the only ones missing afterwards.
    const auto cheated = ada.boxes().speedUpMysteryBox(ada.user(), ada.bags()[0], 0);
    ada.run(0.5);
    EXPECT_TRUE(cheated.isResolved() && cheated.value().empty());
    const auto opened = ada.boxes().speedUpMysteryBox(ada.user(), ada.bags()[0], price);
    ada.run(0.5);
    EXPECT_EQ(opened.value().size(), 1u);
    EXPECT_EQ(gems(), first - price);

    ada.boxes().unlockMysteryBox(ada.user(), ada.bags()[0]);
    ada.run(0.5);
    ada.wait(90min);
    const int half = int(ada.boxes().getSpeedUpCost(*ada.bags()[0]).price);
    EXPECT_EQ(half, 6);
    // The bag costs 6 by now, as 90 minutes of its wait are gone, but 12 are offered. The purchase
    // goes through and takes only 6: the offer is an upper limit, not the amount paid.
    const auto late = ada.boxes().speedUpMysteryBox(ada.user(), ada.bags()[0], price);  // the price of before
    ada.run(0.5);
    EXPECT_EQ(late.value().size(), 1u);
    EXPECT_EQ(gems(), first - price - half);

    // Spends all that is left, so the next purchase fails for want of gems and the third bag
    // stays.
    ada.asServer([&](ServerCall& call) { EXPECT_TRUE(pay(call, {float(gems()), CurrencyType::Premium})); });
    const auto poor = ada.boxes().speedUpMysteryBox(ada.user(), ada.bags()[0], price);
    ada.run(0.5);
    EXPECT_TRUE(poor.value().empty());
    EXPECT_EQ(ada.bags().size(), 1u);
}

TEST(MysteryBoxes, TheFreeBagAndTheChestOfPinsFillAgain) {
    Shopper ada;
    // Returns how many rewards came: 1 when the free bag was ready, 0 while it fills again.
    auto open = [&] {
        const auto opened = ada.boxes().openFreeBronzeMysteryBox(ada.user());
        ada.run(0.5);
        return opened.value().size();
    };
    EXPECT_EQ(open(), 1u);
    EXPECT_EQ(open(), 0u);
    EXPECT_TRUE(ada.user()->mysteryBoxUserData->bronzeBag->canBeSpeedUp());
    ada.wait(4h);
    EXPECT_EQ(open(), 1u);

    auto& rewards = getService<RewardServiceApi>();
    Reward pins;
    // One pin short of a full chest gives nothing. Two more make one too many, and the claim takes
    // only the required number, so 1 is left over.
    pins.pinsEarned = getService<UserServiceApi>().getPinsRequired() - 1;
    ada.give(pins);
    const auto early = rewards.claimPinsEarned();
    ada.run(0.5);
    EXPECT_TRUE(early.value().empty());
    pins.pinsEarned = 2;
    ada.give(pins);
    const auto full = rewards.claimPinsEarned();
    ada.run(0.5);
    ASSERT_EQ(full.value().size(), 1u);
    EXPECT_FALSE(full.value()[0].pinCardPacks.empty());
    EXPECT_EQ(ada.user()->numberOfPinsEarned, 1);
}
