#include "engine/net/Peer.h"

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <malloc.h>
#include <sys/socket.h>
#include <unistd.h>

#include <fstream>

#include "Echo.h"
#include "ServedPeer.h"
#include "WaitFor.h"
#include "engine/net/Network.h"
#include "engine/world/World.h"

using namespace engine;

namespace {

// A connection that obeys no rules.
struct Stranger {
    explicit Stranger(const ServerPort& port) : socket(::socket(AF_INET, SOCK_STREAM, 0)) {
        sockaddr_in address{
            .sin_family = AF_INET, .sin_port = htons(std::uint16_t(port.port())), .sin_addr = {}, .sin_zero = {}};
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        EXPECT_EQ(::connect(socket, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
    }
    ~Stranger() { ::close(socket); }
    Stranger& operator=(Stranger&&) = delete;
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

// Masked with zeros, so that texts come back as they went.
std::string smallFrame(const std::string& text) {  // 125 bytes at most
    return std::string{'\x81', char(0x80 | text.size()), 0, 0, 0, 0} + text;
}
std::string largeFrame() {  // a text of 60'000 bytes
    std::string frame{'\x81', char(0x80 | 126), char(60'000 >> 8), char(60'000 & 0xff), 0, 0, 0, 0};
    frame.append(60'000, 'g');
    return frame;
}

Duration work(Duration time) {  // returns how long it took
    const auto begin = std::chrono::steady_clock::now();
    for (;;)
        if (const auto passed = std::chrono::steady_clock::now() - begin; passed >= time)
            return std::chrono::duration_cast<Duration>(passed);
}

// Bytes that are in use. What was freed may stay with the process, up to 35 MB here, as its threads happened to meet.
std::size_t memoryOfThisProcess() {
    ::malloc_trim(0);
    std::size_t pages = 0;
    std::ifstream("/proc/self/statm") >> pages >> pages;
    return pages * std::size_t(::sysconf(_SC_PAGESIZE));
}

struct ServerPortLimits : testing::Test {
    bool runUntil(const std::function<bool()>& isTrue) {
        return waitFor(isTrue, [this] { world.frame(); });
    }
    World world;
    World::Scope scope{world};
};

// Whoever can reach the port stands in the door, begins messages without an end, and asks for much that they never read.
// A player goes on meanwhile, and everybody else gets in.
TEST_F(ServerPortLimits, StrangersFillNeitherTheMemoryNorTheDoor) {
    struct Players : Echo {
        void opened(Client& client, const SocketRequest& request) override {
            if (request.headers.find("Player")) client.keepPlace();
            Echo::opened(client, request);
        }
    } peer;
    constexpr std::size_t megabyte = 1 << 20, held = 4 * megabyte, each = 2 * megabyte;
    const ServedPeer served(peer, {.silence = 10min, .connections = 40, .held = held});
    Heard heard;
    auto player = world.part<Network>().open({"ws://" + served.address() + "/", {{"Player", "Ada"}}}, heard.events());
    EXPECT_TRUE(runUntil([&] { return heard.count() == 2; }));
    [[maybe_unused]] const std::size_t before = memoryOfThisProcess();
    std::vector<std::unique_ptr<Stranger>> strangers;
    const std::string much(each, 'g'), length = std::to_string(2 * each);
    const std::string message =
        std::string{'\x81', char(0x80 | 127), 0, 0, 0, 0, 0, char(2 * each >> 16), 0, 0, 0, 0, 0, 0} + much;
    for (int round = 0; round < 60; ++round) {
        for (const std::string& says :
             {std::string(), std::string("GET / HTTP/1.1\r\nHost: localhost\r\n\r\n"),
              "POST / HTTP/1.1\r\nContent-Length: " + length + "\r\n\r\n" + much, handshake}) {
            strangers.push_back(std::make_unique<Stranger>(served.port));
            if (!says.empty()) strangers.back()->send(says);
            if (says == handshake && strangers.back()->receive()) strangers.back()->send(message);
        }
        const std::size_t known = heard.count();
        player->send("still here");
        auto hole = world.part<Network>().send({.url = "http://" + served.address() + "/"});
        EXPECT_TRUE(runUntil([&] { return heard.count() > known && !hole.isPending(); })) << "in round " << round;
        EXPECT_FALSE(heard.hasEnded()) << "in round " << round;
        EXPECT_EQ(hole.isResolved() ? hole.value().body.size() : 0, 700'000u) << "in round " << round;
        if (testing::Test::HasFailure()) break;
    }
#ifndef __SANITIZE_ADDRESS__  // which keeps 256 MB of what was freed
    // Without a limit they would hold 130 MB.
    EXPECT_LT(memoryOfThisProcess(), before + 3 * held + 60 * megabyte);
#endif
}

// A site may let a name of its own lead to this machine, and would then read what is served here.
TEST_F(ServerPortLimits, NobodyIsAnsweredUnderANameOfTheirs) {
    Echo peer;
    const ServedPeer served(peer);
    const std::string port = ":" + std::to_string(served.port.port()), usual = "localhost";
    const auto answerTo = [&](std::string question, const std::string& host) {
        const Stranger browser(served.port);
        browser.send(question.replace(question.find(usual), usual.size(), host));
        std::string answer = "HTTP/1.1 ...";
        EXPECT_EQ(::recv(browser.socket, answer.data(), answer.size(), MSG_WAITALL), ssize_t(answer.size()));
        return answer.substr(answer.size() - 3);
    };
    const std::string page = "GET / HTTP/1.1\r\nHost: localhost\r\n\r\n";
    for (const std::string& host : {usual, usual + port, "127.0.0.1" + port, "[::1]" + port}) {
        EXPECT_EQ(answerTo(page, host), "200") << host;
        EXPECT_EQ(answerTo(handshake, host), "101") << host;
    }
    for (const std::string& host : {"golf.example" + port, "localhost.example" + port, "127.0.0.1.example" + port})
        for (auto& question : {page, handshake}) EXPECT_EQ(answerTo(question, host), "403") << host;
    EXPECT_EQ(peer.come, 4);
}

// It takes far longer than the server has patience with one piece.
TEST_F(ServerPortLimits, ASlowLineGetsAllOfItsAnswerInTheEnd) {
    Echo peer;
    const ServedPeer served(peer, {.message = 2s});
    const Stranger slow(served.port);
    std::size_t got = 0;
    std::string piece(20'000, ' ');
    for (bool isThere = slow.send("GET / HTTP/1.1\r\nHost: localhost\r\n\r\n"); isThere && got < 700'000;) {
        const auto received = ::recv(slow.socket, piece.data(), piece.size(), 0);
        isThere = received > 0;
        if (isThere) got += std::size_t(received);
        std::this_thread::sleep_for(150ms);
    }
    EXPECT_GE(got, 700'000u);
}

// A client that hangs holds its socket open, and reads nothing of what is pushed to it.
TEST_F(ServerPortLimits, WhoSaysNothingAnyMoreIsGone) {
    Echo peer;
    const ServedPeer served(peer, {.silence = 2s});
    Heard heard;
    auto socket = world.part<Network>().open({"ws://" + served.address() + "/", {}}, heard.events());
    for (int i = 0; i < 60; ++i) {
        socket->ping();  // as a game whose player does nothing
        std::this_thread::sleep_for(50ms);
    }
    EXPECT_EQ(peer.gone, 0);
    EXPECT_TRUE(runUntil([&] { return peer.gone == 1; }));
}

// Ten others ask for all that the server can do. Each question of 20 ms stands behind the other, or behind quick ones.
TEST_F(ServerPortLimits, AFloodMakesNobodyElseWaitInLine) {
    struct Busy : Echo {
        void opened(Client& client, const SocketRequest& request) override {
            client.keepPlace();  // guests would share what one of them may use
            Echo::opened(client, request);
        }
        void received(Client& client, std::string text) override {
            if (text == "much") work(20ms), ++longOnes;
            if (text == "from somebody else") longOnesBefore = longOnes.load();
            client.send(std::move(text));
        }
        std::atomic<int> longOnes = 0, longOnesBefore = 0;
    };
    for (const std::size_t quickOnes : {0, 3}) {
        SCOPED_TRACE(quickOnes);
        Busy peer;
        const ServedPeer served(peer, {.silence = 10min});  // whatever else this machine does
        const std::string address = "ws://" + served.address() + "/";
        std::array<Heard, 10> heard;
        std::vector<std::unique_ptr<Socket>> sockets;
        for (auto& each : heard) sockets.push_back(world.part<Network>().open({address, {}}, each.events()));
        const auto haveAllHeard = [&](std::size_t texts) {
            return runUntil(
                [&] { return std::ranges::all_of(heard, [=](auto& each) { return each.count() > texts; }); });
        };
        ASSERT_TRUE(haveAllHeard(1));
        for (auto& socket : sockets)
            for (int question = 0; question < 500; ++question) {
                for (std::size_t quick = 0; quick < quickOnes; ++quick) socket->send("a little");
                socket->send("much");
            }
        const Stranger other(served.port);
        ASSERT_TRUE(other.send(handshake) && other.receive());
        // After some 25 long questions each they have used up what everybody may.
        ASSERT_TRUE(haveAllHeard(27 * (quickOnes + 1)));
        std::vector<int> ahead;  // long questions that were answered before somebody else's
        for (int question = 0; question < 11; ++question) {
            peer.longOnesBefore = -1;
            const int longOnes = peer.longOnes;
            other.send(smallFrame("from somebody else"));
            ASSERT_TRUE(runUntil([&] { return peer.longOnesBefore >= 0; }));
            ahead.push_back(peer.longOnesBefore - longOnes);
        }
        std::ranges::sort(ahead);
        EXPECT_LE(ahead[ahead.size() / 2], 2) << "in line it were ten";
    }
}

// Guests ask what takes long, strangers for long pages and many small pictures. Somebody's picture waits for the small
// ones at most; meanwhile guests and pages have as much time each.
TEST_F(ServerPortLimits, APictureDoesNotStandBehindLongQuestions) {
    struct Busy : Echo {
        void request(const HttpRequest& request, std::function<void(Reply)> answer) override {
            if (request.url == "/pictures/small") surplus = surplus.load() - 2 * work(1ms), ++smallOnes;
            if (request.url == "/pages/long") workLong();
            if (request.url == "/pictures/large") surplusBefore = surplus.load(), isAnswered = true;
            answer({{.status = 200}});
        }
        void received(Client&, std::string) override { workLong(); }
        void workLong() { surplus = surplus.load() + work(20ms), ++longOnes; }

        // What guests and pages have had beyond the time of the small pictures, which on a busy machine take longer, too.
        std::atomic<Duration> surplus{}, surplusBefore{};
        std::atomic<int> smallOnes = 0, longOnes = 0;
        std::atomic<bool> isAnswered = false;
    } peer;
    const ServedPeer served(peer, {.silence = 10min});
    std::vector<std::unique_ptr<Socket>> guests;
    for (int i = 0; i < 10; ++i) {
        guests.push_back(world.part<Network>().open({"ws://" + served.address() + "/", {}}, {}));
        for (int question = 0; question < 500; ++question) guests.back()->send("much");
    }
    std::vector<std::unique_ptr<Stranger>> strangers;
    const auto ask = [](const std::string& what) { return "GET " + what + " HTTP/1.1\r\nHost: localhost\r\n\r\n"; };
    for (auto& [what, count] : {std::pair("/pictures/small", 20), {"/pages/long", 10}}) {
        std::string asks;
        for (int i = 0; i < 500; ++i) asks += ask(what);
        for (int i = 0; i < count; ++i)
            strangers.push_back(std::make_unique<Stranger>(served.port)), strangers.back()->send(asks);
    }
    // Until all of them have used up what they have at once.
    ASSERT_TRUE(runUntil([&] { return peer.smallOnes > 400 && peer.longOnes > 120; }));
    std::vector<Duration> ahead;
    for (int picture = 0; picture < 11; ++picture) {
        const Stranger somebody(served.port);
        peer.isAnswered = false;
        const Duration surplus = peer.surplus;
        somebody.send(ask("/pictures/large"));
        ASSERT_TRUE(runUntil([&] { return peer.isAnswered.load(); }));
        ahead.push_back(peer.surplusBefore.load() - surplus);
    }
    std::ranges::sort(ahead);
    EXPECT_LE(ahead[ahead.size() / 2], 100ms) << "in one line it were 360";
}

// What the client asks for would fill the server's memory.
void askAndNeverRead(ServerPort::Limits limits, std::size_t least, std::size_t most) {
    Echo peer;
    const ServedPeer served(peer, limits);
    const Stranger stranger(served.port);
    const std::string frame = largeFrame();
    ASSERT_TRUE(stranger.send(handshake));
    ASSERT_TRUE(stranger.receive());  // the last one that is read
    std::size_t asked = 0;
    while (asked < 200'000'000 && stranger.send(frame)) asked += frame.size();
    EXPECT_GT(asked, least);
    EXPECT_LT(asked, most);
    EXPECT_TRUE(waitFor([&] { return peer.gone == 1; }, [] {}));
}
TEST_F(ServerPortLimits, WhoAsksAndNeverReadsIsCut) {
    constexpr std::size_t onTheWay = 14'000'000;  // the system keeps some of it
    askAndNeverRead({}, 16'000'000, 46'000'000 + onTheWay);
    askAndNeverRead({.held = 1'000'000}, 1'000'000, 1'000'000 + onTheWay);  // soon, if many do so
}

// Also when it is cut while its next message is here already. The peer would go on writing to a client that is gone.
TEST_F(ServerPortLimits, ThePeerHearsOfEachEnd) {
    struct Quiet : Echo {
        void opened(Client&, const SocketRequest&) override { ++come; }
    } peer;
    const ServedPeer served(peer, {.held = 1'000'000});
    const std::string frame = largeFrame();
    std::vector<std::jthread> strangers;
    for (int i = 0; i < 8; ++i)
        strangers.emplace_back([&] {
            for (int again = 0; again < 40; ++again) {
                const Stranger stranger(served.port);
                if (stranger.send(handshake) && stranger.receive())
                    while (stranger.send(frame)) {
                    }
            }
        });
    strangers.clear();
    EXPECT_TRUE(waitFor([&] { return peer.gone == peer.come; }, [] {}));
    EXPECT_GT(peer.come, 100);
}

}
