/*
 * Takes the server away from a phone in a battle or its lobby, and checks what the player finds
 * when it is back. The fixture puts a door between phone and server: the door can stop the
 * server's time, and the link can also be cut. A test first enters or joins, then closes the door,
 * lets the phone's time pass, and opens it again or starts another server on the same folder. Two
 * tests at the end use a server with events of their own and look at what the phone shows.
 */
#include "../../server/OwnEvents.h"
#include "BattleByTouches.h"
#include "core/text/Translation.h"
#include "engine/device/Device.h"
#include "engine/log/Log.h"
#include "features/battles/windows/BattleWindows.h"
#include "ui/views/UIManager.h"

// The server of a battle is away for a while, or its player is.
using namespace Game;

namespace {

// The way to a server that may stand still.
struct Door final : Peer {
    explicit Door(Peer& server) : server(server) {}
    // While the door is shut the server gets no time, but requests and sockets still pass below. A
    // server that hangs is therefore a shut door, and one that is gone needs the link cut as well.
    void step(Instant now) override {
        if (isOpen) server.step(now);
    }
    void request(const HttpRequest& request, std::function<void(Reply)> answer) override {
        server.request(request, std::move(answer));
    }
    void opened(Client& client, const SocketRequest& handshake) override { server.opened(client, handshake); }
    void received(Client& client, std::string text) override { server.received(client, std::move(text)); }
    void closed(Client& client) override { server.closed(client); }
    // Only a reference: the peer behind it has to live at least as long as the door.
    Peer& server;
    bool isOpen = true;
};

// Remembers the last wish, so a test can ask whether the game wants the screen kept on.
struct WakefulDevice final : Device {
    void setAwake(bool isAwake) override { isKeptAwake = isAwake; }
    bool isKeptAwake = false;
};

struct ServerAway : testing::Test {
    using State = BattleGameModeController::ModeState;

    // The old link is taken down first, so that the phone does not stay connected past the door.
    // The rest of 5 seconds lets it connect again by the new link.
    void SetUp() override {
        phone.link->weather().isDown = true, phone.link->cutSockets();
        phone.link = std::make_shared<LocalLink>(phone.world, door);
        phone.world.part<Network>().use(phone.link);
        phone.rest(5);
    }
    GameServer::Settings settings() { return {.folder = shelf.part<DataFolder>().inside("server")}; }
    void closeDoor() {
        phone.link->weather().isDown = true, phone.link->cutSockets();
        door.isOpen = false;
    }
    // Another server goes on with what the last one has left on the disk.
    void startServer() {
        // The old server is destroyed before the new one is built in the same place, so both never
        // hold the folder at once and the phone's pointer to the server stays good.
        server.emplace(settings());
        door.isOpen = true;
        phone.link->weather() = {};
    }
    void startAnew() {  // as the message says
        phone.tap("OK", 3);
        phone.reachMenu();
        battle.listen();
    }

    // The order of these members counts: the server's settings need the shelf, the phone needs
    // server and device, the door needs the phone's way, and the battle needs the phone. They are
    // destroyed in the opposite order.
    World shelf;
    std::optional<GameServer> server{std::in_place, settings()};
    std::shared_ptr<WakefulDevice> device = std::make_shared<WakefulDevice>();
    Phone phone{{.server = &*server, .device = device}};
    Door door{phone.way};
    BattleByTouches battle{phone};
};

}

TEST_F(ServerAway, TheClocksOfABattleWait) {
    ASSERT_TRUE(battle.enter() && battle.waitForTurn()) << phone.whatIsThere();
    EXPECT_TRUE(device->isKeptAwake);
    closeDoor();
    // A minute passes for the phone alone; the turn must still be there when the new server has
    // taken over.
    phone.rest(60);
    startServer();
    phone.tap("OK", 0.3);
    EXPECT_FALSE(device->isKeptAwake);
    phone.reachMenu();
    battle.listen();
    // The shot count of 1 below shows that a shot after the return counts in the battle that was
    // interrupted.
    ASSERT_TRUE(battle.waitForTurn(20)) << phone.whatIsThere();
    battle.hit();
    ASSERT_TRUE(battle.reaches(State::STAGE_RESULTS));
    EXPECT_EQ(battle.session()->getCurrentStageLBEntry()->shotCount, 1);
}

// It hangs, or all sleep: the game goes on, and has seen the time run out.
TEST_F(ServerAway, ThatStandsStillGivesTheTimeBack) {
    ASSERT_TRUE(battle.enter() && battle.waitForTurn()) << phone.whatIsThere();
    ASSERT_TRUE(battle.mode());
    // Looks the event up each time, so an end that is told anew is seen as well.
    const auto ends = [&] {
        return battle.session()->getBattleStageEvent<BattleStageInputStartedEvent>(0)->inputEndTime;
    };
    phone.runUntil([&] { return server->now() > ends() - 15s; }, 90);
    door.isOpen = false;
    // The door shuts with about 15 seconds left, so the phone has to call the time up within 17 by
    // its own clock.
    ASSERT_TRUE(battle.reaches(State::TIMES_UP, 17));
    // The sockets were not cut, so the battle goes on over the same connection, without a message
    // or a new start.
    door.isOpen = true;
    phone.rest(1);
    ASSERT_TRUE(battle.waitForTurn(3)) << phone.whatIsThere();
    battle.hit();
    ASSERT_TRUE(battle.reaches(State::STAGE_RESULTS, 30));
    EXPECT_EQ(battle.session()->getCurrentStageLBEntry()->shotCount, 1);
}

// The time has run out while the ball flew, and comes back before it lies.
TEST_F(ServerAway, TheClockGoesOnAfterABallThatFlewOverTheEnd) {
    ASSERT_TRUE(battle.enter() && battle.waitForTurn()) << phone.whatIsThere();
    // Kept as a fixed value, because the steps below are measured from the end as it was first
    // told.
    const Instant end = battle.session()->getBattleStageEvent<BattleStageInputStartedEvent>(0)->inputEndTime;
    // Measures by the phone's own clock, since the server's stands still behind the shut door.
    const auto isPast = [&](Instant time) {
        return phone.runUntil(
            [&] {
                World::Scope inHand(phone.world);
                return TimeUtil::now() > time;
            },
            90);
    };
    ASSERT_TRUE(isPast(end - 15s));
    door.isOpen = false;
    // The ball is hit 4 seconds before the end and must still fly 1 second after it, so its flight
    // has to last longer than 5 seconds. The check of the state below catches one that is too
    // short.
    ASSERT_TRUE(isPast(end - 4s));
    battle.hit();
    ASSERT_TRUE(isPast(end + 1s) && phone.shows("common", "label-times-up")) << phone.whatIsThere();
    ASSERT_EQ(battle.mode()->modeState(), State::STAGE_ACTIVE) << "the ball flies no more";
    door.isOpen = true;
    ASSERT_TRUE(battle.waitForTurn(15)) << phone.whatIsThere();
    EXPECT_FALSE(phone.shows("common", "label-times-up"));
}

TEST_F(ServerAway, TheLobbyWaitsAndLeadsBack) {
    ASSERT_TRUE(battle.join()) << phone.whatIsThere();
    phone.rest(1);
    closeDoor();
    phone.rest(60);
    startServer();
    startAnew();
    ASSERT_TRUE(phone.shows(battleStagingScreen)) << phone.whatIsThere();
    // The second time the phone starts by itself, with the server already there: the way back must
    // not depend on the message.
    phone.killAndStart();
    ASSERT_TRUE(phone.shows(battleStagingScreen)) << phone.whatIsThere();

    // Who looks around reads at home that they are in.
    phone.press(Key::Back);
    phone.tapText("battle", "lobby-leave");
    // Up to three steps back, because how many screens lie above the home screen is left open; it
    // stops as soon as the play button can be tapped.
    for (int i = 0; i < 3 && !phone.canTap("playButton"); ++i) phone.press(Key::Back);
    const std::string isIn = translate("battle", "header-info-waiting");
    ASSERT_TRUE(phone.runUntil([&] { return phone.canTap(isIn); }, 30)) << phone.whatIsThere();
    phone.tap(isIn, 2);
    // The battle may have begun while the player looked around, so being in it is as good as being
    // in the lobby.
    EXPECT_TRUE(phone.shows(battleStagingScreen) || battle.mode()) << phone.whatIsThere();
}

// The start leads into the lobby, where the battle may begin at any moment. What the host has to say waits for another one.
TEST(BattleLobby, NoGreetingLiesOnIt) {
    // The greeting runs for 100000 days from 1970, which is over 270 years, so it is due whatever
    // the clock of the test says.
    OwnEvents server("messages.json",
                     R"({"greeting": {"first": "1970-01-01T00:00:00Z", "length": "P100000D", "entries": [{
        "type": "MOTDMessageItem", "channels": ["Boot Flow"], "unlimitedViews": true, "header": {"en": "A good year"},
        "imageURL": "/images/news/morning.png"}]}})");
    Phone phone(*server);
    BattleByTouches battle(phone);
    ASSERT_TRUE(battle.join()) << phone.whatIsThere();
    // Begins after the join, so that only what the restart writes is searched below.
    LogCapture log;
    phone.killAndStart();
    phone.rest(3);
    World::Scope inHand(phone.world);
    EXPECT_TRUE(UIManager::viewOn(LayerType::Screen)->path == battleStagingScreen) << phone.whatIsThere();
    EXPECT_FALSE(UIManager::viewOn(LayerType::Popups)) << phone.whatIsThere();
    EXPECT_FALSE(log.contains("crash report")) << "nothing has failed";
}

// Whether there is a prize is also said where it doesn't count how close the balls come.
TEST(BattleOfDrives, SaysThatThereIsNoPrize) {
    std::string drives = *Folder("content/events").read("battles.json");
    // The prefix limits the change to first stages of 60 seconds; an approach in a later stage
    // stays as it is.
    const std::string first = R"({"stage": 1, "secondsPerRound": 60, "stageType": ")", usual = first + "approach";
    // The search can go on from the same place, because the new text no longer matches there.
    for (auto at = drives.find(usual); at != drives.npos; at = drives.find(usual, at))
        drives.replace(at, usual.size(), first + "driving");
    OwnEvents server("battles.json", drives);
    Phone phone(*server);
    BattleByTouches battle(phone);
    ASSERT_TRUE(battle.enter() && battle.reaches(BattleGameModeController::ModeState::STAGE_RESULTS));
    EXPECT_TRUE(phone.runUntil([&] { return phone.shows("battle", "round-result-no-prize"); }, 10))
        << phone.whatIsThere();
    // Asked only after the line about the prize has appeared, so a missing distance does not just
    // mean that the results are not up yet.
    EXPECT_FALSE(phone.shows("battle", "round-result-average-distance"));
}
