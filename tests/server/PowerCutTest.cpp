
/*
 * Records each change on the disk while a server plays with eight customers, then rebuilds the
 * disk as it would be after a cut at some change and starts a new server on it. With each answer
 * goes the number of changes made by then, so the check knows which answers a cut came after.
 * Those deeds must all be there, and whatever else survived must be whole. The play happens once
 * and its recording serves all cuts.
 */
#include "../Switches.h"
#include "RecordedDisk.h"
#include "account/server/AccountPage.h"
#include "engine/log/Log.h"
#include "net/LocalGame.h"

// The power fails while eight players earn and buy. What each cut leaves follows from its number alone:
// POWER_CUTS="4711 1" ./test PowerCut takes that one again, POWER_CUTS="0 1000" the first thousand.
using namespace Game;

namespace {

constexpr int playersCount = 8, rounds = 50, price = 10;

// Serves for each player and, in the shared data, for the market's takings.
struct MarketPurse {
    int deeds = 0, coins = 0, things = 0;
    static void describe(Fields<MarketPurse>& f) {
        f("deeds", &MarketPurse::deeds), f("coins", &MarketPurse::coins), f("things", &MarketPurse::things);
    }
    friend bool operator==(const MarketPurse&, const MarketPurse&) = default;
};
struct MarketThing {
    std::string text;
    static void describe(Fields<MarketThing>& f) { f("text", &MarketThing::text); }
};
struct MarketEarnCommand : ClientCommand {
    using Result = MarketPurse;
};
struct MarketBuyCommand : ClientCommand {
    using Result = MarketPurse;
    static constexpr bool isPersistent = true;
};
struct MarketPage : ServerPage {
    explicit MarketPage(GameServer& server) {
        server.on<MarketEarnCommand>([](ServerCall& call, const Empty&) {
            auto& purse = call.player.change<MarketPurse>();
            // What is earned varies with the deed: 11 coins for the first, 10 for the seventh.
            ++purse.deeds, purse.coins += price + purse.deeds % 7;
            return purse;
        });
        server.on<MarketBuyCommand>([&server](ServerCall& call, const Empty&) {
            auto& purse = call.player.change<MarketPurse>();
            // The balance is not checked here; playRecorded buys just when the last answer showed
            // enough coins.
            ++purse.deeds, purse.coins -= price, ++purse.things;
            // Changes shared data and a player's in one command, so a cut that kept one without
            // the other would upset the final sum.
            server.shared().change<MarketPurse>().coins += price;
            // Deed 1 gives 997 bytes, deed 20 gives 19940, and deed 21 wraps round to 937.
            const std::size_t size = std::size_t(purse.deeds) * 997 % 20'000;  // from one page of the file to several
            call.player.change<MarketThing>("thing " + std::to_string(purse.things)).text.assign(size, 'x');
            return purse;
        });
    }
};
const ServerPageClass<MarketPage> marketPage;

// What each player's client was told, and how much had been written by then.
struct Told {
    std::size_t change;
    MarketPurse purse;
};
struct Customer {
    std::string token, id;
    // The purse after deed n is at index n - 1, since each round adds one answer.
    std::vector<Told> told;  // one for each deed
};

std::vector<Customer> playRecorded(RecordedDisk& disk, const Folder& folder) {
    GameServer server({.folder = folder});
    LocalGame first({&server});
    std::vector<std::unique_ptr<LocalGame>> others;
    std::vector<LocalGame*> games = {&first};
    while (games.size() < playersCount)
        games.push_back(others.emplace_back(std::make_unique<LocalGame>(LocalGame::Options{.with = &first})).get());
    std::vector<Customer> customers(playersCount);
    for (int i = 0; i < playersCount; ++i) games[i]->signInAs("customer " + std::to_string(i));
    Random random;
    std::size_t answers = 0;
    for (int round = 0; round < rounds; ++round) {
        for (int i = 0; i < playersCount; ++i) {
            // Runs later, inside runUntil, so i is copied; by then the loop has moved on.
            auto hear = [&, i](const MarketPurse& purse) {
                customers[i].told.push_back({disk.changes(), purse});
                ++answers;
            };
            const bool canBuy = !customers[i].told.empty() && customers[i].told.back().purse.coins >= price;
            games[i]->speaks([&] {
                if (canBuy && random.next() % 2)
                    games[i]->connection->runCommand<MarketBuyCommand>().done(&games[i]->listener, hear);
                else
                    games[i]->connection->runCommand<MarketEarnCommand>().done(&games[i]->listener, hear);
            });
        }
        // Waits for all eight before the next round, so 24 answers after the third. Each choice to
        // buy thus rests on the player's latest purse.
        EXPECT_TRUE(first.runUntil([&] { return answers == std::size_t((round + 1) * playersCount); }))
            << first.report();
    }
    // The tokens are needed after the games are gone, to sign in to the servers that start from
    // the cut disks.
    for (int i = 0; i < playersCount; ++i)
        customers[i].token = games[i]->token(), customers[i].id = games[i]->player().id;
    return customers;
}

struct Caller : Peer::Client {
    void send(std::string) override {}
    // A refused customer fails the test, since every token must still be accepted.
    void close(std::string reason) override { ADD_FAILURE() << "refused: " << reason; }
    void cut() override {}
};

void expectAllThatWasTold(const std::vector<Customer>& customers, std::size_t change, const Folder& folder) {
    GameServer server({.folder = folder});
    server.step(std::chrono::sys_days(std::chrono::year(2026) / 5 / 2));
    int sold = 0;
    std::set<std::string> ids;
    for (auto& customer : customers) {
        Caller caller;
        // Opening a connection with the token is enough to sign in, after which the login tells
        // which player it belongs to.
        server.opened(caller, {"/ws-api/", {{"network-id", "ANONYMOUS_DEVICE"}, {"authorization", customer.token}}});
        const std::string id = server.shared().get<NetworkLogin>(guestLoginName(customer.token)).playerId;
        server.closed(caller);
        ids.insert(id);
        ServerPlayer& player = server.player(id);
        const MarketPurse purse = player.get<MarketPurse>();
        const auto isLater = [change](const Told& told) { return told.change > change; };
        // Counts the answers heard up to the cut. With answers at changes 5, 9 and 14 and a cut at
        // 10, told is 2.
        const auto told = std::ranges::find_if(customer.told, isLater) - customer.told.begin();
        // Whoever had heard nothing before the cut may come back as a new player with another id.
        if (told > 0) EXPECT_EQ(id, customer.id);
        // More deeds than were told are fine, as one can be on the disk before its answer arrives.
        // Fewer would be a loss.
        ASSERT_GE(purse.deeds, told) << id;
        // The purse must match a state that really existed, namely the one after exactly so many
        // deeds, and not a mixture of two.
        if (purse.deeds > 0) EXPECT_EQ(purse, customer.told.at(std::size_t(purse.deeds) - 1).purse) << id;
        EXPECT_EQ(player.names<MarketThing>().size(), std::size_t(purse.things)) << id;
        EXPECT_TRUE(player.has<User>());
        sold += purse.things;
    }
    // No two customers may end up as the same player.
    EXPECT_EQ(ids.size(), customers.size());
    // Each thing sold brought the market its price, over all players together.
    EXPECT_EQ(server.shared().get<MarketPurse>().coins, sold * price);
}

TEST(PowerCut, NobodyLosesWhatTheirClientWasTold) {
    std::uint64_t first = 0, count = 12;
    switches::powerCuts.read(first, count);
    World storage;
    const Folder folder = storage.part<DataFolder>();
    RecordedDisk disk(folder.at("server"));
    const auto customers = playRecorded(disk, folder.inside("server"));
    // Without a complete recording the cuts would have nothing sound to be compared with.
    ASSERT_FALSE(testing::Test::HasFailure());
    for (std::uint64_t cut = first; cut < first + count; ++cut) {
        // A failure prints the setting that repeats this very cut.
        SCOPED_TRACE("POWER_CUTS=\"" + std::to_string(cut) + " 1\"");
        Random random(cut);
        // From 0, where nothing was written, up to and including the last change.
        const auto change = std::size_t(random.between(0, int(disk.changes()) + 1));
        // The remainder goes through three ways of treating unflushed writes in turn, so three
        // cuts in a row cover them.
        disk.leave(change, RecordedDisk::Unflushed(cut % 3), folder.at("left"), cut);
        LogCapture log;
        expectAllThatWasTold(customers, change, folder.inside("left"));
        EXPECT_FALSE(log.contains("damaged"));
        // Each cut needs a folder without remains of the one before.
        folder.remove("left");
        if (testing::Test::HasFailure()) break;
    }
    RecordProperty("changes", int(disk.changes()));
}

}
