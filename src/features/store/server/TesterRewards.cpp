/*
 * Lets testers give themselves things, or set how many they have. A thing is named by two words,
 * which rewardOf turns into an ordinary reward and Taker uses to find what the player holds.
 * Setting an amount first takes what is above it, then gives what is missing through giveReward,
 * so the usual limits apply. Players who are not testers get the same empty answer, and nothing
 * changes for them.
 */
#include "features/store/FakeReward.h"
#include "features/store/MysteryBoxUserData.h"
#include "features/store/server/Rewards.h"
#include "models/Currencies.h"
#include "server/GameDataPage.h"
#include "server/Testers.h"

namespace Game {

namespace {

// `type` is the name of a currency or one of FakeRewardTypes. For a currency `id` plays no part;
// for a bag it names the bag's type, otherwise the club, ball or pin.
struct Thing {
    std::string type, id;
    std::optional<CurrencyType> currency() const { return enumValue<CurrencyType>(type); }
    std::optional<BagType> bag() const { return type == FakeRewardTypes::bag ? enumValue<BagType>(id) : std::nullopt; }
};

constexpr std::int64_t mostThings = 1000000;  // at a time, so that no count overflows. Money has room for more

// That amount of the thing as a reward; an empty reward if the game does not know the thing.
Reward rewardOf(GameServer& server, const Thing& thing, std::int64_t amount) {
    // More than there are slots, which does no harm: winBag turns away what finds no free slot. An
    // amount of 100 becomes 8 bags, of which at most 4 are kept.
    constexpr std::int64_t mostBags = 8;
    const GlobalGameData& data = gameDataOf(server);
    Reward reward;
    RewardedItem& things = reward.things;
    // 5000000 becomes 1000000, and a negative amount becomes 0.
    const int count = int(std::clamp<std::int64_t>(amount, 0, mostThings));
    if (const auto currency = thing.currency()) {
        // Coins and gems skip the clamp and take the amount as it came. giveReward raises a
        // negative one to 0.
        const bool isMoney = currency == CurrencyType::Virtual || currency == CurrencyType::Premium;
        if (const Currency* known = findCurrency(*currency)) things.*known->amount = isMoney ? amount : count;
    } else if (thing.type == FakeRewardTypes::club && data.clubProgressionConfig.contains(thing.id)) {
        things.clubCardPacks.push_back({thing.id, count});
    } else if (thing.type == FakeRewardTypes::ball && data.ballProgressionConfig.contains(thing.id)) {
        things.ballCardPacks.push_back({thing.id, count});
    } else if (thing.type == FakeRewardTypes::pin && data.pinProgressionConfig.contains(thing.id)) {
        things.pinCardPacks.push_back({thing.id, count});
    } else if (const auto bag = thing.bag()) {
        // Tour and cards stay 0, so winBag decides them for this player.
        reward.wonBags.assign(std::size_t(std::clamp<std::int64_t>(amount, 0, mostBags)), {.type = *bag});
    }
    return reward;
}

// Takes what the player has beyond `most`, and returns how many are left.
class Taker {
public:
    // Asks for the user with `change`, as `take` may write to it; `most` must not be negative.
    Taker(ServerCall& call, std::int64_t most) : call(call), user(call.player.change<User>()), most(most) {}

    // Returns 0 for a thing that the player lacks or the game does not know. The caller then tries
    // to give the full amount, and for an unknown thing rewardOf makes that an empty reward.
    std::int64_t take(const Thing& thing) {
        if (const auto currency = thing.currency()) return take(*currency);
        if (const auto bag = thing.bag()) return takeBags(*bag);
        if (!user.inventory) return 0;
        if (thing.type == FakeRewardTypes::club) return takeCards(thing.id);
        if (const auto* ball = user.inventory->balls.get(thing.id); ball && thing.type == FakeRewardTypes::ball) {
            call.sideband().updatedInventoryBalls = {*ball};
            return lower((*ball)->quantity);
        }
        if (const auto* pin = user.inventory->pins.get(thing.id); pin && thing.type == FakeRewardTypes::pin) {
            call.sideband().inventoryPins.emplace()[thing.id] = *pin;
            return lower((*pin)->quantity);
        }
        return 0;
    }

private:
    template <class Number>
    std::int64_t lower(Number& number) const {
        // The conversion cannot overflow, because `most` is smaller here than a value that the
        // type already holds. With `most` at 20, 50 becomes 20, while 5 stays 5.
        if (number > most) number = Number(most);
        return number;
    }

    // Looks for a balance in the player's progress first, then for a count kept elsewhere in the
    // user. A currency found in neither place counts as 0.
    std::int64_t take(CurrencyType currency) {
        if (std::int64_t* balance = findBalance(*user.globalProgress, currency)) {
            call.sideband().globalProgress = user.globalProgress;
            return lower(*balance);
        }
        int* count = findCount(user, currency, &call.sideband());
        return count ? lower(*count) : 0;
    }

    // The first card is the club itself. It is not taken, since a bag may hold the club.
    std::int64_t takeCards(const std::string& clubId) {
        const auto* found = user.inventory->clubs.get(clubId);
        // Without a level the player does not have the club yet, so there is no first card to
        // count.
        if (!found || !(*found)->level) return 0;
        InventoryClub& club = **found;
        // The total is the upgrade points plus that first card. For `most` 10, 30 points become 9
        // and the result is 10. For `most` 0 the points drop to 0, but the result is 1.
        club.upgradePoints = int(std::min<std::int64_t>(club.upgradePoints, std::max<std::int64_t>(most - 1, 0)));
        call.sideband().updatedInventoryClubs = {*found};
        return club.upgradePoints + 1;
    }

    std::int64_t takeBags(BagType type) {
        auto& bags = user.mysteryBoxUserData;
        if (!bags) return 0;
        std::int64_t kept = 0;
        // `kept` goes up for bags of this type alone, and for the erased ones too, hence the
        // minimum below. With 3 such bags and `most` 1, the first stays, `kept` ends at 3 and the
        // result is 1. Remaining bags keep their slots; winBag fills the gaps later.
        std::erase_if(bags->entries, [&](auto& bag) { return bag->bagType == type && kept++ >= most; });
        call.sideband().mysteryBoxUserData = bags;
        return std::min(kept, most);
    }

    ServerCall& call;
    User& user;
    const std::int64_t most;
};

class TesterRewardPage : public ServerPage {
public:
    explicit TesterRewardPage(GameServer& server) {
        server.on<FakeRewardCommand>([&server](ServerCall& call, const FakeRewardCommand::Params& wanted) {
            if (isTester(call)) giveReward(call, rewardOf(server, {wanted.valueType, wanted.subType}, wanted.amount));
            return Empty();
        });
        server.on<SetUserValueCommand>([&server](ServerCall& call, const SetUserValueCommand::Params& wanted) {
            if (!isTester(call)) return Empty();
            const Thing thing{wanted.valueType, wanted.subType};
            const std::int64_t amount = std::max<std::int64_t>(wanted.amount, 0);
            // To set 100 with 30 in hand, `take` returns 30 and 70 are given. With 130 it lowers
            // them to 100 and nothing is missing. For a club set to 0 this is -1, which gives
            // nothing either.
            const std::int64_t missing = amount - Taker(call, amount).take(thing);
            if (missing > 0) giveReward(call, rewardOf(server, thing, missing));
            return Empty();
        });
    }
};
const ServerPageClass<TesterRewardPage> testerRewardPage;

}

}
