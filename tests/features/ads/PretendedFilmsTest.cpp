#include <gtest/gtest.h>

#include <thread>

#include "engine/net/Network.h"
#include "engine/world/World.h"
#include "features/ads/service/AdvertisingServiceDummyProvider.h"
#include "features/ads/testers/WebServer.h"

using namespace Game;

namespace {

struct PretendedFilms : testing::Test {
    World world;
    World::Scope scope{world};
    AdvertisingServiceDummyProvider& films = world.part<AdvertisingServiceDummyProvider>();

    void runWhile(const std::function<bool()>& isTrue) {
        for (int frames = 0; frames < 3000 && isTrue(); ++frames) {
            world.frame(0.001f);
            std::this_thread::sleep_for(1ms);
        }
    }
    HttpResponse ask(int port, const std::string& path) {
        auto answer = world.part<Network>().send({.url = "http://127.0.0.1:" + std::to_string(port) + path});
        runWhile([&] { return answer.isPending(); });
        return answer.isResolved() ? answer.value() : HttpResponse{};
    }
};

}

TEST_F(PretendedFilms, EndAsTheyAreToldAndOneAtATime) {
    films.setReturn(AdResult::ResultCode::USER_CANCELLED);
    const auto film = films.showRewardAd("store");
    const auto second = films.showRewardAd("store").catchError([](const Failure&) { return AdResult{"refused"}; });
    EXPECT_EQ(second.value().placementName, "refused");
    for (int i = 0; i < 29; ++i) world.frame(0.1f);
    EXPECT_TRUE(film.isPending());
    for (int i = 0; i < 3; ++i) world.frame(0.1f);
    ASSERT_TRUE(film.isResolved());
    EXPECT_EQ(film.value().resultCode, AdResult::ResultCode::USER_CANCELLED);
    EXPECT_EQ(film.value().placementName, "store");
    EXPECT_TRUE(films.showRewardAd("store").isPending());
}

TEST_F(PretendedFilms, EndByAPageOfThisMachine) {
    films.openPage("http://127.0.0.1:0/");
    const int port = films.pagePort();
    const HttpResponse page = ask(port, "/");
    EXPECT_EQ(page.status, 200);
    for (const char* word : {"/WATCH", "/CANCEL", "/CLICKTHROUGH", "/ERROR"})
        EXPECT_NE(page.body.find(word), page.body.npos) << word;
    ask(port, "/ERROR");
    ask(port, "/WATCH");  // the first one counts
    const auto film = films.showRewardAd("store");
    runWhile([&] { return film.isPending() && world.time.real < 2; });
    ASSERT_TRUE(film.isResolved());
    EXPECT_EQ(film.value().resultCode, AdResult::ResultCode::AD_ERROR);
    films.release();
    EXPECT_EQ(ask(port, "/").status, 0);
}

TEST_F(PretendedFilms, APageThatFailsIsAnswered) {
    WebServer server("http://127.0.0.1:0/pages/", [](const HttpRequest& request) -> std::string {
        if (request.url.ends_with("bad")) throw std::runtime_error("no such page");
        return "good";
    });
    server.Run();
    EXPECT_EQ(ask(server.port(), "/pages/a").body, "good");
    EXPECT_EQ(ask(server.port(), "/pages/bad").status, 500);
    EXPECT_EQ(ask(server.port(), "/elsewhere").status, 404);
}
