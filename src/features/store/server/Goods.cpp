/*
 * Turns the price list in store/goods.json into goods for sale: an item with an id and one price,
 * and the rewards that its buyer gets. The constructor reads the list, takes out entries that fail
 * a trial build, and tries the players' own offers last, against what is left. After that the list
 * stays as it is, and the const methods build new goods from it on each call. Each good is made by
 * good(), which forms its id from type and name. specialOffer finds its parts by these ids among
 * the goods of always(), so a change to how a name is put together breaks the offers that list it.
 */
#include "features/store/server/Goods.h"

#include <cmath>

#include "server/GameDataPage.h"
#include "server/WrittenContent.h"

namespace Game {

// The strings are the keys of the content, and they need not match the members: isForceShown is
// written "force-show".
void SpecialOffer::describe(Fields<SpecialOffer>& f) {
    f("goods", &SpecialOffer::goods), f("saves", &SpecialOffer::saves), f("priority", &SpecialOffer::priority);
    f("image", &SpecialOffer::image), f("tag", &SpecialOffer::tag), f("title", &SpecialOffer::title);
    f("tagLocKey", &SpecialOffer::tagLocKey), f("tagType", &SpecialOffer::tagType);
    f("force-show", &SpecialOffer::isForceShown);
}
void OwnOffer::describe(Fields<OwnOffer>& f) {
    f("name", &OwnOffer::name), f("offer", &OwnOffer::offer), f("isForNewTour", &OwnOffer::isForNewTour);
    f("daysAway", &OwnOffer::daysAway), f("lasts", &OwnOffer::lasts);
}
void Goods::List::Bag::describe(Fields<Bag>& f) { f("type", &Bag::type), f("gems", &Bag::gems); }
void Goods::List::Balls::describe(Fields<Balls>& f) {
    f("ball", &Balls::ball), f("quantity", &Balls::quantity), f("gems", &Balls::gems);
}
// Six lists share this shape. The price is in coins for the list "gems" and in gems for the other
// five, and tier is read for masteryPins only.
void Goods::List::Pack::describe(Fields<Pack>& f) {
    f("quantity", &Pack::quantity), f("price", &Pack::price), f("tier", &Pack::tier);
}
void Goods::List::DailyClub::describe(Fields<DailyClub>& f) {
    f("rarity", &DailyClub::rarity), f("coins", &DailyClub::coins), f("perDay", &DailyClub::perDay);
}
void Goods::List::Pass::describe(Fields<Pass>& f) {
    f("name", &Pass::name), f("gems", &Pass::gems), f("rewardId", &Pass::rewardId);
}
// The constructor hands the same keys to keepUseful, which passes them on to isOfUse with the
// place of an entry, so keep both alike. A new list also needs a loop in always() or a method of
// its own, or nothing in it is sold.
void Goods::List::describe(Fields<List>& f) {
    f("bags", &List::bags), f("pinBags", &List::pinBags), f("balls", &List::balls), f("gems", &List::gems);
    f("coins", &List::coins), f("masteryPins", &List::masteryPins), f("practicePins", &List::practicePins);
    f("luckyShots", &List::luckyShots), f("luckyPutts", &List::luckyPutts), f("dailyClubs", &List::dailyClubs);
    f("seasonPass", &List::seasonPass), f("ownOffers", &List::ownOffers);
}

namespace {

using ItemType = StoreItemDefn::ItemType;

// The default item is made anew for each call, so no two goods share one. A caller with a derived
// item, as in dailyClub, passes it in with its own fields set; metadata that it already has is
// kept.
Good good(const std::string& type, const std::string& name, CurrencyPrice cost, Reward pays,
          std::shared_ptr<StoreItemDefn> item = std::make_shared<StoreItemDefn>()) {
    item->id = item->storeItemId = "store." + type + "." + name;
    item->storeItemType = type;
    item->costs = {cost};
    if (!item->metadata) item->metadata = StoreItemDefn::MetaData{};
    // A reward from the game data keeps the id it has. One put together here has none and takes
    // that of the item.
    if (pays.things.id.empty()) pays.things.id = item->storeItemId;
    return {std::move(item), {std::move(pays)}};
}

CurrencyPrice inGems(int price) { return {float(price), CurrencyType::Premium}; }
CurrencyPrice inCoins(int price) { return {float(price), CurrencyType::Virtual}; }

// How an offer shows this item among its contents.
StoreItemDefn::ItemInfo infoOf(const StoreItemDefn& item) {
    // Only types in this table can be part of an offer. A new type of good needs a row here before
    // an offer may contain it.
    static const std::pair<std::string_view, ItemType> types[] = {
        {StoreItemType::CLUB_PACK, ItemType::Bag},
        {StoreItemType::BALL_PACK, ItemType::Balls},
        {StoreItemType::VIRTUAL_PACK, ItemType::Virtual},
        {StoreItemType::PIN_PACK, ItemType::PinPack},
        {StoreItemType::MASTERY_PIN_PACK, ItemType::MasteryPins},
        {StoreItemType::LUCKY_SHOT, ItemType::LuckyShots},
        {StoreItemType::MINI_GOLF, ItemType::LuckyPutts},
        {StoreItemType::SPECIAL_PIN_PACK, ItemType::SpecialPins}};
    const auto* type =
        std::ranges::find(types, std::string_view(item.storeItemType), &std::pair<std::string_view, ItemType>::first);
    if (type == std::end(types)) throw std::runtime_error("no offer can have a " + item.storeItemType);
    StoreItemDefn::ItemInfo info;
    info.itemType = type->second;
    info.ballId = item.metadata->ballId;
    // Bags are made without setting a quantity, so anything below 1 is shown as 1.
    info.quantity = std::max(item.metadata->quantity, 1);
    info.bagType = item.metadata->bagType;
    info.tour = item.metadata->tour;
    return info;
}

}

static constexpr const char* file = "store/goods.json";

// Daily clubs are not tried here; dailyClub checks their terms whenever it is asked. The own
// offers must come after all keepUseful calls: tryOffer looks for their parts in the lists as they
// are by then, so an offer with a part that was taken out fails too.
Goods::Goods(GameServer& server) : Goods(server, readContent<List>(server, file)) {
    keepUseful("bags", &List::bags), keepUseful("pinBags", &List::pinBags), keepUseful("balls", &List::balls);
    keepUseful("gems", &List::gems), keepUseful("coins", &List::coins), keepUseful("masteryPins", &List::masteryPins);
    keepUseful("practicePins", &List::practicePins), keepUseful("luckyShots", &List::luckyShots);
    keepUseful("luckyPutts", &List::luckyPutts), keepUseful("seasonPass", &List::seasonPass);
    int place = 0;
    std::erase_if(list.ownOffers, [&](const OwnOffer& own) {
        return !isOfUse(server, file, {"ownOffers", std::to_string(place++)}, [&] { tryOffer(own.name, own.offer); });
    });
}

// Looks at each item as if nothing else were sold.
template <class Item>
void Goods::keepUseful(const char* name, std::vector<Item> List::*items) {
    // Counts the entries as they stand in the file, including those taken out, so that the place
    // given to isOfUse fits what the author of the content sees. It is captured by reference
    // because erase_if may copy its predicate.
    int place = 0;
    std::erase_if(list.*items, [&](const Item& item) {
        // This is the private constructor, which neither reads the file nor filters. The public
        // one would call keepUseful again without end.
        Goods alone(server, {});
        alone.list.*items = {item};
        return !isOfUse(server, file, {name, std::to_string(place++)}, [&] {
            // Each tour is tried because bags have a reward for each tour: an entry that works on
            // tour 1 may fail on tour 2. Only the list under test is filled, so always() and
            // seasonPass() return nothing but this entry.
            for (auto& [tour, config] : gameDataOf(server).h2hConfig) {
                std::vector<Good> sold = alone.always(tour);
                for (auto& pass : alone.seasonPass()) sold.push_back(pass);
                for (auto& good : sold)
                    if (good.item->costs.front().price <= 0) throw std::runtime_error("its price is not above 0");
            }
        });
    });
}

void Goods::tryOffer(const std::string& name, const SpecialOffer& offer) const {
    if (offer.goods.empty()) throw std::runtime_error("the offer has nothing in it");
    // The offer itself is not needed, only what specialOffer throws if a part is not sold or has
    // no price in gems.
    for (auto& [tour, config] : gameDataOf(server).h2hConfig) (void)specialOffer(name, offer, tour);
    // Texts come last, so a SmallMistake is thrown only if the offer can be built on all tours. A
    // missing title is reported before a missing tag text.
    const std::string missing = offer.title.empty() ? missingText(server, "store.store-specialOffer-" + name) : "";
    if (!missing.empty()) throw SmallMistake("the offer has no title, and " + missing);
    const std::string noTag = offer.tagLocKey.empty() ? "" : missingText(server, "store." + offer.tagLocKey);
    if (!noTag.empty()) throw SmallMistake("tagLocKey: " + noTag);
}

Good Goods::bagOf(const char* type, const List::Bag& bag, int tour) const {
    // The tour is part of both ids: on tour 3 the name starts with "tier-3.", which is what an
    // offer's "tier-*" turns into.
    const std::string name = "tier-" + std::to_string(tour) + "." + std::string(enumText(bag.type));
    const std::string rewardId = "reward.store." + std::string(type) + "." + name;
    Good made = good(type, name, inGems(bag.gems), gameDataOf(server).rewards.at(rewardId));
    made.item->rewardId = rewardId;
    made.item->metadata->bagType = bag.type;
    made.item->metadata->tour = tour;
    return made;
}

std::vector<Good> Goods::always(int tour) const {
    std::vector<Good> goods;
    const auto add = [&](const char* type, const std::string& name, CurrencyPrice cost, const Reward& pays,
                         int quantity) -> StoreItemDefn& {
        // The reference is to the item that the good points to, not to a place in the vector, so
        // it outlasts later additions.
        StoreItemDefn& item = *goods.emplace_back(good(type, name, cost, pays)).item;
        item.metadata->quantity = quantity;
        return item;
    };
    const auto amount = [](std::int64_t RewardAmounts::*what, int quantity) {
        Reward pays;
        pays.things.*what = quantity;
        return pays;
    };
    for (auto& bag : list.bags) goods.push_back(bagOf(StoreItemType::CLUB_PACK, bag, tour));
    for (auto& [ball, quantity, gems] : list.balls) {
        Reward pays;
        pays.things.ballCardPacks = {{ball, quantity}};
        const std::string name = ball + "." + std::to_string(quantity);
        add(StoreItemType::BALL_PACK, name, inGems(gems), pays, quantity).metadata->ballId = ball;
    }
    for (auto& bag : list.pinBags) goods.push_back(bagOf(StoreItemType::PIN_PACK, bag, tour));
    for (auto& [quantity, price, tier] : list.masteryPins) {
        // The reward depends on the quantity alone, while the item's id has the tier as well.
        // Packs of 5 for two tiers thus pay the same reward but remain two items.
        const std::string name = std::to_string(quantity), rewardId = "reward.store.masteryPinPack." + name;
        const std::string ofTier = tier ? "." + std::string(enumText(*tier)) : "";
        StoreItemDefn& item = add(StoreItemType::MASTERY_PIN_PACK, name + ofTier, inGems(price),
                                  gameDataOf(server).rewards.at(rewardId), quantity);
        item.rewardId = rewardId;
        if (tier) item.metadata->lockedMastery = enumText(*tier);
    }
    for (auto& pins : list.practicePins) {
        Reward pays;
        pays.things.specialPins[SpecialPin::PRACTICE_PIN] = pins.quantity;
        add(StoreItemType::SPECIAL_PIN_PACK, "practicePins." + std::to_string(pins.quantity), inGems(pins.price), pays,
            pins.quantity);
    }
    for (auto& shots : list.luckyShots)
        add(StoreItemType::LUCKY_SHOT, "bundle." + std::to_string(shots.quantity), inGems(shots.price),
            amount(&RewardAmounts::luckyShots, shots.quantity), shots.quantity);
    for (auto& putts : list.luckyPutts)
        add(StoreItemType::MINI_GOLF, "bundle." + std::to_string(putts.quantity), inGems(putts.price),
            amount(&RewardAmounts::miniGolfShots, putts.quantity), putts.quantity);
    // The names of gems and coins are the numbers of their pictures, beginning with the smallest pile.
    int pile = 0;
    // The name is the place in the list, from 0. Moving or removing an entry gives those after it
    // new ids, and for coins these are ids that offers may list.
    for (auto& gems : list.gems)
        add(StoreItemType::PREMIUM_PACK, std::to_string(pile++), inCoins(gems.price),
            amount(&RewardAmounts::premium, gems.quantity), gems.quantity);
    pile = 0;
    for (auto& coins : list.coins)
        add(StoreItemType::VIRTUAL_PACK, std::to_string(pile++), inGems(coins.price),
            amount(&RewardAmounts::virtualCoins, coins.quantity), coins.quantity);
    return goods;
}

Good Goods::dailyCoins(int coins, int gems) const {
    Reward pays;
    pays.things.virtualCoins = coins, pays.things.premium = gems;
    // The price is 0, which keepUseful would refuse, but these goods are not in always() and never
    // pass that check.
    Good daily = good(StoreItemType::VIRTUAL_PACK, "daily", inCoins(0), pays);
    daily.item->metadata->quantity = coins;
    // The amounts go into the item as well as into pays. The cast limits the assignment to the
    // RewardAmounts part of the new reward.
    static_cast<RewardAmounts&>(daily.item->rewardInstance.emplace()) = pays.things;
    daily.item->purchaseLimit = 1;
    return daily;
}

std::optional<Good> Goods::dailyClub(const std::string& clubId, int tour) const {
    const auto* levels = gameDataOf(server).clubProgressionConfig.get(clubId);
    if (!levels || levels->empty()) return std::nullopt;
    auto item = std::make_shared<DailyClubStoreItemDefn>();
    item->clubId = clubId;
    item->cardType = levels->front()->cardType;
    const auto terms = std::ranges::find(list.dailyClubs, item->cardType, &List::DailyClub::rarity);
    // No terms for this rarity, or a price of 0 or less, means that the club is not sold.
    if (terms == list.dailyClubs.end() || terms->coins <= 0) return std::nullopt;
    item->purchaseLimit = terms->perDay;
    Reward pays;
    pays.things.clubCardPacks = {{clubId, 1}};
    // The price doubles with each tour: 100 coins on tour 1 are 100 << 2 = 400 on tour 3. The tour
    // must be at least 1, as a shift by a negative number is undefined.
    return good(StoreItemType::DAILY_CLUB, clubId, inCoins(terms->coins << (tour - 1)), pays, item);
}

std::vector<Good> Goods::seasonPass() const {
    std::vector<Good> passes;
    // Passes are kept out of always(), so a special offer cannot contain one.
    for (auto& each : list.seasonPass) {
        Good& pass = passes.emplace_back(
            good(StoreItemType::REWARD_SEASON, each.name, inGems(each.gems), rewardCalled(server, each.rewardId)));
        pass.item->rewardId = each.rewardId;
        pass.item->purchaseLimit = 1;
    }
    return passes;
}

Good Goods::specialOffer(const std::string& name, const SpecialOffer& offer, int tour) const {
    const std::vector<Good> all = always(tour);
    std::vector<Reward> pays;
    std::vector<StoreItemDefn::ItemInfo> contents;
    float singly = 0;
    for (std::string id : offer.goods) {
        // Works on a copy of the id and replaces the first star only. An id listed twice is
        // charged, shown and paid twice.
        if (const std::size_t star = id.find('*'); star != id.npos) id.replace(star, 1, std::to_string(tour));
        auto part = std::ranges::find_if(all, [&](const Good& each) { return each.item->storeItemId == id; });
        if (part == all.end()) throw std::runtime_error("the store does not sell " + id);
        const CurrencyPrice& cost = part->item->costs.front();
        // The prices are added up, so they must share a currency. This rules out packs of gems,
        // which cost coins.
        if (cost.currency != CurrencyType::Premium) throw std::runtime_error(id + " has no price in gems");
        singly += cost.price;
        contents.push_back(infoOf(*part->item));
        pays.insert(pays.end(), part->pays.begin(), part->pays.end());
    }
    // Rounded down, but at least 1 gem. Parts worth 30 with saves at 25 give 22.5, so 22, and the
    // badge shows 100 * 8 / 30 = 26. The badge divides by singly, so the offer needs at least one
    // part, which tryOffer checks before it calls this.
    const float price = std::max(std::floor(singly * float(100 - offer.saves) / 100), 1.0f);
    Good made = good(StoreItemType::SPECIAL_OFFER, name, {price, CurrencyType::Premium}, {});
    // Replaces the empty reward that good() has put in. The rewards of the parts stay separate,
    // each with its own id.
    made.pays = std::move(pays);
    made.item->purchaseLimit = 1;
    made.item->metadata->items = std::move(contents);
    made.item->metadata->badgeValue = int(100 * (singly - price) / singly);  // the real saving
    made.item->metadata->bagType = BagType::special;
    made.item->metadata->priority = offer.priority;
    made.item->metadata->image = offer.image;
    // The metadata holds all languages as one JSON text. It is left unset if there are none, and
    // the same goes for the title below.
    if (!offer.tag.empty()) made.item->metadata->tagValue = writeJson(offer.tag);
    made.item->metadata->tagLocKey = offer.tagLocKey;
    if (offer.tagType) made.item->metadata->tagType = enumText(*offer.tagType);
    if (!offer.title.empty()) made.item->metadata->title = writeJson(offer.title);
    return made;
}

}
