/*
 * Follows the cup's rules on the server with clients that have no screens: who gets in, what
 * tournaments and battles bring, how the table moves and what is paid at the end. A test sets the
 * clock with passTimeUntil and then lets the client run on, since the server's answers and the
 * changes of the user arrive only while it runs. Results are read from the user's cup entries,
 * from the grants waiting to be claimed and from the service's trophies and tables, which have to
 * agree with each other. The last test checks the helpers for display on their own.
 */
#include "../../net/AnswerTo.h"
#include "../../server/OwnContent.h"
#include "../battles/BattleClient.h"
#include "LeagueVisit.h"
#include "PassTime.h"
#include "core/time/TimeUtil.h"
#include "features/leaderboards/CrestalCupServiceApi.h"
#include "features/leaderboards/cup/CrestalCupCommands.h"
#include "features/leaderboards/cup/CrestalCupUtils.h"
#include "features/leaderboards/server/CrestalCupPage.h"
#include "features/leaderboards/server/CupGroup.h"

using namespace Game;

namespace {

// Nine times 14 days after the first cup of 2026-01-06, hence number 10.
const Instant cupBegins = *readInstant("2026-05-12T07:00:00Z");  // the tenth one
constexpr Duration oneDay = std::chrono::days(1);

// The first division has no cup, so two is the lowest that lets a player in.
void reachSecondDivision(LocalGame& game) {
    game.asServer([](ServerCall& call) { call.player.change<User>().leagueUserData->maxDivisionIdReached = 2; });
}

// A client without screens that plays tournaments.
struct CupClient : RoundClient {
    explicit CupClient(GameServer& server, Instant when) : RoundClient("Ada", {.server = &server, .frameTime = 0.1f}) {
        passTimeUntil(*clock, when), run(5);
        reachSecondDivision(*this);
        run(61);
    }
    // Needs a user who already has cup data; it does not check.
    const CrestalCupUserData& cups() { return *user().crestalCupUserData; }
    // A failed ASSERT leaves only this method and not the test, and played then keeps its old
    // value. So played names a tournament only after its round has been finished.
    void playRound(int strokes, const std::string& series = "heron-nine", int stage = 0) {
        const auto tournament = running(series);
        ASSERT_EQ(play(tournament->id, {}, stage), "");
        // Shots count from zero: with strokes = 3 the ball drops at shot 2, on every hole. The
        // member needs this-> because the parameter has the same name.
        this->strokes = [strokes](int, int shot) { return Stroke{.isHoled = shot + 1 == strokes}; };
        ASSERT_TRUE(playUntil([&] { return end().has_value(); }, 600));
        run(1);
        played = tournament;
    }
    TournamentInfoPointer played;
};

// Keeps the order of the list. Derived types are found too: asking for CrestalCupRewardGrant also
// gives the grants for tournaments and battles alone.
template <class Grant>
std::vector<std::shared_ptr<Grant>> grantsOf(const User& user) {
    std::vector<std::shared_ptr<Grant>> found;
    for (auto& grant : user.rewards->rewardsToClaim)
        if (auto its = std::dynamic_pointer_cast<Grant>(grant)) found.push_back(its);
    return found;
}

CrestalCupEntry entryWith(Instant start, Instant end, int rank) {
    CrestalCupEntry entry;
    entry.startDate = start, entry.endTime = end, entry.crestalCupRank = rank;
    return entry;
}

}

TEST(Cup, AWholeOneByCommands) {
    GameServer server;
    CupClient ada(server, cupBegins + 2 * oneDay);
    ASSERT_TRUE(ada.user().crestalCupUserData && ada.cups().activeEntry);
    const CrestalCupEntry first = *ada.cups().activeEntry;
    EXPECT_EQ(first.crestalCupRank, 0) << "no place without points";
    EXPECT_EQ(first.bracket, CrestalCupBracket::TIN);
    EXPECT_EQ(first.startDate, cupBegins);
    EXPECT_EQ(first.endTime, cupBegins + 13 * oneDay);
    EXPECT_EQ(first.idNumber, "10");

    ada.playRound(3);
    // The reward comes when the tournament ends and not when her round does, so time has to pass
    // its end.
    passTimeUntil(*ada.clock, ada.played->config->getEndTime()), ada.run(70);
    const auto paid = grantsOf<TournamentRewardGrant>(ada.user());
    ASSERT_EQ(paid.size(), 1u);
    ASSERT_TRUE(paid[0]->crestalCupStats) << "the tournament counts";
    EXPECT_GE(paid[0]->crestalCupStats->score, 50);
    // Without points there was no place before, so the first result has none to compare with.
    EXPECT_FALSE(paid[0]->crestalCupStats->prevRankCrestalCup) << "it was the first one";
    const CrestalCupEntry now = *ada.cups().activeEntry;
    EXPECT_EQ(now.crestalCupScore, paid[0]->crestalCupStats->score);
    EXPECT_GE(now.crestalCupRank, 1);

    auto& service = *ada.speaks([] { return &getService<CrestalCupServiceApi>(); });
    const auto table = answerTo(
        ada, ada.speaks([&] { return service.getCrestalCupLeaderboard(now.crestalCupInstanceId, ada.user().id); }));
    // Both lists go into one map by place. A player who is in both simply writes the same place
    // twice.
    std::map<int, std::string> places;
    for (auto* list : {&table.topCrestalCupPlayers, &table.userLocalCrestalCupPlayers})
        for (auto& entry : *list) places[*entry.value().crestalCupRank] = entry->userId;
    EXPECT_EQ(places[now.crestalCupRank], ada.user().id);
    EXPECT_FALSE(table.topBattlePlayers.empty()) << "residents play battles, too";
    EXPECT_EQ(now.battleRank, 0) << "she has not";
    const auto trophies = answerTo(ada, ada.speaks([&] {
        return service.getCrestalCupTournamentTrophies(ada.user().id, now.crestalCupInstanceId);
    }));
    ASSERT_EQ(trophies.tournamentEntries.size(), 1u);
    EXPECT_EQ(trophies.tournamentEntries[0].tournamentId, ada.played->id);
    EXPECT_EQ(trophies.tournamentEntries[0].rank, paid[0]->tournamentRewardDefn.place);

    // Stops one second before the end and runs across it, so the client is there when the cup
    // closes.
    passTimeUntil(*ada.clock, first.endTime - 1s), ada.run(80);
    ASSERT_FALSE(ada.cups().activeEntry) << "a day's pause";
    ASSERT_EQ(ada.cups().completedEntries.size(), 1u);
    const auto won = grantsOf<CrestalCupRewardGrant>(ada.user());
    // Only the parts she has played pay: there is no third grant, as she had no battle. The one
    // for the whole comes last, and the lines below rely on that order.
    ASSERT_EQ(won.size(), 2u) << "for the tournaments, and for the whole";
    EXPECT_TRUE(std::dynamic_pointer_cast<CrestalCupTournamentRewardGrant>(won[0]));
    for (auto& grant : won) EXPECT_TRUE(grant->crestalCupRewardDefn.hasMysteryBagToClaim());
    EXPECT_EQ(won[1]->crestalCupRewardDefn.place, ada.cups().completedEntries[0].crestalCupRank);
    EXPECT_EQ(ada.speaks([&] { return service.getNextCrestalCupEntryToDisplay()->crestalCupId; }), "cup.crestal.10");

    // The end and one day more is 14 days after the start, the moment the next cup begins.
    passTimeUntil(*ada.clock, first.endTime + oneDay), ada.run(70);
    ASSERT_TRUE(ada.cups().activeEntry);
    EXPECT_EQ(ada.cups().activeEntry->idNumber, "11");
    EXPECT_EQ(ada.failure(), "");
}

// A battle counts by the place in it, and the cup's reward has the figures of all of them.
TEST(Cup, BattlesCount) {
    GameServer server;
    CupClient ada(server, cupBegins + 2 * oneDay);
    // Tells the server of a battle without playing one. The server fills stats through the
    // message, and value() throws if it has left them empty.
    const auto play = [&](int rank, int stages, int scored) {
        std::optional<CrestalCupStats> stats;
        ada.asServer([&](ServerCall& call) { server.tell(call, CupBattleEnded{rank, stages, scored, stats}); });
        return stats.value();
    };
    const int won = play(1, 3, 6000).score;
    const CrestalCupStats second = play(20, 1, 900);
    EXPECT_GT(won, second.score);
    EXPECT_GT(second.score, 0);
    // The second battle finds a place from the first, so here there is something to compare with.
    // This depends on the order of the two calls.
    EXPECT_TRUE(second.prevRankMode && second.prevRankCrestalCup);
    const CrestalCupEntry now = *ada.cups().activeEntry;
    EXPECT_EQ(now.battleScore, won + second.score);
    EXPECT_EQ(now.crestalCupScore, now.battleScore);
    const auto trophiesOf = [&](const std::string& who) {
        return answerTo(ada, ada.speaks([&] {
            return getService<CrestalCupServiceApi>().getCrestalCupBattleTrophies(who, now.crestalCupInstanceId);
        }));
    };
    const auto trophies = trophiesOf(ada.user().id);
    // Two battles, one of them won and only that one in the top ten. The tiebreaker is the sum of
    // what was scored, 6000 + 900.
    EXPECT_EQ(std::tuple(trophies.totalBattles, trophies.firstPlaceFinishes, trophies.topTenFinishes,
                         trophies.tiebreakerScore),
              std::tuple(2, 1, 1, 6900));
    // The means of the two: places (1 + 20) / 2 = 10.5 and scores 6900 / 2 = 3450.
    EXPECT_EQ(std::tuple(trophies.avgFinishPosition, trophies.avgScore, trophies.crestalCupBattleRank),
              std::tuple(10.5, 3450, now.battleRank));
    passTimeUntil(*ada.clock, now.endTime), ada.run(80);
    const auto paid = grantsOf<CrestalCupBattleRewardGrant>(ada.user());
    ASSERT_EQ(paid.size(), 1u);
    const BattleTrophyStats& stats = paid[0]->battleTrophyStats;
    // The battle with three stages reached the second and the final round, the one with a single
    // stage neither.
    EXPECT_EQ(std::tuple(stats.totalBattles, stats.finalRoundAppearances, stats.secondRoundAppearances),
              std::tuple(2, 1, 1));

    const auto table = server.shared().get<CupGroup>(now.crestalCupInstanceId);
    int played = 0;
    // Residents have no real battles behind them, but their trophies must fit their points: points
    // exactly where there are battles, and at least one resident who has some.
    for (auto& resident : table.residents) {
        const auto its = trophiesOf(resident);
        played += its.totalBattles.value();
        EXPECT_EQ(its.crestalCupBattleScore > 0, its.totalBattles > 0);
    }
    EXPECT_GT(played, 0);
}

// The table of such a battle goes on with the points of the stage before.
TEST(Cup, ABattleThatAddsUpItsStagesCountsEachShotOnce) {
    // The option is put into the usual content as text, right after the first opening of a config.
    // If that spelling changes in the file, the search here has to change with it.
    std::string text = *Folder("content/events").read("battles.json");
    const std::string_view usual = "\"config\": {";
    text.insert(text.find(usual) + usual.size(), R"("accumulateScores": true, )");
    // Declared before the server and so destroyed after it, because disk refers into this world.
    World shelf;
    const Folder& disk = shelf.part<DataFolder>();
    GameServer server(
        {.content = contentWith(disk, {{"events/battles.json", text}}), .bundles = disk.at("bundles").string()});
    BattleClient ada("Ada", {.server = &server, .frameTime = 0.1f});
    passTimeUntil(*ada.clock, cupBegins + 2 * oneDay), ada.run(5);
    reachSecondDivision(ada);
    ada.run(61);
    const std::string id = ada.open()->id;
    ASSERT_EQ(ada.join(id), "");
    ASSERT_EQ(ada.enterMatch(id), "");
    // Every shot is holed the same way, so each stage brings the same points and the sums can be
    // foretold.
    ada.battleShots.strokes = [](int, int) { return Stroke{.isHoled = true, .after = 6, .flight = 6}; };
    ASSERT_TRUE(ada.playBattleUntil([&] { return ada.battle()->getBattleMatchCompletedEvent() != nullptr; }));
    const auto& stages = ada.atServer().complete;
    ASSERT_EQ(stages.size(), 3u);
    const int first = stages.front().find(ada.user().id)->points, all = stages.back().find(ada.user().id)->points;
    // The tables go on adding: with 100 a stage they would say 100, 200 and 300. The tiebreaker
    // must be the last of these, 300, and not their sum of 600.
    EXPECT_EQ(all, 3 * first);
    const auto trophies = answerTo(ada, ada.speaks([&] {
        return getService<CrestalCupServiceApi>().getCrestalCupBattleTrophies(
            ada.user().id, ada.user().crestalCupUserData->activeEntry->crestalCupInstanceId);
    }));
    EXPECT_EQ(trophies.tiebreakerScore, all);
}

// A tournament of two stages: each brings points by the place in it, also to a player who misses the cut, and both make
// one line. This one ends in the cup's last hour.
TEST(Cup, EachStageCounts) {
    struct Row {
        const char* who;
        int strokes;
        bool isThrough;
    };
    // Nine strokes a hole miss the cut, three get through. Each player has a server of their own,
    // so one result cannot push the other down.
    for (const Row& row : {Row{"Ada", 9, false}, Row{"Bob", 3, true}}) {
        SCOPED_TRACE(row.who);
        GameServer server;
        // The cup began on a Tuesday at 07:00, so this is the Monday after at 09:00, with a week
        // less two hours left until its end.
        CupClient player(server, cupBegins + 6 * oneDay + 2h);
        const auto points = [&] { return player.cups().activeEntry->tournamentScore; };
        player.playRound(row.strokes, "cup-");
        const auto config = player.played->config;  // the player gets a new one with each change
        const auto& stages = config->stages;
        passTimeUntil(*player.clock, stages[0].endTime), player.run(70);
        const auto told = grantsOf<TournamentStageRewardGrant>(player.user());
        ASSERT_EQ(told.size(), 1u);
        ASSERT_TRUE(told[0]->crestalCupStats);
        const int first = told[0]->crestalCupStats->score;
        // First place in a stage brings 100 points. Missing the cut still brings 5.
        EXPECT_EQ(first, row.isThrough ? 100 : 5);
        EXPECT_EQ(points(), first);
        int second = 0;
        if (row.isThrough) player.playRound(3, "cup-", 1);
        passTimeUntil(*player.clock, stages[1].endTime), player.run(70);
        // A grant without stats counts as zero here, so the same sum serves both players.
        for (auto& grant : grantsOf<TournamentRewardGrant>(player.user()))  // the end itself brings nothing after a cut
            second += grant->crestalCupStats.value_or(CrestalCupStats()).score;
        EXPECT_EQ(second, row.isThrough ? 100 : 0);
        EXPECT_EQ(points(), first + second);
        const auto trophies = answerTo(player, player.speaks([&] {
            return getService<CrestalCupServiceApi>().getCrestalCupTournamentTrophies(
                player.user().id, player.cups().activeEntry->crestalCupInstanceId);
        }));
        ASSERT_EQ(trophies.tournamentEntries.size(), 1u);
        const auto& line = trophies.tournamentEntries[0];
        // The line shows the last stage played: index 1 for Bob with 200 points in all, index 0
        // for Ada with 5.
        EXPECT_EQ(line.stageIndex, int(row.isThrough));
        EXPECT_EQ(line.tournamentCrestalCupPoints, first + second);
        const auto& entries = *player.user().tournamentUserData;
        EXPECT_TRUE(entries.activeEntries.empty()) << "the tournament is over for everybody";
        EXPECT_EQ(entries.completedEntries.size(), 1u);
        EXPECT_EQ(player.failure(), "");
    }
}

// Tournament and cup both end while nobody is there, and the server sleeps.
TEST(Cup, WhatWasOverBeforeTheEndStillCounts) {
    GameServer server;
    std::string tournament;
    {
        CupClient ada(server, cupBegins + oneDay);
        passTimeUntil(*ada.clock, cupBegins + 11 * oneDay), ada.run(5);
        ada.playRound(4);
        tournament = ada.played->id;
        ASSERT_LT(ada.played->config->getEndTime(), cupBegins + 13 * oneDay);
    }
    // Day 20 lies a week after the end of this cup and six days into the next. Both the late
    // result and the payment have to be made up on this one visit, in that order, or the points
    // would be missing.
    LeagueVisit ada(server, "Ada", cupBegins + 20 * oneDay);
    const auto& cups = *ada.user().crestalCupUserData;
    ASSERT_EQ(cups.completedEntries.size(), 1u);
    EXPECT_GT(cups.completedEntries[0].tournamentScore, 0);
    // One reward for the tournaments and one for the whole, as if she had been there.
    EXPECT_EQ(cups.completedEntries[0].rewardDefnIds.size(), 2u);
    ASSERT_TRUE(cups.activeEntry);
    EXPECT_EQ(cups.activeEntry->idNumber, "11");
    // Late points belong to the cup in which they were won, and none may slip into the new one.
    EXPECT_EQ(cups.activeEntry->tournamentScore, 0);
}

TEST(Cup, WhoMayJoinAndWhoMeets) {
    GameServer server;
    std::string cohort;
    {
        LeagueVisit ada(server, "Ada", cupBegins + oneDay);
        EXPECT_FALSE(ada.user().crestalCupUserData->activeEntry) << "the first division has no cup";
        reachSecondDivision(ada);
        ada.run(61);
        cohort = ada.user().crestalCupUserData->activeEntry->crestalCupInstanceId;
    }
    // An empty string stands for a player who has got no entry.
    const auto joins = [&](const char* who, Instant when) {
        LeagueVisit visit(server, who, when);
        reachSecondDivision(visit);
        visit.run(61);
        const auto& cups = visit.user().crestalCupUserData;
        return cups && cups->activeEntry ? cups->activeEntry->crestalCupInstanceId : "";
    };
    // Ada opened the group on day one, and Bob comes 20 hours later, still within its first day.
    EXPECT_EQ(joins("Bob", cupBegins + 1 * oneDay + 20h), cohort);
    const auto group = server.shared().get<CupGroup>(cohort);
    // The group is always full: a player who joins takes the seat of a resident.
    EXPECT_EQ(group.players.size() + group.residents.size(), std::size_t(CupGroup::size));
    EXPECT_NE(joins("Eve", cupBegins + 3 * oneDay), cohort) << "it is closed after a day";
    // Day 10 of 13 is where joining ends.
    EXPECT_EQ(joins("Kim", cupBegins + 10 * oneDay), "") << "the last three days";
}

// The others play every day, and no point is ever lost.
TEST(Cup, TheOthersPlayOn) {
    GameServer server;
    server.step(cupBegins);
    CupPlan plan;
    // Each pair is a last place and its points: first gets 100, places 2 to 10 get 50, 11 to 50
    // get 20, and 51 to 100 get 5.
    plan.points = {{1, 100}, {10, 50}, {50, 20}, {100, 5}};
    for (auto bracket : {CrestalCupBracket::TIN, CrestalCupBracket::GOLD}) {
        CupGroup group{.bracket = bracket, .begin = cupBegins, .end = cupBegins + 13 * oneDay};
        group.residents = residentsOfCup(server, "cohort", bracket);
        ASSERT_EQ(group.residents.size(), std::size_t(CupGroup::size));
        std::map<std::string, int> points;
        // Hour by hour with both ends included, so a point lost even for a short time would be
        // seen.
        for (Instant when = cupBegins; when <= group.end; when += 1h) {
            int sum = 0;
            for (auto& entry : tableOf(server, "cohort", group, plan, when)) {
                // exchange gives the points of the hour before and stores the new ones in the same
                // step. Someone seen for the first time starts from 0.
                EXPECT_GE(*entry.crestalCupScore, std::exchange(points[entry.userId], *entry.crestalCupScore));
                // A place is given only with points, so those who have none yet have no rank at
                // all.
                EXPECT_EQ(entry.crestalCupRank.has_value(), *entry.crestalCupScore > 0);
                sum += *entry.crestalCupScore;
            }
            // The sum is checked only at the end, where it must be above 3000; before that any sum
            // will do.
            EXPECT_TRUE(when < group.end || sum > 50 * 60) << sum;
        }
    }
}

TEST(Cup, TestersCommandsAreForTestersOnly) {
    GameServer server;
    LeagueVisit ada(server, "Ada", cupBegins + oneDay);
    reachSecondDivision(ada);
    ada.run(61);
    // The ranks have to be set before the cup is ended, since the end writes them into the
    // finished entry. The answers are dropped on purpose: only the effect on the user counts.
    const auto tell = [&] {
        (void)ada.connection->runCommand<SetCrestalCupRanksCommand>({.tourRank = 3, .battleRank = 7});
        (void)ada.connection->runCommand<EndCrestalCupCommand>();
        ada.run(2);
    };
    tell();
    // Without the permission both commands leave everything as it was.
    EXPECT_TRUE(ada.user().crestalCupUserData->activeEntry);
    ada.asServer([](ServerCall& call) { call.player.change<User>().permissions.insert(UserPermission::SUPERUSER); });
    tell();
    const auto& cups = *ada.user().crestalCupUserData;
    EXPECT_FALSE(cups.activeEntry);
    ASSERT_EQ(cups.completedEntries.size(), 1u);
    EXPECT_EQ(cups.completedEntries[0].tournamentRank, 3);
    EXPECT_EQ(cups.completedEntries[0].battleRank, 7);
    // She has played no battle; the rank that was set is enough for the reward.
    EXPECT_EQ(grantsOf<CrestalCupBattleRewardGrant>(ada.user()).size(), 1u);
    // By the calendar this cup still runs for days, but nobody enters the same one twice.
    ada.run(61);
    EXPECT_FALSE(cups.activeEntry) << "they have had this cup";
}

TEST(Cup, PlacesPointsAndMedals) {
    World world;
    const World::Scope inHand(world);
    using namespace CrestalCupUtils;
    // The teens are the exception: 12 takes "th", while 22 takes "nd" like 2. Zero means no place
    // yet and gives dashes, as does an empty value.
    for (auto& [place, text] :
         std::map<int, const char*>{{0, "--"}, {1, "1<sup>st</sup>"}, {12, "12<sup>th</sup>"}, {22, "22<sup>nd</sup>"}})
        EXPECT_EQ(placementOrdinalFormatter(place), text);
    EXPECT_EQ(placementOrdinalFormatter({}), "--");
    using enum CrestalCupBracket;
    const std::string medals = "Images/crs-cup-medals/crsCup_medal_";
    const struct {
        std::optional<int> rank;
        std::optional<CrestalCupBracket> bracket;
        const char* medal;
    } rows[] = {{1, GOLD, "gold_champion"}, {10, SILVER, "silver_top10"},  {11, SILVER, "silver_top25"},
                {26, TIN, "tin_top50"},     {51, BRONZE, "bronze_player"}, {1, {}, "tin_player"}};
    for (auto& row : rows) EXPECT_EQ(determineCrestalCupBadgeSprite(row.rank, row.bracket), medals + row.medal);

    const Instant now = TimeUtil::now();
    // Rank 0 has two meanings here: running is not decided yet and stays in the list, while none
    // ended without a place and is filtered out.
    const auto running = entryWith(now - oneDay, now + oneDay, 0),
               third = entryWith(now - 15 * oneDay, now - 2 * oneDay, 3),
               eighth = entryWith(now - 29 * oneDay, now - 16 * oneDay, 8),
               none = entryWith(now - 43 * oneDay, now - 30 * oneDay, 0);
    const auto all = filterCrestalCupEntries({none, eighth, third, running});
    ASSERT_EQ(all.size(), 3u);
    EXPECT_EQ(all[1].crestalCupRank, 3);
    const auto stats = getPlayerStats(all);
    // Only finished cups count, so the places are 3 and 8, the best is 3 and the mean 11 / 2 =
    // 5.5. With nothing but a running cup the best finish stays 0.
    EXPECT_EQ(stats.totalCups, 2);
    EXPECT_EQ(stats.bestFinish, 3);
    EXPECT_EQ(stats.avgFinish, 5.5f);
    EXPECT_EQ(getPlayerStats({running}).bestFinish, 0);
    EXPECT_EQ(twoDecimals(1234.5), "1,234.50");
}
