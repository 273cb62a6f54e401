#include "engine/net/Network.h"

#include <dlfcn.h>
#include <gtest/gtest.h>
#include <netdb.h>

#include "Echo.h"
#include "ServedPeer.h"
#include "WaitFor.h"
#include "engine/net/Http.h"
#include "engine/net/LocalLink.h"
#include "engine/world/World.h"

using namespace engine;

// Names are looked up by the system, which may take seconds. While it is held, it takes as long as a test wants.
static std::atomic<bool> isLookUpHeld = false, hasLookUpBegun = false;

extern "C" int getaddrinfo(const char* host, const char* port, const addrinfo* wanted, addrinfo** found) {
    static const auto system = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
    hasLookUpBegun = true;
    isLookUpHeld.wait(true);
    return system(host, port, wanted, found);
}

namespace {

// The same behaviour is expected of real sockets and of the link inside a test.
struct NetworkTest : testing::TestWithParam<bool> {
    NetworkTest() {
        if (GetParam()) {
            served.emplace(peer, ServerPort::Limits{.silence = 10min});  // whatever else this machine does
            address = served->address();
        } else {
            world.part<Network>().use(std::make_shared<LocalLink>(world, peer));
        }
    }
    bool runUntil(const std::function<bool()>& isTrue) {
        return waitFor(isTrue, [this] { world.frame(); });
    }
    HttpResponse ask(HttpRequest request) {
        request.url = "http://" + address + request.url;
        auto promise = world.part<Network>().send(std::move(request));
        runUntil([&] { return !promise.isPending(); });
        return promise.isResolved() ? promise.value() : HttpResponse{.status = -1};
    }

    Echo peer;
    std::string address = "localhost";
    std::optional<ServedPeer> served;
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
    // A frame takes a ms, and each piece is there some frames after the last. On a busy machine that takes a few tries.
    auto frames = world.time.frame;
    for (int i = 0; i < 20 && (i == 0 || frames >= 60); ++i) {
        const auto began = world.time.frame;
        pieces.clear();
        EXPECT_EQ(ask({.url = "/", .onData = take}).end, HttpEnd::Finished);
        EXPECT_EQ(pieces, (std::vector<std::size_t>{262'144, 262'144, 175'712}));
        frames = world.time.frame - began;
    }
    EXPECT_LT(frames, 60);
    pieces.clear();
    EXPECT_EQ(ask({.url = "/broken", .onData = take}).end, HttpEnd::Failed);
    EXPECT_EQ(pieces, (std::vector<std::size_t>{262'144, 37'856}));
}

TEST_P(NetworkTest, AnExchangeEndsByTimeCancellationOrAThrow) {
    EXPECT_EQ(ask({.url = "/silent", .timeout = 1s}).end, HttpEnd::TimedOut);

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

TEST(NetworkFailures, WhoCannotBeReachedIsNamedNotThrown) {
    World world;
    World::Scope scope(world);
    Heard heard;
    auto refused = world.part<Network>().open({"ws://127.0.0.1:1/", {}}, heard.events());
    auto answer = world.part<Network>().send({.url = "http://127.0.0.1:1/"});
    ASSERT_TRUE(waitFor([&] { return heard.hasEnded() && answer.isResolved(); }, [&] { world.frame(); }));
    EXPECT_EQ(heard.end, "failed");
    EXPECT_EQ(answer.value().end, HttpEnd::Failed);
    EXPECT_EQ(answer.value().status, 0);
}

TEST(NetworkFailures, WhoLeavesWhileTheNameIsLookedUpNeverComes) {
    Echo peer;
    ServedPeer served(peer);
    World world;
    World::Scope scope(world);
    const SocketRequest request{"ws://" + served.address() + "/", {}};
    Heard left, stayed;
    isLookUpHeld = true, hasLookUpBegun = false;
    auto socket = world.part<Network>().open(request, left.events());
    EXPECT_TRUE(waitFor([] { return hasLookUpBegun.load(); }, [] {}));
    socket = world.part<Network>().open(request, stayed.events());
    isLookUpHeld = false;
    isLookUpHeld.notify_all();
    EXPECT_TRUE(waitFor([&] { return stayed.count() == 2; }, [&] { world.frame(); }));
    EXPECT_EQ(left.count(), 0u);
    EXPECT_EQ(peer.come.load(), 1);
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
