#include "ClubOnPhones.h"
#include "core/text/Translation.h"
#include "features/clubs/season/GuildSeasonGraphs.h"
#include "features/clubs/server/ClubMembers.h"
#include "features/progression/Deeds.h"
#include "models/User.h"

using namespace Game;

// The rules of the club's season cannot be had. The player reads that it did not work, and tries again.
TEST(ClubSeasonsByTouches, ASeasonOpensAsSoonAsItsRulesAreThere) {
    Phone ada;
    foundClub(ada);
    ada.way.said = "\"guildSeasonConfig\":", ada.way.heard = "\"exception\":";
    goToClub(ada);
    ada.tapText("guilds", "season-open");
    EXPECT_TRUE(ada.shows("common", "we-sorry")) << ada.whatIsThere();
    ada.tap("flagButton");
    EXPECT_TRUE(ada.shows("guilds", "season-open")) << "where she was: " << ada.whatIsThere();
    ada.way.said.clear();
    ada.tapText("guilds", "season-open");
    EXPECT_FALSE(ada.canTap("continueButton")) << "a club of today has not failed to qualify: " << ada.whatIsThere();

    // A player who comes back to a page of the season finds it whole.
    ada.tapText("guilds", "season-stage-finals");
    const std::string countdown = ada.textOf("countdownType");
    EXPECT_FALSE(countdown.empty());
    ada.tap("gems");
    ada.press(Key::Back);
    ada.rest();
    EXPECT_EQ(ada.textOf("countdownType"), countdown) << ada.whatIsThere();
}

// The club's points of a season that is over are known by stage, the average by day: both lines end with the season.
TEST(ClubSeasonsByTouches, APastSeasonShowsItsPointsToItsEnd) {
    Phone ada;
    joinBestClub(ada);
    goToClub(ada);
    ada.tapText("guilds", "tab-seasons");
    std::string past;
    for (auto* label : ada.world.findAll<Label>())
        if (label->node().name() == "yearLabel" && label->text() != translate("guilds", "season-current"))
            if (past.empty() && ada.canTap(label->text())) past = label->text();
    ASSERT_FALSE(past.empty()) << ada.whatIsThere();
    ada.tap(past);
    ada.tapText("guilds", "season-open");
    ada.tapText("guilds", "tab-season-summary");
    const auto* graph = ada.world.find<GuildSeasonPointsGraphWidget>();
    ASSERT_TRUE(graph) << ada.whatIsThere();
    const auto* chart = graph->node().findBelow<LineChart>();
    ASSERT_TRUE(chart && chart->lines().size() == 2) << ada.whatIsThere();
    for (auto& line : chart->lines()) {
        EXPECT_EQ(line.points.front(), Vec2(0));
        EXPECT_EQ(line.points.back().x, chart->viewSize().x);
    }
    EXPECT_GT(chart->lines().back().points.back().y, 0);
}

static void winMatches(Phone& phone, int count) {
    const MatchPlayed won{.on = {.mode = PlayedIn::Match}, .tour = 1, .end = MatchPlayed::End::Won};
    for (int i = 0; i < count; ++i) phone.asServer([&](ServerCall& call) { call.server.tell(call, won); }, 0);
    phone.rest(64);  // the club hears of it once a minute
}
// From home through whatever lies before the club's pages.
static void reachSeasonResult(Phone& phone) {
    for (int news = 0; news < 8 && !phone.canTap("clubs"); ++news) phone.tap("closeButton", 2);
    phone.tap("clubs", 3);
    if (phone.canTap("continueButton") && phone.textOf("finalResultsSeasonName").empty()) phone.tap("continueButton");
}

// Two seasons of a club have ended. Who has played for it reads what the button brings, and gets that; the other one
// reads whom the prizes are for, and gets nothing.
TEST(ClubSeasonsByTouches, PrizesAreForWhoHasPlayedAndTheButtonGivesWhatThePageSays) {
    for (const bool hasPlayed : {true, false}) {
        Phone ada;
        joinBestClub(ada);
        goToClub(ada);
        std::int64_t promised = 0;
        for (int season = 0; season < 2; ++season) {
            if (hasPlayed) winMatches(ada, 8);
            ada.killAndStart(std::chrono::days(7));
        }
        for (auto& grant : ada.user()->rewards->rewardsToClaim)
            if (auto* prize = dynamic_cast<const GuildSeasonRewardGrant*>(grant.get()))
                promised += prize->rewardItem.virtualCoins;
        EXPECT_EQ(promised > 0, hasPlayed);
        reachSeasonResult(ada);
        const std::string prizes = ada.textOf("prizes"), coins = toText(promised, NumberFormat::Thousands);
        if (hasPlayed)
            EXPECT_NE(prizes.find(coins), prizes.npos) << prizes << " names " << coins;
        else
            EXPECT_EQ(prizes, translate("guilds", "rewards-for-active", {{"points", "50"}}));
        const std::int64_t before = ada.user()->globalProgress->virtualCoins;
        ada.tap("continueButton", 3);
        EXPECT_EQ(ada.user()->globalProgress->virtualCoins, before + promised);
        EXPECT_EQ(ada.canTap("next"), hasPlayed) << "a bag is opened: " << ada.whatIsThere();
    }
}

// The season ends while somebody is greeted in a new club, and its rules can't be had. The club's page comes all the same.
TEST(ClubSeasonsByTouches, AnEndOfASeasonLeavesNoPageEmpty) {
    Phone ada;
    const Instant end = Clubs(ada.server).seasons.at(ada.server.now())->end();
    ada.killAndStart(end - ada.server.now() - 2min);
    for (int news = 0; news < 8 && !ada.canTap("clubs"); ++news) ada.tap("closeButton", 2);
    ada.tap("clubs");
    ada.server.faults.heldCommands = {"GetGuildSeasonConfigCommand"};
    ada.way.said = "\"guildSeasonConfig\":", ada.way.heard = "\"exception\":";
    joinBestClub(ada);
    ASSERT_LT(ada.server.now(), end);
    auto hasPrize = [&] {
        return std::ranges::any_of(ada.user()->rewards->rewardsToClaim, [](auto& grant) {
            return bool(std::dynamic_pointer_cast<GuildSeasonRewardGrant>(grant));
        });
    };
    ASSERT_TRUE(ada.runUntil(hasPrize, 200));
    ada.rest();
    ada.tapText("guilds", "get-started");
    ada.server.faults.heldCommands.clear();
    ada.server.releaseCommands();
    ada.rest(3);
    EXPECT_TRUE(ada.shows("guilds", "tab-seasons") && ada.shows("guilds", "season-open")) << ada.whatIsThere();
    EXPECT_EQ(ada.textOf("heading"), translate("guilds", "title"));
}

TEST(ClubSeasonsByTouches, TitlesWaitForTheRulesThatTheyName) {
    Phone ada;
    foundClub(ada);
    ada.server.faults.heldCommands = {"GetGuildSeasonConfigCommand"};
    goToClub(ada);
    ada.tapText("guilds", "season-challenge-leaders");
    ada.server.faults.heldCommands.clear();
    EXPECT_EQ(ada.whatIsThere().find("{amt}"), std::string::npos) << ada.whatIsThere();
    ada.server.releaseCommands();
    ada.rest(2);
    EXPECT_TRUE(ada.findsText(translate("guilds", "challenge-desc-first_h2h", {{"amt", "250"}}))) << ada.whatIsThere();
}

// Who has come since the last visit, and has earned points, is listed, too.
TEST(ClubSeasonsByTouches, TheLookBackNamesNewMembers) {
    Phone ada, bob({.with = &ada});
    foundClub(ada);
    goToClub(ada);
    ada.press(Key::Back);
    ada.rest();
    const std::string club = ada.user()->guildUserData->activeGuild;
    askClubs(bob, [&](auto& clubs) { return clubs.joinGuild(club); });
    winMatches(bob, 2);
    ada.killAndStart();
    ada.reachMenu();
    ada.tap("clubs", 3);
    EXPECT_TRUE(ada.shows("guilds", "recap-activity")) << ada.whatIsThere();
    EXPECT_TRUE(ada.findsText(bob.user()->username)) << ada.whatIsThere();
}

// A season has ended with a prize. Whoever is sent away while its page is open still reads it, and gets the prize.
TEST(ClubSeasonsByTouches, APrizeOutlivesTheMembership) {
    Phone ada;
    const std::string club = joinBestClub(ada);
    goToClub(ada);
    ada.killAndStart(std::chrono::days(8));
    for (int news = 0; news < 8 && !ada.canTap("clubs"); ++news) ada.tap("closeButton", 2);
    ada.tap("clubs", 3);
    ASSERT_FALSE(ada.textOf("finalResultsSeasonName").empty()) << ada.whatIsThere();
    ada.asServer([&](ServerCall& call) {
        Clubs all(call.server);
        ClubMembers(call.server, all)
            .leave(club, call.player.id, call.server.now(), all.find(club)->president()->userId);
    });
    EXPECT_FALSE(ada.textOf("finalResultsSeasonName").empty()) << ada.whatIsThere();
    for (int page = 0; page < 30 && !ada.shows("guilds", "join-club"); ++page)
        if (const char* on = ada.canTap("next") ? "next" : "continueButton"; ada.canTap(on)) ada.tap(on);
    EXPECT_TRUE(ada.shows("guilds", "join-club")) << ada.whatIsThere();
    for (auto& grant : ada.user()->rewards->rewardsToClaim)
        EXPECT_FALSE(std::dynamic_pointer_cast<GuildSeasonRewardGrant>(grant)) << "it was claimed";
}

// A lone player looks into their club each day for ten days: two seasons end, and each page of theirs comes once.
TEST(ClubSeasonsByTouches, EachEndOfASeasonIsToldOnce) {
    Phone ada;
    joinBestClub(ada);
    goToClub(ada);
    std::map<std::string, int> seen;
    std::string story;
    int starts = 0;
    auto readOn = [&] {  // whatever lies before the pages of the club
        for (int page = 0; page < 80; ++page) {
            ada.rest(1);
            if (ada.canTap("next")) {
                ada.tap("next");  // in a bag
            } else if (ada.canTap("continueButton")) {
                EXPECT_FALSE(ada.canTap("coins")) << "the menus' bar would lie over the title: " << ada.whatIsThere();
                for (const char* name : {"finalResultsSeasonName", "stageTitle", "scrollViewTitleLabel"})
                    if (const std::string text = ada.textOf(name); !text.empty())
                        ++seen[name],
                            story += std::to_string(starts) + ": " + text + ", " + ada.textOf("qualified") + "; ";
                ada.tap("continueButton");
            } else {
                return;
            }
        }
    };
    for (int day = 0; day < 11; ++day) {
        for (int visit = 0; visit < 2; ++visit) {
            for (int news = 0; news < 5 && !ada.canTap("clubs"); ++news) ada.tap("closeButton", 2);
            ada.tap("clubs");
            readOn();
            ada.tapText("guilds", "tab-seasons");
            ada.tapText("guilds", "season-open");
            readOn();
            for (int back = 0; back < 4 && !ada.canTap("playButton"); ++back) ada.press(Key::Back), ada.rest();
        }
        ada.killAndStart(std::chrono::hours(24));
        ada.rest(4);
        ++starts;
    }
    EXPECT_EQ(seen["finalResultsSeasonName"], 2) << "two seasons have ended";
    EXPECT_EQ(seen["stageTitle"], 4) << "play-offs and finals of both: " << story;
    EXPECT_LE(seen["scrollViewTitleLabel"], starts) << "what others have earned, once a start";
    EXPECT_GE(seen["scrollViewTitleLabel"], 1);
    for (auto& grant : ada.user()->rewards->rewardsToClaim)
        EXPECT_FALSE(std::dynamic_pointer_cast<GuildSeasonRewardGrant>(grant)) << "all were claimed";
}
