/*
 * Gives out a promised reward and reports it. `giveReward` makes one Giver, and each kind of thing
 * goes through a method that updates the player's User, the call's sideband and `given`, which is
 * returned at the end. Club cards are drawn with the server's random numbers, so the same promise
 * can bring different clubs.
 */
#include "features/store/RewardPage.h"

#include "models/User.h"
#include "server/GameDataPage.h"

namespace Game {

namespace {

constexpr int mostClubsOfRarity = 3;  // among which a bag's cards of one rarity are shared out

// What he has of one kind of thing by now, made when he gets his first.
template <class T>
T& owned(Map<std::string, std::shared_ptr<T>>& all, const std::string& id, std::string T::*idOf) {
    // `one` refers to the place in the map, so filling it also stores the new object there.
    auto& one = all[id];
    if (!one) {
        one = std::make_shared<T>();
        (*one).*idOf = id;
    }
    return *one;
}

class Giver {
public:
    explicit Giver(ServerCall& call) : call(call), user(call.player.change<User>()) {
        // The methods below use both objects without a check, so they have to exist from here on.
        if (!user.inventory) user.inventory = std::make_shared<Inventory>();
        if (!user.globalProgress) user.globalProgress = std::make_shared<GlobalProgress>();
    }

    void money(int coins, int gems) {
        given.virtualCoins = coins, given.premium = gems;
        user.globalProgress->virtualCoins += coins, user.globalProgress->premium += gems;
        if (coins || gems) call.sideband().globalProgress = user.globalProgress;
    }

    void clubCards(CardType rarity, int count) {
        auto clubs = clubsOf(rarity);
        // Without cards or without clubs this is 0; the loop is skipped and nothing is divided by
        // it.
        const int kinds = std::min({count, mostClubsOfRarity, int(clubs.size())});
        for (int i = 0; i < kinds; ++i) {
            // Swaps a club from the places not yet dealt into place i, so that no club is drawn
            // twice.
            const int chosen = call.server.random.between(i, int(clubs.size()));
            std::swap(clubs[std::size_t(i)], clubs[std::size_t(chosen)]);
            // Rounding is spread so that the shares add up to `count`: 10 cards for 3 clubs give
            // 3, 3 and 4. As `kinds` is at most `count`, each share is at least 1, which the
            // `count - 1` for a new club relies on.
            const int share = count * (i + 1) / kinds - count * i / kinds;
            clubCards(clubs[std::size_t(i)], share);
        }
    }

    void balls(const std::string& id, int amount) {
        InventoryBall& ball = owned(user.inventory->balls, id, &InventoryBall::ballId);
        ball.quantity += amount;
        given.ballCardPacks.push_back({id, amount});
        // What is sent is the ball with its new total, while `given` has only the amount added.
        changed(call.sideband().updatedInventoryBalls, user.inventory->balls[id]);
    }

    void pins(const std::string& id, int amount) {
        owned(user.inventory->pins, id, &InventoryPin::pinId).quantity += amount;
        given.pinCardPacks.push_back({id, amount});
        auto& pins = call.sideband().inventoryPins;
        if (!pins) pins.emplace();
        (*pins)[id] = user.inventory->pins[id];
    }

    void specialPins(SpecialPin pin, int amount) {
        user.inventory->specialPins[pin] += amount;
        given.specialPins[pin] = amount;
        // Sends all of the player's special pins, not just the kind that changed.
        call.sideband().specialPins = user.inventory->specialPins;
    }

    RewardedItem given;

private:
    // The first card of a club is the club itself; the others are points towards its next level.
    void clubCards(const std::string& id, int count) {
        InventoryClub& club = owned(user.inventory->clubs, id, &InventoryClub::clubId);
        // Reads the level before the next line raises it. Four cards for a club at level 0 give
        // level 1 and 3 points; at level 2 they give 4 points.
        club.upgradePoints += club.level ? count : count - 1;
        club.level = std::max(club.level, 1);
        given.clubCardPacks.push_back({id, count});
        changed(call.sideband().updatedInventoryClubs, user.inventory->clubs[id]);
    }

    std::vector<std::string> clubsOf(CardType rarity) const {
        // The highest tour among the player's entries, and at least 1 for somebody without
        // entries.
        int tour = 1;
        if (user.h2hUserData)
            for (auto& [number, entry] : user.h2hUserData->entries) tour = std::max(tour, number);
        const GlobalGameData& gameData = gameDataOf(call.server);
        std::vector<std::string> clubs, ofLaterTours;
        for (auto& [id, levels] : gameData.clubProgressionConfig) {
            if (levels.empty() || levels.front()->cardType != rarity) continue;
            if (gameData.luckyShotClubProgressionConfig.get(id)) continue;  // is only lent
            (levels.front()->metadata.foundInTour <= tour ? clubs : ofLaterTours).push_back(id);
        }
        // Clubs of later tours are used only if the tours reached so far have none of this rarity,
        // so that the promised cards are not lost.
        return clubs.empty() ? ofLaterTours : clubs;
    }

    template <class T>
    static void changed(std::optional<std::vector<std::shared_ptr<T>>>& list, const std::shared_ptr<T>& item) {
        if (!list) list.emplace();
        // Compares pointers, so a thing that changes twice in one call is listed once. The list
        // shares the object and therefore shows its latest state.
        if (std::ranges::find(*list, item) == list->end()) list->push_back(item);
    }

    ServerCall& call;
    User& user;
};

}

RewardedItem giveReward(ServerCall& call, const BagRewardPreview::RewardDefn& promised) {
    Giver giver(call);
    giver.money(promised.coins, promised.premium);
    // The order of these calls is the order of the packs in the result: epic cards come first,
    // then rare, then common.
    giver.clubCards(CardType::epic, promised.getNumEpic());
    giver.clubCards(CardType::rare, promised.getNumRare());
    giver.clubCards(CardType::common, promised.getNumCommon());
    if (promised.ballDefn)
        for (auto& ball : promised.ballDefn->balls) giver.balls(ball.id, ball.amount);
    if (promised.pinDefn)
        for (auto& pin : promised.pinDefn->pins) giver.pins(pin.id, pin.amount);
    for (auto& [pin, amount] : promised.specialPins) giver.specialPins(pin, amount);
    return giver.given;
}

}
