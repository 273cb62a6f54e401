/*
 * Checks the store's server rules with a GameServer that runs inside the test and a clock the test
 * moves by hand, so that a whole year passes in one loop. Customer ties the server, the assortment
 * and the clock together: goods lists what is on sale at that moment, call changes or reads the
 * player, and wait moves time on. The tests compare that list with the game data, with prices
 * added up separately, or with thousands of drawn rewards. What a test does to the player stays
 * for the calls after it, so the order of steps within a test matters.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "core/text/Translation.h"
#include "engine/files/Folder.h"
#include "features/store/RewardIds.h"
#include "features/store/server/Assortment.h"
#include "features/store/server/RewardDraw.h"
#include "server/GameDataPage.h"

using namespace Game;

namespace {

// A player on the server, without a client: time passes as fast as the pages can work.
struct Customer {
    // The server gets its time before the first call, so that the player is created at the test's
    // date. The trophies are written to entry 1 whatever the tour is; the tour only picks whose
    // unlocking threshold is used.
    explicit Customer(int tour = 1) {
        server.step(now);
        call([&](ServerCall& call) {
            User& user = call.player.change<User>();
            user.globalProgress = std::make_shared<GlobalProgress>();
            user.globalProgress->virtualCoins = 1000, user.globalProgress->premium = 50;
            user.h2hUserData = std::make_shared<H2HUserData>();
            user.h2hUserData->getTourEntry(1).maxTrophies =
                gameDataOf(server).h2hConfig.at(tour)->trophiesRequiredToUnlock;
        });
    }
    // Each call asks for "Ada" again, and the tests count on getting the same player back with all
    // earlier changes. ASSERT_FALSE leaves this function alone, not the test, so a failed call
    // lets its caller go on; loops therefore look at HasFailure themselves.
    void call(const std::function<void(ServerCall&)>& action) {
        const Failure failure = server.attempt("a test", [&] { action(server.callOf(server.addPlayer("Ada"))); });
        ASSERT_FALSE(failure) << failure.message();
    }
    // The list is copied out of the call, so it shows the moment of asking and has to be fetched
    // anew after a purchase or a wait. It is empty if the call fails.
    std::vector<Good> goods() {
        std::vector<Good> all;
        call([&](ServerCall& call) { all = assortment.of(call); });
        return all;
    }
    // Moves the test's clock and the server's in one step, so that now can be compared directly
    // with the times in the goods.
    void wait(Duration time) { server.step(now += time); }

    // Has to stand before assortment, which is built from it: members are initialised in the order
    // of their declaration.
    GameServer server;
    Assortment assortment{server};
    // Starting at half past, steps of whole hours and days land in the middle of an hour and not
    // on its border.
    Instant now = *readInstant("2026-01-01T00:30:00Z");
};

// What the parts of an offer cost one by one, as a customer would look it up.
float singly(const std::vector<Good>& goods, const StoreItemDefn& offer) {
    // Adds the first price of each matching good without looking at its currency, so an offer and
    // its parts must be priced in the same one for the sum to mean something.
    float sum = 0;
    for (auto& part : offer.metadata->items) {
        // The first good that matches counts. A bag must agree in type and tour, a pin pack in
        // type alone, and the other kinds in quantity; balls are known by their ball id instead of
        // a store type.
        const auto same = std::ranges::find_if(goods, [&](const Good& good) {
            const StoreItemDefn& item = *good.item;
            const auto& data = *item.metadata;
            using enum StoreItemDefn::ItemType;
            switch (part.itemType) {
                case Bag:
                    return item.storeItemType == "clubPack" && data.bagType == part.bagType && data.tour == part.tour;
                case PinPack: return item.storeItemType == "pinPack" && data.bagType == part.bagType;
                case Balls: return data.ballId == part.ballId && data.quantity == part.quantity;
                case Virtual: return item.storeItemType == "virtualPack" && data.quantity == part.quantity;
                case SpecialPins: return item.storeItemType == "specialPinPack" && data.quantity == part.quantity;
                case LuckyShots: return item.storeItemType == "luckyShots" && data.quantity == part.quantity;
                case LuckyPutts: return item.storeItemType == "miniGolf" && data.quantity == part.quantity;
                // A part of another kind matches nothing and so fails the expectation below, which
                // makes a new kind of part show up here.
                default: return false;
            }
        });
        EXPECT_NE(same, goods.end()) << offer.storeItemId << " has a " << enumText(part.itemType);
        // A part that is not sold singly has been reported already; it adds nothing, since the end
        // iterator has no good to read.
        if (same != goods.end()) sum += same->item->costs[0].price;
    }
    return sum;
}

// Keeps the keys and drops the texts, as the test asks whether a text exists, not what it says.
// The language file must exist and hold a JSON object.
std::set<std::string> textsOf(const std::string& language) {
    const Json all = readJson(*Folder("content/Data/Localization").read(language + ".lang"));
    std::set<std::string> keys;
    for (auto& [key, text] : *all.as<Json::Object>()) keys.insert(key);
    return keys;
}

}

TEST(FairStore, HoldsItsRulesEveryHourOfAYear) {
    Customer ada;
    const std::set<std::string> texts[] = {textsOf("en"), textsOf("de"), textsOf("ja")};
    std::map<std::string, Instant> seen;  // offers, and when they were there last
    // The offers of the hour before, which tell an offer that has just come from one that is
    // staying.
    std::set<std::string> present;
    int longestGap = 0, gap = 0;
    for (int hour = 0; hour < 365 * 24; ++hour, ada.wait(1h)) {
        const std::vector<Good> goods = ada.goods();
        std::set<std::string> offers;
        for (auto& good : goods) {
            const StoreItemDefn& item = *good.item;
            EXPECT_TRUE(!item.expirationDT || ada.now < *item.expirationDT) << item.id << " is over";
            if (item.storeItemType != StoreItemType::SPECIAL_OFFER) continue;
            offers.insert(item.storeItemId);
            // An offer is checked in full in the hour it appears. While it stays, only its expiry
            // is looked at, which also keeps the two-week rule from firing on it.
            if (present.contains(item.storeItemId)) continue;
            if (seen.contains(item.storeItemId))
                EXPECT_GE(ada.now - seen[item.storeItemId], std::chrono::weeks(2)) << item.storeItemId << " is back";
            const float sum = singly(goods, item), price = item.costs[0].price;
            // The badge is the saving in whole percent, cut and not rounded: parts worth 300 sold
            // for 200 give 100 * 100 / 300 = 33.3, so 33.
            EXPECT_EQ(item.metadata->badgeValue, int(100 * (sum - price) / sum)) << item.storeItemId;
            EXPECT_GT(item.metadata->badgeValue, 0) << item.storeItemId;
            EXPECT_FALSE(good.pays.empty());
            std::string key = "store." + item.storeItemId;
            // The six characters of "store." keep their dot and the dots after them become dashes:
            // the id "store.specialOffer.new-tour" has its text under
            // "store.store-specialOffer-new-tour".
            std::ranges::replace(key.begin() + 6, key.end(), '.', '-');
            for (auto& language : texts) EXPECT_TRUE(language.contains(key)) << key;
            const std::string& image = item.metadata->image;
            const std::size_t path = image.find("/images/");
            // Must stop the test here: npos + 1 wraps round to 0, and the whole string would be
            // looked up instead of the part from "images/" on.
            ASSERT_NE(path, image.npos) << item.storeItemId;
            EXPECT_TRUE(Folder("content").read(image.substr(path + 1))) << image;
        }
        // Counts hours in a row without an offer; one hour with an offer sets it back to 0.
        gap = offers.empty() ? gap + 1 : 0;
        longestGap = std::max(longestGap, gap);
        // Renewed in every hour the offer is there, so the two weeks run from its last hour and
        // not from its first. This has to come before offers is moved from.
        for (auto& offer : offers) seen[offer] = ada.now;
        present = std::move(offers);
        // Ends at the first bad hour, as the same fault would otherwise be reported for thousands
        // of hours.
        if (testing::Test::HasFailure()) return;
    }
    EXPECT_GE(seen.size(), 7u);
    EXPECT_LE(longestGap, 48) << "hours without any offer";
}

// A player who unlocks a tour gets an offer of their own: for two days, once, and not again for two weeks.
TEST(FairStore, AnOfferForOnePlayerEndsAndRests) {
    Customer ada;
    const std::string id = "store.specialOffer.new-tour";
    // Looks in the assortment as it is now; the null pointer for a missing offer lets the result
    // serve as a yes or no.
    auto offer = [&] {
        const auto goods = ada.goods();
        auto found = std::ranges::find_if(goods, [&](const Good& good) { return good.item->storeItemId == id; });
        return found == goods.end() ? nullptr : found->item;
    };
    auto unlock = [&](int tour) {
        ada.call([&](ServerCall& call) {
            call.player.change<User>().h2hUserData->getTourEntry(1).maxTrophies =
                gameDataOf(ada.server).h2hConfig.at(tour)->trophiesRequiredToUnlock;
        });
    };
    // Asks the player's own store state, where offer asks the assortment. The test wants both to
    // agree at each stage.
    auto isActive = [&] {
        bool isActive = false;
        ada.call([&](ServerCall& call) { isActive = call.player.get<User>().store->eligibleForContextualOffer(id); });
        return isActive;
    };
    EXPECT_FALSE(offer());
    unlock(2);
    ASSERT_TRUE(offer());
    EXPECT_TRUE(offer()->metadata->hidden && isActive()) << "the store shows it for the player's own state";
    // The two days are checked from both sides: the offer is there after 47 hours and gone at
    // exactly 48.
    ada.wait(47h);
    EXPECT_TRUE(offer());
    ada.wait(1h);
    EXPECT_FALSE(offer() || isActive());
    // This unlocking falls into the rest that began when the first offer ended, so it brings
    // nothing.
    unlock(3);
    EXPECT_FALSE(offer()) << "too soon";
    ada.wait(std::chrono::weeks(2));
    unlock(4);
    const StoreItem last = offer();
    ASSERT_TRUE(last);
    // Only the purchase is counted, without paying or giving anything, so it is the count alone
    // that has to end the offer.
    ada.call([&](ServerCall& call) { ada.assortment.count(call, {last, {}}); });
    EXPECT_FALSE(offer() || isActive()) << "bought";
}

// Each way from one to the other, with all the luck there is.
TEST(FairStore, NobodyWinsByChangingMoney) {
    for (int tour = 1; tour <= 6; ++tour) {
        Customer ada(tour);
        // The best rate found in each direction over thirty days, with the good that gave it kept
        // in best for the message.
        float coinsForGem = 0, gemsForCoin = 0;
        std::string best[2];
        for (int day = 0; day < 30; ++day, ada.wait(std::chrono::days(1)))
            for (auto& good : ada.goods()) {
                const CurrencyPrice& cost = good.item->costs[0];
                // Free goods change no money, and their price would be a division by zero.
                if (cost.price == 0) continue;
                float coins = 0, gems = 0;
                for (auto& pays : good.pays) {
                    // Fixed coins count as they are and drawn ones at their maximum, so the rate
                    // is that of the luckiest buyer.
                    coins += float(pays.things.virtualCoins) + float(pays.coins ? pays.coins->max : 0);
                    gems += float(pays.things.premium) + float(pays.gems ? pays.gems->max : 0);
                }
                if (cost.currency == CurrencyType::Premium && coins / cost.price > coinsForGem)
                    coinsForGem = coins / cost.price, best[0] = good.item->storeItemId;
                if (cost.currency == CurrencyType::Virtual && gems / cost.price > gemsForCoin)
                    gemsForCoin = gems / cost.price, best[1] = good.item->storeItemId;
                // A single purchase may not give back as much of its own currency as it costs,
                // which the product of the two rates below would not notice.
                EXPECT_TRUE(cost.currency != CurrencyType::Premium || gems < cost.price) << good.item->id;
                EXPECT_TRUE(cost.currency != CurrencyType::Virtual || coins < cost.price) << good.item->id;
            }
        // The product is what one gem becomes on a round trip: at 100 coins for a gem and 0.005
        // gems for a coin it is 0.5, a loss of half. From 1 on, changing back and forth would cost
        // nothing or pay.
        EXPECT_LT(coinsForGem * gemsForCoin, 1) << best[0] << " and " << best[1];
        // Without this, a store that lacks one direction would pass with a product of 0.
        EXPECT_GT(coinsForGem * gemsForCoin, 0);
    }
}

// The cards of each rarity are as many as the preview says, and each chance comes true within four deviations.
TEST(FairStore, BagsHoldWhatTheirPreviewPromises) {
    constexpr int times = 10'000;
    for (int tour = 1; tour <= 6; ++tour) {
        Customer ada(tour);
        const GlobalGameData& data = gameDataOf(ada.server);
        // Keyed by reward id, so a bag that is both on sale and in the list of types below is
        // drawn in one series.
        std::map<std::string, Reward> bags;
        for (auto& good : ada.goods())
            if (good.item->storeItemType == "clubPack" || good.item->storeItemType == "pinPack")
                bags[good.item->rewardId] = data.rewards.at(good.item->rewardId);
        for (BagType type : {BagType::bronze, BagType::silver, BagType::gold, BagType::platinum, BagType::diamond}) {
            const std::string id = "reward.mysterybox.tier-" + std::to_string(tour) + "." + std::string(enumText(type));
            bags[id] = data.rewards.at(id);
        }
        for (auto& [id, reward] : bags) {
            SCOPED_TRACE(id);
            const BagType type = getBagTypeFromRewardId(id);
            const bool hasPins = !reward.pinBags.empty();
            const auto& cards = data.mysteryBagDistribution.at(
                hasPins ? pinBagId(type, tour) : std::string(enumText(type)) + "." + std::to_string(tour));
            int hits = 0;
            std::int64_t least = 1'000'000, most = 0;
            ada.call([&](ServerCall& call) {
                for (int i = 0; i < times; ++i) {
                    const RewardedItem things = drawRewards(call, {reward}).things;
                    std::map<CardType, std::int64_t> found;
                    for (auto& pack : things.clubCardPacks)
                        found[data.clubProgressionConfig.at(pack.club).front()->cardType] += pack.count;
                    for (auto& pack : things.pinCardPacks)
                        found[data.pinProgressionConfig.at(pack.pin)->cardType] += pack.count;
                    // The numbers must be right in each single draw, not on average. A rarity that
                    // was not drawn is created as 0 by the lookup, so a bag without epic cards
                    // compares correctly.
                    if (found[CardType::common] != cards.numCommon || found[CardType::rare] != cards.numRare ||
                        found[CardType::epic] != cards.numEpic)
                        return ADD_FAILURE() << "other cards than promised";
                    hits += !things.ballCardPacks.empty();
                    least = std::min(least, things.virtualCoins), most = std::max(most, things.virtualCoins);
                }
            });
            if (testing::Test::HasFailure()) return;
            if (reward.coins)
                EXPECT_TRUE(least >= reward.coins->min && most <= reward.coins->max) << least << " " << most;
            if (reward.ballChances.empty()) continue;
            const double chance = reward.ballChances[0].percentChance / 100.0;
            // With a chance of 20 percent, 2000 hits are expected and one deviation is sqrt(10000
            // * 0.2 * 0.8) = 40, so 1840 to 2160 pass. At 100 percent the margin is 0 and each
            // draw must hit.
            EXPECT_NEAR(hits, times * chance, 4 * std::sqrt(times * chance * (1 - chance)));
        }
    }
}

// Common clubs come first, epic ones last, and in each rarity those that the player did not have.
TEST(FairStore, TheBestOfABagComesLast) {
    Customer ada(4);
    const GlobalGameData& data = gameDataOf(ada.server);
    ada.call([&](ServerCall& call) {
        auto& inventory = call.player.change<User>().inventory = std::make_shared<Inventory>();
        int number = 0;
        for (auto& [id, levels] : data.clubProgressionConfig)
            if (++number % 2) inventory->clubs[id] = std::make_shared<InventoryClub>(InventoryClub{id, 1});
        for (int i = 0; i < 200; ++i) {
            std::vector<std::pair<CardType, bool>> order;
            Reward two;
            two.bags = {{BagType::gold, 4}, {BagType::diamond, 4}};
            // Both rewards are drawn in one go, so the order has to hold across all four bags and
            // not just within each.
            for (auto& pack : drawRewards(call, {two, two}).things.clubCardPacks)
                order.emplace_back(data.clubProgressionConfig.at(pack.club).front()->cardType,
                                   !inventory->clubs.contains(pack.club));
            EXPECT_GT(order.size(), 3u);
            // Pairs compare by rarity first and then by the flag, where false sorts before true: a
            // known common, a new common, a known epic is in order. This relies on CardType rising
            // from common to epic.
            EXPECT_TRUE(std::ranges::is_sorted(order));
        }
    });
}

// This player wins three matches a day, each with a bag, and spends all coins on what is of use.
TEST(FairStore, HasSomethingForEverybodyOnTheSecondDayAndOnTheHundredth) {
    Customer ada;
    const GlobalGameData& data = gameDataOf(ada.server);
    // Club cards are of use while the player still wants some of that club; all other goods count
    // as useful.
    const auto isOfUse = [](const ServerCall& call, const StoreItemDefn& item) {
        const auto* card = dynamic_cast<const DailyClubStoreItemDefn*>(&item);
        return !card || cardsWanted(call, card->clubId) > 0;
    };
    for (int day = 1; day <= 100; ++day, ada.wait(std::chrono::days(1))) {
        SCOPED_TRACE("day " + std::to_string(day));
        ada.call([&](ServerCall& call) {
            // Looked up anew each day, so the income follows the highest tour as the trophies
            // grow.
            const H2HConfigItem& tour = *data.h2hConfig.at(highestTourOf(call));
            Reward won;
            won.bags = {{BagType::bronze}, {BagType::silver}, {BagType::bronze}};
            won.trophies = 3 * tour.trophiesEarned;
            won.things.virtualCoins = 3 * tour.coinCost;
            giveReward(call, won);
        });
        int free = 0, useful = 0;
        // Buys at most one good and tells whether it did. The list is from before the purchase, so
        // the rest of it is passed over and the next round fetches a new one.
        auto buyAny = [&](bool mayChangeMoney) {
            bool hasBought = false;
            for (auto& good : ada.goods()) {
                const StoreItemDefn& item = *good.item;
                const bool isMoney = item.storeItemType == StoreItemType::PREMIUM_PACK;
                if (hasBought || isMoney != mayChangeMoney) continue;
                ada.call([&](ServerCall& call) {
                    // The order matters: pay is tried last, so no money is taken for something of
                    // no use.
                    if (!isOfUse(call, item) || !pay(call, item.costs[0])) return;
                    giveReward(call, good.pays);
                    ada.assortment.count(call, good);
                    // Changing gems or coins is a means and not a find, so it counts neither as
                    // free nor as useful.
                    if (!isMoney) ++(item.costs[0].price == 0 ? free : useful);
                    hasBought = true;
                });
            }
            return hasBought;
        };
        // The condition does all the work. Money is changed only when nothing else can be bought,
        // and then the goods are tried again; fifty rounds bound the day.
        for (int times = 0; times < 50 && (buyAny(false) || buyAny(true)); ++times) {
        }
        EXPECT_GT(free, 0);
        EXPECT_GT(useful, 0);
        if (testing::Test::HasFailure()) return;
    }
}
