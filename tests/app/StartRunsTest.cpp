/*
 * Runs the client's start against a server in the test and checks that the player still ends in
 * the menu, or goes on playing, after cut links, failed requests, refused commands, restarts,
 * kills and pauses. A relay between the two counts and breaks the traffic. Where trouble can come
 * at many points, a test first measures an undisturbed start and then walks through the points it
 * found. The name of a device picks its folder, so a new name means a new player and a repeated
 * one the same phone.
 */
#include <regex>

#include "../KilledProcess.h"
#include "../LeftBehind.h"
#include "../Switches.h"
#include "../net/Relay.h"
#include "app/GameSceneManager.h"
#include "app/GameStart.h"
#include "app/ReloadManager.h"
#include "app/ResumeManager.h"
#include "app/StartupManager.h"
#include "core/events/EventBus.h"
#include "core/services/ServiceLocator.h"
#include "core/startup/StartupInitializerManager.h"
#include "engine/files/Preferences.h"
#include "engine/log/Log.h"
#include "server/GameServer.h"
#include "ui/views/FlowManager.h"
#include "ui/views/InputLockManager.h"

// The whole start, again and again, with one thing going wrong each time. `START_RUNS=all ./test StartRuns` leaves out
// none of its messages, restarts a hundred times and plays fifty rounds; otherwise it is every third and a part of
// them.
using namespace Game;

namespace {

const bool isThorough = bool(switches::startRuns);

// Counts what the client asks by HTTP, and breaks one of the answers.
struct TroubledServer final : Relay {
    using Relay::Relay;
    // Requests count from 1, so a `brokenRequest` of 0 breaks none, and 2 spoils just the second.
    // The server still does the work; only its reply becomes a 503, as if the answer were lost on
    // the way. The callback refers to locals of this call, so it relies on the server answering
    // before `request` returns.
    void request(const HttpRequest& request, std::function<void(Reply)> answer) override {
        const bool isBroken = ++requests == brokenRequest;
        server.request(request, [&](Reply reply) {
            if (isBroken) reply = {.response = {.status = 503}};
            answer(std::move(reply));
        });
    }
    // Notes the first command name in each text and passes the text on unchanged. Being a set,
    // `commands` keeps a name once however often it is sent.
    void received(Client& client, std::string text) override {
        static const std::regex command(R"re("type":"(\w+Command)")re");
        std::smatch found;
        if (std::regex_search(text, found, command)) commands.insert(found[1]);
        server.received(client, std::move(text));
    }

    int requests = 0, brokenRequest = 0;
    std::set<std::string> commands;
};

struct StartRunsTest : testing::Test {
    StartServer disk;
    TroubledServer server{disk};
    LogCapture log;

    std::filesystem::path device(const std::string& name) { return disk.disk.part<DataFolder>().at(name); }

    // Ends in the menu, or before one message whose button leads there.
    void expectsTheMenu(
        GameStart& start, const std::string& trouble, const std::function<void()>& mend = [] {}) {
        SCOPED_TRACE(trouble);
        start.begin();
        // A failed assertion leaves only this function, so the caller's loop still tries its
        // remaining troubles.
        ASSERT_TRUE(start.runUntil([&] { return start.isInMenu() || start.messageButton(); }, 120));
        if (start.isInMenu()) return;
        // The cause is removed while the message is up and before the click, so that the new
        // attempt can succeed.
        mend();
        start.messageButton()->click();
        EXPECT_TRUE(start.runUntil([&] { return start.isInMenu(); }, 120));
        EXPECT_FALSE(start.messageButton());
    }
};

}

TEST_F(StartRunsTest, WhateverFailsOnceTheMenuComes) {
    int messages = 0, requests = 0;
    {
        GameStart smooth(server, device("smooth"));
        expectsTheMenu(smooth, "smooth");
        messages = smooth.link->messagesCarried();
        requests = server.requests;
    }
    // Without these lower bounds a start that sent hardly anything would leave the loops below
    // with nothing to try, and the test would pass.
    ASSERT_GT(messages, 5);
    ASSERT_GT(requests, 3);
    // A copy, because the troubled starts below go on adding to the relay's set, and the last loop
    // should cover just what the smooth start sent.
    const auto commands = server.commands;
    ASSERT_TRUE(commands.contains("UserLoginCommand"));
    RecordProperty("messages", messages), RecordProperty("requests", requests);
    RecordProperty("commands", int(commands.size()));
    // With ten messages the short run cuts at 1, 4, 7 and 10.
    for (int cut = 1; cut <= messages; cut += isThorough ? 1 : 3) {
        GameStart start(server, device("cut-" + std::to_string(cut)));
        start.link->weather().messagesUntilCut = cut;
        expectsTheMenu(start, "cut at message " + std::to_string(cut));
    }
    for (int broken = 1; broken <= requests; ++broken) {
        // The relay outlives each start, so its count has to begin again for `broken` to mean a
        // request of this start.
        server.requests = 0;
        server.brokenRequest = broken;
        GameStart start(server, device("broken-" + std::to_string(broken)));
        expectsTheMenu(start, "request " + std::to_string(broken) + " fails");
    }
    server.brokenRequest = 0;
    for (auto& command : commands) {
        auto& refused = disk.server->faults.refusedCommands;
        refused[command] = {.message = "no", .errorCode = "UNKNOWN_ERROR"};
        GameStart start(server, device("refused-" + command));
        expectsTheMenu(start, command + " is refused", [&] { refused.clear(); });
        // Needed when the start reached the menu without a message: `mend` has not run then, and
        // the refusal would spill into the next command's start.
        refused.clear();
    }
}

// Whatever else the start waits for: managers that depend on this one would never begin.
TEST_F(StartRunsTest, AManagerThatCannotBeginEndsInAMessage) {
    struct Broken : Component {
        Routine begin() {
            throw std::runtime_error("no memory");
            // Never reached, but it makes `begin` a coroutine, so the exception goes through the
            // routine's own handling instead of leaving the call directly.
            co_return;
        }
    };
    GameStart start(server, device("manager"));
    bool isBroken = true;
    start.world.part<Announced>().arrange = [&isBroken](std::vector<std::type_index>&) {
        auto& initializers = *StartupInitializerManager::instance();
        // The look for an existing `Broken` keeps a repeated call from adding a second one.
        // `isBroken` is captured by reference, so clearing it before the click below lets the next
        // start go without the faulty manager.
        if (isBroken && !initializers.node().get<Broken>())
            initializers.addInitializer<GameSceneManager>(&initializers.node().add<Broken>(), &Broken::begin);
    };
    start.begin();
    ASSERT_TRUE(start.runUntil([&] { return start.isInMenu() || start.messageButton(); }, 60));
    ASSERT_TRUE(start.messageButton());
    isBroken = false;
    start.messageButton()->click();
    EXPECT_TRUE(start.runUntil([&] { return start.isInMenu(); }, 120));
}

// As after a change of the account, whenever it comes.
TEST_F(StartRunsTest, SoftRestartsLeaveNothingBehind) {
    GameStart start(server, device("restarts"));
    start.begin();
    ASSERT_TRUE(start.reachesTheMenu());
    start.run(3);
    ReloadManager::reloadNextFrame("first");
    const auto begin = start.world.time.frame;
    // The old menu is still there when the reload is asked for. Without first waiting for it to
    // go, `reachesTheMenu` could be content with that one and the measured start would be too
    // short.
    ASSERT_TRUE(start.runUntil([&] { return !start.isInMenu(); }, 1) && start.reachesTheMenu());
    const auto framesOfAStart = start.world.time.frame - begin;
    // Each comes a little later in the start before it.
    const auto restart = [&](int times) {
        // Spreads the restarts over the length of a start. If that is 300 frames and `times` is
        // 15, the waits grow by 20 from 20 to 300, with one frame more each because the loop
        // includes zero. Multiplying before dividing keeps the steps even.
        for (int time = 1; time <= times; ++time) {
            ReloadManager::reloadNextFrame("restart");
            for (auto frames = framesOfAStart * time / times; frames >= 0; --frames) start.world.frame();
        }
        ASSERT_TRUE(start.reachesTheMenu());
        start.run(3);
    };
    // Without the server, which remembers every session, and what this test has read.
    const auto bytesOfTheGame = [&] {
        start.world.part<Network>().use(nullptr);
        start.link.reset();
        disk.server.reset();
        // Moves the lines into a temporary that dies here, which frees their memory too; `clear`
        // would keep the capacity and count it as the game's.
        std::exchange(log.lines, {});
        const auto bytes = bytesOfHeap();
        disk.restart();
        start.link = std::make_shared<LocalLink>(start.world, server);
        start.world.part<Network>().use(start.link);
        return bytes;
    };
    const int restarts = isThorough ? 100 : 15;
    restart(5);  // fills what is kept on purpose
    const int nodes = countNodes(start.world.roots());
    const auto bytes = bytesOfTheGame();
    restart(restarts);
    EXPECT_EQ(countNodes(start.world.roots()), nodes);
    const auto left = bytesOfTheGame() - bytes;
    // The limit is for all restarts together: about 1,666 bytes for each of 15, or 250 for each of
    // 100.
    EXPECT_LT(left, 25'000);
    RecordProperty("restarts", restarts), RecordProperty("bytesLeft", int(left));

    restart(1);
    EXPECT_FALSE(start.world.part<InputLocks>().isLocked());
    EXPECT_TRUE(start.press(LayerType::Screen, "settings"));
    EXPECT_TRUE(start.runUntil([&] { return start.shown(LayerType::Popups); }, 2));
    EXPECT_EQ(disk.server->playerIds().size(), 1u);
}

// The system ends the first start, at any change to the disk; the server goes down with it.
TEST_F(StartRunsTest, WhoWasKilledComesBackAsTheSamePlayer) {
    std::size_t players = 0;
    int change = 1;
    // `status` begins as `killed` so that the loop is entered. It ends with the first start that
    // reaches the menu before its numbered change comes, which means that the changes have run
    // out.
    for (int status = killed; status == killed; change += isThorough ? 1 : 20) {
        SCOPED_TRACE("change " + std::to_string(change));
        const auto phone = device("killed-" + std::to_string(change));
        disk.server.reset();  // two processes cannot have the same state
        status = runUntilChange(change, [&] {
            disk.restart();
            GameStart start(server, phone);
            start.begin();
            return start.reachesTheMenu() ? 0 : 1;
        });
        ASSERT_TRUE(status == 0 || status == killed);
        disk.restart();
        GameStart next(server, phone);
        next.begin();
        ASSERT_TRUE(next.reachesTheMenu());
        // Every pass uses a new phone, so exactly one player may be added. If the killed start had
        // made an account and the next start another, the count would be one too high.
        EXPECT_EQ(disk.server->playerIds().size(), ++players);
    }
    EXPECT_GT(players, 1u);
    RecordProperty("changes", change);
}

TEST_F(StartRunsTest, RoundAfterRoundLeavesNothingBehind) {
    GameStart start(server, device("rounds"));
    start.begin();
    int nodes = 0;
    for (int round = 0; round < (isThorough ? 50 : 8); ++round) {
        ASSERT_TRUE(start.playsTheHole()) << round;
        FlowManager::instance()->loadFrontEndScreen(mainMenuScreen);
        ASSERT_TRUE(start.reachesTheMenu());
        start.run(3);
        // The first two rounds may fill what is kept; the count after the second is the measure
        // for all later ones.
        if (round == 1) nodes = countNodes(start.world.roots());
        if (round > 1) EXPECT_EQ(countNodes(start.world.roots()), nodes) << round;
    }
}

TEST_F(StartRunsTest, APlayerWhoWasAwayGoesOnWhereTheyWere) {
    GameStart start(server, device("away"));
    Object listener;
    std::vector<bool> told;
    const auto goAway = [&] {
        told.clear();
        const auto listening = eventBus().Subscribe<ApplicationPauseEvent>(
            &listener, [&](const ApplicationPauseEvent& event) { told.push_back(event.isPaused()); });
        start.world.pause(true);
        start.world.frame(40);
        start.world.pause(false);
        start.run(2);
        eventBus().Unsubscribe(listening);
        EXPECT_EQ(told, (std::vector<bool>{true, false}));
    };
    start.link->weather().delay = 100ms;  // so that some leave in the middle of an exchange, too
    start.begin();
    // Earlier in each start, until there is nobody yet to tell.
    ASSERT_TRUE(start.reachesTheMenu());
    // Begins with the frames that the first start took and goes down by 25, or by 2 in a thorough
    // run, so the pause comes ever earlier. At zero or below no frame is played at all. The way
    // out is a moment at which no `ResumeManager` exists yet.
    for (auto frames = start.world.time.frame;; frames -= isThorough ? 2 : 25) {
        SCOPED_TRACE("after " + std::to_string(frames) + " frames of the start");
        ReloadManager::reloadNextFrame();
        // The frames are counted from the point where the old start's manager is gone; otherwise
        // part of them would belong to the game being left.
        ASSERT_TRUE(start.runUntil([] { return !Game::StartupManager::instance(); }, 1));
        for (auto left = frames; left > 0; --left) start.world.frame();
        if (!Game::ResumeManager::instance()) break;
        goAway();
        ASSERT_TRUE(start.reachesTheMenu());
    }
    ASSERT_TRUE(start.reachesTheMenu());
    goAway();
    EXPECT_TRUE(start.isInMenu());
    // Emptied so that the next entry can only come from the practice round, and the pause falls
    // while its request is under way.
    disk.asked.clear();
    start.practises();
    ASSERT_TRUE(start.runUntil([&] { return !disk.asked.empty(); })) << "and now the hole is on its way";
    goAway();
    ASSERT_TRUE(start.runUntil([&] { return start.isPlaying(); }));
    goAway();
    EXPECT_TRUE(start.isPlaying());
    EXPECT_FALSE(start.messageButton());
}
