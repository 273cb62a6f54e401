/*
 * Follows what the game tells to outside services and to friends. Events go from the phone to the
 * collector, whose page for the player lists them by service, and the tests search that page for
 * what each service was told or refused. The last two tests put a game aside and collect the
 * reminders that fall due on its device, second by second, to see which lines arrive and which are
 * held back.
 */
#include "../Phone.h"
#include "analytics/AnalyticsProvider.h"
#include "analytics/AnalyticsService.h"
#include "analytics/AnalyticsUtils.h"
#include "analytics/Brontel.h"
#include "analytics/BrontelEvents.h"
#include "analytics/Collector.h"
#include "analytics/GoogleAnalyticsProvider.h"
#include "analytics/MixPanelAnalyticsProvider.h"
#include "analytics/server/PushedLines.h"
#include "engine/device/Device.h"
#include "engine/net/Network.h"
#include "engine/text/Digest.h"
#include "features/h2h/H2HServiceApi.h"
#include "features/social/server/Friends.h"
#include "menu/DeepLinkingServiceApi.h"
#include "models/GameDataServiceApi.h"
#include "net/services/BuildSettings.h"
#include "server/GameServer.h"

using namespace Game;

namespace {

std::string pageOf(Phone& phone, const std::string& path) {
    World::Scope inHand(phone.world);
    const auto answer =
        phone.world.part<Network>().send({.url = phone.world.part<BuildSettings>().fallbackGameServerUrl + path});
    // The answer is a promise, so the phone has to run on until it is there; only then may its
    // value be read.
    phone.runUntil([&] { return !answer.isPending(); });
    return answer.value().body;
}
// What one of the services knows of the player, in the order of time: "af_login ad_revenue".
std::string knownTo(Phone& phone, const std::string& service) {
    const std::string page = pageOf(phone, "/collect/" + phone.user()->id);
    std::string names;
    for (std::size_t at = 0; (at = page.find("<li><b>", at)) != page.npos; ++at) {
        const std::size_t end = page.find('\n', at);
        const std::string line = page.substr(at, end - at);
        if (line.find("<i>" + service + "</i>") == line.npos) continue;
        // An item begins with "<li><b>", which is seven characters, so the name runs from there to
        // the next '<'. A line for "login" that also contains "refused" is told as "login!".
        const std::string name = line.substr(7, line.find('<', 7) - 7);
        names += (names.empty() ? "" : " ") + name + (line.find("refused") != line.npos ? "!" : "");
    }
    return names;
}
// `opensAs`: what the browser makes of it.
void click(GameServer& server, const std::string& link, const std::string& opensAs = "document") {
    // A link that is merely loaded as part of some page, such as an image, gets 403 and must not
    // count as a visit.
    server.request({.url = link, .headers = {{"Sec-Fetch-Dest", opensAs}}},
                   [&](Peer::Reply reply) { EXPECT_EQ(reply.response.status, opensAs == "document" ? 200 : 403); });
}

}

TEST(Services, ALinkSaysWhoHasBroughtAPlayerAndLeadsBackWhoKnowsTheGame) {
    GameServer server;
    server.step(ManualClock().utc());
    click(server, "/go/spring/mainmenu?rid=ada");
    // The phone is made after the click and is told nothing of it, so whatever it knows later of
    // "ada" and "spring" has to come from the server.
    Phone phone(server);
    phone.rest(3);
    World::Scope inHand(phone.world);
    EXPECT_EQ(getService<DeepLinkingServiceApi>().getReferrerCode(), "ada");
    phone.rest(12);
    AnalyticsUtils::post("note");
    phone.rest(65);
    EXPECT_NE(pageOf(phone, "/collect/" + phone.user()->id).find("\"ADJUST_MP_CAMPAIGN\":\"spring\""),
              std::string::npos);
    click(server, "/go/autumn/store/balls");
    click(server, "/go/somebody/news", "image");  // on any page that the player reads
    // The refused image link came last. Had it counted, this start would lead to the news and not
    // to the store.
    phone.killAndStart();
    EXPECT_TRUE(phone.shows("StoreScreen")) << phone.whatIsThere();
    phone.rest(13);
    AnalyticsUtils::post("note-2");
    phone.rest(65);
    EXPECT_EQ(pageOf(phone, "/collect/" + phone.user()->id).find("\"ADJUST_MP_CAMPAIGN\":\"autumn\""),
              std::string::npos)
        << "they came in spring";
}

TEST(Services, HearOfAPurchaseEachInItsWay) {
    Phone phone;
    phone.rest(13);
    World::Scope inHand(phone.world);
    auto& analytics = *AnalyticsUtils::getAnalyticsService();
    analytics.postSpendEventWithDefaultUser(0.375f, {{"TRANSACTION_ID", "t-1"}, {"CURRENCY", "EUR"}});
    analytics.postSpendEventWithDefaultUser(5, {});  // nobody can tell that on
    MixPanelAnalyticsProvider::trackPeoplePropertiesForPurchases(4.99f);
    phone.rest(65);
    const std::string page = pageOf(phone, "/collect/" + phone.user()->id);
    EXPECT_NE(page.find("\"revenue\":0.38"), page.npos);
    EXPECT_NE(page.find("\"af_revenue\":\"0.38\""), page.npos);
    EXPECT_NE(page.find("<td>Lifetime Revenue<td>4.99"), page.npos);
    // Two purchases were posted, but only the one with a transaction and a currency is passed on,
    // hence one Revenue and not two.
    EXPECT_EQ(knownTo(phone, "installs"), "Revenue");
    // Both counts run over the whole page, whatever the service, and are checked as lower bounds
    // only.
    int steps = 0, failures = 0;
    for (std::size_t at = 0; (at = page.find("<b>purchase-flow</b>", at)) != page.npos; ++at) ++steps;
    for (std::size_t at = 0; (at = page.find("tracking-failure", at)) != page.npos; ++at) ++failures;
    EXPECT_GE(steps, 6);
    EXPECT_GE(failures, 3);
    // 0.125 and the 0.375 from above are exact in binary, so they show how ties are rounded: to
    // the even digit, 12.5 to 12 and 37.5 to 38. 4.99f is slightly less than 4.99, yet the result
    // must equal the double.
    EXPECT_EQ(roundedRevenue(0.125f), 0.12);
    EXPECT_EQ(roundedRevenue(4.99f), 4.99);
}

TEST(Services, TelemetryKnowsWhoPlaysAndRefusesAWrongSignature) {
    Phone phone;
    phone.rest(3);
    World::Scope inHand(phone.world);
    AnalyticsUtils::post("ftue-complete");
    // The amount is given with 64 bits. The event must still arrive, only without that field.
    AnalyticsUtils::post("gift-interaction",
                         {{"ACTION", "send"}, {"gift-type", "coins"}, {"gift-amount", std::int64_t(5)}});
    phone.rest(15);
    // The service has its own names: ftue-complete is known there as tutorial, and dashes become
    // underscores.
    EXPECT_EQ(knownTo(phone, "telemetry"), "client_init tutorial gift_interaction");
    const std::string page = pageOf(phone, "/collect/" + phone.user()->id);
    EXPECT_EQ(page.find("gift_amount"), page.npos) << "it wants 32 bits";
    EXPECT_EQ(page.find("notifications_enabled"), page.npos) << "nobody has asked the device";

    // The key is the right one and the body is valid JSON; only the signature is made with another
    // secret, so the refusal must come from checking it.
    HttpRequest forged{.method = HttpMethod::POST, .url = "/collect/telemetry", .body = "[]"};
    forged.headers = {{"Collect-Key", CollectorKeys().production.apiKey},
                      {"Collect-Device", "x"},
                      {"Collect-Batch", "1"},
                      {"Collect-Signature", hmacSha256("guessed", "[]")}};
    phone.server.request(forged, [](Peer::Reply reply) { EXPECT_EQ(reply.response.status, 403); });
    // A widely known sample for HMAC-SHA256. Without it, a mistake in the function could stay
    // hidden, as both sides of a signature check would make the same one.
    EXPECT_EQ(hmacSha256("key", "The quick brown fox jumps over the lazy dog"),
              "f7bc83f430538424b13298e6aa6fb143ef4d59a14946175997479dbc2d1a3cd8");
}

TEST(Services, TheDevicesAnalyticsGetWhatMattersMost) {
    AnalyticsParameters many;
    for (int i = 0; i < 30; ++i) many["P" + std::to_string(i)] = i;
    many["PLAYER_DEVICE_NAME"] = "phone", many["WHAT"] = std::string(150, 'x'), many["BAG_TYPE"] = "gold";
    const auto chosen = GoogleAnalyticsProvider::selectEventParameters(many);
    // 33 parameters go in and 25 come out. WHAT and BAG_TYPE take two places although they were
    // added late, and the other 23 go to P0 through P22. WHAT is also cut from 150 characters to
    // 100.
    EXPECT_EQ(chosen.size(), 25u);
    EXPECT_EQ(chosen.begin()->first, "WHAT");
    EXPECT_EQ(chosen.at("WHAT").asText().size(), 100u);
    EXPECT_FALSE(chosen.contains("PLAYER_DEVICE_NAME"));
    EXPECT_TRUE(chosen.contains("P22") && !chosen.contains("P23"));
    // A run of dashes and blanks becomes a single underscore, and an underscore that is already
    // there stays.
    EXPECT_EQ(GoogleAnalyticsProvider::sanitizeEventName("view-store--  item_1"), "view_store_item_1");

    Phone phone;
    phone.rest(15);
    const std::string known = knownTo(phone, "platform");
    EXPECT_NE(known.find("login load_times! new_user"), known.npos)
        << "the names of the steps have blanks, and all else is taken: " << known;
    EXPECT_EQ(std::ranges::count(known, '!'), 1) << known;
}

TEST(Services, WhoeverPutsTheGameAsideHearsOfTheirFriends) {
    Phone bob, ada({.with = &bob});
    const std::string bobs = bob.user()->id, name = ada.user()->username;
    bob.asServer(
        [&](ServerCall& call) { makeFriends(call, ada.user()->id, Friend::Source::ingame, call.server.now()); }, 15);
    {
        // With two phones in one test, the scope decides in whose world the calls run. Bob's ends
        // here, before Ada's begins.
        World::Scope inHand(bob.world);
        bob.world.pause(true);
    }
    auto told = [&](int seconds) {
        std::string lines;
        for (int i = 0; i < seconds; ++i) {
            // Bob's game is paused, so time is driven through Ada's phone, and his device is asked
            // after every second. Each line ends in "|", so an empty result means that nothing
            // came.
            ada.rest(1);
            for (auto& each : bob.world.part<Reminders>().takeDue()) lines += each.text + "|";
        }
        return lines;
    };
    // Whatever comes in this first stretch is not judged, only taken, so that it cannot turn up in
    // the checks below.
    told(65);
    ada.link->weather().isDown = true;
    ada.link->cutSockets();
    told(10);
    ada.link->weather().isDown = false;
    EXPECT_EQ(told(65), "") << "she was hardly gone";
    // The same outage again, but for forty seconds instead of ten and followed by a new start:
    // this return is announced, the earlier one was not.
    ada.link->weather().isDown = true;
    ada.link->cutSockets();
    told(40);
    ada.link->weather().isDown = false;
    ada.killAndStart();
    EXPECT_EQ(told(65), name + " is online.|");
    {
        World::Scope inHand(ada.world);
        const auto tour = getService<GameDataServiceApi>().getCachedGlobalGameData()->h2hConfig.at(1);
        getService<H2HServiceApi>()
            .initiateFriendMatch(*tour, bobs, {float(tour->friendChallengeCoinCost), CurrencyType::Virtual}, "online")
            .orTold();
    }
    EXPECT_EQ(told(65), name + " challenges you to a match.|");
}

TEST(Services, ALineFromAFriendReachesAGameThatIsPutAside) {
    Phone phone;
    phone.rest(15);
    auto& clock = dynamic_cast<ManualClock&>(*phone.world.settings().clock);
    auto& reminders = phone.world.part<Reminders>();
    auto told = [&](int seconds) {
        std::string lines;
        for (int i = 0; i < seconds; ++i) {
            // Here the clock itself is moved, without phone.rest. The cast above throws if the
            // phone runs on another kind of clock.
            clock.advance(1);
            for (auto& each : reminders.takeDue()) lines += each.text + "|";
        }
        return lines;
    };
    auto push = [&](PushedLine line) {
        phone.server.attempt("a test",
                             [&] { pushLine(phone.server, phone.server.player(phone.user()->id), line, "Ada"); });
    };
    push(PushedLine::FriendOnline);  // the player is in the game
    phone.world.pause(true);
    // The line pushed during play must not have been saved up either: nothing comes after the
    // pause.
    EXPECT_EQ(told(65), "");
    push(PushedLine::FriendOnline), push(PushedLine::Challenge);
    EXPECT_EQ(told(65), "Ada is online.|Ada challenges you to a match.|");
    phone.server.attempt("a test", [&] {
        auto& settings = phone.onServer().change<User>().clientSettings;
        // The settings are held by a shared pointer, so a copy is changed and put in their place;
        // whoever still holds the old object sees no change. They must not be null here, since the
        // copy reads through the pointer.
        settings = std::make_shared<GlobalSettings>(*settings);
        settings->showFriendsOnlinePushNotifications = false;
    });
    push(PushedLine::FriendOnline), push(PushedLine::Challenge);
    // The switch covers only the news that a friend is online, so the challenge pushed along with
    // it still arrives.
    EXPECT_EQ(told(65), "Ada challenges you to a match.|");
    phone.world.pause(false);
}
