/*
 * Plays the store by taps and drags on a simulated phone that is connected to a game server. The
 * fixture sets the wallet and sends new lists from the server's side; the tests then open the
 * store by its button or by a link, choose an item, and answer the windows that follow. Many of
 * them end with isAlone, which asks that the store has closed and that no input lock is left
 * behind. Longer paths are covered too: running short of gems, offers between screens, closing
 * everything halfway and a random user.
 */
#include "RandomUser.h"
#include "account/UserServiceApi.h"
#include "app/InAppLinks.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/equipment/InventoryServiceApi.h"
#include "features/progression/SeasonPassWindow.h"
#include "features/store/Interstitial.h"
#include "features/store/StoreServiceApi.h"
#include "features/store/StoreWindows.h"
#include "features/store/rewards/OpenMysteryRewardsModalController.h"
#include "features/store/server/RewardDraw.h"
#include "features/store/server/Rewards.h"
#include "features/store/shop/ConfirmPurchaseModalController.h"
#include "features/store/shop/InterstitialModalController.h"
#include "features/store/shop/StoreScreenController.h"
#include "models/User.h"
#include "server/GameDataPage.h"
#include "server/GameServer.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"

using namespace Game;

namespace {

// The real store of the real server, in a player's hands.
struct StoreByTouch : testing::Test {
    Phone phone;

    std::int64_t coins() { return phone.user()->globalProgress->virtualCoins; }
    std::int64_t gems() { return phone.user()->globalProgress->premium; }
    // Changes the server's record and sends the client a copy of it in the sideband, then waits
    // until the client shows both amounts. Without the wait a test could go on with the old
    // balance.
    void wallet(std::int64_t newCoins, std::int64_t newGems) {
        phone.asServer([&](ServerCall& call) {
            auto& wallet = *call.player.change<User>().globalProgress;
            wallet.virtualCoins = newCoins, wallet.premium = newGems;
            call.sideband().globalProgress = std::make_shared<GlobalProgress>(wallet);
        });
        ASSERT_TRUE(phone.runUntil([&] { return coins() == newCoins && gems() == newGems; }));
    }
    // The server has a new list for the player, as after midnight.
    void newList() {
        World::Scope inHand(phone.world);
        StoreItems all;
        // The list sent is the one the client already has. If something jumps or closes
        // afterwards, the cause is that the list was replaced and not that its content differs.
        for (auto& item : getService<StoreServiceApi>().getStoreItems()) all.push_back(item);
        phone.asServer([&](ServerCall& call) { call.sideband().updatedStoreItems = all; });
    }

    // Looks only at the layer of the popups and gives null when no such view is there, which
    // isAlone uses to tell that the store is gone.
    template <class View>
    View* shown() {
        return UIManager::instance()->getUILayer(LayerType::Popups)->getView<View>();
    }
    StoreScreenController* store() { return shown<StoreScreenController>(); }
    StoreItem item(const char* type, std::size_t number = 0) {
        return getService<StoreServiceApi>().getItemsByStoreType(type).at(number);
    }
    bool isFree() { return !InputLockManager::instance()->isLocked(); }
    // Closing takes time, so this waits for up to 5 seconds until the store is gone and the input
    // is free. A lock that is never released makes it return false.
    bool isAlone() {
        return phone.runUntil([&] { return !store() && isFree(); }, 5);
    }
};

}

// The list and the tabs lead each other: a tab scrolls the list to the start of its section, and
// scrolling selects the tab of the section that is reached.
TEST_F(StoreByTouch, LiesBehindHomeAndItsTabsFollow) {
    phone.tap("store");
    ASSERT_TRUE(phone.shows(storeScreen)) << phone.whatIsThere();
    // Finds the list anew at each call, so no pointer into the screen has to outlive a rebuilt
    // list.
    const auto offset = [&] { return store()->node().findBelow<StoreList>()->rectTransform().anchoredPosition().y; };
    EXPECT_EQ(offset(), 0);
    phone.tapText("store", "tab-currency");
    const float gemsAt = offset();
    EXPECT_GT(gemsAt, 1000);
    EXPECT_TRUE(phone.shows("base", "premium"));
    phone.tapText("store", "tab-bags");
    const float bagsAt = offset();
    EXPECT_LT(bagsAt, gemsAt);
    auto* tabs = store()->node().findBelow<ToggleGroup>();
    // A short drag leaves the beginning of the section but not the section itself. Tapping the tab
    // that is already selected must therefore still scroll.
    phone.drag("shelves", {0, -100});
    ASSERT_GT(offset(), bagsAt);
    ASSERT_EQ(tabs->selected(), 1) << "still the same section";
    phone.tapText("store", "tab-bags");
    EXPECT_EQ(offset(), bagsAt) << "the tab leads back to its beginning";
    // Twelve long drags are meant to reach the end from anywhere. The last section may be too
    // short to come to the top, yet its tab has to be selected there.
    for (int i = 0; i < 12; ++i) phone.drag("shelves", {0, -900});
    EXPECT_EQ(tabs->selected(), 3) << "the last tab, once the end is reached";
    newList();
    // Measured between two new lists: the second must leave the position where it was after the
    // first.
    const float end = offset();
    newList();
    EXPECT_EQ(offset(), end);
    phone.press(Key::Back);
    EXPECT_TRUE(isAlone());
    // The screen behind must be fully visible again once the store has closed.
    EXPECT_EQ(UIManager::instance()->getUILayer(LayerType::Screen)->getCurrentView()->canvasGroup->alpha(), 1);
}

// "Store/Coins" shows that capitals do not matter, and "store/nowhere" that an unknown section
// leads to the daily clubs instead of failing.
TEST_F(StoreByTouch, ALinkLeadsToItsSection) {
    const struct {
        const char* link;
        StoreSection section;
    } cases[] = {{"Store/Coins", StoreSection::COINS}, {"store/nowhere", StoreSection::DAILY_CLUBS}};
    for (auto& each : cases) {
        FlowManager::instance()->loadHyperlink(each.link);
        ASSERT_TRUE(phone.shows(storeScreen));
        // The list needs time to scroll to its section, and inView is only meaningful once it has
        // come to rest.
        phone.rest();
        auto& list = *store()->node().findBelow<StoreList>();
        const auto head =
            std::ranges::find_if(list.getData(), [&](auto& row) { return row->shelf.section == each.section; });
        ASSERT_NE(head, list.getData().end()) << each.link;
        EXPECT_TRUE((*head)->inView) << each.link;
        // Closes the store so that the next link has to open it afresh and does not find it
        // already scrolled.
        phone.tap("backButton");
        EXPECT_TRUE(isAlone());
    }
}

TEST_F(StoreByTouch, EachPassOfTheSeasonOpensItsOwnOffer) {
    FlowManager::instance()->loadHyperlink("store/crestal_pass");
    ASSERT_TRUE(phone.shows(storeScreen));
    phone.rest();
    for (auto* head : store()->node().findAllBelow<StoreSectionController>())
        if (head->data()->shelf.section == StoreSection::CRESTAL_PASS)
            EXPECT_FALSE(head->node().child("timer")->findBelow<Label>()->text().starts_with("New")) << "it ends";
    phone.tapText("store", "store-rewardSeason-ranks");
    EXPECT_TRUE(phone.shows(missionsPurchasePassModal)) << phone.whatIsThere();
    // Choosing this pass in the store leads to a window where the bundle can be bought, while the
    // single pass cannot.
    EXPECT_TRUE(phone.canTap("bundlePrice"));
    EXPECT_FALSE(phone.canTap("passPrice"));
}

TEST_F(StoreByTouch, ClubsSayHowManyOfTheirCardsThePlayerHas) {
    FlowManager::instance()->loadHyperlink("store/daily_clubs");
    ASSERT_TRUE(phone.shows(storeScreen));
    phone.rest();
    const auto says = [&](const std::string& text) {
        return std::ranges::any_of(store()->node().findAllBelow<Label>(),
                                   [&](auto* label) { return label->text() == text; });
    };
    const auto club = std::dynamic_pointer_cast<DailyClubStoreItemDefn>(item(StoreItemType::DAILY_CLUB));
    ASSERT_TRUE(club);
    // The entry for level 2 says how many cards the first upgrade needs. The label then reads for
    // instance "0/2", with the player's spare cards in front.
    const auto next = getService<InventoryServiceApi>().getClubProgressionItem(club->clubId, 2);
    const std::string needed = "/" + std::to_string(next->instances);
    EXPECT_FALSE(says("0" + needed)) << "it is new to them";
    // The store stays open while the server gives the cards one by one. After the first it must
    // read 0 of those needed and after the second 1, without being opened again.
    for (int cards : {1, 2}) {  // the first one is the club itself
        phone.asServer([&](ServerCall& call) {
            RewardedItem card;
            card.clubCardPacks.push_back({club->clubId, 1});
            giveReward(call, card);
        });
        phone.rest();
        EXPECT_TRUE(says(std::to_string(cards - 1) + needed)) << cards;
    }
}

// First looks at a pack of coins and leaves, then buys it, then buys a bag twice, once with clubs
// that can grow and once with none.
TEST_F(StoreByTouch, SellsForWhatItSays) {
    wallet(100'000, 1000);
    phone.tap("store");
    const StoreItem pile = item(StoreItemType::VIRTUAL_PACK, 1), bag = item(StoreItemType::CLUB_PACK);
    store()->choose(pile);
    ASSERT_TRUE(phone.shows(confirmPurchaseModal));
    phone.tap("closeButton");
    EXPECT_EQ(gems(), 1000) << "looked at, and left";
    store()->choose(pile);
    ASSERT_TRUE(phone.shows(confirmPurchaseModal));
    phone.tap("price", 4);
    EXPECT_EQ(gems(), 1000 - std::int64_t(pile->costs[0].price));
    EXPECT_GT(coins(), 100'000);
    EXPECT_TRUE(store() && isFree());
    EXPECT_TRUE(phone.shows(storeScreen)) << "the question has gone by itself";

    // A reference into the server's own record, so the entries written in the second round count
    // at once for the purchase that follows.
    auto& owned = phone.onServer().change<User>().inventory->clubs;
    for (const bool canClubsGrow : {true, false}) {
        // Every club is put at its highest level. Cards for it are then of no use, are paid out as
        // coins, and the window for opening a bag must stay away.
        if (!canClubsGrow)  // then cards become coins, which need no window
            for (auto& [id, levels] : gameDataOf(phone.server).clubProgressionConfig)
                owned[id] = std::make_shared<InventoryClub>(InventoryClub{id, levels.back()->level});
        wallet(100'000, 1000);
        store()->choose(bag);
        ASSERT_TRUE(phone.shows(confirmPurchaseModal));
        phone.tap("price", 3);
        EXPECT_EQ(phone.shows(openMysteryRewardsModal), canClubsGrow) << phone.whatIsThere();
        while (phone.canTap("next")) phone.tap("next", 2);
    }
}

// The find costs nothing, so it must be obtainable with an empty wallet. The window then asks the
// player to collect it and not to confirm a purchase.
TEST_F(StoreByTouch, TheFindOfTheDayIsTakenAndNamedInFull) {
    wallet(0, 0);
    phone.tap("store");
    store()->choose(getService<StoreServiceApi>().getItemDefn("store.virtualPack.daily"));
    ASSERT_TRUE(phone.shows(confirmPurchaseModal)) << phone.whatIsThere();
    // The labels are joined with bars between them, so a search for "|word|" finds a label that
    // consists of that word alone.
    std::string told;
    for (const auto* label : shown<ConfirmPurchaseModalController>()->node().findAllBelow<Label>())
        told += label->text() + "|";
    EXPECT_EQ(told.find(translate("store", "confirm-title")), told.npos) << told;
    EXPECT_NE(told.find("|" + translate("common", "collect") + "|"), told.npos) << told;
    phone.tap("price", 4);
    // The wallet began at 0, so what it holds now is exactly what was given. Both amounts must
    // have been named beforehand; the space after the number keeps 50 from matching the start of
    // 500.
    for (const std::int64_t amount : {coins(), gems()}) {
        EXPECT_GT(amount, 0);
        EXPECT_NE(told.find(std::to_string(amount) + " "), told.npos) << told;
    }
}

// An offer without a picture of its own shows what is in it.
TEST_F(StoreByTouch, TheQuestionShowsWhatIsSold) {
    wallet(0, 1000);
    phone.tap("store");
    const StoreItem offer = item(StoreItemType::SPECIAL_OFFER);
    store()->choose(offer);
    ASSERT_TRUE(phone.shows(confirmPurchaseModal));
    const auto things = shown<ConfirmPurchaseModalController>()->node().findAllBelow<StoreSpecialItemController>();
    // One picture for each thing in the offer, so none is dropped and none is shown twice.
    EXPECT_EQ(things.size(), offer->metadata->items.size());
}

// The server holds back the purchase command while the player tries to buy the same bag a second
// time. Once it is released, one price is paid and one window opens.
TEST_F(StoreByTouch, ABagThatWasBoughtAgainWithoutWaitingIsPaidAndOpenedOnce) {
    wallet(0, 1000);
    phone.tap("store");
    const StoreItem bag = item(StoreItemType::CLUB_PACK);
    phone.server.faults.heldCommands = {"PurchaseItemCommand"};
    for (int time : {1, 2}) {
        SCOPED_TRACE(time);
        store()->choose(bag);
        ASSERT_TRUE(phone.shows(confirmPurchaseModal));
        phone.tap("price", 5);
        phone.tap("goOnButton");
        phone.tap("closeButton");
    }
    // The holding ends before the release, so commands sent from then on are not caught again.
    phone.server.faults.heldCommands.clear(), phone.server.releaseCommands();
    phone.rest(3);
    EXPECT_EQ(phone.world.findAll<OpenMysteryRewardsModalController>(true).size(), 1u);
    EXPECT_EQ(gems(), 1000 - std::int64_t(bag->costs[0].price));
}

// The daily club leaves the list when the player has all its cards, even if the purchase limit
// would allow more.
TEST_F(StoreByTouch, AClubIsSoldUntilItHasAllItsCards) {
    wallet(100'000, 0);
    phone.tap("store");
    const auto club = std::dynamic_pointer_cast<DailyClubStoreItemDefn>(item(StoreItemType::DAILY_CLUB));
    ASSERT_TRUE(club);
    phone.asServer([&](ServerCall& call) {
        RewardedItem cards;
        // Gives all the cards that are still wanted except one. If 10 are wanted the player gets
        // 9, and just one is left to sell.
        cards.clubCardPacks = {{club->clubId, cardsWanted(call, club->clubId) - 1}};
        giveReward(call, cards);
    });
    store()->choose(club);
    phone.tap("upgradeButton", 3);
    // A second tap is made if the button still takes it. The price must nevertheless be paid once
    // only.
    if (phone.canTap("upgradeButton")) phone.tap("upgradeButton", 3);
    EXPECT_EQ(coins(), 100'000 - std::int64_t(club->costs[0].price)) << "only the last card";
    EXPECT_FALSE(getService<StoreServiceApi>().getItemDefn(club->storeItemId));
}

// At each step the player goes on or gives up, and meanwhile the server sends new lists.
TEST_F(StoreByTouch, WhoIsTenGemsShortIsLedToMoreAndBack) {
    enum class End { GivesUpAtOnce, GivesUpInTheStore, GivesUpTheQuestion, BuysSomethingElse, Buys };
    using enum End;
    for (End end : {GivesUpAtOnce, GivesUpInTheStore, GivesUpTheQuestion, BuysSomethingElse, Buys}) {
        SCOPED_TRACE(int(end));
        // 90 gems against a price of 100 make the ten that are missing, and the coins are there to
        // pay for a pack of gems.
        wallet(500'000, 90);
        int resolved = 0, rejected = 0;
        FlowManager::instance()
            ->attemptDeductCurrency({{100, CurrencyType::Premium}}, {{"ITEM_NAME", "a test"}})
            .then(&*UIManager::instance(), [&] { ++resolved; })
            .catchError(&*UIManager::instance(), [&](const Failure& failure) {
                EXPECT_TRUE(failure.as<NonFatalException>());
                ++rejected;
            });
        ASSERT_TRUE(phone.shows(oocModal));
        // A new list at this point, and again in the store and at the question, must neither close
        // the window nor end the waiting.
        newList();
        if (end == GivesUpAtOnce) {
            phone.tap("closeButton");
        } else {
            phone.tap("getMoreButton");
            ASSERT_TRUE(phone.shows(storeScreen));
            EXPECT_TRUE(phone.shows("base", "premium"));
            newList();
            const char* type = end == BuysSomethingElse ? StoreItemType::CLUB_PACK : StoreItemType::PREMIUM_PACK;
            if (end != GivesUpInTheStore) {
                store()->choose(item(type));
                ASSERT_TRUE(phone.shows(confirmPurchaseModal));
                newList();
                phone.tap(end == GivesUpTheQuestion ? "closeButton" : "price", 4);
            }
            // Buying a bag instead already counts as giving up, before the store is closed. The
            // windows that the bag has opened are then taken away, so that the round can end like
            // the others.
            if (end == BuysSomethingElse) {
                EXPECT_EQ(rejected, 1);
                UIManager::instance()->getUILayer(LayerType::Popups)->unloadAndHideAllViews();
                phone.rest();
            } else if (end != Buys) {
                // Leaving the store is the player's refusal here. After buying gems no such tap is
                // made, since the store has to close by itself.
                phone.tap("backButton");
            }
        }
        EXPECT_TRUE(isAlone()) << phone.whatIsThere();
        // A bool compared with a count: for Buys it must be exactly 1, for the others 0. A second
        // answer would fail as well as a missing one.
        EXPECT_EQ(resolved, end == Buys);
        EXPECT_EQ(rejected, end != Buys);
        if (end == Buys) EXPECT_GE(gems(), 100);
    }
}

// Within the store the player chooses again once they have more.
TEST_F(StoreByTouch, WhoIsShortInTheStoreIsLedToItsOtherEnd) {
    phone.tap("store");
    const StoreItem bag = item(StoreItemType::CLUB_PACK);
    // Ten gems less than the bag costs, whatever that price is in the game data.
    wallet(500'000, std::int64_t(bag->costs[0].price) - 10);
    store()->choose(bag);
    ASSERT_TRUE(phone.shows(confirmPurchaseModal));
    phone.tap("price");
    ASSERT_TRUE(phone.shows(oocModal));
    phone.tap("getMoreButton");
    ASSERT_TRUE(phone.shows(storeScreen)) << "the same one";
    EXPECT_TRUE(phone.shows("base", "premium"));
    store()->choose(item(StoreItemType::PREMIUM_PACK));
    ASSERT_TRUE(phone.shows(confirmPurchaseModal));
    phone.tap("price", 4);
    // The first attempt is not taken up again by itself. The bag has to be chosen and confirmed
    // once more, now with enough gems.
    store()->choose(bag);
    ASSERT_TRUE(phone.shows(confirmPurchaseModal));
    phone.tap("price", 3);
    EXPECT_TRUE(phone.shows(openMysteryRewardsModal));
    EXPECT_TRUE(isFree());
}

// Code that waits for an offer between two screens goes on when there is nothing more to see of it.
TEST_F(StoreByTouch, AnOfferBetweenScreensEndsOnce) {
    auto buyNow = std::make_shared<BuyNowInterstitialItem>();
    buyNow->interstitialId = "coins-now", buyNow->imageUrl = "http://server/images/offers/dawn.png";
    buyNow->storeItemId = item(StoreItemType::VIRTUAL_PACK, 1)->storeItemId;
    // A copy, so the two offers differ only in what they sell: coins, which open no window of
    // their own, and a bag, whose cards are looked at afterwards.
    auto bag = std::make_shared<BuyNowInterstitialItem>(*buyNow);
    bag->storeItemId = item(StoreItemType::CLUB_PACK)->storeItemId;
    auto leads = std::make_shared<GotoStoreInterstitialItem>();
    leads->imageUrl = buyNow->imageUrl, leads->storeItemId = buyNow->storeItemId, leads->buttonText = "Look";
    wallet(1000, 1000);

    auto done = processInterstitialItem(buyNow);
    ASSERT_TRUE(phone.shows(interstitialModal)) << phone.whatIsThere();
    phone.tap("price");
    ASSERT_TRUE(phone.shows(confirmPurchaseModal));
    // The question is part of the offer, so the code that waits must not go on yet.
    EXPECT_TRUE(done.isPending());
    phone.tap("price", 5);
    EXPECT_TRUE(done.isResolved() && !done.value()) << "the coins have flown";
    EXPECT_GT(coins(), 1000);

    done = processInterstitialItem(bag);
    ASSERT_TRUE(phone.shows(interstitialModal));
    phone.tap("price");
    phone.tap("price", 3);
    ASSERT_TRUE(phone.shows(openMysteryRewardsModal));
    EXPECT_TRUE(done.isPending()) << "they still look at their cards";
    // Closing the cards from outside counts as the end of looking at them. Otherwise the waiting
    // code would never go on.
    UIManager::instance()->getUILayer(LayerType::Popups)->unloadAndHideAllViews();
    phone.rest();
    EXPECT_TRUE(done.isResolved() && !done.value());

    done = processInterstitialItem(leads);
    ASSERT_TRUE(phone.shows(interstitialModal));
    phone.tap("button");
    ASSERT_TRUE(phone.shows(storeScreen));
    // Here the answer comes as soon as the store is shown and does not wait until it is closed.
    EXPECT_TRUE(done.isResolved() && done.value());
    phone.tap("backButton");

    // An offer that has expired must answer at once, without a window. Without an answer the code
    // between the two screens would be stuck.
    buyNow->expirationTime = TimeUtil::now() - 1s;
    done = processInterstitialItem(buyNow);
    phone.rest();
    EXPECT_TRUE(done.isResolved() && !done.value()) << "over before it was shown";
    EXPECT_TRUE(isAlone());
}

// A game that begins takes everything away, in the middle of any step.
TEST_F(StoreByTouch, NothingStaysWhenAllWindowsClose) {
    // The moment of closing moves on by 0.2 each time, from 0 to 2.2, so it falls at different
    // points of the purchase and of what is shown after it.
    for (int step = 0; step < 12; ++step) {
        SCOPED_TRACE(step);
        wallet(500'000, 1000);
        phone.tap("store");
        ASSERT_TRUE(phone.shows(storeScreen));
        store()->choose(item(StoreItemType::VIRTUAL_PACK));
        ASSERT_TRUE(phone.shows(confirmPurchaseModal));
        phone.tap("price", 0.2 * step);
        UIManager::instance()->getUILayer(LayerType::Popups)->unloadAndHideAllViews();
        EXPECT_TRUE(isAlone()) << phone.world.part<InputLocks>().held()[0].key;
    }
}

// While new lists come.
TEST(RandomUse, AnHourInTheStore) {
    // TestBody is pure virtual in testing::Test. The empty override lets the fixture be created as
    // a plain object, a fresh one for each random user.
    struct Shop : StoreByTouch {
        void TestBody() override {}
    };
    eachRandomUser([](RandomUser& user) {
        Shop shop;
        Random& random = user.random;
        // Stops at the first failure, as further steps would only report its consequences.
        for (int step = 0; step < 120 && !testing::Test::HasFailure(); ++step) {
            if (!shop.store()) {
                // The wallet is filled anew only when the store is closed, with anything from
                // nothing to plenty, so both purchases and shortages occur.
                shop.wallet(random.between(0, 200'000), random.between(0, 400));
                while (!shop.phone.canTap("store")) shop.phone.press(Key::Back), shop.phone.rest(1);
                shop.phone.tap("store");
            }
            // About one step in ten brings a new list and one in five a drag, so both can fall
            // into the middle of an open window.
            if (random.unit() < 0.1f) shop.newList();
            if (random.unit() < 0.2f) shop.phone.drag("shelves", {0, random.between(-1200.0f, 1200.0f)});
            user.touchSomething(shop.phone);
            // Whatever was touched, the input must be free again within 15 seconds. The message
            // names the touches that led here and a lock that is still held.
            ASSERT_TRUE(shop.phone.runUntil([&] { return shop.isFree(); }, 15))
                << "after " << user.story << shop.phone.world.part<InputLocks>().held()[0].key;
            // The smaller of the two is enough to show that neither has gone below 0.
            ASSERT_GE(std::min(shop.coins(), shop.gems()), 0);
        }
        const auto& there = *shop.phone.onServer().get<User>().globalProgress;
        // The client needs time to hear of the last purchases. After that its balances must be the
        // same as the server's.
        shop.phone.rest();
        EXPECT_EQ(there.premium, shop.gems());
        EXPECT_EQ(there.virtualCoins, shop.coins());
    });
}
