/*
 * Measures commands in two ways. The first hands a client's messages straight to the server and
 * times a change of a player's state, with little saved and with much. The second sends commands
 * through the client's proxy over a local WebSocket, and compares them with a bare echo over the
 * same kind of connection. There, eight questions are open at a time, and each answer brings the
 * next question until the time is up.
 */
#include <chrono>

#include "Bench.h"
#include "core/events/EventBus.h"
#include "engine/net/ServedPeer.h"
#include "net/commands/GameServerProxy.h"
#include "net/transport/WebSocketDefereredActionHandler.h"
#include "server/GameServer.h"

using namespace Game;

namespace {

constexpr int inFlight = 8;  // as many as the client ever has

double now() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

// The result has the type of the parameters, and the server sends them back as they came, so
// almost all the time goes into the way there and back.
struct MeasureCommand : ClientCommand {
    struct Params {
        int number = 0;
        static void describe(Fields<Params>& f) { f("number", &Params::number); }
    };
    using Result = Params;
    static constexpr Kind kind = Question;
};
struct MeasurePage : ServerPage {
    explicit MeasurePage(GameServer& server) {
        server.on<MeasureCommand>([](ServerCall&, const MeasureCommand::Params& params) { return params; });
    }
};
const ServerPageClass<MeasurePage> measurePage;

// A player's changes of their own state, as the server takes and saves them. The network is no part of it.
struct BenchPurse {
    int coins = 0;
    static void describe(Fields<BenchPurse>& f) { f("coins", &BenchPurse::coins); }
};
struct BenchThings {
    std::string text;
    static void describe(Fields<BenchThings>& f) { f("text", &BenchThings::text); }
};
struct BenchEarnCommand : ClientCommand {};
struct EarnPage : ServerPage {
    explicit EarnPage(GameServer& server) {
        server.on<BenchEarnCommand>([](ServerCall& call, const Empty&) {
            ++call.player.change<BenchPurse>().coins;
            return Empty();
        });
    }
};
const ServerPageClass<EarnPage> earnPage;

// Drops whatever the server sends, which keeps the network out of the measurement.
struct QuietClient : Peer::Client {
    void send(std::string) override {}
    void close(std::string) override {}
    void cut() override {}
};

// Takes the player's id from the header, so the benchmark chooses who plays. The header must be
// there, since the result of `find` is used unchecked.
std::optional<std::string> byName(const HttpHeaders& headers) { return *headers.find("network-user-id"); }

// Opens a connection for the player, sends the two messages that start it, and plays 500 commands
// twice, of which only the second run is timed. A run of 0.1 s gives 200 microseconds a command.
double microsecondsOfACommand(GameServer& server, const std::string& player) {
    constexpr int commands = 500;  // each waits for the disk
    QuietClient client;
    server.opened(
        client,
        {"/ws-api/", {{"network-id", "ANONYMOUS_DEVICE"}, {"network-user-id", player}, {"authorization", "bench"}}});
    server.received(client, R"({"type":"ClientInitMessage"})");
    server.received(client, R"({"type":"StartMessage"})");
    // Kept outside `play`, so that the numbers run on: the warm run uses 0 to 499, the timed one
    // 500 to 999.
    int next = 0;
    auto play = [&] {
        for (int end = next + commands; next < end; ++next) {
            const std::string number = std::to_string(next);
            server.received(client, R"({"type":"EncapsulatedMessage","format":"DEFAULT","sequenceNumber":)" + number +
                                        R"(,"payload":{"type":"ClientCommandRequest","id":")" + number +
                                        R"(","command":{"type":"BenchEarnCommand","params":{}}}})");
            // The acknowledgement is within the timed span, so a command here costs the server two
            // messages.
            server.received(client, R"({"type":"AckMessage","ackSequenceNumber":)" + number + "}");
        }
    };
    play();  // warm
    double began = now();
    play();
    double time = now() - began;
    server.closed(client);
    return time / commands * 1e6;
}

Bench fullState("net.state", [] {
    World disk;
    // Both servers use this folder, one after the other. The block below ends the first before the
    // second is created.
    GameServer::Settings settings{.folder = disk.part<DataFolder>().inside("server")};
    {
        GameServer server(settings);
        server.identify = byName;
        report("net.command_in_an_empty_state", microsecondsOfACommand(server, "first"), "us");
        for (int i = 0; i < 10'000; ++i)
            server.addPlayer(std::to_string(i)).change<BenchThings>().text = std::string(5000, 'x');
        // 100 texts of 50,000 characters, each under a key of its own: 5 MB that belong to player
        // 7 alone.
        for (int i = 0; i < 100; ++i)
            server.player("7").change<BenchThings>("replay " + std::to_string(i)).text = std::string(50'000, 'x');
        microsecondsOfACommand(server, "first");  // saves them too
    }
    double began = now();
    // The constructor is what the start time measures, now that the folder holds 10,000 players.
    GameServer server(settings);
    server.identify = byName;
    report("net.start_with_10000_players", (now() - began) * 1000, "ms");
    // Player 5 has only a small state of their own, player 7 has the replays too. Comparing the
    // two shows what a player's own large state adds to a command.
    report("net.command_among_10000_players", microsecondsOfACommand(server, "5"), "us");
    report("net.command_beside_5MB_of_replays", microsecondsOfACommand(server, "7"), "us");
});

struct EchoPeer : Peer {
    void step(Instant) override {}
    void request(const HttpRequest&, std::function<void(Reply)> answer) override { answer({}); }
    void opened(Client&, const SocketRequest&) override {}
    void received(Client& client, std::string text) override { client.send(std::move(text)); }
    void closed(Client&) override {}
};

// One client says nothing while the other is measured. On a busy machine that takes long.
const ServerPort::Limits patient{.silence = std::chrono::hours(1)};

std::string addressOf(const ServedPeer& served) { return "ws://" + served.address() + "/ws-api/"; }

// Each answer brings the next question, with as many open at a time as the client ever has.
class CommandTrips {
public:
    // The managers are added before the proxy is made and started. Then frames run until it is
    // connected, with no limit on the wait.
    CommandTrips() {
        Node& managers = Node::create("managers");
        managers.add<Game::EventBusRef>();
        managers.add<Game::WebSocketDefereredActionHandler>();
        proxy.emplace(GameServerProxy::Callbacks{
            .urlSupplier = [this] { return addressOf(served); },
            .requestDecorator =
                [](HttpHeaders& headers) {
                    headers = {{"network-id", "ANONYMOUS_DEVICE"}, {"authorization", "bench"}};
                },
            .publishSideband = [](SidebandDataUpdatedEvent) {},
            .publishException =
                [](RequestExceptionPointer exception) { std::fprintf(stderr, "%s\n", exception->what()); }});
        proxy->start();
        while (!proxy->connected()) frame();
    }
    double perSecond(double seconds) {
        const double began = now();
        const int before = answered;
        // Has to be set before the first question, because each answer compares the time with it.
        end = began + seconds;
        // Starts eight chains of questions. Once the time is up no answer asks again, `open` falls
        // to zero, and the rate is taken over the whole time, including this end.
        for (int i = 0; i < inFlight; ++i) ask();
        while (open > 0) frame();
        return (answered - before) / (now() - began);
    }

private:
    void ask() {
        ++open;
        proxy->runCommand<MeasureCommand>({answered}).done(&*proxy, [this] {
            // The answered question is taken off before the next is added, so no more than eight
            // are ever open.
            ++answered, --open;
            if (now() < end) ask();
        });
    }
    void frame() {
        const double time = now();
        // `exchange` stores the new time and gives back the old one: 10.02 after 10.00 makes a
        // frame of 0.02 s.
        world.frame(float(time - std::exchange(last, time)));
    }

    // The order of these members matters. `served` is built on `server`, and the proxy, declared
    // after the world, is destroyed before the world and the server.
    GameServer server;
    ServedPeer served{server, patient};
    World world;
    World::Scope scope{world};
    std::optional<GameServerProxy> proxy;
    double last = now(), end = 0;
    int open = 0, answered = 0;
};

class EchoTrips {
public:
    EchoTrips() {
        // Lives only in this constructor, which waits below until the callback has set it.
        std::atomic<bool> isOpen = false;
        SocketEvents events;
        events.opened = [&isOpen] { isOpen = true; };
        // Runs on the thread of the sockets, while `perSecond` waits on another, which is why the
        // shared numbers are atomic. A new question takes the place of the answered one, so `open`
        // changes only when the time is up.
        events.received = [this](std::string) {
            ++answered;
            if (now() < end)
                ask();
            else
                --open;
        };
        socket = world.part<Network>().open({addressOf(served), {}}, std::move(events));
        while (!isOpen) std::this_thread::yield();
    }
    double perSecond(double seconds) {
        const double began = now();
        const int before = answered;
        // Both are set before the first question, since an answer can arrive on the other thread
        // while the rest are still being sent.
        end = began + seconds, open = inFlight;
        for (int i = 0; i < inFlight; ++i) ask();
        while (open > 0) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return (answered - before) / (now() - began);
    }

private:
    void ask() { socket->send(std::string(200, 'x')); }  // as long as a small command

    EchoPeer peer;
    ServedPeer served{peer, patient};
    World world;
    std::atomic<double> end = 0;
    std::atomic<int> open = 0, answered = 0;
    // Declared last and so destroyed first, while the counters its callback uses still exist.
    std::unique_ptr<Socket> socket;
};

// An echo is one text there and one back, and the thread of the sockets asks again by itself. A command is two texts each
// way, since both the question and its answer are acknowledged, and the next one comes from the game's frame. They take
// turns, so that both meet the same neighbours on the machine.
Bench roundTrips("net.round_trips", [] {
    constexpr int turns = 20;
    constexpr double seconds = 0.1;
    CommandTrips commands;
    commands.perSecond(5 * seconds);  // warm
    EchoTrips echo;
    echo.perSecond(seconds);
    double echoes = 0, answers = 0;
    for (int turn = 0; turn < turns; ++turn) {
        // Each turn adds a twentieth of its rate, so the sums are averages over all turns.
        echoes += echo.perSecond(seconds) / turns;
        answers += commands.perSecond(seconds) / turns;
    }
    report("net.command_round_trips", answers, "1/s");
    report("net.bare_echo_round_trips", echoes, "1/s");
    // 9,000 commands against 30,000 echoes a second would give 0.3.
    report("net.commands_for_each_echo", answers / echoes, "");
});

}
