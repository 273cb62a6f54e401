/*
 * Lets two clients play a duel on one server and checks that each hears of the other's shots, even
 * when one line is down for a while. DuelPage keeps the shots by player in one shared Duel named
 * "today" and pushes short texts, either to both players or to the one who did not act. Each
 * Golfer strings the texts it receives into seen, so a single comparison checks content, order and
 * number at once. The test moves both clients and the server by running either game.
 */
#include "LocalGame.h"

// Two whole clients and one server: a match of three shots each, of which each player sees the other's.
using namespace Game;

namespace {

struct Duel {
    OrderedMap<std::string, std::vector<int>> shots;  // by player
    static void describe(Fields<Duel>& f) { f("shots", &Duel::shots); }
};
struct PlayDuelCommand : ClientCommand {};  // with whoever comes next
struct DuelShotCommand : ClientCommand {
    struct Params {
        int distance = 0;
        static void describe(Fields<Params>& f) { f("distance", &Params::distance); }
    };
    static constexpr bool isPersistent = true;
};
struct DuelTopic {
    static constexpr std::string_view id = "duel";
};
struct DuelMessage : ApplicationMessage {
    DuelMessage() = default;
    explicit DuelMessage(std::string text) : text(std::move(text)) {}
    std::string text;
    static void describe(Fields<DuelMessage>& f) { f.inherit<ApplicationMessage>(), f("text", &DuelMessage::text); }
};

class DuelPage : public ServerPage {
public:
    static constexpr std::size_t shotsEach = 3;

    explicit DuelPage(GameServer& server) : server(server) {
        server.on<PlayDuelCommand>([this](ServerCall& call, const Empty&) {
            // this->server is the member; plain server would name the constructor's parameter,
            // which the lambda does not capture.
            auto& duel = this->server.shared().change<Duel>("today");
            // Looking up the id creates an empty entry, which is what joining means. The second
            // player makes the size 2 and starts the match.
            duel.shots[call.player.id];
            if (duel.shots.size() == 2) tellAll("it begins");
            return Empty();
        });
        server.on<DuelShotCommand>([this](ServerCall& call, const DuelShotCommand::Params& params) {
            auto& duel = this->server.shared().change<Duel>("today");
            auto& shots = duel.shots[call.player.id];
            shots.push_back(params.distance);
            if (shots.size() > shotsEach) throw ServerRefusal("TOO_MANY_SHOTS");
            // The other player hears the shot before the end is announced, hence "1 it ends" for
            // Ada and only "it ends" for Bob. The match ends when each player who joined has
            // exactly three shots.
            tellOther(call.player, std::to_string(params.distance));
            auto isDone = [](auto& each) { return each.second.size() == shotsEach; };
            if (std::ranges::all_of(duel.shots, isDone)) tellAll("it ends");
            return Empty();
        });
        server.when(PlayerMoment::Lost, [this](ServerPlayer& player) { tellOther(player, "gone"); });
        server.when(PlayerMoment::Returned, [this](ServerPlayer& player) { tellOther(player, "back"); });
    }

private:
    void tellOther(const ServerPlayer& player, const std::string& text) {
        auto& shots = server.shared().get<Duel>("today").shots;
        // Moments such as Lost concern any player of the server, so one who has not joined the
        // duel tells nobody anything.
        for (auto& [id, count] : shots)
            if (id != player.id && shots.contains(player.id)) server.player(id).push<DuelTopic>(DuelMessage(text));
    }
    void tellAll(const std::string& text) {
        for (auto& [id, shots] : server.shared().get<Duel>("today").shots)
            server.player(id).push<DuelTopic>(DuelMessage(text));
    }
    GameServer& server;
};
const ServerPageClass<DuelPage> duelPage;

struct Golfer {
    explicit Golfer(LocalGame& game, const std::string& name) : game(game) {
        // Subscribed before signing in and joining, so that "it begins" cannot be missed. The
        // handler holds this, so a Golfer must stay where it is while its game runs.
        game.connection->serverProxy()->topic<DuelTopic>().subscribe<DuelMessage>(
            &game.listener, [this](const DuelMessage& push) { seen += push.text + " "; });
        game.signInAs(name);
        game.connection->runCommand<PlayDuelCommand>();
    }
    void shoot(int distance) { game.connection->runCommand<DuelShotCommand>({distance}); }
    LocalGame& game;
    std::string seen;
};

TEST(TwoPlayers, SeeEachOthersShotsAlsoAfterACut) {
    LocalGame first, second({.with = &first});
    Golfer ada(first, "Ada"), bob(second, "Bob");
    first.run(2);
    ada.shoot(210);
    bob.shoot(195);
    second.run(1);
    EXPECT_EQ(ada.seen, "it begins 195 ");
    EXPECT_EQ(bob.seen, "it begins 210 ");

    // Bob's line stays down after the cut, so he cannot come straight back. His 75 waits on his
    // side, while Ada's 60 and 3 wait for him at the server.
    second.link->weather().isDown = true;
    second.link->cutSockets();
    ada.shoot(60);
    bob.shoot(75);  // into the dark
    first.run(1);
    ada.shoot(3);
    first.run(3);
    EXPECT_EQ(ada.seen, "it begins 195 gone ");
    EXPECT_EQ(bob.seen, "it begins 210 ");
    second.link->weather().isDown = false;
    first.run(3);
    // Bob's return is announced before the shot he had kept. He gets the missed 60 and 3 once each
    // and in order.
    EXPECT_EQ(ada.seen, "it begins 195 gone back 75 ");
    EXPECT_EQ(bob.seen, "it begins 210 60 3 ");

    // This is Bob's third shot after 195 and 75, and Ada already has 210, 60 and 3, so it ends the
    // match.
    bob.shoot(1);
    first.run(1);
    EXPECT_EQ(ada.seen, "it begins 195 gone back 75 1 it ends ");
    EXPECT_EQ(bob.seen, "it begins 210 60 3 it ends ");
    EXPECT_EQ(first.failure() + second.failure(), "");
}

}
