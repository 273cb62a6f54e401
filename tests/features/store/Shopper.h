/*
 * Gives store tests a signed-in player who shops through the client's services while the test
 * changes the same player on the server. The constructor signs in, loads the user and the game
 * data and lets time run for the answers. After that give() and winBags() act as the server, and
 * buy() and wait() as the player and the clock.
 */
#pragma once
#include "../../server/InCall.h"
#include "PassTime.h"
#include "Tally.h"
#include "account/UserServiceApi.h"
#include "features/store/MysteryBoxServiceApi.h"
#include "features/store/RewardServiceApi.h"
#include "features/store/StoreServiceApi.h"
#include "features/store/server/Rewards.h"
#include "models/GameDataServiceApi.h"

namespace Game {

// A signed-in player with their services, over the real pages.
struct Shopper : LocalGame {
    explicit Shopper(Options options = {}) : LocalGame(std::move(options)) {
        signInAs("Ada");
        speaks([] {
            getService<UserServiceApi>().loginUser({});
            getService<GameDataServiceApi>().getGlobalGameData(false);
        });
        run(1);
    }
    StoreServiceApi& store() { return getService<StoreServiceApi>(); }
    MysteryBoxServiceApi& boxes() { return getService<MysteryBoxServiceApi>(); }
    std::shared_ptr<User> user() { return getService<UserServiceApi>().getUser(); }
    const User& document() { return player().get<User>(); }
    std::vector<std::shared_ptr<MysteryBoxEntry>>& bags() { return user()->mysteryBoxUserData->entries; }

    void give(const Reward& reward) {
        asServer([&](ServerCall& call) { giveReward(call, reward); });
    }
    void giveMoney(std::int64_t coins, std::int64_t gems) {
        Reward money;
        money.things.virtualCoins = coins, money.things.premium = gems;
        give(money);
    }
    // Offers the bags in one server call and counts those that winBag() takes. A result below the
    // number offered means that some were turned away.
    int winBags(std::vector<Reward::Bag> won) {
        int taken = 0;
        asServer([&](ServerCall& call) {
            for (auto& bag : won) taken += winBag(call, bag);
        });
        return taken;
    }
    // Buys it. Returns the code of the failure; empty when it was bought.
    std::string buy(const StoreItem& item, std::optional<float> price = {}) {
        const CurrencyPrice& cost = item->costs.front();
        const auto bought = store().purchaseItem(*item, cost.currency, price.value_or(cost.price));
        run(0.5);
        EXPECT_FALSE(bought.isPending()) << report();
        if (!bought.isRejected()) return "";
        const auto* error = bought.failure().as<StoreException>();
        EXPECT_TRUE(error) << bought.failure().message();
        // Never empty for a failure of another kind, so it can't pass for a purchase.
        return error ? error->what() : "?";
    }
    // Lets some hours pass, as for a player who leaves the game open.
    void wait(Duration time) {
        // The cast holds only for a world that was made with a manual clock.
        auto& clock = static_cast<engine::ManualClock&>(*world.settings().clock);
        passTimeUntil(clock, clock.utc() + time);
        run(3);
    }
};

}
