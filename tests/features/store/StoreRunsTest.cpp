/*
 * Plays random customers against a server under random trouble and checks that the books balance.
 * Shop holds the server and a sum that its deeds of winning and buying change; Visit is one run of
 * the client, which asks for things at random; StoreRun rolls the dice and joins them over several
 * visits. After each step the player's document must equal the sum, and after a visit that ends
 * well the client's user must too. The state folder, the sum and the list of commands to send
 * again outlive the visits.
 */
#include "../../Switches.h"
#include "../../net/LocalGame.h"
#include "PassTime.h"
#include "Tally.h"
#include "account/UserServiceApi.h"
#include "engine/log/Log.h"
#include "features/progression/Deeds.h"
#include "features/store/MysteryBoxServiceApi.h"
#include "features/store/PromoCodeServiceApi.h"
#include "features/store/RewardServiceApi.h"
#include "features/store/StoreServiceApi.h"
#include "features/store/server/Rewards.h"
#include "models/GameDataServiceApi.h"

// Customers under every kind of trouble. STORE_RUNS="4711 1" ./test StoreRuns plays run 4711 again, STORE_RUNS="0 1000"
// the first thousand.
using namespace Game;

namespace {

// The id under which the server keeps the player who signs in during a visit.
const std::string ada = "player-1";

// A server that can be started anew, with the sum of all that its pages say was given and paid.
struct Shop {
    explicit Shop(const std::filesystem::path& folder) : folder(folder) { start(); }
    // The state folder stays the same, so a new server goes on from what the old one saved.
    // reset() comes first because emplace() would build the new settings, folder included, before
    // destroying the old server. The handlers belong to the server object and must be added each
    // time.
    void start() {
        server.reset();
        server.emplace(GameServer::Settings{.folder = Folder(folder / "state"),
                                            .made = (folder / "nothing").string(),
                                            .bundles = (folder / "bundles").string()});
        server->hear<ThingsWon>([this](ServerCall&, const ThingsWon& won) {
            addThings(sum, won.things);
            add(sum, "trophies", won.trophies);
            // Keeps each gift as text. Equal gifts stay as separate entries, so each can be shown
            // once.
            given.insert(writeJson(won.things));
        });
        server->hear<ThingBought>([this](ServerCall&, const ThingBought& bought) { subtract(sum, bought.price); });
    }
    // What is not told as a deed is no matter of the store.
    static Tally counted(const User& user) {
        Tally all = holdings(user);
        all.erase("pins earned");
        return all;
    }
    // The first call takes the document as the start and overwrites what the sum had gathered
    // until then, so it can't fail. Later calls compare, also across visits and restarts.
    void expectTheSum() {
        if (!begun) begun = Shop::counted(User(server->player(ada).get<User>())), sum = *begun;
        EXPECT_EQ(counted(server->player(ada).get<User>()), sum);
    }

    std::filesystem::path folder;
    std::optional<GameServer> server;
    std::optional<Tally> begun;
    Tally sum;
    std::multiset<std::string> given;
    int shown = 0;
};

// One life of the client's process.
struct Visit {
    Visit(Shop& shop, const std::string& resendList) : shop(shop), game({&*shop.server, resendList, 0.05f}) {
        game.signInAs("Ada");
        getService<UserServiceApi>().loginUser({}).ifPossible();
        getService<GameDataServiceApi>().getGlobalGameData(false).ifPossible();
    }
    std::shared_ptr<User> user() { return getService<UserServiceApi>().getUser(); }
    // True once the user and the store's items are there. act() needs both: it reads the user's
    // bags and picks from the items without a check of its own.
    bool isIn() { return user() && !getService<StoreServiceApi>().getStoreItems().empty(); }

    // What a window shows came from the server, and comes once.
    void show(const std::vector<RewardedItem>& items) {
        for (auto& item : items) {
            auto same = shop.given.find(writeJson(item));
            EXPECT_NE(same, shop.given.end()) << "nobody gave " << writeJson(item);
            if (same != shop.given.end()) shop.given.erase(same);
            ++shop.shown;
        }
    }
    // Counts a request as open until it is answered with a value or with a failure that a customer
    // may meet, such as a refused purchase. Another kind of failure leaves the count up, so
    // isDone() stays false.
    template <class T, class F>
    void ask(const Promise<T>& answer, F whenThere) {
        ++open;
        answer.then(&game.listener, [this, whenThere](const T& value) { --open, whenThere(value); })
            .catchError(&game.listener, [this](const Failure& failure) {
                if (failure.as<StoreException>() || failure.as<NonFatalException>()) --open;
            });
    }
    // Does one random thing a customer can do, without waiting for the answer. Whole numbers are
    // drawn without the upper end, as the use of between() for indexes shows: 0 to 8 here, so a
    // purchase comes up three times in nine and a promo code once.
    void act(Random& random) {
        auto& store = getService<StoreServiceApi>();
        auto& boxes = getService<MysteryBoxServiceApi>();
        auto shown = [this](const std::vector<RewardedItem>& items) { show(items); };
        const auto& bags = user()->mysteryBoxUserData->entries;
        // A copy of the pointer, so the bag stays alive even if the user's list changes meanwhile.
        // It is null when there are no bags.
        const auto bag = bags.empty() ? nullptr : bags[std::size_t(random.between(0, int(bags.size())))];
        switch (random.between(0, 9)) {
            case 0:
            case 1:
            case 2: {
                const auto& items = store.getStoreItems();
                const StoreItem item = items[std::size_t(random.between(0, int(items.size())))];
                const CurrencyPrice cost = item->costs[0];
                // Buys once or twice in a row before any answer. One time in six the price is off
                // by one, which the server may refuse but must never book wrongly.
                for (int times = random.between(1, 3); times > 0; --times)
                    ask(store.purchaseItem(*item, cost.currency, random.between(0, 6) ? cost.price : cost.price + 1),
                        [this](const PurchaseItemCommand::Result& result) { show({*result.rewardedItem}); });
                return;
            }
            case 3: return bag ? ask(boxes.unlockMysteryBox(user(), bag), [](auto&) {}) : void();
            case 4:
                if (bag) ask(boxes.speedUpMysteryBox(user(), bag, int(boxes.getSpeedUpCost(*bag).price)), shown);
                return;
            case 5:
                // Up to two requests for the same bag, as from a double tap. If both answers
                // showed the same gift, show() would notice.
                for (int times = random.between(1, 3); bag && times > 0; --times)
                    ask(boxes.openMysteryBox(user(), bag), shown);
                return;
            case 6: return ask(boxes.openFreeBronzeMysteryBox(user()), shown);
            case 7: {
                std::vector<std::int64_t> ids;
                // Claims what the client believes to be open, which may be out of date by the time
                // the server reads it.
                for (auto& grant : getService<RewardServiceApi>().getFilteredRewardsToClaim())
                    ids.push_back(grant->grantId);
                return ask(getService<RewardServiceApi>().claimGlobalRewardGrants(ids, GrantReason::adminGrant),
                           [this](const std::vector<ClaimedRewardGrant>& claimed) {
                               for (auto& grant : claimed) show({grant.rewardedItem});
                           });
            }
            default: {
                static constexpr const char* codes[] = {"FIRSTLIGHT", "GOODMORNING", "SUMMER"};
                return ask(getService<PromoCodeServiceApi>().redeemPromoCode(codes[random.between(0, 3)]),
                           [this](const RedeemPromoCodeResponse& response) {
                               // A code can be answered without a result, and then there is
                               // nothing to show.
                               if (response.promoCodeResult) show(response.promoCodeResult->rewardedItems);
                           });
            }
        }
    }
    bool isDone() const { return open == 0; }

    Shop& shop;
    LocalGame game;
    int open = 0;
};

class StoreRun {
public:
    // Run number and nothing else decides the start of the dice, which is what makes a run
    // repeatable. New random choices must draw from this member, or a failed run can't be played
    // again.
    StoreRun(int seed, const std::filesystem::path& folder)
        : random(std::uint64_t(seed) * 2654435761u + 1), shop(folder) {}

    // Two to four visits. The last one gets false and so always ends in an orderly way, with the
    // comparison on the client. A failure stops the run.
    void play() {
        for (int visits = random.between(2, 5); visits > 0 && !testing::Test::HasFailure(); --visits) visit(visits > 1);
    }
    int shown() const { return shop.shown; }

private:
    // Lets at most one thing go wrong: the network, the clock, the sessions, a win from elsewhere,
    // or late and refused answers. The draw of 10 does nothing.
    void trouble(Visit& visit) {
        auto& weather = visit.game.link->weather();
        auto& clock = static_cast<engine::ManualClock&>(*visit.game.world.settings().clock);
        switch (random.between(0, 11)) {
            case 0: return visit.game.link->cutSockets();
            case 1: weather.delay = engine::seconds(random.between(0.0f, 0.8f)); return;
            case 2: weather.messagesUntilCut = random.between(1, 12); return;
            case 3:
                weather.isHanging = true;
                visit.game.run(random.between(0.5f, 6.0f));
                weather.isHanging = false;
                return;
            case 4: passTimeUntil(clock, clock.utc() + std::chrono::minutes(random.between(1, 900))); return;
            // Set back directly, since passTimeUntil() serves for going forward.
            case 5: clock.set(clock.utc() - std::chrono::minutes(random.between(1, 900))); return;
            case 6: shop.server->forgetSessions(); return;
            case 7: {  // something is won meanwhile
                const Failure failure = shop.server->attempt("a match", [this] {
                    ServerCall& call = shop.server->callOf(shop.server->player(ada));
                    Reward won;
                    won.things.virtualCoins = 100, won.things.premium = 5;
                    won.wonBags = {{BagType(random.between(0, 5)), 1}};
                    // Half of the wins are booked at once, the other half wait as a grant that a
                    // later act() may claim.
                    if (random.between(0, 2))
                        giveReward(call, won);
                    else
                        addGrant(call, std::make_shared<DefaultRewardGrant>(), won);
                });
                EXPECT_FALSE(failure) << failure.message();
                return;
            }
            case 8:  // the answers wait
                // Holds the answers while the client acts and time runs, then stops holding before
                // it releases them, so that later commands are not caught.
                shop.server->faults.heldCommands = {"PurchaseItemCommand", "ClaimMysteryBoxRewardCommand"};
                visit.act(random);
                visit.game.run(random.between(0.5f, 4.0f));
                shop.server->faults.heldCommands.clear();
                return shop.server->releaseCommands();
            case 9:
                if (!random.between(0, 4))
                    shop.server->faults.refusedCommands["PurchaseItemCommand"] = {"not now", "REFUSED", ""};
                return;
            default: return;
        }
    }

    // One life of the client: come in, act and suffer for some steps, then end well or be killed.
    // The inner block matters, because the client must be gone before the server may be started
    // anew.
    void visit(bool mayEndBadly) {
        {
            Visit visit(shop, resendList);
            if (!visit.game.runUntil([&] { return visit.isIn(); })) {
                ADD_FAILURE() << "cannot come in: " << visit.game.report();
                return;
            }
            shop.expectTheSum();
            // A failure of the client ends the steps early but is not by itself a failed test; the
            // sum is still checked.
            auto hasFailed = [&] { return !visit.game.failures.empty(); };
            for (int steps = random.between(5, 25); steps > 0 && !hasFailed(); --steps) {
                for (int count = random.between(0, 4); count > 0; --count) visit.act(random);
                visit.game.run(random.between(0.0f, 1.0f));
                if (mayEndBadly || random.between(0, 2)) trouble(visit);
                // Holds even with requests open, because document and deeds are both on the
                // server. Only the client may lag behind.
                shop.expectTheSum();
                if (testing::Test::HasFailure()) return;
            }
            // About half of the visits before the last are cut off here, with answers still open
            // and the client left unchecked.
            const bool isKilled = mayEndBadly && random.between(0, 2);
            if (!isKilled) {
                // With the network in order again, the open requests must find their answers
                // within the time limit.
                visit.game.link->weather() = {};
                EXPECT_TRUE(visit.game.runUntil([&] { return hasFailed() || visit.isDone(); }, 300))
                    << visit.open << " unanswered" << visit.game.report();
                visit.game.run(2);
                shop.expectTheSum();
                // A client that has failed may have missed changes, so it is not compared.
                if (!hasFailed()) EXPECT_EQ(Shop::counted(*visit.user()), shop.sum) << "on the client";
            }
            // Read while the client still exists. The next visit starts with this list, so
            // commands without an answer are sent again and must not count twice.
            resendList = visit.game.resendList();
        }
        // Faults left from this visit would otherwise meet the next one while it comes in.
        shop.server->faults = {};
        if (random.between(0, 2)) shop.start();
    }

    Random random;
    Shop shop;
    std::string resendList;
};

}

// Plays each seed in a world and folder of its own. The world is declared before the run and so
// outlives the server that writes there. The first failure ends the loop, and the trace names the
// seed to play again.
TEST(StoreRuns, WalletAndBagAreTheSumOfWhatWasPaidAndGiven) {
    // Twelve runs from seed 0 unless the switch gives other numbers.
    int first = 0, count = 12, shown = 0;
    switches::storeRuns.read(first, count);
    for (int seed = first; seed < first + count; ++seed) {
        SCOPED_TRACE("run " + std::to_string(seed));
        World shelf;
        engine::LogCapture quiet;
        StoreRun run(seed, shelf.part<DataFolder>().at(""));
        run.play();
        shown += run.shown();
        if (HasFailure()) break;
    }
    // Guards against runs that pass because nothing happened: on average more than one item must
    // have been shown in each.
    EXPECT_GT(shown, count) << "hardly anything was bought or opened";
}
