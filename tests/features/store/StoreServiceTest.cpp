/*
 * Runs the client's store and reward services against a test server and checks what both sides
 * hold afterwards. A Shopper joins the two: user() is the client's view, document() the server's
 * record, and asServer makes changes from the server's side. The purchase tests take an item from
 * the client's list, buy it at some price, and let time run before they look at the answer. Other
 * tests turn to waiting reward grants, to the reading of reward ids and to the adding up of
 * rewards.
 */
#include "Shopper.h"
#include "features/clubs/server/ClubDeeds.h"
#include "features/clubs/server/ClubSeasons.h"
#include "features/progression/Deeds.h"
#include "features/store/RewardIds.h"
#include "features/store/RewardSums.h"
#include "server/GameDataPage.h"

using namespace Game;

// Compares whole holdings and not just the thing that was bought: the state before, less the
// price, plus the rewardedItem of the answer must be exactly the state after. A purchase that gave
// or took something it did not report would fail here.
TEST(StoreService, WhatIsPaidForIsThere) {
    Shopper ada;
    std::vector<std::string> deeds;
    // The server's own event is collected too, so that a purchase which is answered but not
    // announced is noticed at the end of the loop.
    ada.server.hear<ThingBought>([&](ServerCall&, const ThingBought& bought) { deeds.push_back(bought.storeItemId); });
    // Given once for all ten purchases. The loop does not top it up, so a dearer item early in the
    // list could leave too little for the later ones.
    ada.giveMoney(0, 1000);
    for (const char* type :
         {StoreItemType::CLUB_PACK, StoreItemType::BALL_PACK, StoreItemType::PIN_PACK, StoreItemType::MASTERY_PIN_PACK,
          StoreItemType::SPECIAL_PIN_PACK, StoreItemType::LUCKY_SHOT, StoreItemType::MINI_GOLF,
          StoreItemType::PREMIUM_PACK, StoreItemType::VIRTUAL_PACK, StoreItemType::DAILY_CLUB}) {
        SCOPED_TRACE(type);
        const StoreItems items = ada.store().getItemsByStoreType(type);
        ASSERT_FALSE(items.empty());
        const StoreItem item = items.front();
        // Both are shared pointers, so this asks for the very same object and not for an equal
        // one.
        EXPECT_EQ(ada.store().getItemDefn(item->storeItemId), item);
        // Has to be taken before the purchase, because the answer changes the user it is read
        // from.
        Tally expected = holdings(*ada.user());
        const CurrencyPrice cost = item->costs.front();
        const auto bought = ada.store().purchaseItem(*item, cost.currency, cost.price);
        ada.run(0.5);
        ASSERT_TRUE(bought.isResolved()) << ada.report();
        ASSERT_TRUE(bought.value().rewardedItem);
        // An empty reward would pass the comparison below, as nothing would be expected, so it is
        // ruled out first.
        EXPECT_GT(getNumberOfRewarded({*bought.value().rewardedItem}), 0);
        subtract(expected, cost);
        addThings(expected, *bought.value().rewardedItem);
        EXPECT_EQ(holdings(*ada.user()), expected);
        // Client and server are each held against the same expectation, so it shows when only one
        // of them has booked the purchase.
        EXPECT_EQ(holdings(ada.document()), expected);
        EXPECT_EQ(deeds.back(), item->storeItemId);
    }
}

// Tries four refusals: too dear, at a wrong price, from an old list and for real money. The
// holdings are compared once at the end, which covers all four.
TEST(StoreService, ARefusedPurchaseSaysWhyAndCostsNothing) {
    Shopper ada;
    const StoreItem bag = ada.store().getItemsByStoreType(StoreItemType::CLUB_PACK).back();
    const StoreItem coins = ada.store().getItemsByStoreType(StoreItemType::VIRTUAL_PACK).at(1);
    // Guards the premise. With enough gems for this pack the first purchase would succeed, and the
    // test would say nothing about refusals.
    ASSERT_GT(bag->costs.front().price, float(ada.user()->globalProgress->premium));
    const Tally before = holdings(*ada.user());
    EXPECT_EQ(ada.buy(bag), "UNABLE_TO_FULFILL");
    EXPECT_EQ(ada.buy(coins, 1.f), "INVALID_ITEM") << "not at this price";
    // Only id changes in the copy, while storeItemId stays that of an item still on sale. The copy
    // stands for an entry of an earlier list, which must not pass for the present one.
    StoreItemDefn old = *coins;
    old.id = "store.virtualPack.of-yesterday";
    // Holding the old list matters for the comparison below: its items cannot be freed meanwhile,
    // so a new item cannot come to lie at an old address and look unchanged.
    const StoreItems known = ada.store().getStoreItems();
    const auto bought = ada.store().purchaseItem(old, CurrencyType::Premium, 10);
    // This refusal is told by the errorCode of the exception itself, whereas the one before it has
    // its reason in the message of the cause.
    const auto forMoney = ada.store().purchaseItem(*coins, CurrencyType::RealMoney, 1.99f);
    ada.run(0.5);
    ASSERT_TRUE(bought.isRejected() && forMoney.isRejected());
    EXPECT_EQ(bought.failure().as<StoreException>()->cause.message(), "INVALID_ITEM");
    EXPECT_NE(ada.store().getStoreItems().front(), known.front()) << "the new list came with the refusal";
    EXPECT_EQ(forMoney.failure().as<StoreException>()->errorCode, StoreException::ErrorCode::PURCHASES_NOT_AVAILABLE);
    EXPECT_EQ(holdings(*ada.user()), before);
    EXPECT_EQ(holdings(ada.document()), before);
}

// Tries two limits, a single purchase for the free pack and purchaseLimit for the daily club. An
// item whose limit is reached leaves the client's list, and the next day brings a new one.
TEST(StoreService, WhatOneHasHadOftenEnoughLeavesTheListUntilThereIsMore) {
    Shopper ada;
    ada.giveMoney(100'000, 0);
    const StoreItem free = ada.store().getItemDefn("store.virtualPack.daily");
    ASSERT_TRUE(free);
    EXPECT_EQ(free->costs.front().price, 0);
    // Both purchases are made before time runs, so the first has not yet taken the item off the
    // list when the second is sent. The limit must hold all the same.
    const auto first = ada.store().purchaseItem(*free, CurrencyType::Virtual, 0);
    const auto second = ada.store().purchaseItem(*free, CurrencyType::Virtual, 0);  // in a hurry
    ada.run(0.5);
    EXPECT_TRUE(first.isResolved() && second.isRejected());
    EXPECT_FALSE(ada.store().getItemDefn("store.virtualPack.daily"));

    const auto club = std::dynamic_pointer_cast<DailyClubStoreItemDefn>(
        ada.store().getItemsByStoreType(StoreItemType::DAILY_CLUB).front());
    ASSERT_TRUE(club);
    // buy gives an empty text on success and the reason otherwise. With a purchaseLimit of 3,
    // cards 0, 1 and 2 are sold and the fourth attempt, after the loop, is refused.
    for (int card = 0; card < club->purchaseLimit; ++card) EXPECT_EQ(ada.buy(club), "") << card;
    EXPECT_EQ(ada.user()->store->dailyClubsPurchased.at(club->cardType), club->purchaseLimit);
    EXPECT_EQ(ada.buy(club), "INVALID_ITEM");
    EXPECT_FALSE(ada.store().getItemDefn(club->storeItemId));

    // The new day has to renew the list and empty the counts together. If the counts stayed,
    // yesterday's purchases would still block today's clubs.
    ada.wait(std::chrono::days(1));
    EXPECT_TRUE(ada.store().getItemDefn("store.virtualPack.daily")) << "without asking";
    EXPECT_EQ(ada.store().getItemsByStoreType(StoreItemType::DAILY_CLUB).size(), 3u);
    EXPECT_TRUE(ada.user()->store->dailyClubsPurchased.empty());
    // free still points to the definition of the day before. An item with the same storeItemId is
    // on sale again, but the old definition does not buy it.
    EXPECT_EQ(ada.buy(free), "INVALID_ITEM") << "yesterday's";
}

// Buying must bring the client the new count and one event for the screens, without the complete
// store record travelling along in the sideband.
TEST(StoreService, APurchaseBringsTheCountsAndNotTheWholeRecord) {
    Shopper ada;
    ada.giveMoney(100'000, 100);
    int told = 0;
    bool isWhole = false;
    EventHub::instance()->subscribe<StoreUserItemsUpdatedEvent>(&ada.listener, [&](auto&) { ++told; });
    // The |= keeps a true from an earlier event, so one whole record among several events is
    // enough to be seen.
    EventHub::instance()->subscribe<SidebandDataUpdatedEvent>(
        &ada.listener, [&](const SidebandDataUpdatedEvent& event) { isWhole |= bool(event.sidebandData->store); });
    // Subscribing alone already leads to an event for the present list. It has to pass before told
    // is set back to 0, or the first purchase would seem to be told twice.
    ada.run(0.1);
    for (const char* type : {StoreItemType::BALL_PACK, StoreItemType::DAILY_CLUB}) {
        SCOPED_TRACE(type);
        const StoreItem item = ada.store().getItemsByStoreType(type).front();
        told = 0, isWhole = false;
        EXPECT_EQ(ada.buy(item), "");
        EXPECT_EQ(ada.user()->store->itemsPurchased.at(item->getPurchaseLimitItemId()), 1);
        EXPECT_EQ(told, 1) << "screens count anew";
        EXPECT_FALSE(isWhole);
    }
}

// What the server changes beside an answer, with lists made by the test.
TEST(StoreService, SingleItemsChangeInTheirPlaces) {
    Shopper ada;
    // An empty ball leaves the metadata unset, which the check for an empty one further down
    // relies on. The items get no price, since nothing is bought in this test.
    auto item = [](const char* id, const char* type, const char* ball) {
        auto made = std::make_shared<StoreItemDefn>();
        made->id = made->storeItemId = id;
        made->storeItemType = type;
        if (*ball) made->metadata = StoreItemDefn::MetaData{.ballId = ball};
        return made;
    };
    // An offer names its ball inside metadata.items and not in metadata.ballId, so a search for a
    // ball on offer has to look through that list.
    auto offer = [&](const char* id, const char* ball, bool isHidden, Duration left) {
        auto made = item(id, StoreItemType::SPECIAL_OFFER, "");
        made->metadata = StoreItemDefn::MetaData{
            .items = {{.itemType = StoreItemDefn::ItemType::Balls, .ballId = ball}}, .hidden = isHidden};
        made->expirationDT = TimeUtil::now() + left;
        return made;
    };
    // Sends single items in the sideband of a server call. With hasStore the same sideband also
    // carries a new store record, and then the items must not be taken over.
    auto change = [&](std::vector<std::shared_ptr<StoreItemDefn>> items, bool hasStore = false) {
        ada.asServer([&](ServerCall& call) {
            call.sideband().storeItemWrapper = {.updatedStoreItems = items};
            if (hasStore) call.sideband().store = std::make_shared<Store>();
        });
    };
    const StoreItems before = ada.store().getStoreItems();
    int events = 0;
    EventHub::instance()->subscribe<StoreUserItemsUpdatedEvent>(&ada.listener, [&](auto&) { ++events; });
    ada.run(0.1);
    EXPECT_EQ(events, 1) << "the present list";
    // Has the storeItemId of entry 3 and so must replace that entry where it stands. The unknown
    // item sent with it has no place and must not lengthen the list.
    auto dearer = item(before[3]->storeItemId.c_str(), before[3]->storeItemType.c_str(), "");
    change({dearer, item("store.unknown", "ballPack", "moon")});
    EXPECT_EQ(events, 2);
    EXPECT_EQ(ada.store().getStoreItems().size(), before.size());
    EXPECT_NE(ada.store().getStoreItems()[3], before[3]);
    EXPECT_TRUE(ada.store().getStoreItems()[3]->metadata) << "an empty one";
    change({item(before[4]->storeItemId.c_str(), "?", "")}, true);
    EXPECT_EQ(events, 3);
    EXPECT_EQ(ada.store().getStoreItems()[4], before[4]) << "beside a new record the items are dropped";

    // moon is visible and lasts five seconds, sun is hidden and lasts an hour. So sun can fail to
    // count only for being hidden, and moon later only for being over.
    change({offer(before[0]->storeItemId.c_str(), "moon", false, 5s),
            offer(before[1]->storeItemId.c_str(), "sun", true, 1h)});
    EXPECT_TRUE(ada.store().isBallInASpecialOffer("moon") && ada.store().isBallCurrentlyPurchasable("moon"));
    EXPECT_FALSE(ada.store().isBallInASpecialOffer("sun")) << "hidden";
    // Six seconds outlast the five of the moon offer. The test sends no new list here, so the
    // client has to notice the end by the clock.
    ada.run(6);
    EXPECT_FALSE(ada.store().isBallCurrentlyPurchasable("moon")) << "over";
    EXPECT_TRUE(ada.store().isBallCurrentlyPurchasable("dewdrop"));
    EXPECT_FALSE(ada.store().isBallInASpecialOffer("dewdrop"));
    EXPECT_EQ(ada.store().getBallOptionItems("dewdrop").size(), 3u);

    // The names behave as a set: adding "a" twice keeps one entry, and deleting "b", which is not
    // there, changes nothing.
    ada.store().addForceShowHiddenListItem("a"), ada.store().addForceShowHiddenListItem("a");
    EXPECT_EQ(ada.store().getForceShowHiddenListItems(), std::vector<std::string>{"a"});
    ada.store().deleteForceShowHiddenItem("b"), ada.store().deleteForceShowHiddenItem("a");
    EXPECT_TRUE(ada.store().getForceShowHiddenListItems().empty());
}

// Follows grants from the server, where they are made, to the client, which hears of them by event
// and claims them by id.
TEST(RewardService, ClaimsWhatWaits) {
    Shopper ada;
    auto& rewards = getService<RewardServiceApi>();
    int told = 0;
    std::vector<std::int64_t> claimed;
    EventHub::instance()->subscribe<GlobalRewardsToClaimUpdatedEvent>(&ada.listener, [&](auto&) { ++told; });
    EventHub::instance()->subscribe<ClaimedRewardGrantsEvent>(&ada.listener,
                                                              [&](const ClaimedRewardGrantsEvent& event) {
                                                                  for (auto& grant : event.claimedRewardGrants)
                                                                      claimed.push_back(grant.grantId);
                                                              });
    std::vector<std::int64_t> ids;
    Reward bag;
    // Each grant is worth 70 coins and one silver bag, so the sums at the end tell one claimed
    // grant from two.
    bag.things.virtualCoins = 70;
    bag.wonBags = {{BagType::silver, 1}};
    ada.asServer([&](ServerCall& call) {
        for (int i = 0; i < 5; ++i) ids.push_back(addGrant(call, std::make_shared<DefaultRewardGrant>(), bag));
        EXPECT_EQ(freeBagSlots(call), 0) << "a grant keeps its slot";
        // The five waiting grants have used up the slots, although none of their bags has been
        // handed over yet. A further win is therefore refused.
        EXPECT_FALSE(winBag(call, {BagType::gold, 1}));
    });
    EXPECT_EQ(told, 2) << "at first none, then all at once";
    EXPECT_EQ(rewards.getFilteredRewardsToClaim().size(), 5u);
    const auto coins = ada.user()->globalProgress->virtualCoins;
    // One id is given twice and 4711 is none of the five. Exactly one grant may be claimed: four
    // remain, and the coins rise by 70 and not by 140.
    const auto claim = rewards.claimGlobalRewardGrants({ids[1], ids[1], 4711}, GrantReason::adminGrant);
    ada.run(0.5);
    ASSERT_TRUE(claim.isResolved());
    EXPECT_EQ(claimed, std::vector{ids[1]});
    EXPECT_EQ(rewards.getFilteredRewardsToClaim().size(), 4u);
    EXPECT_EQ(ada.user()->globalProgress->virtualCoins, coins + 70);
    EXPECT_EQ(ada.bags().size(), 1u);
    EXPECT_TRUE(rewards.rewardItemFromRewardId("reward.store.clubPack.tier-3.gold"));
    EXPECT_FALSE(rewards.rewardItemFromRewardId("nothing"));
}

TEST(RewardIds, SayTourAndBag) {
    Shopper ada;
    // Tour and bag are read apart from each other. Without a number after "tier-" the tour is 0
    // but the bag still gold; "Gold" with a capital is not recognised and gives special, while the
    // tour is still 2. A bare 3 also works as a bag, here platinum. The id with
    // highest-unlocked-tier gives tour 1 for this player, not the 9 written in it.
    const struct {
        const char* id;
        int tour;
        BagType bag;
    } cases[] = {
        {"reward.store.clubPack.tier-12.gold", 12, BagType::gold},
        {"reward.tier-x.gold", 0, BagType::gold},
        {"reward.tier-3", -1, BagType::special},
        {"reward.tier-2.Gold", 2, BagType::special},
        {"reward.tier-2.3", 2, BagType::platinum},
        {"silver", 0, BagType::silver},
        {"bag.highest-unlocked-tier.tier-9.silver", 1, BagType::silver},
    };
    for (auto& [id, tour, bag] : cases) {
        EXPECT_EQ(getTourFromRewardId(id), tour) << id;
        EXPECT_EQ(getBagTypeFromRewardId(id), bag) << id;
    }
    // The pack ids in the game data must all be readable: a tour above 0 and a bag that has a
    // name. A misspelt id in the data fails here.
    for (auto& [id, item] : gameDataOf(ada.server).rewards)
        for (auto& pack : item.clubPackIds) {
            EXPECT_GT(getTourFromRewardId(pack), 0) << id;
            EXPECT_NE(enumText(getBagTypeFromRewardId(pack)), "") << id;
        }
}

// Two rewards of 100 coins and 3 driver cards count as 2, one for the coins and one for the
// driver. Without merging they would be 4.
TEST(RewardSums, EqualCardsBecomeOne) {
    RewardedItem three;
    three.virtualCoins = 100;
    three.clubCardPacks = {{"driver", 3}};
    EXPECT_EQ(getNumberOfRewarded({three, three}), 2);
    RewardedItem all;
    // The sum becomes 3 + 3 = 6 while three keeps its own 3, so adding up must not write into its
    // source.
    aggregateRewardedItem(all, three), aggregateRewardedItem(all, three);
    EXPECT_EQ(all.clubCardPacks.at(0).count, 6);
    EXPECT_EQ(three.clubCardPacks.at(0).count, 3);
    RewardItem bag;
    // Kinds are counted and not amounts: "a", "b" and the gems make 3, whether there are 5 gems or
    // 10, and the second bag adds no new kind.
    bag.clubPackIds = {"a", "b"}, bag.premium = 5, bag.masteryPins = 9;
    EXPECT_EQ(getNumberOfRewards({bag, bag}), 3) << "pins of mastery do not count";
}

// For a while after a good season of the player's club. Changing gems into coins and back still loses.
TEST(StoreService, APlayerWhoHasEarnedItInTheirClubGetsMoreGems) {
    Shopper ada;
    ada.giveMoney(10'000'000, 0);
    // Looked up anew at each call, because a bonus that begins or ends puts another definition
    // with another quantity on the shelf.
    auto pack = [&] { return ada.store().getItemsByStoreType(StoreItemType::PREMIUM_PACK).front(); };
    // Buys one pack and checks that the gems grow by exactly the quantity it named beforehand,
    // then returns that quantity for comparison.
    auto gains = [&] {
        const std::int64_t before = ada.user()->globalProgress->premium, promised = pack()->metadata->quantity;
        EXPECT_EQ(ada.buy(pack()), "");
        EXPECT_EQ(ada.user()->globalProgress->premium - before, promised);
        return promised;
    };
    const std::int64_t usual = gains();
    // Looks for the highest bonus of any division in the present season. That is the case in which
    // the exchange at the end comes closest to a profit.
    int most = 0;
    ClubSeasons seasons(ada.server);
    for (auto& [division, item] : seasons.at(ada.server.now())->config->passiveRewardConfigs)
        most = std::max(most, item.passivePCBonusPct);
    ASSERT_GT(most, 0);
    // Writes the bonus straight into the server's record, valid for one hour, and tells
    // GemBonusGiven. The client's pack must show the raised quantity directly afterwards.
    ada.asServer([&](ServerCall& call) {
        auto& rewards = call.player.change<User>().rewards;
        if (!rewards) rewards = std::make_shared<Rewards>();
        rewards->passiveBonuses = {{PassiveBonus::BonusType::PREMIUM, most, call.server.now() + std::chrono::hours(1)}};
        call.server.tell(call, GemBonusGiven());
    });
    const std::int64_t raised = gains();
    // The extra gems are rounded up. For 50 gems and 15 per cent, 50 * 15 + 99 is 849, which
    // divided by 100 gives 8, so the pack holds 58.
    EXPECT_EQ(raised, usual + (usual * most + 99) / 100);
    // Two hours outlast the bonus. The client still offers the raised pack, the server refuses it,
    // and after this refusal the usual pack is there to be bought.
    ada.wait(std::chrono::hours(2));
    EXPECT_EQ(ada.buy(pack()), "INVALID_ITEM") << "it is over, and the shelf shows it now";
    EXPECT_EQ(gains(), usual);

    // Free items are left out, as dividing by their price of 0 would make the rate infinite.
    auto best = [&](const char* type) {  // units for one of what they cost
        double rate = 0;
        for (auto& item : ada.store().getItemsByStoreType(type))
            if (item->costs.front().price > 0)
                rate = std::max(rate, double(item->metadata->quantity) / item->costs.front().price);
        return rate;
    };
    // Gems for a coin, times the raise, times coins for a gem is what remains of one coin after
    // the round trip. With 0.01, 15 per cent and 80 that is 0.01 * 1.15 * 80 = 0.92, a loss. Above
    // 1 a player could make coins without end.
    EXPECT_LT(best(StoreItemType::PREMIUM_PACK) * (1 + most / 100.0) * best(StoreItemType::VIRTUAL_PACK), 1);
}
