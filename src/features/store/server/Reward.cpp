/*
 * Converts store items, reward instances, event prizes and bundles into the one form that can be
 * drawn and given. Fixed amounts and packs go into things, while bags, ranges and chances stay
 * open until RewardDraw decides them. Ids of packs are taken apart by PackId, and addPinPacks and
 * addBallPacks sort the results into the right lists. Nothing is random here, and no player is
 * needed.
 */
#include "engine/text/PlainText.h"
#include "features/equipment/PinServiceApi.h"
#include "features/store/RewardIds.h"
#include "features/store/server/Rewards.h"

// How the records that promise something become a Reward.
namespace Game {

namespace {

// The parts of a pack's id: "balls.dewdrop.5", "pins.pin_compass_1.2", "pins.tier-3.silver",
// "store.clubPack.tier-3.gold".
struct PackId {
    // The last part decides: "balls.dewdrop.5" has the count 5 and what is "dewdrop", while
    // "pins.tier-3.silver" has no number at its end and is read as a bag. An id with fewer than
    // two dots leaves what empty.
    explicit PackId(const std::string& id) {
        count = readNumber<int>(id.substr(id.rfind('.') + 1));
        // Tour 0 stands for the highest tour of the player, which is only known when the reward is
        // drawn.
        if (!count) bag = {getBagTypeFromRewardId(id), isHighestTierReward(id) ? 0 : getTourFromRewardId(id)};
        const std::size_t first = id.find('.'), second = id.find('.', first + 1);
        if (first != id.npos && second != id.npos) what = id.substr(first + 1, second - first - 1);
    }
    // "pin_compass_1" becomes "compass_1". Without an underscore, find gives npos, and adding 1
    // wraps it to 0, so the whole text is kept.
    std::string pin() const { return what.substr(what.find('_') + 1); }  // without the word for its picture

    std::string what;
    std::optional<int> count;  // none for a bag, whose id ends with its type
    Reward::Bag bag;
};

std::vector<PackId> readIds(const std::vector<std::string>& ids) { return {ids.begin(), ids.end()}; }

// An id without a count is a bag of pins. Otherwise a special pin is added to its counter, and any
// other pin becomes a card pack.
void addPinPacks(Reward& reward, const std::vector<std::string>& ids) {
    for (auto& pack : readIds(ids)) {
        const auto special = PinServiceApi::getSpecialPinOfStoreId(pack.pin());
        if (!pack.count)
            reward.pinBags.push_back(pack.bag);
        else if (special)
            reward.things.specialPins[*special] += *pack.count;
        else
            reward.things.pinCardPacks.push_back({pack.pin(), *pack.count});
    }
}
void addBallPacks(Reward& reward, const std::vector<std::string>& ids) {
    // A ball id without a number gets the count 0, and RewardDraw drops such a pack.
    for (auto& pack : readIds(ids)) reward.things.ballCardPacks.push_back({pack.what, pack.count.value_or(0)});
}

}

Reward::Reward(const RewardItem& item) : seasonRanks(item.rewardSeasonStageUnlocks), ticketRoom(item.ticketCapacity) {
    things.id = item.id;
    // Assigns only the amounts that both types have in common and leaves the rest of things alone.
    static_cast<RewardAmounts&>(things) = item;
    for (auto& pack : readIds(item.clubPackIds)) bags.push_back(pack.bag);
    addBallPacks(*this, item.ballPackIds);
    addPinPacks(*this, item.pinPackIds);
    if (!item.metadata) return;
    // The metadata describes a bag's content to players. If the item has an amount of its own, that is the same amount,
    // so it is not added again.
    const RewardItem::MetaData& open = *item.metadata;
    if (!things.virtualCoins) things.virtualCoins = open.virtualAmount.value_or(0);
    // A range counts only if there is no fixed amount, because RewardDraw adds the drawn number to
    // the fixed one and would otherwise pay both.
    if (!things.virtualCoins) coins = open.virtualRange;
    if (!things.premium) things.premium = open.premiumAmount.value_or(0);
    if (!things.premium) gems = open.premiumRange;
    if (open.ballChance) ballChances.push_back(*open.ballChance);
}

Reward::Reward(const RewardInstance& instance) : trophies(instance.trophies) {
    things.id = instance.id;
    static_cast<RewardAmounts&>(things) = instance;
    // Practice tickets are kept as special pins, so they are given the same way as those.
    if (instance.practiceTickets > 0) things.specialPins[SpecialPin::PRACTICE_PIN] += instance.practiceTickets;
    things.clubCardPacks = instance.clubCardPacks;
    things.ballCardPacks = instance.ballCardPacks;
    things.pinCardPacks = instance.pinCardPacks;
    if (instance.attributes && instance.attributes->bagType) bags.push_back({*instance.attributes->bagType});
}

Reward::Reward(const BagRewardPreview::RewardDefn& row) {
    things.virtualCoins = row.coins, things.premium = row.premium, things.masteryPins = row.masteryPins;
    things.specialPins = row.specialPins;
    // These are numbers of cards per rarity, not clubs yet. RewardDraw picks the clubs by the
    // player's highest tour and does not look at the tier given here.
    if (row.clubDefn)
        clubCards.push_back({row.clubDefn->id, row.clubDefn->bagType, row.clubDefn->tier, row.getNumCommon(),
                             row.getNumRare(), row.getNumEpic()});
    if (row.ballDefn)
        for (auto& ball : row.ballDefn->balls) things.ballCardPacks.push_back({ball.id, ball.amount});
    // A row without pins ends here, so anything that does not concern pins has to come before this
    // line.
    if (!row.pinDefn) return;
    for (auto& pin : row.pinDefn->pins) things.pinCardPacks.push_back({pin.id, pin.amount});
    addPinPacks(*this, row.pinDefn->pinPackIds);
}

Reward::Reward(const BundleRewardDefn& bundle, std::optional<BagType> bagType) {
    things.virtualCoins = bundle.virtualCurrency;
    // The bundle knows only the tier, so without a type from the caller it gives no bag.
    if (bagType && bundle.clubTier > 0) bags.push_back({*bagType, bundle.clubTier});
    for (auto& ball : bundle.balls) things.ballCardPacks.push_back({ball.id, ball.amount});
    for (auto& pin : bundle.pins) things.pinCardPacks.push_back({pin.id, pin.amount});
    addBallPacks(*this, bundle.ballPackIds);
    addPinPacks(*this, bundle.pinPackIds);
}

void Reward::Bag::describe(Fields<Bag>& f) {
    f("type", &Bag::type), f("tour", &Bag::tour), f("cards", &Bag::cards), f("isOfThisTour", &Bag::isOfThisTour);
}
void Reward::describe(Fields<Reward>& f) {
    f("things", &Reward::things), f("trophies", &Reward::trophies), f("pinsEarned", &Reward::pinsEarned);
    f("seasonRanks", &Reward::seasonRanks), f("ticketRoom", &Reward::ticketRoom);
    f("bags", &Reward::bags), f("wonBags", &Reward::wonBags);
    f("clubCards", &Reward::clubCards);
    f("pinBags", &Reward::pinBags), f("coins", &Reward::coins), f("gems", &Reward::gems);
    f("ballChances", &Reward::ballChances), f("boosts", &Reward::boosts);
}

}
