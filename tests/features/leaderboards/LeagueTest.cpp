/*
 * Tests weekly leagues from the server's side, without a screen. Players enter through
 * LeagueVisit, report matches and read the table back as it reaches them. Other tests build a
 * LeagueGroup directly and compute its table for a chosen instant, which lets them walk through a
 * week by the minute or play out many leagues at once. Dates are counted from one Monday evening,
 * so a number of weeks after it, less 14 hours, is the moment a league ends. Some tests also print
 * figures and hold a few of them to limits.
 */
#include <cstdio>

#include "LeagueVisit.h"
#include "PassTime.h"
#include "debug/DebugServiceApi.h"
#include "features/leaderboards/server/LeagueGroup.h"
#include "features/store/server/Rewards.h"
#include "server/GameDataPage.h"

using namespace Game;

namespace {

const Instant monday = *readInstant("2027-01-04T18:00:00Z");  // an evening; leagues end at 4:00
constexpr Duration day = std::chrono::days(1), week = std::chrono::weeks(1);

// Keeps the table's order, so comparing two results compares the ranking and not just who is in
// it.
std::vector<std::string> places(const LeagueLeaderboard& table) {
    std::vector<std::string> ids;
    for (auto& entry : table.entries) ids.push_back(entry.userId);
    return ids;
}

// What a player finds at home after weeks like these, word by word.
std::string fourWeeks(GameServer& server, const std::function<void(Instant)>& meanwhile) {
    std::string told;
    // Moves the other time first, then signs in, writes down leagues, results and table, claims,
    // plays and writes the table again. The LeagueVisit ends with the call, so the next one starts
    // from what the server has kept.
    const auto visit = [&](Instant when, int wins) {
        meanwhile(when);
        LeagueVisit ada(server, "Ada", when);
        told += toText(when) + "\n" + writeJson(ada.leagues()) + "\n";
        // results() hands out a list of its own, so a claim inside the loop may shorten the
        // player's list without disturbing the loop.
        for (auto& grant : ada.results()) {
            told += writeJson(grant->leagueRewardDefn) + "\n" + writeJson(ada.table(grant->leagueRewardDefn.leagueId));
            const auto claimed =
                getService<RewardServiceApi>().claimGlobalRewardGrants({grant->grantId}, GrantReason::leagueComplete);
            // The answer needs a moment to arrive before the promise can be checked.
            ada.run(1);
            EXPECT_TRUE(claimed.isResolved());
        }
        ada.play(wins);
        told += writeJson(ada.table()) + "\n";
    };
    // Six evenings with two wins make 12 wins, or 2400 coins. One evening is left out, so the log
    // covers a gap within the week too.
    for (int evening = 0; evening < 7; ++evening)
        if (evening != 3) visit(monday + evening * day, 2);
    visit(monday + week, 3);                // a division higher
    visit(monday + week + 2 * day, 2);      // then a month away
    // This is 44 days after the first evening: the second league has long ended, and whole weeks
    // have gone by without a match.
    visit(monday + 5 * week + 9 * day, 0);  // with one result
    return told;
}

}

TEST(League, ThePlaceBeforeAMatchAndTheBagsOfEachPlace) {
    GameServer server;
    LeagueVisit ada(server, "Ada", monday);
    auto& leagues = getService<LeagueServiceApi>();
    LeagueLeaderboard table;
    // An entry is user id, coins, matches and tiebreaker. Equal coins are ordered by more matches,
    // then by the lower tiebreaker, which is why b stands before c and c before d.
    table.entries = {{"a", 900, 3, 1}, {"b", 600, 5, 2}, {"c", 600, 4, 3}, {"d", 600, 4, 4}, {"e", 0, 0, 5}};
    EXPECT_TRUE(std::ranges::is_sorted(table.entries, LeagueLeaderboardEntry::DESCENDING_SORT));
    // Takes the coins and matches of a result off one row and tells where that row would have
    // stood, counted from 1. Less 300 coins and one match, a has 600 and 2, behind b, c and d:
    // place 4.
    const auto before = [&](const char* who, int coins, int games) {
        return leagues.calculatePreviousRank(table, who, coins, games);
    };
    EXPECT_EQ(before("c", 0, 0), 3);
    EXPECT_EQ(before("a", 300, 1), 4) << "as many coins as three others, but fewer matches";
    EXPECT_EQ(before("b", 0, 1), 2) << "as many matches, but the lower tiebreaker";
    EXPECT_THROW(before("x", 0, 0), std::invalid_argument);

    const auto bags = leagues.getMysteryBagsForRanks(1);
    ASSERT_EQ(bags.size(), 15u);
    EXPECT_EQ(bags.at(1), BagType::silver);
    EXPECT_EQ(bags.at(5), BagType::bronze);
    EXPECT_EQ(bags.at(6), BagType::free);
    EXPECT_EQ(leagues.getLeagueDivisions().size(), std::size_t(leagues.getMaxDivisions()));
    EXPECT_THROW(leagues.getDivisionById(14), std::out_of_range);
    // This is a copy. Its id is still 2, yet it is not found, while the object that the service
    // hands out is found at index 1: the lookup goes by the object and not by its id.
    const LeagueDivisionDefn older = leagues.getDivisionById(2);
    EXPECT_EQ(leagues.getDivisionIndex(older), -1);
    EXPECT_EQ(leagues.getDivisionIndex(leagues.getDivisionById(2)), 1);
}

// The server has put a damaged record aside, with all who were in that league.
TEST(League, GoesOnWhenItsRecordIsLost) {
    GameServer server;
    {
        LeagueVisit ada(server, "Ada", monday);
        const std::string league = ada.leagues().currentLeague->leagueId;
        // The record goes while Ada is signed in, so the next matches meet a league id with
        // nothing stored under it.
        ada.asServer([&](ServerCall& call) { call.server.shared().remove<LeagueGroup>(league); });
        ada.play(2);
        const auto table = ada.table();
        EXPECT_EQ(places(table), std::vector{ada.user().id});
        EXPECT_EQ(table.entries.at(0).coins, 2 * LeagueVisit::purse);
    }
    LeagueVisit ada(server, "Ada", monday + week);
    ada.play(1);
    EXPECT_GT(ada.table().entries.size(), 1u) << "the next one has all of them again";
}

TEST(League, FourWeeksAndAMonthAwayAreTheSameOnAServerThatSlept) {
    // Both servers live through the same visits. One is moved on by the visits alone, the other
    // also steps through the hours between them, and the two logs have to match to the letter.
    GameServer asleep, awake;
    const std::string told = fourWeeks(asleep, [](Instant) {});
    EXPECT_EQ(told, fourWeeks(awake, [&awake](Instant until) {
                  // A fresh server stands at the zero instant, and stepping from there would lead
                  // hour by hour through decades.
                  if (awake.now() == Instant() || awake.now() > until) return;
                  for (Instant hour = awake.now() + 1h; hour < until; hour += 1h) awake.step(hour);
              }));

    LeagueVisit ada(asleep, "Ada", monday + 5 * week + 10 * day);
    const auto& leagues = ada.leagues();
    EXPECT_TRUE(ada.results().empty()) << "they were claimed";
    // Just the first two weeks brought coins, 12 wins and then 5, so the list holds those two, the
    // older one first.
    ASSERT_EQ(leagues.previousLeagues.size(), 2u) << "weeks without a coin leave nothing behind";
    EXPECT_EQ(leagues.previousLeagues[0].progression, LeagueProgression::PROMOTE);
    EXPECT_EQ(leagues.previousLeagues[0].endTime, monday + week - 14h);
    EXPECT_EQ(leagues.previousLeagues[1].divisionId, 2);
    EXPECT_GE(leagues.maxDivisionIdReached, 2);
    // The epoch fell on a Thursday, so four days and four hours into a week counted from it is
    // Monday, 4:00.
    EXPECT_EQ(leagues.currentLeague->endTime.time_since_epoch() % week, 4 * day + 4h) << "a Monday at four";
    EXPECT_GE(leagues.currentLeague->endTime - ada.server.now(), 2 * day);
}

TEST(League, WhoPlaysWhenTheWeekEndsGoesOnInTheNextOne) {
    GameServer server;
    // Thirty seconds before the hour at which leagues end. The one that begins here runs to the
    // end of the following week instead.
    LeagueVisit ada(server, "Ada", monday + week - 14h - 30s);  // begins a league of its own
    const std::string first = ada.leagues().currentLeague->leagueId;
    EXPECT_EQ(ada.leagues().currentLeague->endTime, monday + 2 * week - 14h) << "half a minute is no league";
    ada.play(1);
    // The clock stops five seconds before the end, and the ninety seconds that follow carry the
    // player across it without a new login.
    passTimeUntil(*ada.clock, monday + 2 * week - 14h - 5s);
    ada.run(90);
    EXPECT_NE(ada.leagues().currentLeague->leagueId, first);
    ASSERT_EQ(ada.results().size(), 1u);
    EXPECT_EQ(ada.table(first).entries[std::size_t(*ada.table(first).indexOf(ada.user().id))].coins,
              LeagueVisit::purse);
    // The new row has 200 coins again and not 400, so the win of the old league has not come
    // along.
    ada.play(1);
    EXPECT_EQ(ada.table().entries[std::size_t(*ada.table().indexOf(ada.user().id))].coins, LeagueVisit::purse);
}

// What the client has counted since it last asked leads back to the table as it was.
TEST(League, AResultStartsWhereTheTableBeforeSays) {
    GameServer server;
    Random random(3);
    LeagueVisit ada(server, "Ada", monday);
    const std::string id = ada.user().id;
    int compared = 0;
    // Sixty results two hours apart take 118 hours, and the league has 154 to run from the first
    // evening, so one league serves for the whole loop.
    for (int result = 0; result < 60; ++result) {
        passTimeUntil(*ada.clock, monday + result * 2h);
        ada.run(0.1);
        const LeagueLeaderboard before = ada.table();
        const int won = random.between(0, 4), lost = random.between(0, 3);
        ada.play(won, lost);
        const LeagueLeaderboard after = ada.table();
        // The matches of the other players, summed. If the sum differs between the two looks, the
        // place before can no longer be worked out from this player's result alone.
        const auto others = [&](const LeagueLeaderboard& table) {
            std::int64_t games = 0;
            for (auto& entry : table.entries) games += entry.userId == id ? 0 : entry.gamesPlayed;
            return games;
        };
        if (others(before) != others(after)) continue;  // somebody has played in this very second
        EXPECT_EQ(getService<LeagueServiceApi>().calculatePreviousRank(after, id, won * LeagueVisit::purse, won + lost),
                  *before.indexOf(id) + 1);
        ++compared;
    }
    EXPECT_GT(compared, 50);
}

// A tournament's coins count when the player has them, as the client shows them: in the league of that day.
TEST(League, ATournamentCountsWhenItsRewardIsClaimed) {
    GameServer server;
    // Outlives the first visit: the grant is made in one week and claimed eight days later.
    std::int64_t grantId = 0;
    {
        LeagueVisit ada(server, "Ada", monday);
        ada.play(1);
        ada.asServer([&](ServerCall& call) {
            auto grant = std::make_shared<TournamentRewardGrant>();
            grant->reason = GrantReason::tournamentComplete;
            Reward reward;
            reward.things.virtualCoins = 1500;
            grantId = addGrant(call, grant, reward);
        });
        EXPECT_EQ(ada.table().entries[std::size_t(*ada.table().indexOf(ada.user().id))].coins, LeagueVisit::purse);
    }
    LeagueVisit ada(server, "Ada", monday + 8 * day);
    const auto claim = [&](std::int64_t id, GrantReason reason) {
        getService<RewardServiceApi>().claimGlobalRewardGrants({id}, reason);
        ada.run(1);
    };
    claim(ada.results().at(0)->grantId, GrantReason::leagueComplete);
    claim(grantId, GrantReason::tournamentComplete);
    claim(grantId, GrantReason::tournamentComplete);
    const auto table = ada.table();
    const LeagueLeaderboardEntry& row = table.entries[std::size_t(*table.indexOf(ada.user().id))];
    EXPECT_EQ(row.coins, 1500) << "once, and without what the league itself has paid";
    EXPECT_EQ(row.gamesPlayed, 0);
}

TEST(League, TwoWhoComeOnOneDayMeet) {
    GameServer server;
    std::string league;
    {
        LeagueVisit ada(server, "Ada", monday);
        ada.play(2, 1);
        league = ada.leagues().currentLeague->leagueId;
    }
    // Twenty hours after Ada, Bob still gets into the same league; Eve, after thirty, does not.
    // That is well within the same week, so it is not the league's end that keeps Eve out.
    LeagueVisit bob(server, "Bob", monday + 20h);
    bob.play(0, 2);
    ASSERT_EQ(bob.leagues().currentLeague->leagueId, league);
    const auto table = bob.table();
    // The residents and the two visitors make 22 rows, and 30 % of them, 6.6, comes out as 7
    // places that lead up.
    EXPECT_EQ(table.entries.size(), std::size_t(LeagueGroup::howManyResidents) + 2);
    EXPECT_EQ(places(table), places(bob.table())) << "two looks agree";
    EXPECT_GT(*table.indexOf(bob.user().id), *table.indexOf("player-1"));
    EXPECT_EQ(table.entries[std::size_t(*table.indexOf(bob.user().id))].gamesPlayed, 2);
    EXPECT_EQ(table.numPromoted(), 7) << "30 % of 22";
    LeagueVisit eve(server, "Eve", monday + 30h);
    EXPECT_NE(eve.leagues().currentLeague->leagueId, league) << "a day later it is closed";
}

// The others play on all week: no coin is ever lost, and each day most rows move.
TEST(League, EveryMinuteOfAWeek) {
    GameServer server;
    server.step(monday);
    for (int division : {1, 7, 13}) {
        const std::string id = "minutes " + std::to_string(division);
        // The group is built once. The loop below changes nothing but the instant it asks for, so
        // the course of the week follows from the group and the time.
        const LeagueGroup group = LeagueGroup::of(server, id, division, LeagueVisit::purse);
        ASSERT_EQ(group.residents.size(), std::size_t(LeagueGroup::howManyResidents)) << division;
        std::map<std::string, std::int64_t> coins;
        std::vector<std::string> yesterday;
        int moved = 0, days = 0;
        for (Instant when = monday; when < group.end; when += 1min) {
            const LeagueLeaderboard table = tableOf(server, id, group, when);
            for (auto& entry : table.entries) {
                // exchange stores the new value and returns that of a minute ago, or 0 for a row
                // seen for the first time.
                EXPECT_GE(entry.coins, std::exchange(coins[entry.userId], entry.coins));
                EXPECT_EQ(entry.coins % LeagueVisit::purse, 0);
            }
            // Coins are checked by the minute, the order just at full days after the first
            // evening.
            if ((when - monday) % day != Duration()) continue;
            const auto today = places(table);
            if (!yesterday.empty()) {
                int changes = 0;
                // Counts places held by somebody else than a day before; two neighbours who swap
                // count as two.
                for (std::size_t i = 0; i < today.size(); ++i) changes += today[i] != yesterday[i];
                EXPECT_GT(changes, 0) << division << " on " << toText(when);
                moved += changes, ++days;
            }
            yesterday = today;
        }
        // The daily average has to exceed half the rows: with 20 rows, more than 10 places a day.
        EXPECT_GT(float(moved) / float(days), 0.5f * float(yesterday.size())) << division;
    }
}

// What a week of so many wins a day brings, printed; the ends of the ladder are held to.
TEST(League, WinsADayAndTheFinalPlace) {
    GameServer server;
    server.step(monday);
    constexpr int leagues = 40;
    constexpr float winsADay[] = {0.5f, 1, 2, 4, 5, 8};
    std::printf("wins a day");
    for (float wins : winsADay) std::printf("%14.1f", wins);
    std::printf("\n");
    // Keyed by division and wins a day. The checks at the end look up 1, 2 and 5, which floats
    // hold exactly, so they find the keys made from the list above.
    std::map<std::pair<int, float>, int> promoted;
    for (auto& division : gameDataOf(server).leagueDivisions) {
        std::printf("%-10s", (std::string(enumText(division.divisionType)) + std::to_string(division.id)).c_str());
        for (float wins : winsADay) {
            float places = 0;
            for (int i = 0; i < leagues; ++i) {
                // The ids repeat for each number of wins, so the columns of a division are played
                // against groups made from the same forty ids.
                const std::string id = "league " + std::to_string(i);
                LeagueGroup group = LeagueGroup::of(server, id, division.id, LeagueVisit::purse);
                const double days = toSeconds(group.end - group.begin) / toSeconds(day);
                // The row is added by hand with the coins of the whole league at once, rounded to
                // whole wins: half a win a day over 6.4 days is 3.2, which becomes 3 wins or 600
                // coins.
                group.players.push_back({"ada", std::int64_t(wins * days + 0.5) * LeagueVisit::purse, 99, 1});
                const LeagueLeaderboard table = tableOf(server, id, group, group.end);
                const int index = *table.indexOf("ada");
                places += float(index + 1) / leagues;
                // A division without a promotion index gets -1, which no row's index can reach, so
                // nobody counts as promoted there.
                promoted[{division.id, wins}] += index <= table.maxPromotionIndex.value_or(-1);
            }
            std::printf("%7.1f %3d %% ", places, promoted[{division.id, wins}] * 100 / leagues);
        }
        std::printf("\n");
    }
    // Of 40 leagues at least 38 have to lead up here, at most 10 in the next check and at least 30
    // in the last.
    EXPECT_GE((promoted[{1, 1.0f}]), leagues * 95 / 100) << "one win a day is nearly always enough";
    EXPECT_LE((promoted[{12, 2.0f}]), leagues / 4) << "near the top it is not";
    EXPECT_GE((promoted[{12, 5.0f}]), leagues * 3 / 4) << "but five are";
}

// About half of the others win nearly as much as the player did in the week before. So the player rises in good weeks.
TEST(League, ItTakesAGoodWeekToRise) {
    GameServer server;
    constexpr int wins = 60;
    {
        LeagueVisit ada(server, "Ada", monday);
        ada.play(wins);
    }
    LeagueVisit ada(server, "Ada", monday + week);
    const Instant end = ada.leagues().currentLeague->endTime;
    // Read one minute before the end, when the others have nearly their whole week behind them and
    // the next league has not begun.
    passTimeUntil(*ada.clock, end - 1min);
    ada.run(0.1);
    const auto table = ada.table();
    // 60 wins brought 12000 coins, and the line is drawn at half of that, 6000. The player has
    // reported no match in this second week and so stays below it.
    const auto strong = std::ranges::count_if(
        table.entries, [](auto& entry) { return entry.coins > wins / 2 * std::int64_t(LeagueVisit::purse); });
    EXPECT_GE(strong, LeagueGroup::howManyResidents / 2 - 2);
    EXPECT_LE(strong, LeagueGroup::howManyResidents / 2 + 2);
}

// Players with better and worse weeks, who win a little more from month to month: prints how often they rise in each
// division. From the third week on all of them are a contest, for those who play little and for those who play much.
TEST(League, EveryDivisionIsAContestHoweverMuchOnePlays) {
    // Ten players for thirty weeks, once with 18 wins and once with 45. The first two weeks of a
    // player are not counted, so 280 remain for either number.
    constexpr int players = 10, weeks = 30, easyWeeks = 2;
    constexpr float winsAWeek[] = {18, 45};  // with three matches an evening, and with nine
    constexpr float poorWeek = 0.65f, goodWeek = 1.35f, moreEachWeek = 0.02f;
    for (const float usual : winsAWeek) {
        struct Weeks {
            int up = 0, down = 0, all = 0;
        };
        std::map<int, Weeks> byDivision;
        std::map<DivisionType, Weeks> byType;
        for (int player = 0; player < players; ++player) {
            GameServer server;
            // The visit is a temporary: it creates the account and is gone after this statement.
            // From here on the server is driven directly, without a client.
            const std::string id = LeagueVisit(server, "Ada", monday).user().id;
            // The seed depends on the player alone, so both numbers of wins meet the same luck.
            Random chance{std::uint64_t(player) + 1};
            // Moves the server to the given time and reports a single match that carries the coins
            // of all these wins. Returns the division the player is in afterwards.
            const auto play = [&](Instant when, int wins) {
                server.step(when);
                const auto failure = server.attempt("a week", [&] {
                    auto& call = server.callOf(server.player(id));
                    server.tell(call, MatchPlayed{.end = MatchPlayed::End::Won, .coins = wins * LeagueVisit::purse});
                });
                EXPECT_FALSE(failure) << failure.message();
                return server.player(id).get<User>().leagueUserData->currentLeague->divisionId;
            };
            int division = 1;
            for (int i = 0; i < weeks; ++i) {
                // Sunday evening, ten hours before the league ends. With i at 10, the usual 18
                // wins have grown to 21.6, and luck makes 14 to 29 of them.
                play(monday + i * week + 6 * day,
                     int(usual * (1 + float(i) * moreEachWeek) * chance.between(poorWeek, goodWeek)));
                // A match without coins, reported after the league has ended, shows which division
                // the past week has led to.
                const int next = play(monday + (i + 1) * week, 0);
                const auto& divisions = gameDataOf(server).leagueDivisions;
                // The same week goes into two sums, by division and by type. The first is just
                // printed, the second is held to limits.
                if (i >= easyWeeks)
                    for (Weeks* its :
                         {&byDivision[division],
                          &byType[std::ranges::find(divisions, division, &LeagueDivisionDefn::id)->divisionType]})
                        ++its->all, its->up += next > division, its->down += next < division;
                division = next;
            }
        }
        std::printf("%.0f wins a week; up, down, of so many weeks:", double(usual));
        for (auto& [division, its] : byDivision) std::printf("  %d: %d %d %d", division, its.up, its.down, its.all);
        std::printf("\n");
        for (auto& [type, its] : byType) {
            if (type == DivisionType::Crestal) continue;  // nothing is above it
            // Limits in whole weeks: of 50 spent in a type, 20 to 40 have to lead up.
            EXPECT_GE(its.up, its.all * 4 / 10) << enumText(type) << ", " << usual << " wins a week";
            EXPECT_LE(its.up, its.all * 8 / 10) << enumText(type) << ", " << usual << " wins a week";
        }
    }
}

TEST(League, OnlyTestersSetWhatTheyHaveEarned) {
    GameServer server;
    // Both players share one server and send the same request. What differs is the permission,
    // which has to be in place before the request goes out.
    for (const bool isTester : {false, true}) {
        LeagueVisit ada(server, isTester ? "Tester" : "Ada", monday);
        ada.asServer([&](ServerCall& call) {
            if (isTester) call.player.change<User>().permissions.insert(UserPermission::SUPERUSER);
        });
        const auto set = getService<DebugServiceApi>().setLeagueProgress(5000, 7);
        ada.run(1);
        // Resolved for both: a player without the permission gets no error, and just the table
        // tells that nothing was set.
        EXPECT_TRUE(set.isResolved()) << ada.report();
        const auto table = ada.table();
        const auto& row = table.entries[std::size_t(*table.indexOf(ada.user().id))];
        EXPECT_EQ(row.coins, isTester ? 5000 : 0);
        EXPECT_EQ(row.gamesPlayed, isTester ? 7 : 0);
    }
}
