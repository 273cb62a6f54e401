/*
 * Pays out what players win, takes what they pay, and keeps grants until they are claimed.
 * Immediate rewards and claimed grants both end in giveReward, which draws the promises into one
 * result, books it through Holdings and tells the server's listeners. Bags for slots go through
 * winBag, while addGrant settles their cards and reserves their slots in advance. The two paths
 * share the player's GrantedRewards: freeBagSlots counts the bags waiting there, so a grant must
 * leave that record before its reward is given.
 */
#include "features/store/server/Rewards.h"

#include <cmath>

#include "engine/text/PlainText.h"
#include "features/h2h/TourRules.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/progression/Deeds.h"
#include "features/store/MysteryBoxUserData.h"
#include "features/store/server/Holdings.h"
#include "features/store/server/RewardDraw.h"
#include "features/store/service/StoreCommands.h"
#include "server/GameDataPage.h"

namespace Game {

namespace {

constexpr int bagSlots = 4;

// The price in whole units, rounded to the nearest: 2.5 becomes 3, and 0.4 becomes 0.
std::int64_t amountOf(const CurrencyPrice& price) {
    // The negated comparison refuses NaN as well, since NaN >= 0 is false. The upper limit keeps
    // infinity and amounts too large for the integer away from llround.
    if (!(price.price >= 0) || price.price > 1e15f)
        throw std::invalid_argument("no price: " + std::to_string(price.price));
    return std::llround(price.price);
}

// What a player's grants pay, by their ids.
struct GrantedRewards {
    // Counted up before use, so the first grant has id 1 and 0 can stand for no grant.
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
    // With a capacity of 10, 2 added by prizes and a balance of 9, there is room for 3. Of 5
    // tickets won the player then gets 3, and the message names 3, 5 and 12. A balance above the
    // limit gives room 0, not a negative amount.
    const std::int64_t most = std::int64_t(*capacity) + call.player.get<TicketRoom>().added;
    const std::int64_t room = std::max<std::int64_t>(most - balanceOf(call.player.get<User>(), ticket), 0);
    if (won <= room) return won;
    TicketsLeftOutMessage told;
    told.ticket = ticket, told.added = room, told.won = won, told.most = most;
    call.player.push<StoreTopic>(told);
    return room;
}

// Fixes the number of cards by the player's present division. A bag from a grant comes through
// here twice, in addGrant and again in winBag, but the second pass leaves a number that is already
// decided as it is.
Reward::Bag inOwnLeague(ServerCall& call, const Reward::Bag& bag) {
    return wonInLeague(call, bag, divisionIdOf(call.player.get<User>().leagueUserData));
}
int tourOf(const ServerCall& call, const Reward::Bag& bag) { return bag.tour > 0 ? bag.tour : highestTourOf(call); }

}

Reward rewardCalled(GameServer& server, const std::string& rewardId) {
    const auto* item = gameDataOf(server).rewards.get(rewardId);
    return item ? Reward(*item) : Reward();
}

RewardedItem giveReward(ServerCall& call, const Reward& promised) { return giveReward(call, std::vector{promised}); }

RewardedItem giveReward(ServerCall& call, const std::vector<Reward>& promised) {
    Reward reward = drawRewards(call, promised);
    RewardedItem& things = reward.things;
    Holdings holdings(call);
    // Has to come before the loop over the currencies: withRoom reads this record, so tickets in
    // the same reward can already use the new room.
    if (reward.ticketRoom > 0) call.player.change<TicketRoom>().added += reward.ticketRoom;
    for (auto& each : currencies()) {
        // A reference into `things`, so the corrected amount is also what listeners hear of and
        // what the caller gets back. Negative amounts become 0, and tickets are cut to the room
        // left.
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
    // Replaced by what was really added, because ThingsWon must not report trophies above the
    // limit.
    if (reward.trophies > 0) reward.trophies = holdings.addTrophies(reward.trophies);
    call.server.tell(call, ThingsWon{things, reward.trophies, reward.seasonRanks});
    // The drawn reward holds cards but no longer the bags they came from, so the bags are reported
    // from the original promises.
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
    // Bags of unclaimed grants count as taken. With 2 bags in slots and a grant that holds 1, one
    // slot is free.
    for (auto& [id, reward] : call.player.get<GrantedRewards>().unclaimed) taken += reward.wonBags.size();
    return std::max(bagSlots - int(taken), 0);
}

bool winBag(ServerCall& call, const Reward::Bag& bag) {
    if (!freeBagSlots(call)) return false;
    auto& bags = call.player.change<User>().mysteryBoxUserData;
    if (!bags) bags = std::make_shared<MysteryBoxUserData>();
    const Reward::Bag itsCards = inOwnLeague(call, bag);
    MysteryBoxEntry won;
    while (bags->inSlot(won.slotIndex)) ++won.slotIndex;
    // The count goes up with each bag won and is not lowered when one leaves its slot, so an id
    // does not come back.
    won.id = "bag-" + std::to_string(++call.player.change<BagsWon>().count);
    won.locked = true;
    won.bagType = itsCards.type;
    won.tier = itsCards.tour;
    won.numClubCards = itsCards.cards;
    // Every slot below the chosen one is taken, so its index is also the right position in a list
    // sorted by slot. With slots 0, 1 and 3 taken, the new bag gets slot 2 and goes in before the
    // bag of slot 3.
    bags->entries.insert(bags->entries.begin() + won.slotIndex, std::make_shared<MysteryBoxEntry>(won));
    call.sideband().mysteryBoxUserData = bags;
    return true;
}

bool pay(ServerCall& call, const CurrencyPrice& price) {
    const std::int64_t amount = amountOf(price);
    // A price of 0 succeeds without asking Holdings, even in a currency that no document holds.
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
    // Done before the grant is stored, or freeBagSlots would count its own bags against it. With 3
    // slots taken, a grant of 2 bags keeps 1.
    kept.wonBags.resize(std::min(kept.wonBags.size(), std::size_t(freeBagSlots(call))));
    for (auto& bag : kept.wonBags) bag = inOwnLeague(call, bag);  // the player may claim it in another league
    granted.unclaimed[grant->grantId] = std::move(kept);
    Holdings(call).grants().push_back(grant);
    auto& told = call.sideband().rewardsAdded;
    if (!told) told.emplace();
    told->push_back(std::move(grant));
    // The id is read from the record because `grant` was moved from just above.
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
        // A copy, since `waiting` points into the map from which the entry is about to be erased.
        const Reward reward = *waiting;
        auto& granted = call.player.change<GrantedRewards>();
        const int clubPoints = granted.clubPoints.contains(id) ? granted.clubPoints.at(id) : 0;
        // Erased before giveReward runs: otherwise the grant's own bags would still fill the slots
        // that winBag needs. It also means that an id listed twice pays once.
        granted.unclaimed.erase(id), granted.clubPoints.erase(id);
        auto isClaimed = [id](auto& grant) { return grant->grantId == id; };
        auto& grants = Holdings(call).grants();
        const auto found = std::ranges::find_if(grants, isClaimed);
        const auto grant = found == grants.end() ? nullptr : *found;
        std::erase_if(grants, isClaimed);
        // A grant that was added and claimed within the same call is no longer announced as new.
        if (auto& told = call.sideband().rewardsAdded) std::erase_if(*told, isClaimed);
        claimed.push_back({id, giveReward(call, reward)});
        // Told before the club points are added below, so that listeners do not take points that
        // the club already has for new ones.
        if (grant) call.server.tell(call, GrantClaimed{grant, claimed.back().rewardedItem});
        claimed.back().rewardedItem.clubSeasonPoints += clubPoints;
    }
    return claimed;
}

int highestTourOf(const ServerCall& call) {
    const GlobalGameData& gameData = gameDataOf(call.server);
    // The result is 1 even if no configured tour is open, so it can serve as a tour number without
    // a check.
    int highest = 1;
    for (auto& [tour, config] : gameData.h2hConfig)
        if (isTourOpen(gameData, *config, call.player.get<User>())) highest = std::max(highest, tour);
    return highest;
}

}
