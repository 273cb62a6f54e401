#include <chrono>
#include <thread>

#include "Bench.h"
#include "core/events/EventBus.h"
#include "engine/net/ServerPort.h"
#include "net/commands/GameServerProxy.h"
#include "net/transport/WebSocketDefereredActionHandler.h"
#include "server/GameServer.h"

using namespace Game;

namespace {

constexpr int inFlight = 8;  // as many as the client ever has
constexpr double measuredSeconds = 2;

double now() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

struct MeasureCommand : ClientCommand {
    struct Params {
        int number = 0;
        static void describe(Fields<Params>& f) { f("number", &Params::number); }
    };
    using Result = Params;
    static constexpr bool isUserTransaction = false;
};
struct MeasurePage : ServerPage {
    explicit MeasurePage(GameServer& server) {
        server.on<MeasureCommand>([](ServerCall&, const MeasureCommand::Params& params) { return params; });
    }
};
const ServerPageClass<MeasurePage> measurePage;

struct EchoPeer : Peer {
    void step(Instant) override {}
    void request(const HttpRequest&, std::function<void(Reply)> answer) override { answer({}); }
    void opened(Client&, const SocketRequest&) override {}
    void received(Client& client, std::string text) override { client.send(std::move(text)); }
    void closed(Client&) override {}
};

// A server on a thread of its own, as near as another process.
struct Served {
    explicit Served(Peer& peer) : port(peer, 0), thread([this] { port.run(); }) {}
    ~Served() { port.stop(); }
    std::string address() const { return "ws://127.0.0.1:" + std::to_string(port.port()) + "/ws-api/"; }
    ServerPort port;
    std::jthread thread;
};

Bench roundTrips("net", [] {
    GameServer server;
    Served served(server);
    World world;
    World::Scope scope(world);
    Node& managers = Node::create("managers");
    managers.add<Game::EventBusRef>();
    managers.add<Game::WebSocketDefereredActionHandler>();
    GameServerProxy proxy(
        {.urlSupplier = [&] { return served.address(); },
         .requestDecorator =
             [](HttpHeaders& headers) {
                 headers = {{"network-id", "ANONYMOUS_DEVICE"}, {"authorization", "bench"}};
             },
         .publishSideband = [](SidebandDataUpdatedEvent) {},
         .publishException =
             [](RequestExceptionPointer exception) { std::fprintf(stderr, "%s\n", exception->what()); }});
    int answered = 0;
    std::function<void()> ask = [&] {
        proxy.runCommand<MeasureCommand>({answered}).done(&proxy, [&] {
            ++answered;
            ask();
        });
    };
    proxy.start();
    double last = now();
    auto frame = [&] {
        double time = now();
        world.frame(float(time - std::exchange(last, time)));
    };
    while (!proxy.connected()) frame();
    for (int i = 0; i < inFlight; ++i) ask();
    for (double end = now() + 0.5; now() < end;) frame();  // warm
    answered = 0;
    double began = now();
    while (now() - began < measuredSeconds) frame();
    report("net.command_round_trips", answered / (now() - began), "1/s");
});

Bench echo("net", [] {
    EchoPeer peer;
    Served served(peer);
    World world;
    World::Scope scope(world);
    std::atomic<int> answered = 0;
    std::unique_ptr<Socket> socket;
    std::atomic<bool> isOpen = false;
    std::string text(200, 'x');  // as long as a small command
    socket = world.part<Network>().open({served.address(), {}}, {.opened = [&] { isOpen = true; },
                                                                 .received =
                                                                     [&](std::string) {
                                                                         ++answered;
                                                                         socket->send(text);
                                                                     }});
    while (!isOpen) std::this_thread::yield();
    for (int i = 0; i < inFlight; ++i) socket->send(text);
    double began = now();
    int before = answered;
    while (now() - began < measuredSeconds) std::this_thread::sleep_for(std::chrono::milliseconds(10));
    report("net.bare_echo_round_trips", (answered - before) / (now() - began), "1/s");
});

}
