#include "../FollowTheHand.h"
#include "../features/tutorial/Newcomer.h"
#include "CollectorPages.h"
#include "analytics/AnalyticsService.h"
#include "analytics/Collector.h"
#include "engine/log/Log.h"
#include "engine/net/Network.h"
#include "features/social/SocialUserData.h"
#include "server/GameServer.h"

using namespace Game;

namespace {

// A network that lets out only what is meant for the game's own server.
struct OneAddress final : NetworkLink {
    explicit OneAddress(std::shared_ptr<NetworkLink> real) : real(std::move(real)) {}
    Promise<HttpResponse> send(HttpRequest request) override {
        const bool isOurs = request.url.starts_with("http://server/") || request.url.starts_with("http://127.0.0.1/");
        EXPECT_TRUE(isOurs) << request.url;  // the second one is how the server calls itself
        return real->send(std::move(request));
    }
    std::unique_ptr<Socket> open(SocketRequest request, SocketEvents events) override {
        EXPECT_TRUE(request.url.starts_with("ws://127.0.0.1/")) << request.url;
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
    // The first day: the tutorial, the first match, the first bag.
    static void learn(Phone& phone) {
        World::Scope inHand(phone.world);
        Newcomer hands(phone.world);
        EXPECT_TRUE(hands.playsUntil([&] { return hands.now() == Newcomer::Moment::Menu; }, 900))
            << phone.whatIsThere();
        phone.rest(3);
        for (int taps = 0; taps < 40 && followsTheHand(phone);) ++taps;
    }
    void close(Phone& phone) {
        {
            World::Scope inHand(phone.world);
            AnalyticsUtils::post("day-ends");
        }
        phone.rest(2);
    }
};

// What lies between the first and the last word of each day.
std::vector<std::string> daysOf(const std::vector<std::string>& all) {
    std::vector<std::string> names;
    bool isDay = false;
    for (auto& name : all) {
        isDay |= name == "day-begins";
        if (isDay) names.push_back(name);
        if (name == "day-ends") isDay = false;
    }
    return names;
}

// The platform's analytics takes twenty properties of a player. The first match brings more.
constexpr const char* whatEachKnows =
    "boards: boards-seen\n"
    "campaigns: af_login af_tutorial_completion\n"
    "films: film-request\n"
    "installs: Tutorial Completed Spent Premium Currency - first time only\n"
    "platform: CLICK_GUEST login load_times new_user first_login_today ftue_step_complete\n"
    "  day_begins ftue_step_complete shot ftue_step_complete shot ftue_stage currency_flow_client start_hole"
    " shot currency_flow_client award_bag regulation_results DIVISION_MAX FRIEND_CODE"
    " CURRENT_GUILD_ID exit_h2h ftue_step_complete ftue_complete currency_flow_client spent_premium_currency_1"
    " claim_bag_rewards day_ends login load_times message_of_the_day first_login_today\n"
    "  day_begins message_of_the_day DIVISION_MAX FRIEND_CODE CURRENT_GUILD_ID enter_menu day_ends login"
    " load_times message_of_the_day first_login_today\n"
    "  day_begins message_of_the_day paused resumed day_ends\n"
    "product: CLICK_GUEST login load-times new-user first-login-today ftue-step-complete\n"
    "  day-begins ftue-step-complete shot ftue-step-complete shot ftue-stage currency-flow-client start-hole"
    " shot currency-flow-client award-bag regulation-results exit-h2h ftue-step-complete"
    " ftue-complete currency-flow-client spent-premium-currency-1 claim-bag-rewards day-ends login load-times"
    " message-of-the-day first-login-today\n"
    "  day-begins message-of-the-day enter-menu day-ends login load-times message-of-the-day first-login-today\n"
    "  day-begins message-of-the-day paused resumed day-ends\n"
    "push: consent\n"
    "telemetry: client_init tutorial client_init\n";

}

// Nothing is missing and nothing is there twice, whatever happens to the connection and to the game.
TEST(Journeys, ThreeDaysAreKnownWholeAndToNobodyElse) {
    LogCapture log;
    Phone ada({.player = Phone::Player::IsNew});
    Diary diary;
    diary.open(ada);
    Diary::learn(ada);
    diary.close(ada);
    ada.rest(60);

    ada.killAndStart(std::chrono::hours(24));
    diary.open(ada);
    ada.rest(13);
    ada.link->weather().isDown = true;
    ada.tap("profile", 2), ada.press(Key::Back);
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
    std::map<std::string, std::vector<std::string>> known;  // by service
    for (auto& [name, service] : knownEvents(ada)) known[service].push_back(name);
    while (!diary.told.empty() && diary.told.back() != "day-ends") diary.told.pop_back();
    const auto told = daysOf(diary.told);
    EXPECT_GT(told.size(), 30u);
    EXPECT_EQ(daysOf(known["product"]), told);
    std::string list;  // what comes several times in a row stands there once
    for (auto& [service, names] : known) {
        // The opponent thinks while the hole begins, and is done sooner or later.
        std::erase_if(names, [](auto& name) { return name.starts_with("cpu_sim") || name.starts_with("cpu-sim"); });
        names.erase(std::unique(names.begin(), names.end()), names.end());
        list += service + ":";
        for (auto& name : names) list += (name == "day-begins" || name == "day_begins" ? "\n  " : " ") + name;
        list += "\n";
    }
    EXPECT_EQ(list, whatEachKnows);

    const CollectorKeys keys;
    for (const std::string& key : {keys.product, keys.installs, keys.campaigns, keys.production.apiKey,
                                   keys.production.hmacKey, keys.push, keys.films}) {
        EXPECT_FALSE(log.contains(key)) << "a key is in the log";
        EXPECT_EQ(ada.filesWith(key), "");
    }
}

// The tutorial drops the place to which a link leads, but not who has sent it.
TEST(Journeys, WhoeverComesByAFriendsLinkStaysTheirsThroughTheTutorial) {
    Phone bob;
    const std::string link = "/go/spring/store/balls?rid=" + bob.onServer().get<User>().referralUserData->code;
    bob.server.request({.url = link}, [](Peer::Reply reply) { EXPECT_EQ(reply.response.status, 200); });
    Phone ada({.with = &bob, .player = Phone::Player::IsNew});
    Diary::learn(ada);
    EXPECT_EQ(ada.onServer().get<User>().referralUserData->referrerUserId, bob.user()->id);
    ada.rest(65);
    EXPECT_NE(pageOf(ada).find("\"ADJUST_MP_CAMPAIGN\":\"spring\""), std::string::npos);
}
