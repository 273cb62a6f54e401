/*
 * Tests the game server with a small page of its own, whose commands earn coins, fail in chosen
 * ways or log in. Some tests connect a LocalGame, a whole client, and let time pass with run.
 * Others step a bare GameServer with a clock of their own or talk to it as a raw peer. They cover
 * what survives a kill or a failed call, timers and leaping clocks, sessions, limits on what is
 * owed to a client, and file requests.
 */
#include "account/UserCommands.h"
#include "core/time/TimeUtil.h"
#include "engine/log/Log.h"
#include "net/LocalGame.h"

using namespace Game;

namespace {

struct Purse {
    int coins = 0;
    static void describe(Fields<Purse>& f) { f("coins", &Purse::coins); }
};
struct EarnCommand : ClientCommand {
    using Result = Purse;
};
// Does everything that a page can do, and fails then.
struct FailCommand : ClientCommand {
    struct Params {
        std::string how;
        static void describe(Fields<Params>& f) { f("how", &Params::how); }
    };
};
struct EnterCommand : ClientCommand {};

struct PurseTopic {
    static constexpr std::string_view id = "purse";
};
struct PurseMessage : ApplicationMessage {
    std::string text;
    static void describe(Fields<PurseMessage>& f) { f.inherit<ApplicationMessage>(), f("text", &PurseMessage::text); }
};
PurseMessage purseMessage(std::string text) {
    PurseMessage message;
    message.text = std::move(text);
    return message;
}

// Registers its handlers in the constructor. The failing command first changes the player, the
// shared state, the list of players, the messages and the timers, so that a test can see each of
// these undone.
struct EarnPage : ServerPage {
    explicit EarnPage(GameServer& server) {
        server.on<EarnCommand>([](ServerCall& call, const Empty&) {
            auto& purse = call.player.change<Purse>();
            ++purse.coins;
            // The lambda returns by value, so the reply is a copy of the purse as it is now.
            return purse;
        });
        server.on<FailCommand>([&server](ServerCall& call, const FailCommand::Params& params) {
            call.player.change<Purse>().coins = 99;
            server.shared().change<Purse>("jackpot").coins = 99;
            server.addPlayer("Nobody");
            call.player.push<PurseTopic>(purseMessage("99 coins"));
            // A timer set by a failed call must not ring either, or the jackpot would appear a
            // second later.
            server.later(1s, [&server] { server.shared().change<Purse>("jackpot").coins = 99; });
            if (params.how == "refuses") throw ServerRefusal("TOO_POOR");
            if (params.how == "throws") throw std::runtime_error("a fault of the page");
            // An int is no std::exception, so a handler for those alone would let it through.
            if (params.how == "throws anything") throw 1;
            return Empty();
        });
        server.on<EnterCommand>([](ServerCall& call, const Empty&) {
            // Marks the call as a login, from which the LoggedIn moment follows.
            call.isLogin = true;
            return Empty();
        });
        for (auto moment : {PlayerMoment::Came, PlayerMoment::LoggedIn, PlayerMoment::Lost, PlayerMoment::Returned})
            server.when(moment, [moment](ServerPlayer& player) {
                player.push<PurseTopic>(purseMessage(std::string(enumText(moment))));
            });
        server.serve("/files/", [](const HttpRequest&) { return HttpResponse{.status = 200, .body = "0123456789"}; });
        server.serve("/faults/", [](const HttpRequest&) -> HttpResponse { throw std::runtime_error("a fault"); });
    }
};
// Makes the page known to the servers built here, though none of the tests names it.
const ServerPageClass<EarnPage> earnPage;

struct GameServerTest : testing::Test {
    World shelf;
    // Lies in the shelf's data folder, so it outlives the servers of a test. The shelf must be
    // declared first, as the path is taken from it.
    const std::filesystem::path path = shelf.part<DataFolder>().at("");
};

// The id that the first player of a fresh server gets.
constexpr const char* ada = "player-1";

// What the player's client is told, in order.
struct Heard : std::vector<std::string> {
    explicit Heard(LocalGame& game) {
        game.connection->serverProxy()->topic<PurseTopic>().subscribe<PurseMessage>(
            &game.listener, [this](const PurseMessage& message) { push_back(message.text); });
    }
};

TEST_F(GameServerTest, ItsStateSurvivesAKill) {
    // Each round is a new server on the same folder. From the second round on, the player must be
    // there before anybody signs in.
    for (int coins : {1, 2, 3}) {
        GameServer server({.folder = Folder(path)});
        EXPECT_EQ(server.findPlayer(ada) != nullptr, coins > 1);
        LocalGame game({&server});
        game.signInAs("Ada");
        int seen = 0;
        game.connection->runCommand<EarnCommand>().done(&game.listener, [&](const Purse& purse) {
            seen = purse.coins;
            const std::filesystem::path killed = path / "killed";  // what is on the disk before anybody hears of it
            std::filesystem::remove_all(killed);
            for (auto& file : Folder(path).files()) Folder(killed).write(file, *Folder(path).read(file));
            // Opens a second server on a copy, as the first still works on the original. The coin
            // must be on the disk by the time its reply arrives.
            EXPECT_EQ(GameServer({.folder = Folder(killed)}).player(ada).get<Purse>().coins, coins);
        });
        EXPECT_TRUE(game.runUntil([&] { return seen == coins; }));
    }
}

// A player who comes in gets what is left of their state, and never that of somebody else.
TEST_F(GameServerTest, ARecordThatIsUnreadableLocksNobodyOut) {
    const std::vector<std::string> names = {"Ada", "Bob", "Eve"};
    // Lets the three players come in one after another, each with a client of their own, and
    // returns the ids they are given. Comparing two such lists shows whether everybody is still
    // who they were.
    auto comeIn = [&](const Folder& folder) {
        GameServer server({.folder = folder});
        std::vector<std::string> seen;
        for (auto& name : names) {
            LocalGame game({&server});
            game.signInAs(name);
            // Gives the player a purse, so that this kind of record is in the database too.
            game.connection->runCommand<EarnCommand>();
            game.connection->runCommand<UserLoginCommand>().done(
                &game.listener, [&](const UserLoginCommand::Result& result) { seen.push_back(result.user->id); });
            // The name's place in the list tells how many answers to wait for: for Eve, at place
            // 2, there must be three.
            EXPECT_TRUE(game.runUntil([&] { return seen.size() > std::size_t(&name - &names[0]); })) << game.report();
            game.run(1);
        }
        // Nobody may be added as a second account in place of one whose record cannot be read.
        EXPECT_EQ(server.playerIds().size(), names.size());
        return seen;
    };
    const Folder before(path / "before"), after(path / "after");
    const auto ids = comeIn(before);
    EXPECT_EQ(std::set(ids.begin(), ids.end()).size(), names.size());
    std::set<std::string> kinds;
    for (auto& row : Database(before.at("state.sqlite")).run("SELECT DISTINCT record FROM records"))
        kinds.insert(row[0].substr(0, row[0].find('/')));
    EXPECT_TRUE(kinds.contains("User") && kinds.contains("Account") && kinds.contains("NetworkLogin"));
    for (auto& kind : kinds)
        for (bool isLost : {false, true}) {  // or damaged; there is no copy of yesterday
            SCOPED_TRACE(kind);
            // Starts from the intact state again, so that each pass has one kind of record lost or
            // damaged.
            after.remove("");
            after.write("state.sqlite", *before.read("state.sqlite"));
            // The slash in the pattern spares kinds whose names merely begin with the same
            // letters.
            const std::string which = " WHERE record = '" + kind + "' OR record LIKE '" + kind + "/%'";
            Database(after.at("state.sqlite"))
                .run((isLost ? "DELETE FROM records" : "UPDATE records SET text = '{\"half'") + which);
            LogCapture log;
            EXPECT_EQ(comeIn(after), ids);
        }
}

TEST_F(GameServerTest, ACallThatFailsLeavesNoTraceAndHoldsNobodyUp) {
    LogCapture log;
    LocalGame game;
    Heard heard(game);
    game.signInAs("Ada");
    int coins = 0;
    for (std::string how : {"refuses", "throws", "throws anything"}) {
        SCOPED_TRACE(how);
        game.failures.clear();
        game.connection->runCommand<FailCommand>({how});
        // Sent right behind the failing call, to show that it is still answered.
        game.connection->runCommand<EarnCommand>().done(&game.listener,
                                                        [&](const Purse& purse) { coins = purse.coins; });
        // Two seconds outlast the timer of one second that the failed call has set.
        game.run(2);
        EXPECT_EQ(game.failures.size(), 1u);
    }
    // Three coins from three calls: the 99 of a failed call would have shown up in the count.
    EXPECT_EQ(coins, 3);
    EXPECT_EQ(heard, std::vector<std::string>{"Came"});
    EXPECT_FALSE(game.server.shared().has<Purse>("jackpot"));
    EXPECT_FALSE(game.server.findPlayer("Nobody"));
    EXPECT_EQ(game.server.playerIds(), std::vector<std::string>{ada});
    EXPECT_EQ(game.server.timesApplied("FailCommand"), 0);
    EXPECT_TRUE(log.contains("FailCommand fails on the server: a fault of the page"));

    // This word matches none of the failures, so the same changes now stay. It shows that the
    // checks above could have seen them.
    game.connection->runCommand<FailCommand>({"succeeds"});
    game.run(2);
    EXPECT_EQ(game.server.player(ada).get<Purse>().coins, 99);
    EXPECT_EQ(game.server.shared().get<Purse>("jackpot").coins, 99);
    EXPECT_EQ(heard.back(), "99 coins");
}

// Players who have left go out of the memory now and then. An account that has ended must not come back by that: whoever
// looks through all players would find one who is not there.
TEST_F(GameServerTest, AnEndedAccountStaysEndedWhenTheMemoryIsTidied) {
    constexpr int players = 60;
    GameServer server;
    Instant now = ManualClock().utc();
    server.step(now);
    for (int i = 0; i < players; ++i) server.addPlayer("player " + std::to_string(i));
    // The removal goes through attempt, outside any client's call.
    server.attempt("a test", [&] { server.removePlayer(server.player("player 7")); });
    // Eleven steps of a minute give the server the time to drop absent players from memory.
    for (int minute = 0; minute < 11; ++minute) server.step(now += 1min);
    EXPECT_EQ(server.playerIds().size(), players - 1u);
    // An id in the list without a player behind it would break code that walks through all of
    // them.
    for (auto& id : server.playerIds()) EXPECT_TRUE(server.findPlayer(id)) << id;
}

TEST_F(GameServerTest, PagesHearOfAPlayersMoments) {
    LocalGame game;
    Heard heard(game);
    game.signInAs("Ada");
    game.connection->runCommand<EnterCommand>().done(&game.listener, [&] { heard.push_back("the reply"); });
    game.run(1);
    game.link->cutSockets();
    // The server knows of the cut at once, before any more time runs.
    EXPECT_FALSE(game.server.player(ada).isConnected());
    game.run(3);
    // The reply comes before LoggedIn, and a client that reconnects counts as Returned, not as
    // Came again.
    EXPECT_EQ(heard, (std::vector<std::string>{"Came", "the reply", "LoggedIn", "Lost", "Returned"}));
    EXPECT_EQ(game.server.connectedPlayers(), std::vector<ServerPlayer*>{&game.server.player(ada)});
}

TEST_F(GameServerTest, TimersGoOnAfterAFaultAndCanBeCalledOff) {
    LogCapture log;
    GameServer server;
    std::string rung;
    auto ring = [&rung](char c) { return [&rung, c] { rung += c; }; };
    // Its five seconds count from the first step below.
    server.later(5s, ring('e'));  // as a page's constructor does, which knows no time yet
    Instant now = std::chrono::sys_days(std::chrono::year(2026) / 5 / 1);
    server.step(now);
    server.later(2s, ring('b'));
    server.later(1s, [] { throw std::runtime_error("a fault"); });
    server.callOff(server.later(1s, ring('x')));
    auto each = server.every(2s, [&] {
        rung += 'r';
        // Throws at seconds 2 and 4, when the text is "br" and "brr" long, and must ring again
        // nonetheless. At second 6 it is "brrer", so the timer no longer throws.
        if (rung.size() < 4) throw std::runtime_error("a fault");
    });
    for (int second = 0; second < 7; ++second) server.step(now += 1s);
    // Second 2 gives b and r, second 4 r, second 5 e and second 6 r. The x was called off.
    EXPECT_EQ(rung, "brrer");
    server.callOff(each);
    server.step(now += 10s);
    EXPECT_EQ(rung, "brrer");
    // One fault from the single timer at second 1 and two from the repeating one.
    EXPECT_EQ(log.count("a timer fails on the server: a fault"), 3);
}

// The clock of the machine was ahead and is corrected, and leaps about after that.
TEST_F(GameServerTest, ACountdownRunsOnWhileTheClockLeaps) {
    GameServer server;
    Instant clock = std::chrono::sys_days(std::chrono::year(2026) / 5 / 1);
    server.step(clock);
    int rung = 0;
    server.every(10s, [&rung] { ++rung; });
    // Each number is a leap in days, followed by a minute of steps of one second.
    for (int days : {0, -3, -1, 0, 3, -2}) {
        const Instant before = server.now();
        rung = 0;
        server.step(clock += std::chrono::days(days));
        for (int second = 0; second < 60; ++second) server.step(clock += 1s);
        EXPECT_GE(rung, 6) << days;
        EXPECT_GE(server.now() - before, 60s) << days;
        // After a leap back, the server's time may move by the 60 seconds alone. After a leap of 3
        // days ahead it may move by up to 3 days more.
        EXPECT_LE(server.now() - before, 60s + std::chrono::days(std::max(days, 0))) << days;
    }
    // The leaps back by 3 and 1 leave the server 4 days ahead. The leap of 3 must be set against
    // that, which leaves 1, and the last -2 makes 3. Added on top instead, it would come to 6.
    EXPECT_LE(server.now() - clock, std::chrono::days(4)) << "leaps do not add up";
}

TEST_F(GameServerTest, WhoIsInsideCountsOnWhileTheClockLeaps) {
    LocalGame ada;
    ada.signInAs("Ada");
    ada.run(1);
    int rung = 0;
    ada.server.every(10s, [&rung] { ++rung; });
    for (int days : {-3, 2, -1}) {
        rung = 0;
        // The offsets add up, so the clock is off by -3, then -1, then -2 days.
        ada.link->weather().clockAhead += std::chrono::days(days);
        ada.run(60);
        // Sixty seconds have room for six rings, and one may fall outside the window.
        EXPECT_GE(rung, 5) << days;
        EXPECT_LT(std::abs(toSeconds(TimeUtil::now() - ada.server.now())), 2) << days << ": both read the same time";
    }
    EXPECT_EQ(ada.failure(), "");
}

TEST_F(GameServerTest, TwoPagesCannotAnswerTheSameCommand) {
    GameServer server;
    // The server already has the test page's handler for this command, so a second one is refused.
    EXPECT_THROW(server.on<EarnCommand>([](ServerCall&, const Empty&) { return Purse(); }), std::logic_error);
}

TEST_F(GameServerTest, ASessionBelongsToItsPlayer) {
    GameServer server;
    LocalGame ada({&server});
    ada.signInAs("Ada");
    ada.runUntil([&] { return ada.connection->serverProxy()->connected(); });
    ada.signInAs("Eve");  // with Ada's session
    // The new name meets the old session when the client reconnects, so the sockets have to be cut
    // first.
    ada.link->cutSockets();
    ada.runUntil([&] { return !ada.failures.empty(); });
    EXPECT_EQ(ada.failure(), "SESSION_NOT_FOUND");
}

TEST_F(GameServerTest, NothingIsKeptForClientsThatAreGone) {
    LocalGame game;
    game.signInAs("Ada");
    game.run(1);
    ServerPlayer& player = game.server.player(ada);
    // Goes down before the cut, or the client could be back before the messages are pushed.
    game.link->weather().isDown = true;
    game.link->cutSockets();
    for (int i = 0; i < 900; ++i) player.push<PurseTopic>(purseMessage("one of many"));
    game.run(1);
    game.link->weather().isDown = false;
    game.run(4);
    // With 900 messages waiting, the client can still take up its session. The 1100 below cost it
    // the session.
    EXPECT_TRUE(game.connection->serverProxy()->connected());
    game.link->weather().isDown = true;
    game.link->cutSockets();
    for (int i = 0; i < 1100; ++i) player.push<PurseTopic>(purseMessage("one of too many"));
    game.run(1);
    game.link->weather().isDown = false;
    game.run(4);
    EXPECT_EQ(game.failure(), "SESSION_NOT_FOUND");
}

// Asks, reads, and never says that it has read.
struct Greedy : Peer::Client {
    explicit Greedy(GameServer& server) : server(server) {}
    void send(std::string text) override { heard += text.size(); }
    void close(std::string) override {}
    void cut() override {
        // Sets the flag before telling the server, so that a repeated or nested cut is not
        // reported twice.
        if (!std::exchange(isCut, true)) server.closed(*this);
    }
    // Hands the server a frame as if it had come over the socket. Once cut, it says nothing more,
    // which also covers a cut in the middle of two messages.
    template <class M>
    void say(M message) {
        if (!isCut) server.received(*this, writeFrame(std::make_shared<M>(std::move(message))));
    }
    GameServer& server;
    std::size_t heard = 0;
    bool isCut = false;
};

// What this client is owed would fill the server's memory. The rest of the account is as it was.
TEST_F(GameServerTest, WhoReadsAndNeverAcknowledgesIsCut) {
    GameServer server;
    server.step(Instant(1h));
    Greedy eve(server);
    const HttpHeaders headers{{"network-id", "ANONYMOUS_DEVICE"}, {"authorization", "eves-token"}};
    server.opened(eve, {"/ws-api/", headers});
    eve.say(ClientInitMessage()), eve.say(StartMessage());
    // Ends as soon as the server cuts the client. The upper bound keeps the test from running on
    // if it never does.
    for (int i = 0; i < 200'000 && !eve.isCut; ++i) {
        EncapsulatedMessage asks;
        ClientCommandRequest request;
        request.id = std::to_string(i);
        request.command = makeCommand<UserLoginCommand>({});
        // Numbers run on without gaps from 0, so the messages themselves are in order and just the
        // acknowledgements are lacking.
        asks.sequenceNumber = i;
        asks.applicationMessage = std::make_shared<ClientCommandRequest>(std::move(request));
        eve.say(std::move(asks));
    }
    EXPECT_TRUE(eve.isCut);
    EXPECT_LT(eve.heard, 40'000'000u);
    server.step(Instant(1h + 1s));
    // Comes back with the same headers, and so as the same player.
    Greedy again(server);
    server.opened(again, {"/ws-api/", headers});
    again.say(ClientInitMessage()), again.say(StartMessage());
    EXPECT_LT(again.heard, 1'000'000u) << "the session went with its debts";
    EXPECT_EQ(server.playerIds().size(), 1u);
    // Tells the server that this peer has gone before the object goes out of scope.
    again.cut();
}

TEST_F(GameServerTest, FilesComeInPartsAndInTheWaysATestWants) {
    LogCapture log;
    GameServer server;
    // Returns status and body as one text. This needs the reply to come before request returns, as
    // nothing waits for it.
    auto ask = [&](const char* range, const char* url = "/files/a") {
        std::string body;
        server.request({.url = url, .headers = {{"Range", range}}}, [&](Peer::Reply reply) {
            body = std::to_string(reply.response.status) + " " +
                   reply.response.body.substr(0, reply.breaksAfter.value_or(99));
        });
        return body;
    };
    // The file has ten bytes, so a start at 4 leaves six. A start at 10 lies just past the end and
    // gives 416.
    EXPECT_EQ(ask("bytes=4-"), "206 456789");
    EXPECT_EQ(ask("bytes=10-"), "416 ");
    EXPECT_EQ(ask("", "/faults/a"), "500 a fault");
    EXPECT_EQ(ask("", "/images/"), "404 ") << "a folder";
    EXPECT_TRUE(log.contains("/faults/a fails on the server: a fault"));
    server.faults.ignoresRanges = true;
    EXPECT_EQ(ask("bytes=4-"), "200 0123456789");
    // Replaces all faults at once, so ignoresRanges is back at its default. One request each then
    // gets the 503, the body cut after 3 characters, and the body that is 10 - 2 = 8 long.
    server.faults = {.httpErrors = {1, 503}, .cutBodyAt = 3, .wrongSize = -2};
    EXPECT_EQ(ask("bytes=0-"), "503 ");
    EXPECT_EQ(ask("bytes=0-"), "206 012");
    EXPECT_EQ(ask("bytes=0-"), "206 01234567");
}

}
