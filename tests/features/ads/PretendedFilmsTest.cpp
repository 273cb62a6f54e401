/*
 * Checks a provider of pretended reward films and the web page by which a tester decides how they
 * end, along with the small server that serves such pages. A film or a request hands back a
 * promise, and the tests drive the world's frames by hand until it is settled. A result may be set
 * in code or by asking for an address of the page.
 */
#include <gtest/gtest.h>

#include "WaitFor.h"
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

    HttpResponse ask(const std::string& address) {
        auto answer = world.part<Network>().send({.url = address});
        EXPECT_TRUE(waitFor([&] { return answer.isResolved(); }, [this] { world.frame(0.001f); }));
        return answer.value();
    }
};

}

TEST_F(PretendedFilms, EndAsTheyAreToldAndOneAtATime) {
    films.setReturn(AdResult::ResultCode::USER_CANCELLED);
    const auto film = films.showRewardAd("store");
    const auto second = films.showRewardAd("store").catchError([](const Failure&) { return AdResult{"refused"}; });
    EXPECT_EQ(second.value().placementName, "refused");
    // 29 frames of 0.1 are 2.9 seconds, just short of the film's end, and three more make 3.2. The
    // spare frames keep the rounding of added floats from deciding the test.
    for (int i = 0; i < 29; ++i) world.frame(0.1f);
    EXPECT_TRUE(film.isPending());
    for (int i = 0; i < 3; ++i) world.frame(0.1f);
    ASSERT_TRUE(film.isResolved());
    EXPECT_EQ(film.value().resultCode, AdResult::ResultCode::USER_CANCELLED);
    EXPECT_EQ(film.value().placementName, "store");
    EXPECT_TRUE(films.showRewardAd("store").isPending());
}

TEST_F(PretendedFilms, EndByAPageOfThisMachine) {
    World another;  // game of the same tester, with a page of its own
    const std::string others = another.part<AdvertisingServiceDummyProvider>().openPage(), address = films.openPage();
    EXPECT_NE(others, address);
    const HttpResponse page = ask(address);
    EXPECT_EQ(page.status, 200);
    for (const char* word : {"/WATCH", "/CANCEL", "/CLICKTHROUGH", "/ERROR"})
        EXPECT_NE(page.body.find(word), page.body.npos) << word;
    ask(address + "ERROR");
    EXPECT_NE(ask(address + "WATCH").body.find("<b>ERROR</b>"), std::string::npos) << "the first one counts";
    const auto film = films.showRewardAd("store");
    // 20 frames are 2 seconds, less than the 2.9 that a film runs when left alone, so this end has
    // to come from the page.
    for (int i = 0; i < 20 && film.isPending(); ++i) world.frame(0.1f);
    ASSERT_TRUE(film.isResolved());
    EXPECT_EQ(film.value().resultCode, AdResult::ResultCode::AD_ERROR);
    films.release();
    EXPECT_EQ(ask(address).status, 0);
}

TEST_F(PretendedFilms, APageThatFailsIsAnswered) {
    WebServer server("http://127.0.0.1:0/pages/", [](const HttpRequest& request) -> std::string {
        if (request.url.ends_with("bad")) throw std::runtime_error("no such page");
        return "good";
    });
    server.Run();
    // Port 0 lets the system pick a free port, so the real one is asked for after Run.
    const std::string address = "http://127.0.0.1:" + std::to_string(server.port());
    EXPECT_EQ(ask(address + "/pages/a").body, "good");
    EXPECT_EQ(ask(address + "/pages/bad").status, 500);
    // The handler would have answered "good" here, so a 404 shows that addresses outside of
    // /pages/ do not reach it.
    EXPECT_EQ(ask(address + "/elsewhere").status, 404);
}
