/*
 * Posts oversized, circular and malformed bodies to the collector's pages and checks the status
 * that comes back; the first test also judges how long the answers take. Requests go straight into
 * the fixture's server.request, and the reply lambda writes the status into a local variable. That
 * variable starts at 0 and nothing waits for a late reply, so a request that is not answered
 * within the call fails its check.
 */
#include "../Switches.h"
#include "HostileClients.h"
#include "analytics/Collector.h"

using namespace Game;

// The collector takes what anybody says. Each batch here is as long as any may be, and says as much as fits into it.
TEST_F(HostileClients, NorDoesAnythingThatTheyAskByHttp) {
    Stopwatch took;
    std::int64_t batch = 0;
    // The batch number goes up before each request, refused ones included, so no two requests of
    // this test carry the same one.
    const auto post = [&](const std::string& what, const std::string& device, const std::string& body) {
        HttpRequest request{.method = HttpMethod::POST, .url = "/collect/product", .body = body};
        request.headers = {{"Collect-Key", CollectorKeys().product},
                           {"Collect-Device", device},
                           {"Collect-Batch", std::to_string(++batch)}};
        int status = 0;
        took.measure(what,
                     [&] { server.request(request, [&](Peer::Reply reply) { status = reply.response.status; }); });
        return status;
    };
    // Stops adding records 300 bytes short of the limit. The longest record has about 235 bytes,
    // so the last one and the closing bracket still fit: for 250'000 the text ends between 249'700
    // and 250'000.
    const auto full = [&](std::size_t bytes, const std::function<std::string(int)>& record) {
        std::string records = "[";
        for (int i = 0; records.size() < bytes - 300; ++i) records += (i ? "," : "") + record(i);
        return records + "]";
    };
    const auto number = [](int i) { return std::to_string(i); };
    // Each kind grows something different: ids, names under one id, a chain of identities (0 is 1,
    // 1 is 2), a ring, tracked ids, and long names.
    const std::function<std::string(int)> records[] = {
        [&](int i) { return R"({"what":"set","id":")" + number(i) + R"(","name":"a","value":1})"; },
        [&](int i) { return R"({"what":"set","id":"one","name":")" + number(i) + R"(","value":1})"; },
        [&](int i) { return R"({"what":"identify","id":")" + number(i) + R"(","name":")" + number(i + 1) + "\"}"; },
        [&](int i) {
            // i = 0 says that 0 is 1, and i = 1 says that 1 is 0. Following these names without
            // noticing the ring would never end.
            return R"({"what":"identify","id":")" + number(i % 2) + R"(","name":")" + number(1 - i % 2) + "\"}";
        },
        [&](int i) { return R"({"what":"track","id":")" + number(i) + R"(","name":"a"})"; },
        [&](int i) {
            return R"({"what":"track","id":")" + number(i % 2) + R"(","name":")" + std::string(200, 'a') + "\"}";
        }};
    const std::string honest =
        R"([{"what":"track","id":"ada","name":"a"},{"what":"set","id":"ada","name":"a","value":1}])";

    EXPECT_EQ(post("far too much", "eve", full(3'600'000, records[0])), 413);
    for (int round = 0; round < 40; ++round) {
        // The six kinds of a round share one new device name. All rounds together send 240 bodies,
        // about 60 MB.
        server.step(now += 1s);
        for (std::size_t kind = 0; kind < std::size(records); ++kind)
            EXPECT_EQ(post("kind " + number(int(kind)), "eve " + number(round), full(250'000, records[kind])), 200);
        // Measured under a name of its own, after the big batches of the round, so a slowdown that
        // they cause for others shows here.
        EXPECT_EQ(post("an honest one", "ada", honest), 200);
    }
    if (switches::questions) took.print(10);
    took.expectShort();
}

// What a device says of itself is kept for good, and anybody can invent ten thousand of them.
TEST_F(HostileClients, NoDeviceIsKeptWithABookForAName) {
    const auto post = [&](const char* url, const std::string& key, const Json& said) {
        HttpRequest request{.method = HttpMethod::POST, .url = url, .body = writeJson(said)};
        request.headers = {{"Collect-Key", key}, {"Collect-Device", "eve"}};
        int status = 0;
        server.request(request, [&](Peer::Reply reply) { status = reply.response.status; });
        return status;
    };
    const CollectorKeys keys;
    EXPECT_EQ(post("/collect/push", keys.push, Json::object({{"consent", true}})), 200);
    // The long text goes first, so the 200 for "one" also shows that a refusal does not shut the
    // device out. The first pair is spelled out because the braces of the second have no type to
    // deduce from.
    for (auto& [text, status] : {std::pair(std::string(1'000'000, 'W'), 400), {"one", 200}}) {
        EXPECT_EQ(post("/collect/installs/start", keys.installs, Json::object({{"run", text}})), status);
        EXPECT_EQ(post("/collect/campaigns/start", keys.campaigns, Json::object({{"run", text}})), status);
        EXPECT_EQ(post("/collect/push", keys.push, Json::object({{"player", text}})), status);
    }
}

// Each page for devices expects an object, or a list of them.
TEST_F(HostileClients, NothingElseThanAnObjectEndsTheServer) {
    const CollectorKeys keys;
    const std::pair<const char*, std::string> pages[] = {{"/collect/installs/start", keys.installs},
                                                         {"/collect/campaigns/start", keys.campaigns},
                                                         {"/collect/push", keys.push},
                                                         {"/collect/push/lines", keys.push},
                                                         {"/collect/product", keys.product},
                                                         {"/collect/product/now", keys.product}};
    int batch = 0;
    for (auto& [url, key] : pages)
        for (const char* body : {"", "null", "1", "\"a\"", "[]", "[1]", "[null]", "[[]]", "{}", "{\"run\": [1]}"}) {
            HttpRequest request{.method = HttpMethod::POST, .url = url, .body = body};
            request.headers = {
                {"Collect-Key", key}, {"Collect-Device", "eve"}, {"Collect-Batch", std::to_string(++batch)}};
            int status = 0;
            server.request(request, [&](Peer::Reply reply) { status = reply.response.status; });
            // Refusing and accepting are both fine here. The lower bound catches the 0 of a
            // missing answer, the upper one a failure inside the server.
            EXPECT_TRUE(status >= 200 && status < 500) << url << " answers " << status << " to " << body;
        }
}
