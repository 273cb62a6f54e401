/*
 * Checks how the packets of one player's round reach another player who has asked to watch. Ada
 * sends through her service, Bob subscribes to her, and each client writes down what its event bus
 * brings, so that a test can compare one list of short words. Ada has to start streaming before
 * what she sends counts. The packets also need time to travel, so a test runs both games for a
 * moment between an action and a look at the list.
 */
#include "../../net/LocalGame.h"
#include "core/services/ServiceLocator.h"
#include "features/replay/GameModeEvents.h"
#include "features/replay/SpectatorServiceApi.h"
#include "features/replay/server/SpectatorPage.h"
#include "features/replay/service/SpectatorCommands.h"
#include "features/tournaments/TournamentModeEvents.h"

using namespace Game;

namespace {

// Everybody is in an event of this name.
struct AlwaysPlaying : ServerPage {
    // Both answers are joined with |=, so a yes that another listener has given is kept. An id
    // other than "open" leaves the flags as they were, and the tests use that for the refused
    // cases.
    explicit AlwaysPlaying(GameServer& server) {
        server.hear<WatchAsked>(
            [](ServerCall&, const WatchAsked& asked) { asked.isPlaying |= asked.eventId == "open"; });
        server.hear<StreamOffered>(
            [](ServerCall&, const StreamOffered& offered) { offered.isWanted |= offered.matchId == "open"; });
    }
};
const ServerPageClass<AlwaysPlaying> alwaysPlaying;

struct Client : LocalGame {
    SpectatorServiceApi* service = nullptr;
    std::vector<std::string> heard;  // packets and resets
    explicit Client(const std::string& user, Options options = {}) : LocalGame(options) {
        speaks([&] {
            service = &getService<SpectatorServiceApi>();
            eventBus().Subscribe<SpectatorStreamPacketEvent>(
                &listener, [this](const SpectatorStreamPacketEvent& event) {
                    // A packet that is no game action is written down as "begin". An action
                    // appears as its time cut to a whole number, so one at 4.0 reads "4".
                    const auto* told = dynamic_cast<const SpectatorGameActionPacket*>(event.packet.get());
                    heard.push_back(told ? std::to_string(int(told->gameActions.at(0)->time)) : "begin");
                });
            eventBus().Subscribe<SpectatorStreamResetEvent>(
                &listener, [this](const SpectatorStreamResetEvent&) { heard.push_back("reset"); });
        });
        signInAs(user);
        runUntil([&] { return connection->serverProxy()->connected(); });
    }
    void begin(const std::string& match = "open") {
        auto packet = std::make_shared<InitializeSpectatorGamePacket>();
        packet->userId = player().id, packet->matchId = match;
        speaks([&] { service->sendSpectatorStreamPacket(packet); });
    }
    // The time serves as the name of the action in the other client's list. With isLast the action
    // is the end of the round instead of an ordinary event.
    void act(int time, bool isLast = false) {
        auto packet = std::make_shared<SpectatorGameActionPacket>();
        if (isLast)
            packet->gameActions.push_back(std::make_shared<GameModeEndedEvent>());
        else
            packet->gameActions.push_back(std::make_shared<TournamentReadyGoEvent>());
        packet->gameActions[0]->time = float(time);
        speaks([&] { service->sendSpectatorStreamPacket(packet); });
    }
    // Comes back once the promise is settled either way, so the caller has to look whether it was
    // resolved or rejected.
    Promise<std::string> watch(Client& other, const std::string& event = "open") {
        const auto asked = speaks([&] { return service->subscribeTournamentStream(event, other.player().id); });
        runUntil([&] { return !asked.isPending(); });
        return asked;
    }
};

struct Spectators : testing::Test {
    // Bob's options take the address of Ada, so she has to be declared, and thereby built, first.
    Client ada{"Ada"}, bob{"Bob", {.with = &ada}};
};

}

TEST_F(Spectators, GetAllOfARoundInItsOrder) {
    // Sent before streaming has started: no "0" may turn up in Bob's list below.
    ada.act(0);
    ada.run(1);
    ada.speaks([&] { ada.service->startStreamingSpectatorData(); });
    ada.begin();
    for (int i = 1; i <= 3; ++i) ada.act(i);
    ada.run(1);
    // Bob comes after three actions and still gets them, with the beginning first. The fourth
    // reaches him live.
    ASSERT_TRUE(bob.watch(ada).isResolved());
    ada.act(4);
    ada.run(1);
    EXPECT_EQ(bob.heard, (std::vector<std::string>{"begin", "1", "2", "3", "4"}));
    EXPECT_TRUE(ada.heard.empty());
    bob.speaks([&] { bob.service->unsubscribeStream().ifPossible(); });
    ada.run(1);
    ada.act(5);
    ada.run(1);
    EXPECT_EQ(bob.heard.size(), 5u);
}

TEST_F(Spectators, SeeOnlyWhomAnEventFeatures) {
    ada.speaks([&] { ada.service->startStreamingSpectatorData(); });
    ada.begin("my own match");
    ada.act(1);
    ada.run(1);
    // The subscription succeeds although the match is not wanted. Only the packets are missing.
    ASSERT_TRUE(bob.watch(ada).isResolved());
    ada.run(1);
    EXPECT_TRUE(bob.heard.empty()) << "nothing is kept of it";
}

TEST_F(Spectators, AreToldWhenARoundIsOverWithoutAnEnd) {
    ada.speaks([&] { ada.service->startStreamingSpectatorData(); });
    ada.begin();
    ada.run(1);
    EXPECT_TRUE(bob.watch(ada, "closed").isRejected());
    ASSERT_TRUE(bob.watch(ada).isResolved());
    ada.begin();  // another one
    ada.run(1);
    // The second beginning comes to Bob as "reset", not as "begin". He has to subscribe again to
    // see the new round.
    EXPECT_EQ(bob.heard, (std::vector<std::string>{"begin", "reset"}));
    ASSERT_TRUE(bob.watch(ada).isResolved());
    ada.link->weather().isDown = true;
    ada.link->cutSockets();
    ada.run(30);
    // The three are "begin", "reset" and "begin". After 30 without a connection no reset has come;
    // after 70 in all it must have.
    EXPECT_EQ(bob.heard.size(), 3u) << "she may come back";
    ada.run(40);
    EXPECT_EQ(bob.heard.back(), "reset");
}

TEST_F(Spectators, NeedNoWordOfARoundThatHasEnded) {
    ada.speaks([&] { ada.service->startStreamingSpectatorData(); });
    ada.begin();
    ada.run(1);
    ASSERT_TRUE(bob.watch(ada).isResolved());
    // The end itself closes the round for Bob, so Ada's next beginning brings him neither a reset
    // nor another "begin".
    ada.act(9, true);
    ada.run(1);
    ada.begin();
    ada.run(1);
    EXPECT_EQ(bob.heard, (std::vector<std::string>{"begin", "9"}));
}
