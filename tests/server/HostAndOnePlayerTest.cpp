/*
 * Writes the host's files while two phones are connected, and checks what the players are shown
 * and what the host reads about them. The tests put the ids of Ada and Bob into letters and
 * suspensions, or write codes and messages for everybody, and then look at the screens and the
 * coins. The host's side is read through page(), which asks the server without a phone, and
 * through mistakes(), which has to be empty for a good file and to name what is wrong in a bad
 * one.
 */
#include "HostsFiles.h"
#include "engine/log/Log.h"
#include "features/news/inbox/NewsScreenController.h"
#include "features/news/inbox/NewsWindows.h"
#include "features/social/reports/ReportUserModalController.h"
#include "features/social/server/Friends.h"
#include "features/social/server/ReportPage.h"
#include "ui/views/FlowManager.h"

// What the host has for one player, and hears of them, with files and pages alone.
using namespace Game;

namespace {

struct HostAndOnePlayer : HostsFiles {
    const std::string adas = ada->user()->id, bobs = bob->user()->id;

    // The callback writes into a local variable, so the answer has to come before request()
    // returns. A path that has no page gives an empty text.
    std::string page(const std::string& path) {
        std::string body;
        server->request({.url = path}, [&](Peer::Reply reply) { body = reply.response.body; });
        return body;
    }
    void openNews(Phone& phone) {
        // Each phone has a world of its own within one process, so this one's has to be the
        // current world before FlowManager::instance() is asked.
        World::Scope inHand(phone.world);
        FlowManager::instance()->loadHyperlink("news");
        phone.rest(2);
        ASSERT_TRUE(phone.shows(newsScreen)) << phone.whatIsThere();
    }
};

}

TEST_F(HostAndOnePlayer, AReportIsReadAndAnsweredByALetterWithAGiftAndBySuspension) {
    // Ada gets to Bob's profile through her list of friends, so they have to be friends before she
    // opens it.
    ada->asServer([&](ServerCall& call) { makeFriends(call, bobs, Friend::Source::ingame, call.server.now()); });
    ada->tap("friends", 2);
    ada->tap("userProfilePicController", 2);
    ada->tap("optionsButton", 2);
    ASSERT_TRUE(ada->shows(reportUserModal)) << ada->whatIsThere();
    // Sets every toggle, on or off, so that the report has the name as its only reason whatever
    // was ticked before.
    for (Toggle* toggle : ada->world.find<ReportUserModalController>()->node().findAllBelow<Toggle>())
        toggle->setOn(toggle->node().parent()->name() == "playerName" ||
                      toggle->node().parent()->name() == "acknowledgement");
    ada->write("note", "<b>Not nice</b>");
    ada->tap("submitButton", 7);

    const std::string reports = page("/collect/reports");
    for (auto& id : {adas, bobs}) EXPECT_NE(reports.find("/collect/" + id), reports.npos) << reports;
    EXPECT_NE(reports.find("PLAYER_NAME"), reports.npos) << reports;
    // The angle brackets of the note have to arrive as entities, or a player's text would become
    // markup on the host's page.
    EXPECT_NE(reports.find("&lt;b&gt;Not nice"), reports.npos) << reports;
    EXPECT_NE(page("/collect/" + bobs).find("PLAYER_NAME"), std::string::npos);

    // Taken before the letter is written, because collecting its gift must add exactly 1000 to it.
    const auto coins = ada->user()->globalProgress->virtualCoins;
    write(letters, fromNowOn("thanks", R"({"players": [")" + adas +
                                           R"("], "header": {"en": "Thank you"}, "rewardId": "coins_medium",
        "description": {"en": "The name is gone."}})"));
    write(suspensions,
          fromNowOn("rude", R"({"players": [")" + bobs + R"("], "reason": {"en": "Your name has hurt others."}})"));
    EXPECT_EQ(mistakes(), "");
    EXPECT_TRUE(bob->textOf("messageText").ends_with("Your name has hurt others.")) << bob->whatIsThere();
    bob->tapText("common", "ok");
    // The button lets his game try again, and as long as the file names him the same message has
    // to come back.
    bob->rest(10);
    EXPECT_TRUE(bob->textOf("messageText").ends_with("Your name has hurt others."))
        << "he can't come back: " << bob->whatIsThere();
    const std::string aboutBob = page("/collect/" + bobs);
    std::size_t at = 0;  // what the host looks for comes first
    for (const std::string& next : {server->player(bobs).get<User>().username, bobs, std::string("Suspended until"),
                                    std::string("PLAYER_NAME"), std::string("<td>inventory")}) {
        // Each search starts where the last one ended, so the words must appear in this order and
        // not just anywhere. A missing one stops the test here, before npos could become the start
        // of the next search.
        at = aboutBob.find(next, at);
        ASSERT_NE(at, aboutBob.npos) << next << " is not there, or too early, in " << aboutBob;
    }
    // This is his first suspension. The line may only appear at the end of the test, when the
    // first has been lifted and a second one is written.
    EXPECT_EQ(page("/collect/" + bobs).find("Was suspended before"), std::string::npos);

    while (!ada->canTap("home")) ada->press(Key::Back), ada->rest();
    openNews(*ada);
    EXPECT_TRUE(ada->findsText("The name is gone.")) << ada->whatIsThere();
    ada->tapText("news", "adminGrant-header");
    ASSERT_TRUE(ada->shows(newsRewardModal)) << ada->whatIsThere();
    ada->tapText("common", "collect");
    EXPECT_EQ(ada->user()->globalProgress->virtualCoins, coins + 1000);
    ada->tap("Thank you");
    // What was collected must also stay away after a new start, when the game asks the server for
    // everything again.
    ada->killAndStart();
    openNews(*ada);
    EXPECT_FALSE(ada->findsText("The name is gone.")) << "each gets it once";

    // A file without entries lifts the suspension, and the same button that failed before now
    // leads him into the game.
    write(suspensions, "{}");
    bob->tapText("common", "ok");
    bob->rest(10);
    EXPECT_TRUE(bob->canTap("playButton")) << bob->whatIsThere();
    write(suspensions, fromNowOn("rude-again", R"({"players": [")" + bobs + R"("]})"));
    EXPECT_NE(page("/collect/" + bobs).find("Was suspended before"), std::string::npos);
}

// Ada reads it in the middle of a match, and Bob's phone was in his pocket.
TEST_F(HostAndOnePlayer, WhoeverIsSuspendedIsToldAtOnce) {
    // Captures from before the suspension, so that the count at the end covers the telling of both
    // players.
    LogCapture log;
    meetInAMatch();
    putAside(*bob, true);
    write(suspensions,
          fromNowOn("both", R"({"players": [")" + adas + R"(", ")" + bobs + R"("], "reason": {"en": "A rest."}})"));
    EXPECT_TRUE(ada->textOf("messageText").ends_with("A rest.")) << ada->whatIsThere();
    putAside(*bob, false);
    ada->rest(10);
    EXPECT_TRUE(bob->textOf("messageText").ends_with("A rest.")) << bob->whatIsThere();
    EXPECT_EQ(log.count("USER_SUSPENDED"), 0) << "the host wants it so";
}

TEST_F(HostAndOnePlayer, TheFirstPageListsWhoWasThereLately) {
    // All three spellings have to give the same list, with the id and the name of each player.
    for (const char* address : {"/", "/collect", "/collect/"}) {
        const std::string start = page(address);
        for (auto* phone : both()) {
            EXPECT_NE(start.find("/collect/" + phone->user()->id), start.npos) << address << start;
            EXPECT_NE(start.find(phone->user()->username), start.npos) << address << start;
        }
    }
    EXPECT_EQ(page("/elsewhere"), "");
}

// The file is read while Bob's phone lies in his pocket. His game goes on afterwards, without a new login.
TEST_F(HostAndOnePlayer, ALetterReachesWhoIsAwayForAMoment) {
    putAside(*bob, true);
    ada->rest(5);
    write(letters,
          fromNowOn("hello", R"({"players": [")" + bobs +
                                 R"("], "header": {"en": "Hello Bob"}, "description": {"en": "How are you?"}})"));
    putAside(*bob, false);
    ada->rest(5);
    openNews(*bob);
    EXPECT_TRUE(bob->findsText("Hello Bob")) << bob->whatIsThere();
}

TEST_F(HostAndOnePlayer, ACodeForNewcomersIsGoodWithinAMinute) {
    const auto redeem = [this](Phone& phone, const char* code) {
        openNews(phone);
        phone.tap("promoCode");
        phone.write("inputField", code);
        phone.tap("submitButton", 3);
    };
    write(codes, fromNowOn("welcome", R"({"code": "HELLO", "isForNewcomers": true, "config": {"id": "welcome"},
        "rewards": ["coins_large"]})"));
    EXPECT_EQ(mistakes(), "");
    // The file has the code in capitals and the players type it in small letters, which must not
    // matter. Ada was there before the code was, so she is no newcomer and gets the refusal.
    redeem(*ada, "hello");
    EXPECT_TRUE(ada->findsText(translated("common", "promo-error-new-user-only-body"))) << ada->whatIsThere();
    // Eve begins after the code was written. Her coins are noted before she enters it, as a
    // newcomer may own some already, and the code must add 5000 to them.
    Phone eve{{.with = &*ada, .player = Phone::Player::HasLearned}};
    const auto coins = eve.user()->globalProgress->virtualCoins;
    redeem(eve, "hello");
    EXPECT_EQ(eve.user()->globalProgress->virtualCoins, coins + 5000) << eve.whatIsThere();
}

// A misspelled reward has restarted the game of everybody who took it, again and again.
TEST_F(HostAndOnePlayer, ANameThatLeadsNowhereIsToldAndCostsNobodyAnythingElse) {
    // One good message stands beside two bad ones in the same file, to show that a mistake takes
    // away only its own entry. The length of 100000 days from 1970 is about 273 years, so none of
    // them is missing merely because its time is over.
    write(messages, R"({"good": {"first": "1970-01-01T00:00:00Z", "length": "P100000D", "entries": [{
            "type": "RewardMessageItem", "header": {"en": "A gift"}, "rewardId": "coins_small", "rewardType": "coins"}]},
        "bad": {"first": "1970-01-01T00:00:00Z", "length": "P100000D", "entries": [{
            "type": "RewardMessageItem", "header": {"en": "A surprise"}, "rewardId": "coin_small", "rewardType": "coins"}]},
        "lost": {"first": "1970-01-01T00:00:00Z", "length": "P100000D", "entries": [{
            "type": "NewsMessageItem", "header": {"en": "A way"}, "link": "shop/balls"}]}})");
    for (const char* mistake :
         {"messages.json:3: rewardId: there is no reward coin_small", "no link leads to shop/balls"})
        EXPECT_NE(mistakes().find(mistake), std::string::npos) << mistakes();
    openNews(*ada);
    EXPECT_TRUE(ada->findsText("A gift")) << ada->whatIsThere();
    EXPECT_FALSE(ada->findsText("A surprise"));
}
