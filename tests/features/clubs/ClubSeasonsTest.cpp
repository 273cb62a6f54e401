/*
 * Takes clubs through weeks of seasons by moving a test server's clock, and compares what the
 * player's services, the leaderboard and the waiting rewards say. Most tests go the same way: a
 * ClubVisit founds or joins a club, deeds are told to the server directly, a good minute passes so
 * that the points reach the club, and then the result is read. Visits may come and go while the
 * server and its stored state stay. Some tests swap the calendar or the rules for a text of their
 * own, and the last one needs no server, only the models.
 */
#include "../../server/OwnEvents.h"
#include "ClubOnPhones.h"
#include "ClubVisit.h"
#include "ClubsAtServer.h"
#include "features/clubs/hub/ClubSeasonsPage.h"
#include "features/progression/server/TaskAchieved.h"
#include "features/store/StoreServiceApi.h"

using namespace Game;

// Points, ranks, titles, records and rewards after two weeks, word by word, are the same when the server has slept.
TEST(ClubSeasons, TwoSeasonsAreTheSameOnAServerThatSlept) {
    // Plays visits on days 0, 4, 8 and 12 and writes what the player sees into one string. An
    // awake server is led through the days between by letLive(); the other stands still until the
    // next visit brings a later time, and has to settle the gap at once. The two strings are
    // compared, so nothing that differs from one playing to the next may go into `told`.
    auto live = [](bool isAwake) {
        GameServer server;
        std::string told;
        std::int64_t grants = 0;
        for (int visit = 0; visit < 4; ++visit) {
            const Instant when = monday + visit * 4 * day;
            if (isAwake && visit) letLive(server, when);
            ClubVisit ada("Ada", when, &server);
            if (!visit) {
                ada.ask([&](GuildServiceApi& clubs) {
                    return clubs.joinGuild(residentsOf(server, GuildJoinMode::PUBLIC).id);
                });
                EXPECT_FALSE(ada.data().activeGuild.empty()) << ada.refusal;
            }
            ada.asServer([](ServerCall& call) {
                for (int i = 0; i < 5; ++i)
                    call.server.tell(
                        call, MatchPlayed{.on = {.mode = PlayedIn::Match}, .tour = 1, .end = MatchPlayed::End::Won});
            });
            ada.run(64);  // points are told once a minute
            const GuildInfo club = ada.club();
            // At least, not exactly: the visit on day 4 falls into the same season as the first
            // and finds those five wins there as well.
            EXPECT_GE(club.getActiveSeasonPointsForUser(ada.id()), 5 * 8);
            const auto& season = *club.activeSeason;
            const auto board = ada.ask([&](GuildServiceApi& clubs) {
                return clubs.getGuildLeaderboard(LeaderboardScope::SEASON, season.guildSeasonId, club.id);
            });
            const auto own = std::ranges::find(board.userLocalEntries, club.id, &GuildLeaderboardEntry::guildId);
            EXPECT_TRUE(own != board.userLocalEntries.end() && own->rowData.clubPoints == season.getTotalClubPoints())
                << "hub and board agree";
            told += writeJson(season) + writeJson(club.completedSeasons) + writeJson(board.topEntries);
            told += writeJson(ada.data().guildRecords);
            // Counted anew at each visit, so the check after the loop is about day 12 alone, when
            // one week has ended and the second is still running.
            grants = 0;
            for (auto& grant :
                 ada.speaks([] { return getService<UserServiceApi>().getUser()->rewards; })->rewardsToClaim)
                if (auto won = std::dynamic_pointer_cast<GuildSeasonRewardGrant>(grant)) {
                    ++grants;
                    told += writeJson(won->guildSeasonRewardDefn);
                }
        }
        EXPECT_EQ(grants, 1) << "one season has ended, and its reward waits once";
        return told;
    };
    EXPECT_EQ(live(false), live(true));
}

// A week that is called off brings nothing, and another series takes over. What comes after either is settled as ever.
TEST(ClubSeasons, GoOnAfterTheHostHasChangedTheCalendar) {
    const std::string usual = *Folder("content").read("events/clubs.json"), first = "\"first\"";
    // Begins when the usual first week ends and lasts 11 + 2 + 1 = 14 days, which fills its
    // interval of two weeks. So it ends after 21 days, the only end that is paid in its case.
    const std::string fortnights = R"({"fortnights": {"first": ")" + toText(monday + 7 * day - 9h) +
                                   R"(", "interval": "P2W", "stages": ["P11D", "P2D", "P1D"],
                                   "entries": [{"title": "dawn"}]}})";
    std::string withPause = usual;
    // Calls off the week from day 7 to day 14, which leaves prizes for the ends at 7 and 21. If
    // the marker weren't in the file, insert() would throw rather than leave the calendar as it
    // was.
    withPause.insert(usual.find(first), "\"calledOff\": [\"" + toText(monday + 7 * day) + "\"], ");
    struct Case {
        std::string calendar;
        std::vector<Duration> paidUntil;  // from this Monday on
    };
    for (auto& [calendar, paidUntil] : {Case{withPause, {7 * day, 21 * day}}, Case{fortnights, {21 * day}}}) {
        OwnEvents own("clubs.json", usual);
        ClubVisit ada("Ada", monday, &*own);
        ada.found("Quiet Nine");
        // The file changes under a running server, which then gets a good minute to take it up
        // before the weeks go by.
        Folder((*own).settings().content).write("events/clubs.json", calendar);
        ada.run(65);
        letLive(*own, monday + 22 * day);
        std::vector<Duration> paid;
        // Each waiting prize is turned into the end of its season, counted from `monday`. Seasons
        // end nine hours before that time of day, so 9h is added to get whole days: 7 days less 9
        // hours becomes 7 days.
        for (auto& grant : own->player(ada.id()).get<User>().rewards->rewardsToClaim)
            if (auto* won = dynamic_cast<const GuildSeasonRewardGrant*>(grant.get()))
                paid.push_back(ClubSeasons(*own).find(won->guildSeasonRewardDefn.guildSeasonId)->end() - monday + 9h);
        EXPECT_EQ(paid, paidUntil) << calendar;
    }
}

// A prize is collected on its season's page, and a club remembers a year of them. What nobody has collected by then is
// paid.
TEST(ClubSeasons, APrizeWhosePageIsGoneIsPaid) {
    GameServer server;
    std::int64_t before = 0;
    auto coins = [] { return getService<UserServiceApi>().getCurrency(CurrencyType::Virtual); };
    {
        ClubVisit ada("Ada", monday, &server);
        const std::string open = bestOpenClub(server);
        ada.ask([&](GuildServiceApi& clubs) { return clubs.joinGuild(open); });
        // Eight wins bring 64 points, more than the 50 that the prize page asks of a member. She
        // plays in no later season, so only the first one's prize has coins in it.
        ada.asServer([](ServerCall& call) {
            for (int i = 0; i < 8; ++i)
                call.server.tell(call,
                                 MatchPlayed{.on = {.mode = PlayedIn::Match}, .tour = 1, .end = MatchPlayed::End::Won});
        });
        ada.run(64);
        before = ada.speaks(coins);
    }
    // After 52 weeks as many seasons have ended, and all their grants still wait. After 54 there
    // are 52 again: the two oldest are gone, and the coins of the first have been paid.
    for (const int weeks : {52, 54}) {
        ClubVisit ada("Ada", monday + weeks * 7 * day, &server);
        const auto user = ada.speaks([] { return getService<UserServiceApi>().getUser(); });
        std::size_t grants = 0;
        for (auto& grant : user->rewards->rewardsToClaim)
            grants += bool(std::dynamic_pointer_cast<GuildSeasonRewardGrant>(grant));
        EXPECT_EQ(grants, 52u);
        EXPECT_EQ(ada.speaks(coins) > before, weeks > 52) << "the only prize is that of the first season";
    }
}

// Somebody has looked at the season before it became longer, and looks again on its last day.
TEST(ClubSeasons, MayBecomeLongerBeforeTheyBegin) {
    std::string calendar = *Folder("content").read("events/clubs.json");
    OwnEvents own("clubs.json", calendar);
    ClubVisit ada("Ada", monday, &*own);
    const std::string club = ada.found("Quiet Nine");
    ClubSeasons seasons(*own);
    const std::string next = seasons.number(seasons.at(monday)->number + 1)->id;
    const auto rowsOnBoard = [&](ClubVisit& visitor) {
        return visitor
            .ask(
                [&](GuildServiceApi& clubs) { return clubs.getGuildLeaderboard(LeaderboardScope::SEASON, next, club); })
            .topEntries.size();
    };
    // The answer isn't used. The call makes the server deal with the season while it is still
    // short, so that anything it kept from then would show in the last check.
    rowsOnBoard(ada);
    // The last stage grows from one day to six. The season that begins after a week then ends
    // after 19 days instead of 14, less the nine hours, so day 18 is its last.
    const std::string lastStage = "\"P1D\"]";
    calendar.replace(calendar.find(lastStage), lastStage.size(), "\"P6D\"]");
    Folder((*own).settings().content).write("events/clubs.json", calendar);
    ada.run(65);
    passTimeUntil(*ada.clock, monday + 18 * day);
    ada.run(5);
    EXPECT_GT(rowsOnBoard(ada), 0u) << ada.refusal;
}

TEST(ClubSeasons, TheHostSaysFromWhichPointsOnTheLastingBonusIsPaid) {
    const std::string rules = *Folder("content").read("clubs/season.json");
    std::vector<int> onSale;  // gems for the same coins
    for (bool isOutOfReach : {false, true}) {
        World shelf;
        std::string written = rules;
        // Changes the rules in the second round only. Each marker is eight characters long, hence
        // the 8 below, and its last number becomes 999999, out of the club's reach. A marker that
        // isn't found is passed over.
        for (const char* points : {" 2, 1500", " 2, 2200", " 2, 2800", " 2, 3300"})
            if (const auto at = written.find(points); isOutOfReach && at != written.npos)
                written.replace(at, 8, " 2, 999999");
        GameServer server(
            GameServer::Settings{.content = contentWith(shelf.part<DataFolder>(), {{"clubs/season.json", written}})});
        {
            ClubVisit ada("Ada", monday, &server);
            const std::string open = bestOpenClub(server);
            ada.ask([&](GuildServiceApi& clubs) { return clubs.joinGuild(open); });
        }
        ClubVisit ada("Ada", monday + 8 * day, &server);
        const auto user = ada.speaks([] { return getService<UserServiceApi>().getUser(); });
        EXPECT_EQ(user->rewards->passiveBonuses.empty(), isOutOfReach);
        onSale.push_back(ada.speaks([] {
            return getService<StoreServiceApi>()
                .getItemsByStoreType(StoreItemType::PREMIUM_PACK)
                .front()
                ->metadata->quantity;
        }));
    }
    // The same pack holds more gems where the bonus is paid, so the first round has to give the
    // larger number.
    EXPECT_GT(onSale[0], onSale[1]) << "the shop says so";
}

TEST(ClubSeasons, OfResidentsAreAsStrongInPlayoffsAndFinalsAsTheRulesSay) {
    GameServer server;
    Clubs clubs(server);
    const ClubSeason* season = clubs.seasons.at(monday);
    const auto& brackets = season->config->bracketConfigs;
    int inDivisions = 0;
    // Asked for at the season's end, when all three stages have their points: [0] decides the
    // division, and the division's rules give the bounds for [1] and [2].
    for (auto& club : clubs.standings(*season, season->end())) {
        const auto* rules = brackets.brackets.get(brackets.getDivisionForPoints(club.points[0]));
        // A club with too few points for a division has no bounds to be held to.
        if (!rules) continue;
        ++inDivisions;
        EXPECT_TRUE(club.points[1] >= rules->botPlayoffMin && club.points[1] <= rules->botPlayoffMax) << club.points[1];
        EXPECT_TRUE(club.points[2] >= rules->botFinalsMin && club.points[2] <= rules->botFinalsMax) << club.points[2];
    }
    // Keeps the test from passing because nearly all clubs were skipped above.
    EXPECT_GT(inDivisions, 40);
}

// Each deed once, by the rules of the season; what brings nothing to a club brings nothing.
TEST(ClubSeasons, DeedsBringPoints) {
    ClubVisit ada("Ada", monday);
    ada.found("Quiet Nine");
    const auto wins = MatchPlayed{.on = {.mode = PlayedIn::Match}, .tour = 1, .end = MatchPlayed::End::Won};
    auto givenUp = wins;
    givenUp.end = MatchPlayed::End::Lost, givenUp.isPlayedToTheEnd = false;
    // 50 per cent on top of the usual 8 makes the 12 expected below.
    auto raised = wins;
    raised.boosts = {{50, RewardBoost::IncreaseType::Percentage, RewardBoost::RewardTypes::GuildPoints}};
    const EventEnded cup{.on = {.mode = PlayedIn::Tournament},
                         .division = DivisionType::Amateur,
                         .rank = 2,
                         .competitors = 100,
                         .holes = 18,
                         .bringsClubPoints = true};
    auto friendly = cup;
    friendly.bringsClubPoints = false;
    // The total at the last reading. exchange() hands it out and stores the new one, so brings()
    // gives only what its own deed has added: totals of 8, 20 and 20 come out as 8, 12 and 0.
    int before = 0;
    auto brings = [&](const auto& deed) {
        ada.asServer([&](ServerCall& call) { call.server.tell(call, deed); });
        ada.run(64);  // points are told once a minute
        const int now = ada.club().getActiveSeasonPointsForUser(ada.id());
        return now - std::exchange(before, now);
    };
    EXPECT_EQ(brings(wins), 8);
    EXPECT_EQ(brings(raised), 12);
    EXPECT_EQ(brings(givenUp), 0);
    EXPECT_EQ(brings(cup), 2 * 32) << "once for nine holes";
    EXPECT_EQ(brings(friendly), 0);
    EXPECT_EQ(brings(TaskAchieved{.kind = "daily"}), 5);
    EXPECT_EQ(brings(TaskAchieved{.kind = "unknown"}), 0);
}

// Whoever of them has won first.
TEST(ClubSeasons, OfEqualsWhoStandsFirstInTheListLeadsForTheTitle) {
    // The wins are told in both orders, and Ada has to lead each time: her place at the head of
    // the member list decides, not who had the points first.
    for (const bool isFounderFirst : {true, false}) {
        ClubVisit ada("Ada", monday), bob("Bob", ada);
        const std::string id = ada.found("Quiet Nine");
        EXPECT_TRUE(bob.ask([&](GuildServiceApi& clubs) { return clubs.joinGuild(id); })) << bob.refusal;
        for (ClubVisit* winner : {isFounderFirst ? &ada : &bob, isFounderFirst ? &bob : &ada})
            winner->asServer([](ServerCall& call) {
                call.server.tell(call,
                                 MatchPlayed{.on = {.mode = PlayedIn::Match}, .tour = 1, .end = MatchPlayed::End::Won});
            });
        ada.run(64);  // points are told once a minute
        const GuildInfo club = ada.club();
        EXPECT_EQ(club.getActiveSeasonPointsForUser(ada.id()), club.getActiveSeasonPointsForUser(bob.id()));
        EXPECT_EQ(club.members.front().userId, ada.id());
        EXPECT_EQ(club.activeSeason->getTitleLeader(GuildSeasonTitle::HIGHEST_H2H), ada.id()) << isFounderFirst;
    }
}

TEST(ClubSeasons, RulesOfASeason) {
    GuildSeasonConfig config;
    // A config that nobody has filled answers -1, which can't be taken for a number of points.
    EXPECT_EQ(config.getRequiredPointsForTitle(GuildSeasonTitle::FIRST_H2H), -1);
    GuildInfo::GuildSeasonInstance season;
    auto& scores = season.seasonScores[GuildSeasonStage::REGULAR_SEASON].emplace_back().userScores;
    using enum GuildPointsCategory;
    // The first is level in two kinds and counts for H2H. The second has points in three kinds,
    // none of them reaching 50. The third has as many H2H points as the first, but its 500 from
    // missions put it into another class.
    scores["match"] = {{H2H, 50}, {TOURNAMENT, 50}};
    scores["all"] = {{H2H, 40}, {TOURNAMENT, 30}, {BATTLE, 30}};
    scores["bench"] = {{H2H, 50}, {MISSION, 500}};
    using enum GuildInfo::PointsSpecialization;
    EXPECT_EQ(season.getPointsSpecializationForUser("match", 50), H2HSpecialist);
    EXPECT_EQ(season.getPointsSpecializationForUser("all", 50), TripleThreat);
    EXPECT_EQ(season.getPointsSpecializationForUser("bench", 50), BenchWarmer);
    // "match" and "bench" both have 50. By name "bench" would come first, so it is the order of
    // entry that decides.
    EXPECT_EQ(season.getTitleLeader(GuildSeasonTitle::HIGHEST_H2H), "match") << "of two who are level, the first one";
    EXPECT_EQ(season.getTitleLeader(GuildSeasonTitle::FIRST_BATTLE), "all");
    EXPECT_EQ(guildSeasonBase("dawn_***_1_***_2"), "dawn");
    for (const int rank : {3, 4}) {  // the third one still wins a trophy, wherever one looks
        // Season and record are separate models that each work out the trophy for themselves, so
        // both are given the same facts. The limit itself still counts: rank 3 of 3 wins, rank 4
        // doesn't.
        season.cohortData = GuildInfo::CohortData{.division = GuildSeasonDivision::GOLD,
                                                  .stageRanks = {{GuildSeasonStage::FINALS, rank}},
                                                  .maxTrophyRank = 3};
        GuildSeasonRecord record{.rank = rank, .maxTrophyRank = 3};
        record.completedSeasonWithGuild = true, record.playoffsDivision = GuildSeasonDivision::GOLD;
        EXPECT_EQ(ClubSeasonsListItemData(season, false).hasTrophy, rank == 3);
        EXPECT_EQ(record.isInTrophyRanks(), rank == 3);
    }
}
