/*
 * Works out what the confirmation window says and shows about a purchase: name, picture, contents,
 * title and body. contentsOf makes a Describer for one purchase, whose describe method picks a
 * branch by the item's type. That branch fills the shared result with a name, a picture and
 * perhaps the inside of a bag, and addWords then builds the sentences from it. Offers pass through
 * the same helpers as single packs, so a change to clubBag or pinBag affects both.
 */
#include "features/store/shop/PurchaseContents.h"

#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "features/equipment/PinServiceApi.h"
#include "features/store/MysteryBoxServiceApi.h"
#include "features/store/RewardIds.h"
#include "features/store/RewardServiceApi.h"
#include "features/store/StoreServiceApi.h"
#include "features/store/StoreUIUtil.h"
#include "features/store/shop/OfferPart.h"
#include "ui/localization/LocManager.h"

namespace Game {

namespace {

using ItemInfo = StoreItemDefn::ItemInfo;
using enum StoreItemDefn::ItemType;

std::string numberOf(std::int64_t number) { return toText(number, NumberFormat::Thousands); }

// A fixed amount wins over a range. A range from 10 to 20 gives "10 - 20", and with neither the
// text is empty.
std::string amounts(const std::optional<int>& fixed, const std::optional<RewardItem::Range>& range) {
    if (fixed) return formatCurrenyAmount(*fixed);
    if (!range) return {};
    return formatCurrenyAmount(range->min) + " - " + formatCurrenyAmount(range->max);
}

// Money has a second name for the middle of a text, and for one of it: a heading says "Gems", a sentence "10 gems".
std::string amountText(std::int64_t number, const Currency& currency) {
    const std::string amount = numberOf(number);
    const Replacements replacements{{"amount", amount}};
    if (currency.type == CurrencyType::Premium) return amount + " " + translate("store", "cash", replacements);
    if (currency.type == CurrencyType::Virtual) return amount + " " + translate("store", "coins", replacements);
    return amount + " " + translate("base", currency.name);
}

// "10 gems, 100 coins"
std::string amountsText(const RewardAmounts& amounts) {
    std::string text;
    // Each currency in the table points to the field of the amounts that holds its number, so a
    // new entry is counted here without further code. Amounts of zero or less are left out.
    for (auto& each : currencies())
        if (amounts.*each.amount > 0) addToList(text, amountText(amounts.*each.amount, each));
    return text;
}

// Adds the chances and amounts of a reward definition.
void addChances(BagContents& bag, const RewardItem::MetaData& reward) {
    bag.coins = amounts(reward.virtualAmount, reward.virtualRange);
    bag.gems = amounts(reward.premiumAmount, reward.premiumRange);
    if (!reward.ballChance) return;
    const auto& chance = *reward.ballChance;
    // For the mystery ball the id is not passed on, as it names no particular ball; its chance is
    // still shown.
    if (chance.ballId != StoreUIUtil::MYSTERY_BALL_ID) bag.ballId = chance.ballId;
    // A chance of 25 with a quantity of 3 becomes 25 as a percentage, the word for "for", and 3.
    // Without a quantity only the percentage is written.
    bag.ball = inPercent(std::to_string(chance.percentChance));
    if (chance.quantity) bag.ball += " " + translate("common", "for") + " " + std::to_string(*chance.quantity);
}
void addCards(BagContents& bag, const std::optional<MysteryBagDistribution>& cards) {
    // If there is no distribution, the three counts keep the values they had.
    if (cards) bag.common = cards->numCommon, bag.rare = cards->numRare, bag.epic = cards->numEpic;
}

class Describer {
public:
    // The purchase and its item are held by reference and must outlive this object, and the item
    // must not be null. The metadata is a copy, so that an item without any gets an empty one and
    // the methods below need no check.
    explicit Describer(const ConfirmPurchaseLoadData& purchase)
        : purchase(purchase),
          item(*purchase.storeItemDefn),
          metadata(item.metadata ? *item.metadata : StoreItemDefn::MetaData()) {}

    // The order matters: the branch sets the name, then the gift flag is set, and addWords reads
    // both. The result is moved out at the end, so call this once per object.
    PurchaseContents describe() {
        namespace Type = StoreItemType;
        const std::string& type = item.storeItemType;
        if (type == Type::CLUB_PACK)
            clubBag(item.rewardId, metadata.bagType, metadata.tour);
        else if (type == Type::PIN_PACK)
            pinBag(metadata.bagType, metadata.tour);
        else if (type == Type::MASTERY_PIN_PACK)
            masteryPins();
        else if (type == Type::SPECIAL_PIN_PACK)
            specialPins();
        else if (type == Type::LUCKY_SHOT || type == Type::MINI_GOLF || type == Type::REWARD_SEASON)
            shown.picture = "Images/lucky-shot/Shots-3";
        else if (type == Type::SPECIAL_OFFER)
            purchase.rewardItem ? partOfOffer(*purchase.rewardItem) : offer();
        else
            pack();
        const bool arePins = type == Type::PIN_PACK || type == Type::MASTERY_PIN_PACK || type == Type::SPECIAL_PIN_PACK;
        // Goes by the type of the store item, so pins inside a special offer do not take this
        // picture.
        if (arePins) shown.pictureUrl = metadata.image;
        // Only the first cost is looked at, and an item without costs is no gift. A part chosen
        // from an offer is not called a gift either, even if the offer is free.
        shown.isGift = !purchase.rewardItem && !item.costs.empty() && item.costs[0].price <= 0;
        addWords();
        return std::move(shown);
    }

private:
    std::optional<RewardItem> reward(const std::string& id) const {
        return getService<RewardServiceApi>().rewardItemFromRewardId(id);
    }
    static const MysteryBoxServiceApi& boxes() { return getService<MysteryBoxServiceApi>(); }

    // Name and picture come first, so that the bag can still be shown when its reward has no
    // definition; then there is just no inside.
    void clubBag(const std::string& rewardId, BagType bag, int tour) {
        shown.name = translate("ftue", "end.reward-bag", {{"type", BagTypeUtil::getBagTypeDisplayName(bag)}});
        shown.picture = StoreUIUtil::bagPicture(bag);
        if (bag == BagType::special) shown.pictureUrl = confirmPicture();
        const auto definition = reward(rewardId);
        if (!definition || !definition->metadata) return;
        // The inside is created here, which addCards on the next line relies on.
        addChances(shown.inside.emplace(), *definition->metadata);
        addCards(*shown.inside, boxes().getMysteryBagDistribution(bag, tour));
    }
    // Builds the reward id from the part, since the offer's own reward id is not that of the bag.
    // Tour 3 and a gold bag give "reward.store.clubPack.tier-3.gold".
    void clubBag(const ItemInfo& part) {  // of an offer
        clubBag("reward.store.clubPack.tier-" + std::to_string(part.tour) + "." + std::string(enumText(part.bagType)),
                part.bagType, part.tour);
    }
    void pinBag(BagType bag, int tour) {
        shown.name = translate("store", "confirmation.pinPack", {{"type", BagTypeUtil::getBagTypeDisplayName(bag)}});
        shown.picture = StoreUIUtil::pinBagPicture(bag);
        // Unlike for a club bag, the inside is made even when no distribution is found, so it is
        // still marked as holding pins.
        shown.inside.emplace().arePins = true;
        addCards(*shown.inside, boxes().getMysteryBagDistribution(pinBagId(bag, tour)));
    }
    void masteryPins() {
        shown.name = translate("store", "masteryPinPack-confirm");
        shown.picture = masteryPinPicture(metadata.lockedMastery);
    }
    void specialPins() {
        const SpecialPin pin = getSpecialPinFromStoreId(item.storeItemId);
        shown.name = translate("store", "specialPinPack." + PinServiceApi::getSpecialPinStoreId(pin) + "-confirm");
        shown.picture = PinServiceApi::getSpecialPinPath(pin);
    }
    // Returns true if the part is money and has been described. On false nothing has been changed,
    // and the caller goes on with its other cases.
    bool countedPart(const ItemInfo& part) {
        constexpr int pile = 2;
        const Currency* counted = currencyOf(part.itemType);
        if (!counted) return false;
        shown.name = translate("base", counted->name);
        shown.picture = RewardUtil::pictureOf(*counted, pile);
        return true;
    }

    void partOfOffer(const ItemInfo& part) {
        // The offer's title is the name for parts that have no case below, such as balls. The
        // other branches replace it.
        shown.name = titleOf(item);
        if (countedPart(part)) return;
        switch (part.itemType) {
            case Bag: return clubBag(part);
            case PinPack: return pinBag(part.bagType, part.tour);
            case MasteryPins: return masteryPins();
            case SpecialPins: return specialPins();
            default: return;
        }
    }

    void offer() {
        const auto& parts = metadata.items;
        shown.name = titleOf(item);
        // An offer of a single thing is described as that thing where possible. Balls and single
        // pins drop through to the picture of the offer, as do offers with several parts.
        if (parts.size() == 1) {
            const ItemInfo& only = parts[0];
            if (countedPart(only)) return;
            if (only.itemType == PinPack) return pinBag(only.bagType, only.tour);
            if (only.itemType == MasteryPins) return masteryPins();
            if (only.itemType == SpecialPins) return specialPins();
            // A bag with a picture of its own in the offer keeps that picture instead of the usual
            // one for its type.
            if (only.itemType == Bag && metadata.bagImage.empty()) return clubBag(only);
        }
        shown.pictureUrl = confirmPicture();
        // Without a picture address the offer is marked as made of parts, and no picture is set
        // for it here.
        shown.isOfParts = shown.pictureUrl.empty();
        if (!shown.isOfParts) shown.picture = StoreUIUtil::bagPicture(BagType::special);  // until its own has come
    }
    const std::string& confirmPicture() const {
        return metadata.confirmImage.empty() ? metadata.bagImage : metadata.confirmImage;
    }

    // Coins, gems and all types that have no text of their own here.
    void pack() {
        const std::string title = titleOf(item);
        // Without a title the name stays empty, and addWords then writes nothing at all.
        if (!title.empty()) shown.name = title + " " + textOr("store", item.storeItemType, "");
        // The exact amounts of a reward instance come before the general amount of the item. An
        // amount of 0 leaves the parts empty, so that "0 coins" is not shown.
        if (item.rewardInstance)
            shown.parts = amountsText(*item.rewardInstance);
        else if (const std::int64_t amount = amountIn(item); amount > 0)
            shown.parts = numberOf(amount) + " " +
                          translate("store", item.storeItemType == StoreItemType::PREMIUM_PACK ? "cash" : "coins");
        shown.picture = "Images/store/" + dashed(item.storeItemId);
    }

    // Has to run last. A part of an offer gets its own words, a gift only a title, and everything
    // else the question whether to buy it, with the number of pins put before the name for mastery
    // and special pins.
    void addWords() {
        if (shown.name.empty()) return;
        if (purchase.rewardItem) return addWordsOfPart(*purchase.rewardItem);
        if (shown.isGift) return void(shown.title = titleOf(item));
        std::string what = shown.name;
        if (item.storeItemType == StoreItemType::MASTERY_PIN_PACK) {
            // A reward with 10 mastery pins puts "10 " before the name; if the reward is unknown,
            // the name stands alone.
            if (const auto pins = reward(item.rewardId)) what = numberOf(pins->masteryPins) + " " + what;
        } else if (item.storeItemType == StoreItemType::SPECIAL_PIN_PACK) {
            what = numberOf(metadata.quantity) + " " + what;
        }
        shown.body = translate("store", "confirmation.purchase", {{"item", what}});
        // A single part is already named in the sentence, so the list is written only for two or
        // more.
        if (metadata.items.size() > 1) shown.parts = partsText(item);
    }
    void addWordsOfPart(const ItemInfo& part) {
        shown.title = shown.name;
        // A bag shows its tour, a pin pack gets no body, and other parts show their number: a
        // quantity of 12 gives "12 " and the name.
        if (part.itemType == Bag)
            shown.body = translate("common", "label.tour", {{"value", std::to_string(part.tour)}});
        else if (part.itemType != PinPack)
            shown.body = numberOf(part.quantity) + " " + shown.name;
    }

    const ConfirmPurchaseLoadData& purchase;
    const StoreItemDefn& item;
    const StoreItemDefn::MetaData metadata;
    PurchaseContents shown;
};

}

PurchaseContents contentsOf(const ConfirmPurchaseLoadData& purchase) { return Describer(purchase).describe(); }

// A positive quantity in the metadata wins. Otherwise the larger of the reward's premium and coin
// amounts is taken, so 0 premium and 5000 coins give 5000; an unknown reward gives 0. The number
// does not tell its currency, which the caller has to know from the item's type.
std::int64_t amountIn(const StoreItemDefn& item) {
    if (item.metadata && item.metadata->quantity > 0) return item.metadata->quantity;
    const auto reward = getService<RewardServiceApi>().rewardItemFromRewardId(item.rewardId);
    return reward ? std::max(reward->premium, reward->virtualCoins) : 0;
}

}
