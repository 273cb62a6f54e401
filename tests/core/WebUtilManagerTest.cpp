/*
 * Runs WebUtilManager against a network link that answers from memory, so no request leaves the
 * process. A response with status 200 becomes the text of its body, and each other outcome tried
 * here becomes a rejected promise with a NonFatalException.
 */
#include "core/repertoire/WebUtilManager.h"

#include "core/CoreFixture.h"
#include "engine/net/Network.h"

using namespace engine;

namespace {

struct WebUtilManagerTest : CoreFixture {};

// Answers each request with the same response.
struct CannedLink : NetworkLink {
    // A test changes this between requests; send() copies it into a promise that is already
    // resolved, so the outcome can be checked at once.
    HttpResponse response;
    Promise<HttpResponse> send(HttpRequest) override { return Promise<HttpResponse>::resolved(response); }
    std::unique_ptr<Socket> open(SocketRequest, SocketEvents) override { return nullptr; }
};

}

TEST_F(WebUtilManagerTest, TheTextOfAnAddressOrWhyThereIsNone) {
    auto link = std::make_shared<CannedLink>();
    world.part<Network>().use(link);
    auto& web = manager<Game::WebUtilManager>();
    link->response = {.status = 200, .body = "news"};
    EXPECT_EQ(web.getStringFromURL("http://a/b").value(), "news");
    struct Case {
        HttpEnd end;
        int status;
        std::string trouble;
    };
    // A request that finished with a bad status, one that timed out and one that was aborted each
    // have their own wording.
    for (auto& [end, status, trouble] : {Case{HttpEnd::Finished, 404, "http error"},
                                         {HttpEnd::TimedOut, 0, "network error"},
                                         {HttpEnd::Aborted, 0, "not done"}}) {
        link->response = {.end = end, .status = status};
        auto text = web.getStringFromURL("http://a/b");
        ASSERT_TRUE(text.isRejected() && text.failure().as<Game::NonFatalException>());
        EXPECT_EQ(text.failure().message(), "Failed to get data from [http://a/b] (" + trouble + ")");
        text.ifPossible();
    }
}
