#include "../Phone.h"
#include "analytics/AnalyticsService.h"
#include "analytics/CollectorKeys.h"
#include "engine/log/Log.h"
#include "engine/net/Network.h"
#include "net/services/BuildSettings.h"

using namespace Game;

namespace {

// Lets nothing out but what is for the game's own server.
struct OneAddress final : NetworkLink {
    explicit OneAddress(std::shared_ptr<NetworkLink> real) : real(std::move(real)) {}
    Promise<HttpResponse> send(HttpRequest request) override {
        EXPECT_TRUE(request.url.starts_with("http://server/")) << request.url;
        return real->send(std::move(request));
    }
    std::unique_ptr<Socket> open(SocketRequest request, SocketEvents events) override {
        EXPECT_TRUE(request.url.starts_with("ws://127.0.0.1/")) << request.url;  // as the server calls itself
        return real->open(std::move(request), std::move(events));
    }
    void deliver() override { real->deliver(); }
    std::shared_ptr<NetworkLink> real;
};

struct Diary {
    std::vector<std::string> told;  // as the game posted it
    Object pen;

    void open(Phone& phone) {
        World::Scope inHand(phone.world);
        phone.world.part<Network>().use(std::make_shared<OneAddress>(phone.link));
        dynamic_cast<AnalyticsService&>(*AnalyticsUtils::getAnalyticsService())
            .posted.subscribe(&pen, [this](const AnalyticsEvent& event) { told.push_back(event.eventName); });
        AnalyticsUtils::post("day-begins");
        while (phone.canTap("closeButton")) phone.tap("closeButton", 2);  // what home has to tell in the morning
    }
    void close(Phone& phone) {
        {
            World::Scope inHand(phone.world);
            AnalyticsUtils::post("day-ends");
        }
        phone.rest(2);
    }
};

// What the collector has of each day, between its first and its last word.
std::vector<std::string> daysOf(Phone& phone) {
    World::Scope inHand(phone.world);
    const auto answer = phone.world.part<Network>().send(
        {.url = phone.world.part<BuildSettings>().fallbackGameServerUrl + "/collect/" + phone.user()->id});
    phone.runUntil([&] { return !answer.isPending(); });
    const std::string& page = answer.value().body;
    std::vector<std::string> names;
    bool isDay = false;
    for (std::size_t at = 0; (at = page.find("<li><b>", at)) != page.npos; ++at) {
        const std::string line = page.substr(at + 7, page.find('\n', at) - at - 7), name = line.substr(0, line.find('<'));
        if (line.find("<i>product</i>") == line.npos) continue;
        isDay |= name == "day-begins";
        if (isDay) names.push_back(name);
        if (name == "day-ends") isDay = false;
    }
    return names;
}

}

// Nothing is missing and nothing is there twice, whatever happens to the connection and to the game.
TEST(Journeys, ThreeDaysAreKnownWholeAndToNobodyElse) {
    LogCapture log;
    Phone ada;
    Diary diary;
    diary.open(ada);
    ada.rest(13);
    ada.tap("FreeRewardsButton", 2), ada.tap("backButton", 2);
    diary.close(ada);
    ada.rest(60);

    ada.killAndStart(std::chrono::hours(24));
    diary.open(ada);
    ada.rest(13);
    ada.link->weather().isDown = true;
    ada.tap("FreeRewardsButton", 2), ada.tap("backButton", 2);
    ada.rest(20);
    ada.link->weather().isDown = false;
    ada.rest(5);
    ada.tap("settings", 2);
    diary.close(ada);

    ada.killAndStart(std::chrono::hours(24));  // before the last of it has left
    diary.open(ada);
    ada.rest(13);
    ada.world.pause(true), ada.world.pause(false);
    ada.rest(2);
    diary.close(ada);
    ada.rest(65);
    auto known = daysOf(ada);
    while (!diary.told.empty() && diary.told.back() != "day-ends") diary.told.pop_back();
    std::vector<std::string> told;
    bool isDay = false;
    for (auto& name : diary.told) {
        isDay |= name == "day-begins";
        if (isDay) told.push_back(name);
        if (name == "day-ends") isDay = false;
    }
    EXPECT_GT(told.size(), 9u);
    EXPECT_EQ(known, told);

    const CollectorKeys keys;
    for (const std::string& key : {keys.product, keys.installs, keys.campaigns, keys.production.apiKey,
                                   keys.production.hmacKey, keys.push, keys.films}) {
        EXPECT_FALSE(log.contains(key)) << "a key is in the log";
        EXPECT_EQ(ada.filesWith(key), "");
    }
}
