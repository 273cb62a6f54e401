/*
 * Posts events named "note-" plus a letter and reads them back from the collector's page as one
 * short string, so "abcd" means four events, each there once and in order. Between the posts the
 * tests cut the link, pause, quit or kill the game, let months pass, or send batches by hand. The
 * long rests give the client time to deliver before the page is read.
 */
#include "CollectorPages.h"
#include "analytics/Collector.h"
#include "analytics/CollectorCommands.h"
#include "analytics/server/Journey.h"
#include "core/AnalyticsServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "models/User.h"
#include "net/services/ConnectionServiceApi.h"

using namespace Game;

namespace {

// The names of the notes that the collector has of a player, in their order.
std::string journeyOf(Phone& phone) {
    std::string names;
    for (auto& [name, service] : knownEvents(phone))
        if (name.starts_with("note-")) names += name.substr(5);
    return names;
}

// Of all events that name one.
std::set<std::string> sessionsOf(Phone& phone) {
    std::set<std::string> ids;
    // This journeyOf takes the server and an id and yields whole events as JSON, unlike the one
    // above, which yields letters.
    for (const Json& event : journeyOf(phone.server, phone.user()->id)) {
        // The id is searched in the written text, so it is found at whatever depth an event holds
        // it: "SESSION_ID":"s1" gives s1. Events without one add nothing.
        constexpr std::string_view key = "\"SESSION_ID\":\"";
        const std::string text = writeJson(event);
        if (const auto at = text.find(key); at != text.npos)
            ids.insert(text.substr(at + key.size(), text.find('"', at + key.size()) - at - key.size()));
    }
    return ids;
}

// Goes around the game's own client. The device is the same in each call, so a repeated batch
// number stands for the same batch sent again.
int sendBatch(Phone& phone, const std::string& key, int batch, const std::string& events) {
    HttpRequest request{.method = HttpMethod::POST, .url = "product", .body = events};
    request.headers = {{"Collect-Key", key}, {"Collect-Device", "old phone"}, {"Collect-Batch", std::to_string(batch)}};
    return askCollector(phone, request).status;
}
std::string noteOf(const std::string& person, const std::string& name) {
    return R"([{"what": "track", "id": ")" + person + R"(", "time": 1, "name": "note-)" + name + R"(", "value": {}}])";
}

}

// Everything arrives once and in order, through a connection that is lost and a process that is killed.
TEST(Collector, KnowsWhatAPlayerDidWhateverHappenedMeanwhile) {
    Phone phone;
    phone.rest(13);
    AnalyticsUtils::post("note-a");
    phone.rest(65);
    EXPECT_EQ(journeyOf(phone), "a");
    phone.link->weather().isDown = true;
    AnalyticsUtils::post("note-b");
    phone.rest(65);
    AnalyticsUtils::post("note-c");
    phone.rest(2);
    phone.link->weather().isDown = false;
    // The link was down when note-b and note-c were posted, so both must have been kept outside
    // the memory of the process to appear on the page later.
    phone.killAndStart();
    phone.rest(13);
    AnalyticsUtils::post("note-d");
    phone.rest(65);
    EXPECT_EQ(journeyOf(phone), "abcd");
    const std::string page = pageOf(phone);
    EXPECT_NE(page.find("<tr><td>inventory<td>"), page.npos) << "the player's document";
    // The first start and the one after the kill make two logins; the time without a link must not
    // add another.
    EXPECT_NE(page.find("<td>TOTAL_LOGINS<td>2"), page.npos) << page.substr(0, 3000);
    EXPECT_EQ(phone.filesWith(CollectorKeys().product), "");
}

TEST(Collector, TellsOneVisitFromTheNext) {
    Phone phone;
    phone.rest(13);
    AnalyticsUtils::post("note-a");
    phone.link->cutSockets();
    phone.rest(13);
    AnalyticsUtils::post("note-b");
    phone.rest(65);
    EXPECT_EQ(journeyOf(phone), "ab");
    const auto first = sessionsOf(phone);
    EXPECT_EQ(first.size(), 1u) << "the same visit, over a new link";
    EXPECT_FALSE(first.contains("none"));
    phone.killAndStart();
    phone.rest(78);
    // The ids are gathered over the whole journey, so two means the old visit and exactly one new.
    EXPECT_EQ(sessionsOf(phone).size(), 2u);
}

TEST(Collector, HearsTheLastWordsOfAGame) {
    Phone phone;
    phone.rest(13);
    AnalyticsUtils::post("note-a");
    // No rest lies between the post and the kill, so note-a must be secured by the time pause
    // returns. Further down, quit has to do the same for note-b.
    phone.world.pause(true);
    phone.killAndStart();
    phone.rest(13);
    AnalyticsUtils::post("note-b");
    phone.world.quit();
    phone.killAndStart();
    phone.rest(65);
    EXPECT_EQ(journeyOf(phone), "ab");
}

TEST(Collector, TakesEachBatchOnceAndNoneWithoutTheKey) {
    Phone phone;
    const std::string id = phone.user()->id;
    const std::string key = CollectorKeys().product;
    // The two refused batches carry the number 1 as well. Neither may use it up, since the valid
    // batch 1 that follows has to count. Its repetition is answered with 200 like the first, and
    // only the single "a" further down shows that it was not taken twice.
    EXPECT_EQ(sendBatch(phone, "guessed", 1, noteOf(id, "x")), 403);
    EXPECT_EQ(sendBatch(phone, key, 1, "no json"), 400);
    EXPECT_EQ(sendBatch(phone, key, 1, noteOf("somebody", "a")), 200);
    EXPECT_EQ(sendBatch(phone, key, 1, noteOf("somebody", "a")), 200);
    EXPECT_EQ(journeyOf(phone), "");
    EXPECT_EQ(sendBatch(phone, key, 2, R"([{"what": "identify", "id": "somebody", "name": ")" + id + R"("}])"), 200);
    EXPECT_EQ(journeyOf(phone), "a") << "what they did before is theirs";
    // This event comes over the game's own connection instead of in a batch, and still has to join
    // the same journey.
    const auto told = getService<ConnectionServiceApi>().runCommand<PostAnalyticCommand>({"note-b", {}});
    phone.runUntil([&] { return told.isResolved(); });
    EXPECT_EQ(journeyOf(phone), "ab");
}

// Clients may name whomever they like. A flood of events costs only the person whom it names.
TEST(Collector, KeepsAPlayersJourneyBesideAFlood) {
    Phone phone;
    phone.rest(13);
    AnalyticsUtils::post("note-a");
    phone.rest(65);
    // Each name holds 204,800 characters, so thirty batches bring about 5.9 MiB. The page must
    // keep between 2 and 5 MiB of that: some of the flood is dropped, but not all of it.
    const std::string much(200 << 10, 'x');
    for (int batch = 1; batch <= 30; ++batch)
        EXPECT_EQ(sendBatch(phone, CollectorKeys().product, batch, noteOf("everybody", much)), 200);
    EXPECT_EQ(journeyOf(phone), "a");
    const std::size_t kept = askCollector(phone, {.url = "everybody"}).body.size();
    EXPECT_GE(kept, 2u << 20);
    EXPECT_LT(kept, 5u << 20);
}

TEST(Collector, ForgetsAfterThreeMonthsAlsoOnAServerThatSlept) {
    Phone phone;
    phone.rest(13);
    AnalyticsUtils::post("note-a");
    phone.rest(65);
    EXPECT_EQ(journeyOf(phone), "a");
    // Three months in a row have at most 92 days. They pass in one leap, so the server has no
    // chance to clean up day by day and must catch up afterwards.
    phone.killAndStart(std::chrono::hours(24 * 92));
    phone.rest(65);
    EXPECT_EQ(journeyOf(phone), "");
}
