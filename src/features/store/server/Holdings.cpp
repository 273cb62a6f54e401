/*
 * Adds what a player wins to the User record, takes prices from it, and notes the changes in the
 * call's sideband. The constructor creates the missing parts of the record, so the methods use
 * them without a check. Clubs, balls and pins are found or created by owned and then reported by
 * tellChanged. Currency amounts pass through addTo, which refuses a price that the balance cannot
 * cover.
 */
#include "features/store/server/Holdings.h"

#include <limits>

#include "features/minigames/MiniGamesUserData.h"
#include "features/store/server/Rewards.h"
#include "models/Currencies.h"
#include "server/GameDataPage.h"

namespace Game {

namespace {

// A negative amount is a price: with a balance of 50, -60 is refused and changes nothing, while
// -50 leaves 0. A win too large for the type is cut off at its maximum and still counts as
// success.
template <class Number>
bool addTo(Number& balance, std::int64_t amount) {
    if (amount < -std::int64_t(balance)) return false;
    balance += Number(std::min(amount, std::int64_t(std::numeric_limits<Number>::max() - balance)));
    return true;
}

template <class T>
std::shared_ptr<T> owned(Map<std::string, std::shared_ptr<T>>& all, const std::string& id, std::string T::*idOf) {
    // An unknown id gets an empty pointer here, which is filled at once, so no empty entry stays
    // in the map.
    auto& one = all[id];
    if (!one) {
        one = std::make_shared<T>();
        (*one).*idOf = id;
    }
    return one;
}

template <class T>
void tell(std::optional<std::vector<std::shared_ptr<T>>>& list, const std::shared_ptr<T>& item) {
    if (!list) list.emplace();
    // Pointers are compared, so an object that changes several times in one call is listed once,
    // and the list shows its latest state.
    if (std::ranges::find(*list, item) == list->end()) list->push_back(item);
}

}

void tellChanged(ServerCall& call, const std::shared_ptr<InventoryClub>& club) {
    tell(call.sideband().updatedInventoryClubs, club);
}
void tellChanged(ServerCall& call, const std::shared_ptr<InventoryBall>& ball) {
    tell(call.sideband().updatedInventoryBalls, ball);
}
void tellChanged(ServerCall& call, const std::shared_ptr<InventoryPin>& pin) {
    auto& told = call.sideband().inventoryPins;
    if (!told) told.emplace();
    (*told)[pin->pinId] = pin;
}

Holdings::Holdings(ServerCall& call) : call(call), user(call.player.change<User>()) {
    if (!user.inventory) user.inventory = std::make_shared<Inventory>();
    if (!user.globalProgress) user.globalProgress = std::make_shared<GlobalProgress>();
    if (!user.h2hUserData) user.h2hUserData = std::make_shared<H2HUserData>();
    if (!user.rewards) user.rewards = std::make_shared<Rewards>();
}

bool Holdings::add(CurrencyType currency, std::int64_t amount) {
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
        auto& miniGolf = user.miniGamesUserData->miniGolf;
        if (!miniGolf) miniGolf = MiniGamesUserData::MiniGolfState{};
    }
    int* count = findCount(user, currency, &call.sideband());
    return count && addTo(*count, amount);
}

void Holdings::addClub(const std::string& id, int cards) {
    auto club = owned(user.inventory->clubs, id, &InventoryClub::clubId);
    // Five cards of a new club give level 1 and 4 points, but 5 points if the club is owned. The
    // level tells the two cases apart, so it is raised only afterwards.
    club->upgradePoints += club->level ? cards : cards - 1;
    club->level = std::max(club->level, 1);
    tellChanged(call, club);
}
void Holdings::addBall(const std::string& id, int count) {
    auto ball = owned(user.inventory->balls, id, &InventoryBall::ballId);
    ball->quantity += count;
    tellChanged(call, ball);
}
void Holdings::addPin(const std::string& id, int count) {
    auto pin = owned(user.inventory->pins, id, &InventoryPin::pinId);
    pin->quantity += count;
    tellChanged(call, pin);
}
void Holdings::addSpecialPin(SpecialPin pin, int count) {
    user.inventory->specialPins[pin] += count;
    call.sideband().specialPins = user.inventory->specialPins;
}
void Holdings::addPinsEarned(int count) { call.sideband().pinsEarned = user.numberOfPinsEarned += count; }

int Holdings::addTrophies(int count) {
    const int tour = highestTourOf(call);
    TourEntry& entry = user.h2hUserData->getTourEntry(tour);
    const auto* config = gameDataOf(call.server).h2hConfig.get(tour);
    // The gain is cut to the room that is left: at 95 of 100 trophies, 8 become 5. A tour without
    // a config has no limit.
    if (config) count = std::clamp(count, 0, std::max((*config)->maxTrophies - entry.trophies, 0));
    entry.trophies += count;
    entry.maxTrophies = std::max(entry.maxTrophies, entry.trophies);
    auto& told = call.sideband().updatedTourEntries;
    if (!told) told.emplace();
    // The list holds copies, so an older copy for this tour is replaced by the one with the final
    // numbers.
    std::erase_if(*told, [tour](const TourEntry& each) { return each.tour == tour; });
    told->push_back(entry);
    return count;
}

}
