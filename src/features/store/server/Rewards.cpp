#include "features/store/server/Rewards.h"

#include <cmath>
#include <limits>

#include "engine/text/PlainText.h"
#include "features/equipment/PinServiceApi.h"
#include "features/h2h/HighestTour.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/minigames/LuckyShotUserData.h"
#include "features/minigames/MiniGamesUserData.h"
#include "features/progression/Deeds.h"
#include "features/store/MysteryBoxUserData.h"
#include "features/store/RewardIds.h"
#include "features/store/server/RewardDraw.h"
#include "features/store/service/StoreCommands.h"
#include "models/CountedCurrencies.h"
#include "server/GameDataPage.h"

namespace Game {

namespace {

constexpr int bagSlots = 4;

// The parts of a pack's id: "balls.dewdrop.5", "pins.pin_compass_1.2", "pins.tier-3.silver",
// "store.clubPack.tier-3.gold".
struct PackId {
    explicit PackId(const std::string& id) {
        count = readNumber<int>(id.substr(id.rfind('.') + 1));
        if (!count) bag = {getBagTypeFromRewardId(id), isHighestTierReward(id) ? 0 : getTourFromRewardId(id)};
        const std::size_t first = id.find('.'), second = id.find('.', first + 1);
        if (first != id.npos && second != id.npos) what = id.substr(first + 1, second - first - 1);
    }
    std::string pin() const { return what.substr(what.find('_') + 1); }  // without the word for its picture

    std::string what;
    std::optional<int> count;  // none for a bag, whose id ends with its type
    Reward::Bag bag;
};

std::vector<PackId> readIds(const std::vector<std::string>& ids) { return {ids.begin(), ids.end()}; }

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
    for (auto& pack : readIds(ids)) reward.things.ballCardPacks.push_back({pack.what, pack.count.value_or(0)});
}

// What a player owns. Things are added to it, and prices are taken from it.
class Holdings {
public:
    explicit Holdings(ServerCall& call) : call(call), user(call.player.change<User>()) {
        if (!user.inventory) user.inventory = std::make_shared<Inventory>();
        if (!user.globalProgress) user.globalProgress = std::make_shared<GlobalProgress>();
        if (!user.h2hUserData) user.h2hUserData = std::make_shared<H2HUserData>();
        if (!user.rewards) user.rewards = std::make_shared<Rewards>();
    }

    // False if less than nothing would be left, or if it is no currency to pay with.
    bool add(CurrencyType currency, std::int64_t amount) {
        if (std::int64_t* balance = findBalance(*user.globalProgress, currency)) {
            call.sideband().globalProgress = user.globalProgress;
            return addTo(*balance, amount);
        }
        // The pages of the season and of the courses count these themselves, when they hear what was won.
        if (currency == CurrencyType::RewardSeasonPoints || currency == CurrencyType::MasteryPins) return false;
        if (currency == CurrencyType::LuckyShots && !user.luckyShotUserData)
            user.luckyShotUserData = std::make_shared<LuckyShotUserData>();
        if (currency == CurrencyType::LuckyPutts) {
            if (!user.miniGamesUserData) user.miniGamesUserData = std::make_shared<MiniGamesUserData>();
            if (!user.miniGamesUserData->miniGolf) user.miniGamesUserData->miniGolf.emplace();
        }
        int* count = findCount(user, currency, &call.sideband());
        return count && addTo(*count, amount);
    }

    // The first card of a club is the club itself; the others are points towards its next level.
    void addClub(const std::string& id, int cards) {
        auto club = owned(user.inventory->clubs, id, &InventoryClub::clubId);
        club->upgradePoints += club->level ? cards : cards - 1;
        club->level = std::max(club->level, 1);
        tell(call.sideband().updatedInventoryClubs, club);
    }
    void addBall(const std::string& id, int count) {
        auto ball = owned(user.inventory->balls, id, &InventoryBall::ballId);
        ball->quantity += count;
        tell(call.sideband().updatedInventoryBalls, ball);
    }
    void addPin(const std::string& id, int count) {
        auto pin = owned(user.inventory->pins, id, &InventoryPin::pinId);
        pin->quantity += count;
        auto& told = call.sideband().inventoryPins;
        if (!told) told.emplace();
        (*told)[id] = pin;
    }
    void addSpecialPin(SpecialPin pin, int count) {
        user.inventory->specialPins[pin] += count;
        call.sideband().specialPins = user.inventory->specialPins;
    }
    void addPinsEarned(int count) { call.sideband().pinsEarned = user.numberOfPinsEarned += count; }

    int addTrophies(int count) {
        const int tour = highestTourOf(call);
        TourEntry& entry = user.h2hUserData->getTourEntry(tour);
        const auto* config = gameDataOf(call.server).h2hConfig.get(tour);
        if (config) count = std::clamp(count, 0, std::max((*config)->maxTrophies - entry.trophies, 0));
        entry.trophies += count;
        entry.maxTrophies = std::max(entry.maxTrophies, entry.trophies);
        auto& told = call.sideband().updatedTourEntries;
        if (!told) told.emplace();
        std::erase_if(*told, [tour](const TourEntry& each) { return each.tour == tour; });
        told->push_back(entry);
        return count;
    }

    std::vector<std::shared_ptr<RewardGrant>>& grants() { return user.rewards->rewardsToClaim; }

private:
    template <class Number>
    static bool addTo(Number& balance, std::int64_t amount) {
        if (amount < -std::int64_t(balance)) return false;
        balance += Number(std::min(amount, std::int64_t(std::numeric_limits<Number>::max() - balance)));
        return true;
    }
    template <class T>
    static std::shared_ptr<T> owned(Map<std::string, std::shared_ptr<T>>& all, const std::string& id,
                                    std::string T::*idOf) {
        auto& one = all[id];
        if (!one) {
            one = std::make_shared<T>();
            (*one).*idOf = id;
        }
        return one;
    }
    template <class T>
    static void tell(std::optional<std::vector<std::shared_ptr<T>>>& list, const std::shared_ptr<T>& item) {
        if (!list) list.emplace();
        if (std::ranges::find(*list, item) == list->end()) list->push_back(item);
    }

    ServerCall& call;
    User& user;
};

std::int64_t amountOf(const CurrencyPrice& price) {
    if (!(price.price >= 0) || price.price > 1e15f)
        throw std::invalid_argument("no price: " + std::to_string(price.price));
    return std::llround(price.price);
}

// What a player's grants pay, by their ids.
struct GrantedRewards {
    std::int64_t lastId = 0;
    Map<std::int64_t, Reward> unclaimed;
    Map<std::int64_t, int> clubPoints;  // that were given before the claim
    static void describe(Fields<GrantedRewards>& f) {
        f("lastId", &GrantedRewards::lastId);
        f("unclaimed", &GrantedRewards::unclaimed);
        f("clubPoints", &GrantedRewards::clubPoints);
    }
};

struct BagsWon {  // how many bags the player has ever won in slots
    int count = 0;
    static void describe(Fields<BagsWon>& f) { f("count", &BagsWon::count); }
};

struct TicketRoom {  // what prizes have added to the host's `ticketCapacity`
    int added = 0;
    static void describe(Fields<TicketRoom>& f) { f("added", &TicketRoom::added); }
};

// How many of the tickets that were won the player has room for. The player hears of the others. Without a setting
// there is room for all.
std::int64_t withRoom(ServerCall& call, CurrencyType ticket, std::int64_t won) {
    const auto capacity = readNumber<int>(gameDataOf(call.server).getSetting("ticketCapacity").value_or(""));
    if (!capacity) return won;
    const std::int64_t most = std::int64_t(*capacity) + call.player.get<TicketRoom>().added,
                       room = std::max<std::int64_t>(most - balanceOf(call.player.get<User>(), ticket), 0);
    if (won <= room) return won;
    TicketsLeftOutMessage told;
    told.ticket = ticket, told.added = room, told.won = won, told.most = most;
    call.player.push<StoreTopic>(told);
    return room;
}

Reward::Bag inOwnLeague(ServerCall& call, const Reward::Bag& bag) {
    return wonInLeague(call, bag, divisionIdOf(call.player.get<User>().leagueUserData));
}
int tourOf(const ServerCall& call, const Reward::Bag& bag) { return bag.tour > 0 ? bag.tour : highestTourOf(call); }

}

Reward::Reward(const RewardItem& item) : seasonRanks(item.rewardSeasonStageUnlocks), ticketRoom(item.ticketCapacity) {
    things.id = item.id;
    static_cast<RewardAmounts&>(things) = item;
    for (auto& pack : readIds(item.clubPackIds)) bags.push_back(pack.bag);
    addBallPacks(*this, item.ballPackIds);
    addPinPacks(*this, item.pinPackIds);
    if (!item.metadata) return;
    // The metadata describes a bag's content to players. If the item has an amount of its own, that is the same amount,
    // so it is not added again.
    const RewardItem::MetaData& open = *item.metadata;
    if (!things.virtualCoins) things.virtualCoins = open.virtualAmount.value_or(0);
    if (!things.virtualCoins) coins = open.virtualRange;
    if (!things.premium) things.premium = open.premiumAmount.value_or(0);
    if (!things.premium) gems = open.premiumRange;
    if (open.ballChance) ballChances.push_back(*open.ballChance);
}

Reward::Reward(const RewardInstance& instance) : trophies(instance.trophies) {
    things.id = instance.id;
    static_cast<RewardAmounts&>(things) = instance;
    if (instance.practiceTickets > 0) things.specialPins[SpecialPin::PRACTICE_PIN] += instance.practiceTickets;
    things.clubCardPacks = instance.clubCardPacks;
    things.ballCardPacks = instance.ballCardPacks;
    things.pinCardPacks = instance.pinCardPacks;
    if (instance.attributes && instance.attributes->bagType) bags.push_back({*instance.attributes->bagType});
}

Reward::Reward(const BagRewardPreview::RewardDefn& row) {
    things.virtualCoins = row.coins, things.premium = row.premium, things.masteryPins = row.masteryPins;
    things.specialPins = row.specialPins;
    if (row.clubDefn)
        clubCards.push_back({row.clubDefn->id, row.clubDefn->bagType, row.clubDefn->tier, row.getNumCommon(),
                             row.getNumRare(), row.getNumEpic()});
    if (row.ballDefn)
        for (auto& ball : row.ballDefn->balls) things.ballCardPacks.push_back({ball.id, ball.amount});
    if (!row.pinDefn) return;
    for (auto& pin : row.pinDefn->pins) things.pinCardPacks.push_back({pin.id, pin.amount});
    addPinPacks(*this, row.pinDefn->pinPackIds);
}

Reward::Reward(const BundleRewardDefn& bundle, std::optional<BagType> bagType) {
    things.virtualCoins = bundle.virtualCurrency;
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

RewardedItem giveReward(ServerCall& call, const Reward& promised) { return giveReward(call, std::vector{promised}); }

RewardedItem giveReward(ServerCall& call, const std::vector<Reward>& promised) {
    Reward reward = drawRewards(call, promised);
    RewardedItem& things = reward.things;
    Holdings holdings(call);
    if (reward.ticketRoom > 0) call.player.change<TicketRoom>().added += reward.ticketRoom;
    for (auto& each : currencies()) {
        std::int64_t& amount = things.*each.amount;
        amount = std::max<std::int64_t>(amount, 0);
        const bool isTicket = each.missing;
        if (isTicket) amount = withRoom(call, *each.type, amount);
        if (amount && each.type) holdings.add(*each.type, amount);
    }
    auto isNothing = [](auto& pack) { return pack.count <= 0; };
    std::erase_if(things.clubCardPacks, isNothing);
    std::erase_if(things.pinCardPacks, isNothing);
    for (auto& pack : things.clubCardPacks) holdings.addClub(pack.club, int(pack.count));
    for (auto& pack : things.ballCardPacks) holdings.addBall(pack.ball, int(pack.count));
    for (auto& pack : things.pinCardPacks) holdings.addPin(pack.pin, int(pack.count));
    for (auto& [pin, count] : things.specialPins)
        if (count > 0) holdings.addSpecialPin(pin, count);
    if (reward.pinsEarned > 0) holdings.addPinsEarned(reward.pinsEarned);
    if (reward.trophies > 0) reward.trophies = holdings.addTrophies(reward.trophies);
    call.server.tell(call, ThingsWon{things, reward.trophies, reward.seasonRanks});
    for (auto& each : promised) {
        for (auto& bag : each.bags) call.server.tell(call, BagOpened{bag.type, tourOf(call, bag)});
        for (auto& cards : each.clubCards) call.server.tell(call, BagOpened{cards.bagType, cards.tier});
        for (auto& bag : each.pinBags) call.server.tell(call, BagOpened{BagType::pin, tourOf(call, bag)});
        for (auto& bag : each.wonBags) (void)winBag(call, bag);
    }
    return things;
}

int freeBagSlots(const ServerCall& call) {
    std::size_t taken = 0;
    if (const auto& bags = call.player.get<User>().mysteryBoxUserData) taken += bags->entries.size();
    for (auto& [id, reward] : call.player.get<GrantedRewards>().unclaimed) taken += reward.wonBags.size();
    return std::max(bagSlots - int(taken), 0);
}

bool winBag(ServerCall& call, const Reward::Bag& bag) {
    if (!freeBagSlots(call)) return false;
    auto& bags = call.player.change<User>().mysteryBoxUserData;
    if (!bags) bags = std::make_shared<MysteryBoxUserData>();
    auto isFree = [&](int slot) { return !std::ranges::count(bags->entries, slot, &MysteryBoxEntry::slotIndex); };
    const Reward::Bag itsCards = inOwnLeague(call, bag);
    MysteryBoxEntry won;
    while (!isFree(won.slotIndex)) ++won.slotIndex;
    won.id = "bag-" + std::to_string(++call.player.change<BagsWon>().count);
    won.locked = true;
    won.bagType = itsCards.type;
    won.tier = itsCards.tour;
    won.numClubCards = itsCards.cards;
    bags->entries.insert(bags->entries.begin() + won.slotIndex, std::make_shared<MysteryBoxEntry>(won));
    call.sideband().mysteryBoxUserData = bags;
    return true;
}

bool pay(ServerCall& call, const CurrencyPrice& price) {
    const std::int64_t amount = amountOf(price);
    return amount == 0 || Holdings(call).add(price.currency, -amount);
}
void giveBack(ServerCall& call, const CurrencyPrice& price) {
    if (const std::int64_t amount = amountOf(price)) Holdings(call).add(price.currency, amount);
}

std::int64_t addGrant(ServerCall& call, std::shared_ptr<RewardGrant> grant, const Reward& pays) {
    auto& granted = call.player.change<GrantedRewards>();
    grant->grantId = ++granted.lastId;
    grant->grantTime = call.server.now();
    grant->rewardItem.virtualCoins = pays.certainCoins();
    Reward kept = pays;
    kept.wonBags.resize(std::min(kept.wonBags.size(), std::size_t(freeBagSlots(call))));
    for (auto& bag : kept.wonBags) bag = inOwnLeague(call, bag);  // the player may claim it in another league
    granted.unclaimed[grant->grantId] = std::move(kept);
    Holdings(call).grants().push_back(grant);
    auto& told = call.sideband().rewardsAdded;
    if (!told) told.emplace();
    told->push_back(std::move(grant));
    return granted.lastId;
}

void nameClubPoints(ServerCall& call, std::int64_t grantId, int points) {
    if (grantId && points > 0) call.player.change<GrantedRewards>().clubPoints[grantId] = points;
}

std::vector<ClaimedRewardGrant> claimGrants(ServerCall& call, const std::vector<std::int64_t>& grantIds) {
    std::vector<ClaimedRewardGrant> claimed;
    for (std::int64_t id : grantIds) {
        const Reward* waiting = call.player.get<GrantedRewards>().unclaimed.get(id);
        if (!waiting) continue;
        const Reward reward = *waiting;
        auto& granted = call.player.change<GrantedRewards>();
        const int clubPoints = granted.clubPoints.contains(id) ? granted.clubPoints.at(id) : 0;
        granted.unclaimed.erase(id), granted.clubPoints.erase(id);
        auto isClaimed = [id](auto& grant) { return grant->grantId == id; };
        auto& grants = Holdings(call).grants();
        const auto found = std::ranges::find_if(grants, isClaimed);
        const auto grant = found == grants.end() ? nullptr : *found;
        std::erase_if(grants, isClaimed);
        if (auto& told = call.sideband().rewardsAdded) std::erase_if(*told, isClaimed);
        claimed.push_back({id, giveReward(call, reward)});
        if (grant) call.server.tell(call, GrantClaimed{grant, claimed.back().rewardedItem});
        claimed.back().rewardedItem.clubSeasonPoints += clubPoints;
    }
    return claimed;
}

int highestTourOf(const ServerCall& call) {
    const GlobalGameData& gameData = gameDataOf(call.server);
    int highest = 1;
    for (auto& [tour, config] : gameData.h2hConfig)
        if (isTourOpen(gameData, *config, call.player.get<User>())) highest = std::max(highest, tour);
    return highest;
}

}
