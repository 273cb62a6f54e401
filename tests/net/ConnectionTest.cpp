#include "LocalGame.h"
#include "engine/files/Preferences.h"
#include "engine/log/Log.h"
#include "net/services/BuildVersionsService.h"
#include "net/services/DivoService.h"

using namespace Game;

namespace {

struct LookCommand : ClientCommand {
    struct Params { int number = 0; static void describe(Fields<Params>& f) { f("number", &Params::number); } };
    struct Result { int number = 0; static void describe(Fields<Result>& f) { f("number", &Result::number); } };
    static constexpr bool isUserTransaction = false;
};
struct SpendCommand : LookCommand { static constexpr bool isUserTransaction = true; };
struct KeepShotCommand : SpendCommand { static constexpr bool isPersistent = true; };
struct BrokenResultCommand : ClientCommand { struct Result { std::string number; static void describe(Fields<Result>& f) { f("number", &Result::number); } }; };

struct LookPage : ServerPage {
    static std::vector<std::string>& log() { static std::vector<std::string> lines; return lines; }
    explicit LookPage(GameServer& server) {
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
        server.on<BrokenResultCommand>([](ServerCall&, const Empty&) { return BrokenResultCommand::Result{"many"}; });
    }
};
const ServerPageClass<LookPage> lookPage;

struct ConnectionTest : testing::Test {
    ConnectionTest() { LookPage::log().clear(); }
    template <class C> void ask(int number) {
        game.connection->runCommand<C>({number}).done(&game.listener, [this](const LookCommand::Result& result) { answers.push_back(result.number); });
    }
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
    Qorvane::EventHub::instance()->subscribe<SidebandDataUpdatedEvent>(&game.listener, [&](const SidebandDataUpdatedEvent& event) {
        seenBefore.push_back(*event.sidebandData->pinsEarned);
    });
    game.server.faults.cutAt = {{5, ServerFaults::Cut::BeforeAcknowledging}};
    for (int i = 0; i < 12; ++i) {
        game.connection->runCommand<LookCommand>({i}).done(&game.listener, [&, i](const LookCommand::Result& result) {
            EXPECT_EQ(result.number, i);
            EXPECT_TRUE(std::ranges::count(seenBefore, i)) << "the sideband of " << i << " comes first";
            answers.push_back(i);
        });
    }
    EXPECT_TRUE(game.runUntil([&] { return answers.size() == 12; }));
    game.run(5);
    std::vector<std::string> all;
    for (int i = 0; i < 12; ++i) all.push_back("look" + std::to_string(i));
    EXPECT_EQ(LookPage::log(), all);
    EXPECT_EQ(answers.size(), 12u);
    EXPECT_EQ(game.failure(), "");
}

TEST_F(ConnectionTest, EightAtATimeAndOneTransaction) {
    signIn();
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

TEST_F(ConnectionTest, FailuresOfCommandsAreTheFatalMessagesBusiness) {
    signIn();
    int settled = 0;
    auto count = [&] { ++settled; };
    game.server.faults.refusedCommands["SpendCommand"] = {"2030-01-02", "USER_SUSPENDED", ""};
    game.connection->runCommand<SpendCommand>().finally(&game.listener, count);
    game.run(1);
    ASSERT_EQ(game.failures.size(), 1u);
    auto* suspended = dynamic_cast<const UserSuspendedException*>(game.failures[0].get());
    ASSERT_TRUE(suspended);
    EXPECT_EQ(toText(*suspended->suspendedUntilDT), "2030-01-02T00:00:00Z");
    EXPECT_EQ(settled, 0);

    struct Unknown : ClientCommand {};
    game.connection->runCommand<Unknown>().finally(&game.listener, count);
    game.run(1);
    EXPECT_EQ(game.failure(), "SERVICE_ERROR");
    EXPECT_EQ(settled, 0);
}

TEST(ErrorVocabulary, WhatTheServerSaidBecomesACode) {
    struct Case { const char *said, *code; };
    for (auto& [said, code] : {Case{"INVALID_SESSION_ID", "INVALID_SESSION_ID"}, Case{"MAINTENANCE_MODE", "MAINTENANCE_MODE"}, Case{"UPGRADE_REQUIRED", "UPGRADE_REQUIRED"},
                               Case{"VERSION_NOT_SUPPORTED", "VERSION_NOT_SUPPORTED"}, Case{"user_suspended", "SERVICE_ERROR"}, Case{"SESSION_EXPIRED", "SERVICE_ERROR"}}) {
        auto exception = createRequestException(ServiceException{"why", said, ""});
        EXPECT_STREQ(exception->what(), code);
        EXPECT_EQ(exception->cause.message(), std::string("ServiceApiException: code=") + said + " message=why");
    }
    EXPECT_FALSE(createRequestException(std::nullopt)->cause);
    auto suspended = std::dynamic_pointer_cast<const UserSuspendedException>(createRequestException(ServiceException{"soon", "USER_SUSPENDED", ""}));
    EXPECT_FALSE(suspended->suspendedUntilDT);
    EXPECT_EQ(enumValue<OOSCode>("CLIENT_FORCED"), OOSCode(1000));
}

// A command that must survive the process: sent again before anything else by the next run, applied once.
TEST(ResendList, AKilledGameSendsItsShotAgain) {
    LookPage::log().clear();
    LocalGame first;
    first.signInAs("Ada");
    first.runUntil([&] { return first.connection->serverProxy()->connected(); });
    first.server.faults.cutAfterCommand = "KeepShotCommand";
    first.connection->runCommand<KeepShotCommand>({7});
    first.runUntil([&] { return first.server.timesApplied("KeepShotCommand") == 1; });
    std::string stored = first.world.part<Preferences>().text(CommandQueue::RESEND_COMMANDS_KEY);
    EXPECT_EQ(stored, R"([{"type":"KeepShotCommand","params":{"number":7}}])");

    // The next run, with what was on the device, against the same server.
    World next({.clock = std::make_shared<ManualClock>(), .usesThreads = false});
    World::Scope scope(next);
    next.part<Preferences>().set(CommandQueue::RESEND_COMMANDS_KEY, stored);
    Node& managers = Node::create("managers");
    managers.add<Qorvane::WebSocketDefereredActionHandler>();
    managers.add<Qorvane::EventBusRef>();
    next.part<Network>().use(std::make_shared<LocalLink>(next, first.server));
    std::vector<std::string> failures;
    GameServerProxy proxy({.urlSupplier = [] { return "ws://127.0.0.1/ws-api/"; },
                           .requestDecorator = [](HttpHeaders& headers) { headers = {{"network-id", "ANONYMOUS_DEVICE"}, {"network-user-id", "Ada"}, {"authorization", "x"}}; },
                           .publishSideband = [](SidebandDataUpdatedEvent) {},
                           .publishException = [&](RequestExceptionPointer exception) { failures.push_back(exception->what()); }});
    std::vector<int> answers;
    proxy.runCommand<SpendCommand>({8}).done(&proxy, [&](const LookCommand::Result& result) { answers.push_back(result.number); });
    proxy.start();
    for (int i = 0; i < 300; ++i) next.frame();
    EXPECT_EQ(LookPage::log(), (std::vector<std::string>{"shot7", "spend8"}));
    EXPECT_FALSE(next.part<Preferences>().has(CommandQueue::RESEND_COMMANDS_KEY));
    EXPECT_TRUE(failures.empty());
}

}
