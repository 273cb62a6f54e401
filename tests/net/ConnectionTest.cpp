/*
 * Checks that commands from client to server are neither lost nor applied twice through cuts,
 * stalls, refusals and restarts. The commands defined here are answered by LookPage, whose log
 * shows what the server applied; tests compare it with the answers that came back. ConnectionTest
 * plays this through in a LocalGame, RealSockets with proxies over loopback, and the ResendList
 * tests with commands that outlive the client. The log is static and shared by all tests, so those
 * that read it clear it first.
 */
#include "../WaitFor.h"
#include "LocalGame.h"
#include "account/UserCommands.h"
#include "account/server/Newcomers.h"
#include "engine/files/Preferences.h"
#include "engine/log/Log.h"
#include "engine/net/ServedPeer.h"
#include "features/h2h/service/H2HTopic.h"
#include "net/services/BuildVersionsService.h"
#include "net/services/DivoService.h"
#include "net/transport/WebSocketDefereredActionHandler.h"
#include "server/GameDataPage.h"

using namespace Game;

namespace {

struct LookCommand : ClientCommand {
    struct Params {
        int number = 0;
        static void describe(Fields<Params>& f) { f("number", &Params::number); }
    };
    struct Result {
        int number = 0;
        static void describe(Fields<Result>& f) { f("number", &Result::number); }
    };
    static constexpr Kind kind = Question;
};
// Hides the inherited kind but keeps Params and Result, so one handler and one callback type serve
// LookCommand and both commands derived from it.
struct SpendCommand : LookCommand {
    static constexpr Kind kind = Deed;
};
// Kept in the client's resend list until it is answered, also across a restart; the ResendList
// tests rest on this.
struct KeepShotCommand : SpendCommand {
    static constexpr bool isPersistent = true;
};
struct CountedCommand : ClientCommand {
    struct Result {
        int number = 0;
        static void describe(Fields<Result>& f) { f("number", &Result::number); }
    };
};

namespace spoken {  // as a newer server answers it
// Has the same bare name as the client's command but answers with a text where the client reads a
// number.
struct CountedCommand : ClientCommand {
    struct Result {
        std::string number;
        static void describe(Fields<Result>& f) { f("number", &Result::number); }
    };
};
}

struct LookPage : ServerPage {
    static std::vector<std::string>& log() {
        static std::vector<std::string> lines;
        return lines;
    }
    explicit LookPage(GameServer& server) {
        // Builds a handler that logs its word and the number, and returns the number both in the
        // sideband and as the result. A LookCommand with 3 logs "look3". Only the pointer is
        // captured, which is fine for string literals.
        auto note = [](const char* what) {
            return [what](ServerCall& call, const LookCommand::Params& params) {
                log().push_back(what + std::to_string(params.number));
                call.sideband().pinsEarned = params.number;
                return LookCommand::Result{params.number};
            };
        };
        server.on<LookCommand>(note("look"));
        server.on<SpendCommand>(note("spend"));
        server.on<KeepShotCommand>(note("shot"));
        server.on<spoken::CountedCommand>(
            [](ServerCall&, const Empty&) { return spoken::CountedCommand::Result{"many"}; });
    }
};
const ServerPageClass<LookPage> lookPage;

struct ConnectionTest : testing::Test {
    ConnectionTest() { LookPage::log().clear(); }
    template <class C>
    void ask(int number) {
        game.connection->runCommand<C>({number}).done(
            &game.listener, [this](const LookCommand::Result& result) { answers.push_back(result.number); });
    }
    // A failed ASSERT leaves only this function, so the test itself still goes on after it.
    void signIn() {
        game.signInAs("Ada");
        ASSERT_TRUE(game.runUntil([&] { return game.connection->serverProxy()->connected(); })) << game.report();
    }
    LocalGame game;
    std::vector<int> answers;
};

TEST_F(ConnectionTest, TwelveReadsSurviveACutLink) {
    signIn();
    std::vector<int> seenBefore;
    // Collects the numbers that arrive by sideband, so that each answer below can check that its
    // own was published before it.
    Game::EventHub::instance()->subscribe<SidebandDataUpdatedEvent>(
        &game.listener, [&](const SidebandDataUpdatedEvent& event) {
            if (auto& number = event.sidebandData->pinsEarned) seenBefore.push_back(*number);
        });
    // Cut before the acknowledgement, the client cannot know what has arrived and has to send
    // again. The server must recognise what it already had: the log holds look0 to look11 once
    // each and in order.
    game.server.faults.cutAt = {{5, ServerFaults::Cut::BeforeAcknowledging}};
    for (int i = 0; i < 12; ++i) {
        game.connection->runCommand<LookCommand>({i}).done(&game.listener, [&, i](const LookCommand::Result& result) {
            EXPECT_EQ(result.number, i);
            EXPECT_TRUE(std::ranges::count(seenBefore, i)) << "the sideband of " << i << " comes first";
            answers.push_back(i);
        });
    }
    EXPECT_TRUE(game.runUntil([&] { return answers.size() == 12; }));
    // Time for a late repetition to show up in the log or among the answers.
    game.run(5);
    std::vector<std::string> all;
    for (int i = 0; i < 12; ++i) all.push_back("look" + std::to_string(i));
    EXPECT_EQ(LookPage::log(), all);
    EXPECT_EQ(answers.size(), 12u);
    EXPECT_EQ(game.failure(), "");
}

TEST_F(ConnectionTest, EightAtATimeAndOneTransaction) {
    signIn();
    // Holding lets the handlers run but keeps their answers back, so commands stay under way.
    // spend1 goes out, spend2 has to wait for it, and look10 to look16 fill the remaining seven of
    // eight places. The last three looks and spend2 follow after the release.
    game.server.faults.heldCommands = {"LookCommand", "SpendCommand"};
    ask<SpendCommand>(1), ask<SpendCommand>(2);
    for (int i = 10; i < 20; ++i) ask<LookCommand>(i);
    game.run(1);
    EXPECT_EQ(LookPage::log().size(), 8u);
    EXPECT_EQ(LookPage::log().front(), "spend1");
    EXPECT_EQ(LookPage::log().back(), "look16");
    game.server.faults.heldCommands.clear();
    game.server.releaseCommands();
    game.run(1);
    EXPECT_EQ(answers.size(), 12u);
}

// Whoever has gone on without waiting may tap the same button again, and must not pay twice.
TEST_F(ConnectionTest, WhatIsAskedOnceMoreBeforeItsAnswerHappensOnce) {
    signIn();
    // While the link hangs, spend 5 is asked twice and spend 6 once. All three callers get an
    // answer, but the log holds 5 only once: the same command with the same params joins the one
    // still waiting, and other params make a new one.
    game.link->weather().isHanging = true;
    ask<SpendCommand>(5);
    game.run(3);
    ask<SpendCommand>(5);
    ask<SpendCommand>(6);
    game.link->weather() = {};
    ASSERT_TRUE(game.runUntil([&] { return answers.size() == 3; })) << game.report();
    EXPECT_EQ(LookPage::log(), (std::vector<std::string>{"spend5", "spend6"}));
}

TEST_F(ConnectionTest, AFailedQuestionCostsNothingAndAFailedDeedIsFatal) {
    signIn();
    int settled = 0;
    auto count = [&] { ++settled; };
    // The first text is the message and the second the code. For a suspension the message carries
    // the date, which is read as midnight UTC.
    game.server.faults.refusedCommands = {{"LookCommand", {"no", "NOT_NOW", ""}},
                                          {"SpendCommand", {"2030-01-02", "USER_SUSPENDED", ""}}};
    const auto look = game.connection->runCommand<LookCommand>();
    look.ifPossible();
    game.run(1);
    EXPECT_TRUE(look.isRejected()) << "whoever asks goes on without an answer";
    EXPECT_EQ(game.failure(), "");
    game.connection->runCommand<SpendCommand>().finally(&game.listener, count);
    game.run(1);
    ASSERT_EQ(game.failures.size(), 1u);
    auto* suspended = dynamic_cast<const UserSuspendedException*>(game.failures[0].get());
    ASSERT_TRUE(suspended);
    EXPECT_EQ(toText(*suspended->suspendedUntilDT), "2030-01-02T00:00:00Z");
    // A deed that fails ends the game's session with a failure, and its promise stays unsettled:
    // not even finally is called. Code that waits for a deed must not count on cleaning up there.
    EXPECT_EQ(settled, 0);

    // No page here handles this command. It fails like a deed, as a fatal SERVICE_ERROR with its
    // promise left open.
    struct Unknown : ClientCommand {};
    game.connection->runCommand<Unknown>().finally(&game.listener, count);
    game.run(1);
    EXPECT_EQ(game.failure(), "SERVICE_ERROR");
    EXPECT_EQ(settled, 0);
}

// The client knows no topic with this id. The message pushed on it is an ordinary one, so the id
// alone is at fault.
struct NowhereTopic {
    static constexpr std::string_view id = "nowhere";
};
TEST_F(ConnectionTest, APushOnAnUnknownTopicIsFatal) {
    signIn();
    game.player().push<NowhereTopic>(DivoConfigUpdatedMessage());
    game.run(1);
    ASSERT_EQ(game.failure(), "UNKNOWN_ERROR");
    EXPECT_EQ(game.failures[0]->cause.message(), "Invalid topic ID nowhere");
}

TEST_F(ConnectionTest, AResultThatCannotBeReadRejects) {
    signIn();
    auto result = game.connection->runCommand<CountedCommand>();
    // Catching gives a new promise, while result itself stays rejected. The failure remains with
    // the caller, and the game reports none.
    result.catchError([] { return CountedCommand::Result(); });
    game.run(1);
    EXPECT_TRUE(result.isRejected());
    EXPECT_EQ(game.failure(), "");
}

// The whole way with threads, over loopback.
struct RealSockets : testing::Test {
    RealSockets() {
        Node& managers = Node::create("managers");
        managers.add<Game::EventBusRef>();
        managers.add<Game::WebSocketDefereredActionHandler>();
    }
    // The name is the whole identity: the same name leads to the same player, whether through know
    // or over a socket.
    static HttpHeaders guest(const std::string& name) {
        return {{"network-id", "ANONYMOUS_DEVICE"}, {"authorization", name}};
    }
    static std::string addressOf(const ServedPeer& served) { return "ws://" + served.address() + "/ws-api/"; }
    // The address is copied, so the callbacks do not refer to the served peer. They do write to
    // failure through this, so a proxy must not outlive the fixture. Nobody listens to the
    // sideband here, and it is marked as dispatched at once.
    GameServerProxy::Callbacks callbacks(const ServedPeer& served, const std::string& player) {
        return {.urlSupplier = [address = addressOf(served)] { return address; },
                .requestDecorator = [player](HttpHeaders& headers) { headers = guest(player); },
                .publishSideband = [](SidebandDataUpdatedEvent event) { event.markDispatchCompleted(); },
                .publishException = [this](RequestExceptionPointer exception) { failure = exception->what(); }};
    }
    // Has a finished hole behind them. Gives their id.
    std::string know(const std::string& name) {
        // The player is identified from the same headers a connection sends, and then taken out of
        // the newcomers. attempt returns something only when the action failed, hence
        // EXPECT_FALSE.
        std::string id;
        EXPECT_FALSE(server.attempt("a test", [&] {
            id = server.identify(guest(name)).value();
            Newcomers::remove(server, id);
        }));
        return id;
    }
    // Signs in and asks for a match. A first one begins at once.
    bool beginMatch(GameServerProxy& proxy) {
        JoinH2HMatchRequest wish;
        wish.currencyType = CurrencyType::Virtual;
        wish.matchConfigId = gameDataOf(server).h2hConfig.at(1)->matchConfigId;
        // The subscription lives on after this function returns, so the flag is shared instead of
        // being a local. Subscribing comes before start, so the response cannot arrive unheard,
        // and the wish is sent only once the login is answered.
        const auto isThere = std::make_shared<bool>(false);
        proxy.topic<H2HTopic>().subscribe<JoinH2HMatchResponse>(
            &proxy, [isThere](const JoinH2HMatchResponse& answer) { *isThere = answer.matchInfo != nullptr; });
        proxy.start();
        proxy.runCommand<UserLoginCommand>({}).done(
            &proxy, [&proxy, wish](const UserLoginCommand::Result&) { proxy.topic<H2HTopic>().sendMessage(wish); });
        return runUntil([&] { return *isThere; });
    }
    bool runUntil(const std::function<bool()>& isTrue) {
        return waitFor(isTrue, [this] { world.frame(0.001f); });  // no faster than the server's clock
    }

    // Destroyed in reverse order: the scope ends before its world, and the server goes last.
    GameServer server;
    World world;
    World::Scope scope{world};
    std::string failure;
};

TEST_F(RealSockets, CommandsSurviveCuts) {
    LookPage::log().clear();
    server.faults.cutAt = {{7, ServerFaults::Cut::BeforeAcknowledging}};
    // A second kind of cut: this one strikes after a spend has been applied, when sending it again
    // without care would apply it twice.
    server.faults.cutAfterCommand = "SpendCommand";
    std::vector<int> answers;
    {
        // Proxy and served peer end with this block, the proxy first, so the log is read only
        // after the connection is gone.
        const ServedPeer served(server);
        GameServerProxy proxy(callbacks(served, "x"));
        // Asked before start, so the commands have to wait for the connection. 0, 4, 8, 12 and 16
        // are spends, the other fifteen are looks.
        for (int i = 0; i < 20; ++i) {
            auto note = [&](const LookCommand::Result& result) { answers.push_back(result.number); };
            if (i % 4)
                proxy.runCommand<LookCommand>({i}).done(&proxy, note);
            else
                proxy.runCommand<SpendCommand>({i}).done(&proxy, note);
        }
        proxy.start();
        runUntil([&] { return answers.size() == 20; });
    }
    EXPECT_EQ(answers.size(), 20u);
    EXPECT_EQ(LookPage::log().size(), 20u);
    EXPECT_EQ(failure, "");
}

// Anybody can make up guests, and each may connect. Who has played a hole keeps the place.
TEST_F(RealSockets, GuestsPushNoPlayerOut) {
    // Atomic, because the server calls back from other threads than the test's.
    std::atomic<int> lost = 0;
    server.when(PlayerMoment::Lost, [&lost](ServerPlayer&) { ++lost; });
    know("Ada");
    // Ten places for forty guests, so guests have to make room for one another. The long silence
    // keeps quiet links from being dropped for that reason during the test.
    const ServedPeer served(server, {.silence = 10min, .connections = 10});
    GameServerProxy proxy(callbacks(served, "Ada"));
    proxy.start();
    ASSERT_TRUE(runUntil([&] { return proxy.connected(); }));
    // Holds on to the sockets; destroyed ones would free their places and take the pressure off.
    std::vector<std::unique_ptr<Socket>> guests;
    std::atomic<int> opened = 0;
    for (int i = 0; i < 40; ++i) {
        guests.push_back(world.part<Network>().open({addressOf(served), guest("guest " + std::to_string(i))},
                                                    {.opened = [&opened] { ++opened; }}));
        ASSERT_TRUE(runUntil([&] { return opened > i; })) << "guest " << i << " stands at the door";
    }
    bool isAnswered = false;
    proxy.runCommand<LookCommand>({1}).done(&proxy, [&](const LookCommand::Result&) { isAnswered = true; });
    EXPECT_TRUE(runUntil([&] { return isAnswered; }));
    EXPECT_EQ(lost, 0);
}

// Players with a finished hole behind them take all places, and then only ping. Whoever comes gets one of these.
TEST_F(RealSockets, APlaceIsSafeWhileItsPlayerPlays) {
    const std::string adas = know("Ada");
    for (int i = 0; i < 12; ++i) know("idle " + std::to_string(i));
    std::atomic<bool> isAdaLost = false;
    // Idle players are expected to be lost, so only Ada's id counts, and once set the flag stays
    // set.
    server.when(PlayerMoment::Lost, [&](ServerPlayer& player) { isAdaLost = isAdaLost || player.id == adas; });
    const ServedPeer served(server, {.silence = 10min, .connections = 10});

    GameServerProxy proxy(callbacks(served, "Ada"));
    ASSERT_TRUE(beginMatch(proxy));

    std::atomic<int> opened = 0, greeted = 0;
    std::vector<std::unique_ptr<Socket>> others;
    // Opens a link, sends the first message a client sends, and waits until something came back on
    // it. greeted counts messages, not links, so the comparison relies on a link receiving just
    // one.
    const auto comes = [&](const std::string& name) {
        const int before = opened;
        others.push_back(world.part<Network>().open(
            {addressOf(served), guest(name)},
            {.opened = [&] { ++opened; }, .received = [&](const std::string&) { ++greeted; }}));
        if (!runUntil([&] { return opened > before; })) return false;
        others.back()->send(R"({"type":"ClientInitMessage"})");
        return runUntil([&] { return greeted == opened; });
    };
    // With Ada that makes 13 players for 10 places, so idle links already have to give way in this
    // loop.
    for (int i = 0; i < 12; ++i) ASSERT_TRUE(comes("idle " + std::to_string(i))) << i;
    EXPECT_TRUE(comes("a newcomer"));
    EXPECT_TRUE(comes("idle 0")) << "whose link was cut";
    EXPECT_FALSE(isAdaLost);
}

// Anybody's guests get a first match at once. When these keep all places, a player still comes in, and stays.
TEST_F(RealSockets, MatchesOfGuestsKeepNoPlaceFromAPlayer) {
    constexpr int places = 10;
    const std::string adas = know("Ada");
    std::atomic<int> timesLost = 0, timesBack = 0;
    // The comparison adds 1 for Ada and 0 for anybody else, so guests who are pushed out do not
    // count.
    server.when(PlayerMoment::Lost, [&](ServerPlayer& player) { timesLost += player.id == adas; });
    server.when(PlayerMoment::Returned, [&](ServerPlayer&) { ++timesBack; });
    const ServedPeer served(server, {.silence = 10min, .connections = places});
    std::vector<std::unique_ptr<GameServerProxy>> guests;
    for (int i = 0; i < places; ++i) {
        guests.push_back(std::make_unique<GameServerProxy>(callbacks(served, "guest " + std::to_string(i))));
        ASSERT_TRUE(beginMatch(*guests.back())) << i;
    }
    GameServerProxy proxy(callbacks(served, "Ada"));
    proxy.start();
    EXPECT_TRUE(runUntil([&] { return proxy.connected(); }));
    // One of them had to go, comes again, and takes the place of another one.
    EXPECT_TRUE(runUntil([&] { return timesBack >= places / 2; }));
    // By now guests have come back at least five times, each time needing a place while all were
    // taken, and none of these was Ada's.
    EXPECT_EQ(timesLost, 0);
}

TEST(ErrorVocabulary, WhatTheServerSaidBecomesACode) {
    struct Case {
        const char *said, *code;
    };
    // The match is exact: in lower case "user_suspended" is as unknown as "SESSION_EXPIRED", and
    // both become SERVICE_ERROR. The cause keeps the server's own words for the log.
    for (auto& [said, code] :
         {Case{"INVALID_SESSION_ID", "INVALID_SESSION_ID"}, Case{"MAINTENANCE_MODE", "MAINTENANCE_MODE"},
          Case{"UPGRADE_REQUIRED", "UPGRADE_REQUIRED"}, Case{"VERSION_NOT_SUPPORTED", "VERSION_NOT_SUPPORTED"},
          Case{"user_suspended", "SERVICE_ERROR"}, Case{"SESSION_EXPIRED", "SERVICE_ERROR"}}) {
        auto exception = createRequestException(ServiceException{"why", said, ""});
        EXPECT_STREQ(exception->what(), code);
        EXPECT_EQ(exception->cause.message(), std::string("ServiceApiException: code=") + said + " message=why");
    }
    EXPECT_FALSE(createRequestException(std::nullopt)->cause);
    auto suspended = std::dynamic_pointer_cast<const UserSuspendedException>(
        createRequestException(ServiceException{"soon", "USER_SUSPENDED", ""}));
    // "soon" is no date. The exception is still the one for a suspension, only without an end, so
    // whoever shows it must check first.
    EXPECT_FALSE(suspended->suspendedUntilDT);
    EXPECT_EQ(enumValue<OOSCode>("CLIENT_FORCED"), OOSCode(1000));
}

// A command that must survive the process: sent again before anything else by the next run, applied once.
TEST(ResendList, AKilledGameSendsItsShotAgain) {
    LookPage::log().clear();
    // Outlives both games, so the second one meets a server that has already applied the shot.
    GameServer server;
    std::string stored;
    {
        LocalGame game({&server});
        game.signInAs("Ada");
        game.runUntil([&] { return game.connection->serverProxy()->connected(); });
        // The link is cut after the shot was applied but before the client hears of it. The shot
        // therefore stays in the stored list, although it has happened.
        server.faults.cutAfterCommand = "KeepShotCommand";
        game.connection->runCommand<KeepShotCommand>({7});
        game.runUntil([&] { return server.timesApplied("KeepShotCommand") == 1; });
        stored = game.resendList();
        EXPECT_EQ(stored, R"([{"type":"KeepShotCommand","params":{"number":7}}])");
    }
    LocalGame game({&server, stored});
    int answer = 0;
    // Asked before signing in, yet the stored shot goes first. The log holds shot7 once, from the
    // first game: sending it again brought an answer, not a second shot.
    game.connection->runCommand<SpendCommand>({8}).done(
        &game.listener, [&](const LookCommand::Result& result) { answer = result.number; });
    game.signInAs("Ada");
    EXPECT_TRUE(game.runUntil([&] { return answer == 8; }));
    EXPECT_EQ(LookPage::log(), (std::vector<std::string>{"shot7", "spend8"}));
    EXPECT_EQ(game.resendList(), "");
    EXPECT_EQ(game.failure(), "");
}

// Another account that signs in meanwhile has not played it.
TEST(ResendList, AShotWaitsForItsPlayer) {
    LookPage::log().clear();
    LocalGame game;
    const auto playAs = [&game](const std::string& player) {
        game.signedInAs = player;
        game.start();
        game.run(5);
    };
    playAs("Ada");
    // The network goes down before the sockets are cut, so the client cannot reconnect at once and
    // send the shot. It stays in the resend list.
    game.link->weather().isDown = true;
    game.link->cutSockets();
    game.connection->runCommand<KeepShotCommand>({7});
    game.run(1);
    game.link->weather() = {};
    playAs("Bob");
    // Bob's session neither sends nor drops the entry. It goes out when Ada is back, and only then
    // is the list empty.
    EXPECT_EQ(LookPage::log().size(), 0u);
    playAs("Ada");
    EXPECT_EQ(LookPage::log(), std::vector<std::string>{"shot7"});
    EXPECT_EQ(game.resendList(), "");
}

// The first entry could be read, but the second has a type that is not known. The list is dropped
// as a whole rather than in part.
TEST(ResendList, OneUnreadableEntryEmptiesIt) {
    LocalGame game(
        {nullptr, R"([{"type":"KeepShotCommand","params":{"number":1}},{"type":"NoLongerKnownCommand","params":{}}])"});
    game.signInAs("Ada");
    game.run(1);
    EXPECT_EQ(game.resendList(), "");
}

// Saves are written on other threads: an old one that comes late must not bring back what was answered.
TEST(ResendList, ALateSaveDoesNotBringBackAnAnsweredShot) {
    LocalGame game;
    game.signInAs("Ada");
    game.runUntil([&] { return game.connection->serverProxy()->connected(); });
    for (int i = 0; i < 5; ++i) game.connection->runCommand<KeepShotCommand>({i});
    game.runUntil([&] { return game.server.timesApplied("KeepShotCommand") == 5; });
    game.run(1);
    // Reads the file instead of the client's memory. No key at all may be left, so any other
    // preference stored in this run would fail the check as well.
    EXPECT_EQ(readJson<Json>(*game.world.part<DataFolder>().read("preferences.json")).size(), 0u) << "on the disk too";
}

}
