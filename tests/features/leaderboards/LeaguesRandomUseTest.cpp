/*
 * Puts the client under seeded random strain and then checks that its copy of the player agrees
 * with the server's. The first test taps through the school and the leaderboards while the server
 * is told of won matches and ended tournaments, and now and then the link is set to break. The
 * second asks the services straight from code, keeps the promises, and varies delay, cuts and
 * outages between the questions. Both compare after the random steps are over; the second first
 * clears the link's troubles and waits for its answers.
 */
#include "../../RandomUser.h"
#include "../../Switches.h"
#include "LeagueVisit.h"
#include "features/leaderboards/CrestalCupUserData.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/leaderboards/QSchoolUserData.h"
#include "features/leaderboards/server/CrestalCupPage.h"
#include "features/progression/Deeds.h"
#include "server/GameServer.h"

// Somebody touches whatever there is at school and on the leaderboards, with a poor link, while matches open one thing
// after the other.
using namespace Game;

TEST(RandomUse, AtSchoolAndInTheLeagues) {
    eachRandomUser([](RandomUser& somebody) {
        Random& random = somebody.random;
        // The phone is given a pointer to this server, so the server is declared first and
        // destroyed last.
        GameServer server;
        // Every other player has the school behind them, and plays in the cup.
        const bool isInCup = somebody.seed % 2 == 1;
        Phone phone({.server = &server, .player = isInCup ? Phone::Player::KnowsTheGame : Phone::Player::HasLearned});
        if (isInCup)
            phone.asServer(
                [](ServerCall& call) { call.player.change<User>().leagueUserData->maxDivisionIdReached = 3; });
        for (int step = 0; step < 50; ++step) {
            // For whole numbers between leaves out its upper bound, so each way has one chance in
            // two. canTap is asked again for each, as the tap before may have changed the view.
            for (const char* way : {"qSchoolCard", "LeaderboardsButton", "CrestalCupToaster"})
                if (random.between(0, 2) == 0 && phone.canTap(way)) phone.tap(way);
            if (random.between(0, 4) == 0)
                phone.asServer([](ServerCall& call) {
                    call.server.tell(call, MatchPlayed{.end = MatchPlayed::End::Won, .coins = 200});
                    std::optional<CrestalCupStats> stats;
                    call.server.tell(call,
                                     CupTournamentEnded{call.server.now(), {.displayName = "Nine", .rank = 5}, stats});
                });
            // In about one step of eight the link is set to break after 1 to 3 more messages, so a
            // break can fall between a question and its answer.
            if (random.between(0, 8) == 0) phone.link->weather().messagesUntilCut = random.between(1, 4);
            somebody.touchSomething(phone);
        }
        somebody.goHome(phone);
        const User& known = phone.onServer().get<User>();
        EXPECT_EQ(phone.user()->globalProgress->virtualCoins, known.globalProgress->virtualCoins);
        EXPECT_EQ(phone.user()->rewards->rewardsToClaim.size(), known.rewards->rewardsToClaim.size());
        somebody.expectNoErrors();
    });
}

// What the services ask, while the link is slow, hangs, breaks or is gone for a while: each question is answered, and
// the client's documents are those of the server.
TEST(SessionRuns, AtSchoolAndInTheLeagues) {
    // These defaults give seeds 0 to 7. A first of 5 with a count of 1 would repeat run 5 alone.
    int first = 0, count = 8;
    switches::sessionRuns.read(first, count);
    for (int seed = first; seed < first + count; ++seed) {
        SCOPED_TRACE("run " + std::to_string(seed));
        Random random{std::uint64_t(seed)};
        GameServer server;
        LeagueVisit ada(server, "Ada", *readInstant("2026-05-12T18:00:00Z"));  // a cup runs
        ada.asServer([](ServerCall& call) {
            auto& leagues = call.player.change<User>().leagueUserData;
            leagues->maxDivisionIdReached = 3;
            call.sideband().leagueUserData = leagues;
        });
        // The current league and the active cup entry are dereferenced next, so both must have
        // reached the client within this time.
        ada.run(61);
        const std::string id = ada.user().id, league = ada.leagues().currentLeague->leagueId,
                          cup = ada.user().crestalCupUserData->activeEntry->crestalCupInstanceId;
        std::vector<Promise<>> asked;
        // Drops the answer's value, so that questions with different answers fit into one list of
        // Promise<>.
        const auto ask = [&](const auto& question) { asked.push_back(question.then([](const auto&) {})); };
        auto& weather = ada.link->weather();
        auto& cups = getService<CrestalCupServiceApi>();
        for (int step = 0; step < 40; ++step) {
            switch (random.between(0, 8)) {
                case 0: ask(getService<LeagueServiceApi>().getLeagueLeaderboard(league)); break;
                case 1: ask(getService<LeaderboardServiceApi>().getLocalLeaderboardEntries()); break;
                case 2: ask(getService<LeaderboardServiceApi>().getUserLeaderboardEntry()); break;
                case 3: ask(cups.getCrestalCupLeaderboard(cup, id)); break;
                case 4: ask(cups.getCrestalCupTournamentTrophies(id, cup)); break;
                case 5: ask(cups.getCrestalCupBattleTrophies(id, cup)); break;
                case 6: ada.play(1); break;
                // The draw is 0 to 7, so this is the 7. The same step may be drawn again later,
                // and skipping it must still be answered.
                default: {
                    const auto steps = getService<QSchoolServiceApi>().getUserQSchoolItems();
                    const auto& any = steps[std::size_t(random.between(0, int(steps.size())))];
                    asked.push_back(getService<QSchoolServiceApi>().skipQSchoolItem(any.id));
                }
            }
            weather.delay = seconds(random.between(0.0f, 0.5f));
            if (random.between(0, 3) == 0) weather.messagesUntilCut = random.between(1, 12);
            // A draw of 1 picks hanging and 0 picks down. The flag is raised in about one step of
            // four, and lowered before the next question.
            bool LocalLink::Weather::*const trouble =
                random.between(0, 2) ? &LocalLink::Weather::isHanging : &LocalLink::Weather::isDown;
            if (random.between(0, 4) == 0) {
                weather.*trouble = true;
                ada.run(random.between(0.5f, 4.0f));
                weather.*trouble = false;
            }
            ada.run(random.between(0.0f, 1.5f));
        }
        // Removes the delay and any cut still counting down, which could otherwise strike while
        // the last answers are awaited.
        weather = {};
        EXPECT_TRUE(ada.runUntil([&] { return std::ranges::none_of(asked, &Promise<>::isPending); })) << ada.report();
        for (auto& each : asked) EXPECT_TRUE(each.isResolved());
        ada.run(2);
        const User& known = ada.player().get<User>();
        // Comparing the JSON text covers the whole written document, and a failure prints both
        // sides.
        EXPECT_EQ(writeJson(*ada.user().qSchool), writeJson(*known.qSchool));
        EXPECT_EQ(writeJson(*ada.user().leagueUserData), writeJson(*known.leagueUserData));
        EXPECT_EQ(writeJson(*ada.user().crestalCupUserData), writeJson(*known.crestalCupUserData));
        EXPECT_EQ(ada.failure(), "");
    }
}
