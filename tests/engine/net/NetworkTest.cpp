#include "engine/net/Network.h"

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include <fstream>
#include <thread>

#include "engine/net/LocalLink.h"
#include "engine/net/ServerPort.h"
#include "engine/net/Url.h"
#include "engine/world/World.h"

using namespace engine;

namespace {

// Answers what it is asked for by the address, and repeats what a socket says.
struct Echo : Peer {
    void step(Instant) override {}
    void request(const HttpRequest& request, std::function<void(Reply)> answer) override {
        if (request.url == "/silent") return held.push_back(answer);
        Reply reply{{.status = request.url == "/missing" ? 404 : 200}};
        reply.response.headers.add("X-Seen",
                                   request.headers.find("x-sent") ? *request.headers.find("x-sent") : "nothing");
        reply.response.body = request.method == HttpMethod::POST ? request.body : std::string(700'000, 'g');
        if (request.url == "/broken") reply.breaksAfter = 300'000;
        answer(reply);
    }
    void opened(Client& client, const SocketRequest& handshake) override {
        auto* name = handshake.headers.find("Player");
        client.send("hello " + (name ? *name : "nobody"));
    }
    void received(Client& client, std::string text) override {
        if (text == "close")
            client.close("as you wish");
        else if (text == "cut")
            client.cut();
        else
            client.send(text);
    }
    void closed(Client&) override { ++gone; }

    std::vector<std::function<void(Reply)>> held;
    std::atomic<int> gone = 0;
};

// The same behaviour is expected of real sockets and of the link inside a test.
struct NetworkTest : testing::TestWithParam<bool> {
    NetworkTest() {
        if (GetParam()) {
            port = std::make_unique<ServerPort>(peer, 0);
            thread = std::jthread([this] { port->run(); });
            address = "127.0.0.1:" + std::to_string(port->port());
        } else {
            world.part<Network>().use(std::make_shared<LocalLink>(world, peer));
        }
    }
    ~NetworkTest() {
        if (port) port->stop();
    }
    bool runUntil(const std::function<bool()>& isTrue) {
        for (int i = 0; i < 5000 && !isTrue(); ++i) {
            world.frame();
            if (GetParam()) std::this_thread::sleep_for(1ms);
        }
        return isTrue();
    }
    HttpResponse ask(HttpRequest request) {
        request.url = "http://" + address + request.url;
        auto promise = world.part<Network>().send(std::move(request));
        runUntil([&] { return !promise.isPending(); });
        return promise.isResolved() ? promise.value() : HttpResponse{.status = -1};
    }

    Echo peer;
    std::string address = "localhost";
    std::unique_ptr<ServerPort> port;
    std::jthread thread;
    World world;
    World::Scope scope{world};
};
INSTANTIATE_TEST_SUITE_P(, NetworkTest, testing::Bool(),
                         [](auto& info) { return info.param ? "RealSockets" : "LocalLink"; });

TEST_P(NetworkTest, AnswersArriveWithStatusHeadersAndBody) {
    HttpResponse response =
        ask({.method = HttpMethod::POST, .url = "/", .headers = {{"X-Sent", "ball"}}, .body = "{\"hole\":7}"});
    EXPECT_EQ(response.status, 200);
    EXPECT_EQ(response.body, "{\"hole\":7}");
    ASSERT_TRUE(response.headers.find("x-seen"));
    EXPECT_EQ(*response.headers.find("x-seen"), "ball");
    EXPECT_EQ(ask({.url = "/missing"}).status, 404);
}

TEST_P(NetworkTest, ADownloadComesInPiecesAndTellsWhenItBroke) {
    std::vector<std::size_t> pieces;
    auto take = [&](const HttpResponse& head, std::string_view fragment) {
        EXPECT_EQ(head.status, 200);
        pieces.push_back(fragment.size());
    };
    EXPECT_EQ(ask({.url = "/", .onData = take}).end, HttpEnd::Finished);
    EXPECT_EQ(pieces, (std::vector<std::size_t>{262'144, 262'144, 175'712}));
    pieces.clear();
    EXPECT_EQ(ask({.url = "/broken", .onData = take}).end, HttpEnd::Failed);
    EXPECT_EQ(pieces, (std::vector<std::size_t>{262'144, 37'856}));
}

TEST_P(NetworkTest, AnExchangeEndsByTimeCancellationOrAThrow) {
    EXPECT_EQ(ask({.url = "/silent", .timeout = 50ms}).end, HttpEnd::TimedOut);

    std::stop_source source;
    auto promise = world.part<Network>().send({.url = "http://" + address + "/silent", .cancel = source.get_token()});
    for (int i = 0; i < 20; ++i) world.frame();
    source.request_stop();
    EXPECT_TRUE(runUntil([&] { return promise.isResolved(); }));
    EXPECT_EQ(promise.value().end, HttpEnd::Aborted);

    int calls = 0;
    auto refused = world.part<Network>().send({.url = "http://" + address + "/", .onData = [&](auto&, auto) {
                                                   ++calls;
                                                   throw std::runtime_error("the disk is full");
                                               }});
    refused.catchError([] { return HttpResponse(); });
    EXPECT_TRUE(runUntil([&] { return refused.isRejected(); }));
    EXPECT_EQ(refused.failure().message(), "the disk is full");
    for (int i = 0; i < 20; ++i) world.frame();
    EXPECT_EQ(calls, 1);
}

struct Heard {
    std::mutex mutex;
    std::vector<std::string> texts;
    std::string end;
    std::atomic<int> anything = 0;

    void add(std::string text) {
        std::lock_guard lock(mutex);
        texts.push_back(std::move(text));
    }
    void finish(std::string how) {
        std::lock_guard lock(mutex);
        end = std::move(how);
    }
    std::size_t count() {
        std::lock_guard lock(mutex);
        return texts.size();
    }
    bool hasEnded() {
        std::lock_guard lock(mutex);
        return !end.empty();
    }
    SocketEvents events() {
        return {.opened = [this] { add("opened"); },
                .received = [this](std::string text) { add(std::move(text)); },
                .heard = [this](std::size_t bytes) { anything += int(bytes); },
                .closed = [this](int code, std::string reason) { finish("closed " + std::to_string(code) + reason); },
                .failed = [this](std::string) { finish("failed"); }};
    }
};

TEST_P(NetworkTest, ASocketCarriesTextsInOrderAndAnswersPings) {
    Heard heard;
    auto socket = world.part<Network>().open({"ws://" + address + "/ws-api/", {{"Player", "Ada"}}}, heard.events());
    std::string large(3'000'000, 'x');
    for (int i = 0; i < 100; ++i) socket->send(std::to_string(i));
    socket->send(large);
    ASSERT_TRUE(runUntil([&] { return heard.count() == 103; }));
    EXPECT_EQ(heard.texts[0], "opened");
    EXPECT_EQ(heard.texts[1], "hello Ada");
    for (int i = 0; i < 100; ++i) EXPECT_EQ(heard.texts[std::size_t(i) + 2], std::to_string(i));
    EXPECT_TRUE(heard.texts[102] == large);
    EXPECT_GT(heard.anything, 3'000'000);

    int before = heard.anything;
    socket->ping();
    EXPECT_TRUE(runUntil([&] { return heard.anything > before; }));
}

TEST_P(NetworkTest, TheEndOfASocketIsTold) {
    struct Case {
        const char* name;
        std::function<void(Socket&)> act;
        const char* end;
    };
    for (auto& [name, act, end] :
         {Case{"by us", [](Socket& socket) { socket.close(); }, "closed 1000"},
          Case{"by the server", [](Socket& socket) { socket.send("close"); }, "closed 1000as you wish"},
          Case{"cut", [](Socket& socket) { socket.send("cut"); }, "failed"}}) {
        int gone = peer.gone;
        Heard heard;
        auto socket = world.part<Network>().open({"ws://" + address + "/", {}}, heard.events());
        ASSERT_TRUE(runUntil([&] { return heard.count() == 2; })) << name;
        act(*socket);
        EXPECT_TRUE(runUntil([&] { return heard.hasEnded(); })) << name;
        EXPECT_EQ(heard.end, end) << name;
        EXPECT_TRUE(runUntil([&] { return peer.gone > gone; })) << name;
    }
    Heard heard;
    auto socket = world.part<Network>().open({"ws://" + address + "/", {}}, heard.events());
    ASSERT_TRUE(runUntil([&] { return heard.count() == 2; }));
    int gone = peer.gone;
    socket.reset();
    EXPECT_TRUE(runUntil([&] { return peer.gone > gone; }));
    EXPECT_FALSE(heard.hasEnded());
}

// A connection that obeys no rules.
struct Stranger {
    explicit Stranger(const ServerPort& port) : socket(::socket(AF_INET, SOCK_STREAM, 0)) {
        sockaddr_in address{
            .sin_family = AF_INET, .sin_port = htons(std::uint16_t(port.port())), .sin_addr = {}, .sin_zero = {}};
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        EXPECT_EQ(::connect(socket, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
    }
    ~Stranger() { ::close(socket); }
    Stranger(const Stranger&) = delete;
    bool send(const std::string& text) const {  // false when the server has cut the line
        for (std::size_t at = 0; at < text.size();) {
            const auto sent = ::send(socket, text.data() + at, text.size() - at, MSG_NOSIGNAL);
            if (sent <= 0) return false;
            at += std::size_t(sent);
        }
        return true;
    }
    bool receive() const {
        char answer[1024];
        return ::recv(socket, answer, sizeof answer, 0) > 0;
    }
    const int socket;
};
const std::string handshake =
    "GET /ws-api/ HTTP/1.1\r\nHost: localhost\r\nUpgrade: websocket\r\nConnection: Upgrade\r\n"
    "Sec-WebSocket-Key: dGhlIHNhbXBsZSBub25jZQ==\r\nSec-WebSocket-Version: 13\r\n\r\n";

std::size_t memoryOfThisProcess() {  // bytes
    std::size_t pages = 0;
    std::ifstream("/proc/self/statm") >> pages >> pages;
    return pages * std::size_t(::sysconf(_SC_PAGESIZE));
}

// Whoever can reach the port stands in the door, begins messages without an end, and asks for much that they never read.
// A player goes on meanwhile, and everybody else gets in.
TEST(ServerPortLimits, StrangersFillNeitherTheMemoryNorTheDoor) {
    struct Players : Echo {
        void opened(Client& client, const SocketRequest& request) override {
            if (request.headers.find("Player")) client.keepPlace();
            Echo::opened(client, request);
        }
    } peer;
    constexpr std::size_t megabyte = 1 << 20, held = 4 * megabyte, each = 2 * megabyte;
    ServerPort port(peer, 0, {.connections = 40, .held = held});
    std::jthread serving([&port] { port.run(); });
    World world;
    World::Scope scope(world);
    const std::string address = "127.0.0.1:" + std::to_string(port.port());
    const auto runUntil = [&](auto isTrue) {
        for (int i = 0; i < 10'000 && !isTrue(); ++i) world.frame(), std::this_thread::sleep_for(1ms);
        return isTrue();
    };
    Heard heard;
    auto player = world.part<Network>().open({"ws://" + address + "/", {{"Player", "Ada"}}}, heard.events());
    EXPECT_TRUE(runUntil([&] { return heard.count() == 2; }));
    [[maybe_unused]] const std::size_t before = memoryOfThisProcess();
    std::vector<std::unique_ptr<Stranger>> strangers;
    const std::string much(each, 'g'), length = std::to_string(2 * each);
    const std::string message =
        std::string{'\x81', char(0x80 | 127), 0, 0, 0, 0, 0, char(2 * each >> 16), 0, 0, 0, 0, 0, 0} + much;
    for (int round = 0; round < 30; ++round) {
        for (const std::string& says :
             {std::string(), std::string("GET / HTTP/1.1\r\nHost: x\r\n\r\n"),
              "POST / HTTP/1.1\r\nContent-Length: " + length + "\r\n\r\n" + much, handshake}) {
            strangers.push_back(std::make_unique<Stranger>(port));
            if (!says.empty()) strangers.back()->send(says);
            if (says == handshake && strangers.back()->receive()) strangers.back()->send(message);
        }
        const std::size_t known = heard.count();
        player->send("still here");
        auto hole = world.part<Network>().send({.url = "http://" + address + "/"});
        EXPECT_TRUE(runUntil([&] { return heard.count() > known && !hole.isPending(); })) << "in round " << round;
        EXPECT_FALSE(heard.hasEnded()) << "in round " << round;
        EXPECT_EQ(hole.isResolved() ? hole.value().body.size() : 0, 700'000u) << "in round " << round;
        if (testing::Test::HasFailure()) break;
    }
#ifndef __SANITIZE_ADDRESS__  // which keeps 256 MB of what was freed
    // Without a limit they would hold more than 100 MB.
    EXPECT_LT(memoryOfThisProcess(), before + 3 * held + 30 * megabyte);
#endif
    port.stop();
}

// It takes far longer than the server has patience with one piece.
TEST(ServerPortLimits, ASlowLineGetsAllOfItsAnswerInTheEnd) {
    Echo peer;
    ServerPort port(peer, 0, {.message = 2s});
    std::jthread serving([&port] { port.run(); });
    const Stranger slow(port);
    std::size_t got = 0;
    std::string piece(20'000, ' ');
    for (bool isThere = slow.send("GET / HTTP/1.1\r\nHost: x\r\n\r\n"); isThere && got < 700'000;) {
        const auto received = ::recv(slow.socket, piece.data(), piece.size(), 0);
        isThere = received > 0;
        if (isThere) got += std::size_t(received);
        std::this_thread::sleep_for(150ms);
    }
    EXPECT_GE(got, 700'000u);
    port.stop();
}

// A client that hangs holds its socket open, and reads nothing of what is pushed to it.
TEST(ServerPortLimits, WhoSaysNothingAnyMoreIsGone) {
    Echo peer;
    ServerPort port(peer, 0, {.silence = 300ms});
    std::jthread serving([&port] { port.run(); });
    World world;
    World::Scope scope(world);
    Heard heard;
    auto socket =
        world.part<Network>().open({"ws://127.0.0.1:" + std::to_string(port.port()) + "/", {}}, heard.events());
    auto speakFor = [&](int milliseconds, bool isSpeaking) {
        for (int i = 0; i < milliseconds / 10; ++i) {
            world.frame(), std::this_thread::sleep_for(10ms);
            if (isSpeaking && i % 5 == 0) socket->ping();  // as a game whose player does nothing
        }
    };
    speakFor(900, true);
    EXPECT_EQ(peer.gone, 0);
    speakFor(900, false);
    EXPECT_EQ(peer.gone, 1);
    port.stop();
}

// Ten others ask for all that the server can do. Each question of 20 ms stands behind the other, or behind quick ones.
TEST(ServerPortLimits, AFloodMakesNobodyElseWaitInLine) {
    struct Busy : Echo {
        void opened(Client& client, const SocketRequest& request) override {
            client.keepPlace();  // guests would share what one of them may use
            Echo::opened(client, request);
        }
        void received(Client& client, std::string text) override {
            const auto begin = std::chrono::steady_clock::now();
            while (text == "much" && std::chrono::steady_clock::now() - begin < 20ms) {
            }
            longOnes += text == "much";
            client.send(std::move(text));
        }
        std::atomic<int> longOnes = 0;
    };
    for (const std::size_t quickOnes : {0, 3}) {
        SCOPED_TRACE(quickOnes);
        Busy peer;
        ServerPort port(peer, 0, {.silence = 10min});  // whatever else this machine does
        std::jthread serving([&port] { port.run(); });
        World world;
        World::Scope scope(world);
        const std::string address = "ws://127.0.0.1:" + std::to_string(port.port()) + "/";
        const auto runUntil = [&](auto isTrue) {
            for (int i = 0; i < 10'000 && !isTrue(); ++i) world.frame(), std::this_thread::sleep_for(1ms);
        };
        std::array<Heard, 11> heard;
        std::vector<std::unique_ptr<Socket>> sockets;
        for (auto& each : heard) sockets.push_back(world.part<Network>().open({address, {}}, each.events()));
        runUntil([&] { return std::ranges::all_of(heard, [](auto& each) { return each.count() == 2; }); });
        for (std::size_t i = 1; i < sockets.size(); ++i)
            for (int question = 0; question < 500; ++question) {
                for (std::size_t quick = 0; quick < quickOnes; ++quick) sockets[i]->send("a little");
                sockets[i]->send("much");
            }
        // After some 25 long questions each they have used up what everybody may.
        const std::size_t usedUp = 27 * (quickOnes + 1);
        runUntil([&] {
            return std::all_of(heard.begin() + 1, heard.end(), [=](auto& each) { return each.count() > usedUp; });
        });
        std::vector<int> ahead;  // long questions that were answered before somebody else's
        for (int question = 0; question < 11; ++question) {
            const std::size_t before = heard[0].count();
            const int longOnes = peer.longOnes;
            sockets[0]->send("a little");
            runUntil([&] { return heard[0].count() > before; });
            ahead.push_back(peer.longOnes - longOnes);
        }
        std::ranges::sort(ahead);
        EXPECT_LE(ahead[ahead.size() / 2], 2) << "in line it were ten";
        EXPECT_GT(heard[10].count(), usedUp) << "they are answered, too";
        port.stop();
    }
}

// Guests ask what takes long, strangers for long pages and many small pictures. Somebody's picture waits for the small
// ones at most.
TEST(ServerPortLimits, APictureDoesNotStandBehindLongQuestions) {
    struct Busy : Echo {
        static void work(Duration time) {
            const auto begin = std::chrono::steady_clock::now();
            while (std::chrono::steady_clock::now() - begin < time) {
            }
        }
        void request(const HttpRequest& request, std::function<void(Reply)> answer) override {
            if (request.url == "/pictures/small") work(1ms), ++smallOnes;
            if (request.url == "/pages/long") work(20ms), ++longOnes;
            answer({{.status = 200}});
        }
        void received(Client&, std::string) override { work(20ms), ++longOnes; }
        std::atomic<int> smallOnes = 0, longOnes = 0;
    } peer;
    ServerPort port(peer, 0, {.silence = 10min});
    std::jthread serving([&port] { port.run(); });
    World world;
    World::Scope scope(world);
    const std::string address = "127.0.0.1:" + std::to_string(port.port());
    const auto runUntil = [&](auto isTrue) {
        for (int i = 0; i < 10'000 && !isTrue(); ++i) world.frame(), std::this_thread::sleep_for(1ms);
        return isTrue();
    };
    std::vector<std::unique_ptr<Socket>> guests;
    for (int i = 0; i < 10; ++i) {
        guests.push_back(world.part<Network>().open({"ws://" + address + "/", {}}, {}));
        for (int question = 0; question < 500; ++question) guests.back()->send("much");
    }
    std::vector<std::unique_ptr<Stranger>> strangers;
    for (auto& [what, count] : {std::pair("/pictures/small", 20), {"/pages/long", 10}}) {
        std::string asks;
        for (int i = 0; i < 500; ++i) asks += std::string("GET ") + what + " HTTP/1.1\r\nHost: x\r\n\r\n";
        for (int i = 0; i < count; ++i)
            strangers.push_back(std::make_unique<Stranger>(port)), strangers.back()->send(asks);
    }
    // Until all of them have used up what they have at once.
    ASSERT_TRUE(runUntil([&] { return peer.smallOnes > 400 && peer.longOnes > 120; }));
    std::vector<int> ahead;
    for (int picture = 0; picture < 11; ++picture) {
        const int before = peer.longOnes;
        const auto asked = world.part<Network>().send({.url = "http://" + address + "/pictures/large"});
        EXPECT_TRUE(runUntil([&] { return !asked.isPending(); }));
        ahead.push_back(peer.longOnes - before);
    }
    std::ranges::sort(ahead);
    EXPECT_LE(ahead[ahead.size() / 2], 6) << "in one line it were twenty";
    port.stop();
}

// What the client asks for would fill the server's memory.
static void askAndNeverRead(ServerPort::Limits limits, std::size_t least, std::size_t most) {
    Echo peer;
    ServerPort port(peer, 0, limits);
    std::jthread thread([&] { port.run(); });
    const Stranger stranger(port);
    // A text of 60'000 bytes, masked with zeros, which comes back as it went.
    std::string frame{'\x81', char(0x80 | 126), char(60'000 >> 8), char(60'000 & 0xff), 0, 0, 0, 0};
    frame.append(60'000, 'g');
    ASSERT_TRUE(stranger.send(handshake));
    ASSERT_TRUE(stranger.receive());  // the last one that is read
    std::size_t asked = 0;
    while (asked < 200'000'000 && stranger.send(frame)) asked += frame.size();
    EXPECT_GT(asked, least);
    EXPECT_LT(asked, most);
    for (int i = 0; i < 2000 && peer.gone == 0; ++i) std::this_thread::sleep_for(1ms);
    EXPECT_EQ(peer.gone, 1);
    port.stop();
}
TEST(ServerPortLimits, WhoAsksAndNeverReadsIsCut) {
    constexpr std::size_t onTheWay = 14'000'000;  // the system keeps some of it
    askAndNeverRead({}, 16'000'000, 46'000'000 + onTheWay);
    askAndNeverRead({.held = 1'000'000}, 1'000'000, 1'000'000 + onTheWay);  // soon, if many do so
}

// Also when it is cut while its next message is here already. The peer would go on writing to a client that is gone.
TEST(ServerPortLimits, ThePeerHearsOfEachEnd) {
    struct Counted : Echo {
        void opened(Client&, const SocketRequest&) override { ++come; }
        std::atomic<int> come = 0;
    } peer;
    ServerPort port(peer, 0, {.held = 1'000'000});
    std::jthread serving([&port] { port.run(); });
    std::string frame{'\x81', char(0x80 | 126), char(60'000 >> 8), char(60'000 & 0xff), 0, 0, 0, 0};
    frame.append(60'000, 'g');
    std::vector<std::jthread> strangers;
    for (int i = 0; i < 8; ++i)
        strangers.emplace_back([&] {
            for (int again = 0; again < 40; ++again) {
                const Stranger stranger(port);
                if (stranger.send(handshake) && stranger.receive())
                    while (stranger.send(frame)) {
                    }
            }
        });
    strangers.clear();
    for (int i = 0; i < 5000 && peer.gone < peer.come; ++i) std::this_thread::sleep_for(1ms);
    EXPECT_GT(peer.come, 100);
    EXPECT_EQ(peer.gone, peer.come);
    port.stop();
}

TEST(NetworkFailures, WhoCannotBeReachedIsNamedNotThrown) {
    World world;
    World::Scope scope(world);
    Heard heard;
    auto refused = world.part<Network>().open({"ws://127.0.0.1:1/", {}}, heard.events());
    auto answer = world.part<Network>().send({.url = "http://127.0.0.1:1/"});
    for (int i = 0; i < 5000 && !(heard.hasEnded() && answer.isResolved()); ++i)
        world.frame(), std::this_thread::sleep_for(1ms);
    EXPECT_EQ(heard.end, "failed");
    EXPECT_EQ(answer.value().end, HttpEnd::Failed);
    EXPECT_EQ(answer.value().status, 0);
}

TEST(Url, PartsOfAnAddress) {
    auto url = readUrl("WSS://golf.example/ws-api/?a=1#top");
    ASSERT_TRUE(url);
    EXPECT_EQ(url->root(), "wss://golf.example:443");
    EXPECT_EQ(url->target, "/ws-api/?a=1");
    EXPECT_EQ(readUrl("http://[::1]:8480")->root(), "http://[::1]:8480");
    for (auto text :
         {"", "golf.example", "file:///etc/passwd", "http://", "http://host:port/", "http://user:secret@host/"})
        EXPECT_FALSE(readUrl(text)) << text;
}

}
