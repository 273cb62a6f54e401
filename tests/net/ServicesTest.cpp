/*
 * Tests the client's network services against a server in the same process. Each test builds a
 * LocalGame, bends the server through faults or pushes or the link through its weather, runs
 * simulated time, and then reads promises, counters or recorded failures. As time is simulated,
 * minutes of waiting cost only frames, and the length of a wait can itself be checked.
 */
#include "LocalGame.h"
#include "account/BootServiceApi.h"
#include "account/UserServiceApi.h"
#include "core/time/TimeUtil.h"
#include "engine/log/Log.h"
#include "net/services/BuildSettings.h"
#include "net/services/BuildVersionsService.h"
#include "net/services/DivoService.h"
#include "net/services/GameDataRequest.h"
#include "net/services/MaintenanceService.h"
#include "net/services/RuntimeConfigService.h"

using namespace Game;

namespace {

TEST(ConnectionHeaders, SayWhoComesAndNoLogSaysIt) {
    LogCapture log;
    LocalGame game;
    HttpHeaders headers;
    // Overwrites the headers at each call, so the checks below see the latest ones.
    game.server.identify = [&](const HttpHeaders& sent) {
        return headers = sent, std::optional<std::string>("somebody");
    };
    game.connection->setMaintenanceWindowId(12);
    game.signInAs("Ada");
    game.server.faults.refusedCommands["GetBuildVersionsCommand"] = {"no", "SESSION", ""};
    game.run(1);
    game.connection->runCommand<GetBuildVersionsCommand>();
    game.link->cutSockets();
    game.run(5);
    auto value = [&](const char* name) { return headers.find(name) ? *headers.find(name) : "none"; };
    EXPECT_EQ(value("network-id"), "ANONYMOUS_DEVICE");
    EXPECT_EQ(value("network-user-id"), game.token());
    EXPECT_EQ(value("authorization"), game.token());
    EXPECT_EQ(value("Session-Id").size(), 36u);
    EXPECT_EQ(value("maintenance-window-id"), "12");
    EXPECT_EQ(value("client-os"), "android");
    EXPECT_EQ(value("client-version"), "4.7.5.296787");
    EXPECT_EQ(value("client-time").size(), 20u) << value("client-time");
    EXPECT_EQ(value("client-userid"), "none");
    EXPECT_EQ(game.connection->webSocketUrl(), "ws://127.0.0.1/ws-api/");
    // The token is this secret followed by the user's name, so searching for the secret finds the
    // whole token too.
    EXPECT_FALSE(log.contains(LocalGame::secret));
    EXPECT_EQ(game.report().find(LocalGame::secret), std::string::npos);
}

TEST(RuntimeConfigService, TriesFallsBackAndNeverHurries) {
    struct Case {
        const char* name;
        int errors, status;
        bool isDown, isFatal;
        int requests;
        double seconds;
    };
    // Two seconds lie between tries: three requests have two waits, hence 4 seconds for the server
    // that is always busy, and 2 for the one busy once. A 404 is not tried again.
    for (auto& [name, errors, status, isDown, isFatal, requests, seconds] :
         {Case{"not there", 9, 404, false, false, 1, 0}, Case{"always busy", 9, 503, false, true, 3, 4},
          Case{"busy once", 1, 500, false, false, 2, 2}}) {
        LocalGame game;
        // Set only after the game has started, because its start fetches a config as well and
        // could use up errors.
        game.server.faults.httpErrors = {errors, status};
        game.link->weather().isDown = isDown;
        RuntimeConfigService service;
        auto config = service.fetchRuntimeConfig();
        EXPECT_TRUE(config == service.fetchRuntimeConfig()) << name;
        bool wasCached = false, hasFetchedAgain = false;
        double began = game.world.time.real;
        // Runs only on rejection. By then a config must be cached to go on with, and another fetch
        // must give a new promise instead of the failed one.
        config.catchError(&game.listener, [&] {
            wasCached = service.getCachedRuntimeConfig().has_value();
            hasFetchedAgain = !(service.fetchRuntimeConfig() == config);
            return RuntimeConfig();
        });
        game.runUntil([&] { return !config.isPending(); });
        EXPECT_NEAR(game.world.time.real - began, seconds, 0.5) << name;
        // The count falls with each failed request: 9 - 6 = 3 for the server that is always busy.
        // The one busy once gets two requests but fails only one, hence the min.
        EXPECT_EQ(errors - game.server.faults.httpErrors.count, std::min(errors, requests)) << name;
        if (config.isResolved()) continue;
        EXPECT_EQ(isFatal, !config.failure().as<Game::NonFatalException>()) << name;
        EXPECT_TRUE(wasCached && hasFetchedAgain) << name;
        int left = game.server.faults.httpErrors.count;
        // Shorter than the 2 seconds between tries, so the fetch begun in the handler must not
        // have used up another error yet.
        game.run(1.5);
        if (isFatal) EXPECT_EQ(game.server.faults.httpErrors.count, left) << "waits before it asks again";
    }
}

struct GreetRequest : ServiceRequest {
    static constexpr std::string_view path = "/api/greet";
    struct Params {
        std::string name;
        static void describe(Fields<Params>& f) { f("name", &Params::name); }
    };
    struct Result {
        std::string greeting;
        static void describe(Fields<Result>& f) { f("greeting", &Result::greeting); }
    };
};

// Inherits Params and Result and hides only the path, so its answers are still of type
// GreetRequest::Result.
struct LostRequest : GreetRequest {
    static constexpr std::string_view path = "/api/lost";
};

TEST(RequestService, AnswersAndFailuresReachTheCallerAlone) {
    LocalGame game;
    game.server.answer<GreetRequest>(
        [](const GreetRequest::Params& params) { return GreetRequest::Result{"hello " + params.name}; });
    // Gives the greeting or the failure's message, so both outcomes compare as text. The handler
    // does not change answer itself, which stays rejected and can be read below.
    auto ask = [&] {
        auto answer = getService<RequestServiceApi>().sendRequest<GreetRequest>({"Ada"});
        answer.catchError([] { return GreetRequest::Result(); });
        game.runUntil([&] { return !answer.isPending(); });
        return answer.isResolved() ? answer.value().greeting : answer.failure().message();
    };
    EXPECT_EQ(ask(), "hello Ada");
    game.server.faults.httpErrors = {1, 418};
    EXPECT_EQ(ask(), "Unexpected HTTP status code 418");
    game.link->weather().isDown = true;
    EXPECT_EQ(ask(), "No response received. IsTimedOut=False IsConnectTimedOut=False");
    // Replaces the whole weather, so isDown is off again. The connect timeout has to come within
    // the 60 seconds of runUntil.
    game.link->weather() = {.isHanging = true};
    EXPECT_EQ(ask(), "No response received. IsTimedOut=False IsConnectTimedOut=True");
    game.link->weather() = {};
    std::string code;
    // Holds code by reference, so each round of the loop changes the reply. The code brings its
    // own quotes, if any: the body ends in "FEATURE_DISABLED"} for a name and in 20} for a number.
    game.server.serve("/api/", [&code](const HttpRequest&) {
        return HttpResponse{.status = 200, .body = R"({"OOSCode":)" + code + "}"};
    });
    // A name the client does not know reads as UNKNOWN, and a number reads as its name. The status
    // is 200 each time, so the code in the body alone makes the failure.
    for (auto& [sent, read] : {std::pair{R"("FEATURE_DISABLED")", "FEATURE_DISABLED"},
                               {R"("INVENTED_LATER")", "UNKNOWN"},
                               {"20", "FEATURE_DISABLED"}}) {
        code = sent;
        auto refused = getService<RequestServiceApi>().sendRequest<LostRequest>({});
        refused.catchError([] { return GreetRequest::Result(); });
        game.run(1);
        ASSERT_TRUE(refused.isRejected());
        EXPECT_EQ(refused.failure().as<RequestException>()->cause.message(), std::string("Invalid oosCode ") + read);
    }
}

TEST(RequestService, AWrongClockIsRightFromTheFirstAnswerOn) {
    LocalGame game;
    game.link->weather().clockAhead = 5h;
    game.run(1);
    // No answer has corrected the client yet, so it is still about five hours behind; asking for
    // four leaves room.
    EXPECT_LT(TimeUtil::now(), game.server.now() - 4h);
    (void)getService<BootServiceApi>().getBootConfig();
    game.run(1);
    EXPECT_LT(std::chrono::abs(TimeUtil::now() - game.server.now()), 1s) << "before any session";
}

TEST(GameDataRequest, BringsTheDocumentOnceForEachVersion) {
    LocalGame game;
    auto fetch = fetchGameData(getService<RequestServiceApi>());
    auto first = fetch(std::nullopt);
    ASSERT_TRUE(game.runUntil([&] { return first.isResolved(); }));
    ASSERT_TRUE(first.value().gameData);
    // Sends the hash of the document at hand, and the answer then comes without a document.
    auto second = fetch(first.value().gameData->shaHash);
    ASSERT_TRUE(game.runUntil([&] { return second.isResolved(); }));
    EXPECT_FALSE(second.value().gameData);
}

TEST(BuildVersionsService, AsksOnceInFiveMinutes) {
    LocalGame game;
    game.signInAs("Ada");
    // Each number is the total of commands the server has applied so far. The second round adds
    // none; before the third, 301 seconds pass the five minutes.
    for (int calls : {1, 1, 2}) {
        if (calls == 2) game.run(301);
        auto answer = getService<BuildVersionsServiceApi>().getBuildVersions();
        game.runUntil([&] { return answer.isResolved(); });
        EXPECT_EQ(answer.value().clientBuildNumber, "296787");
        EXPECT_EQ(answer.value().environment, "local");
        EXPECT_EQ(game.server.timesApplied("GetBuildVersionsCommand"), calls);
    }
}

TEST(DivoService, EachPushReplacesAll) {
    LocalGame game;
    game.signInAs("Ada");
    std::vector<std::size_t> sizes;
    // Notes the number of configs in each event: 2 after the sign-in, 2 for the first push and 0
    // for the empty one, which shows that nothing is merged.
    Game::EventHub::instance()->subscribe<DivoUpdatedEvent>(
        &game.listener, [&](const DivoUpdatedEvent& event) { sizes.push_back(event.configs->size()); });
    game.run(1);
    EXPECT_EQ(sizes, std::vector<std::size_t>{2}) << "those of chats always come";
    DivoConfigUpdatedMessage push;
    push.divoConfigs["allowBackQuit"].boolVal = true;
    push.divoConfigs["radio"].subConfigs = {{.channels = {"a", "b"}}, {.channels = {"b"}}};
    game.player().push<DivoTopic>(push);
    game.run(1);
    auto configs = getService<DivoServiceApi>().getFilteredConfigs();
    EXPECT_TRUE(configs["allowBackQuit"].boolVal);
    // Only the first entry lists a, so asking for a finds data. Asking for a and b touches both
    // entries, and then none is given.
    EXPECT_TRUE(DivoUpdatedEvent::getDataForChannels(configs["radio"], {"a"}));
    EXPECT_FALSE(DivoUpdatedEvent::getDataForChannels(configs["radio"], {"a", "b"}));
    game.player().push<DivoTopic>(DivoConfigUpdatedMessage());
    game.run(1);
    EXPECT_EQ(sizes, (std::vector<std::size_t>{2, 2, 0}));
}

TEST(MaintenanceService, AMatchMayBeFinished) {
    using enum MaintenanceState;
    struct Case {
        const char* name;
        std::optional<MaintenanceState> state;
        bool mismatch, passthrough, inMatch;
        bool isErrorAtOnce, isErrorAfterMatch;
    };
    // LIMITED waits for the end of a match, while STRICT with a mismatch does not. A mismatch
    // under SCHEDULED during a match raises nothing even afterwards, nor does STRICT without a
    // mismatch. Passthrough outweighs both LIMITED and the mismatch.
    for (auto& [name, state, mismatch, passthrough, inMatch, isErrorAtOnce, isErrorAfterMatch] :
         {Case{"limited", LIMITED, false, false, false, true, true},
          Case{"limited in a match", LIMITED, false, false, true, false, true},
          Case{"let through", LIMITED, true, true, true, false, false},
          Case{"mismatch", std::nullopt, true, false, false, true, true},
          Case{"strict mismatch in a match", STRICT, true, false, true, true, true},
          Case{"mismatch in a match", SCHEDULED, true, false, true, false, false},
          Case{"strict alone", STRICT, false, false, false, false, false}}) {
        LocalGame game;
        MaintenanceService service;
        service.listenTo(*game.connection->serverProxy());
        bool isPlaying = inMatch;
        game.world.part<LiveMatch>().isPlayed = [&] { return isPlaying; };
        game.signInAs("Ada");
        // The sign-in must have reached the server before the push, since player() looks the
        // player up by the login.
        game.run(1);
        MaintenanceStatusUpdatedMessage push;
        if (state) push.maintenanceStatus = MaintenanceStatus{*state};
        push.windowMismatch = mismatch, push.passthroughUser = passthrough;
        game.player().push<MaintenanceTopic>(push);
        game.run(1);
        EXPECT_EQ(game.failure(), "") << name << ": nothing before the login";
        getService<UserServiceApi>().loginUser({});
        game.run(1);
        EXPECT_EQ(game.failure(), isErrorAtOnce ? "MAINTENANCE_MODE" : "") << name;
        isPlaying = false;
        game.run(1);
        // Failures are never cleared, so a case that failed at once still reads the same after the
        // match.
        EXPECT_EQ(game.failure(), isErrorAfterMatch ? "MAINTENANCE_MODE" : "") << name;
    }
}

}
