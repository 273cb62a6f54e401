#include "../../RandomUser.h"
#include "features/leaderboards/CrestalCupPage.h"
#include "features/progression/Deeds.h"
#include "models/FeatureRecords.h"
#include "server/GameServer.h"

// Somebody touches whatever there is at school and on the leaderboards, with a poor link, while matches open one thing
// after the other.
using namespace Game;

TEST(RandomUse, AtSchoolAndInTheLeagues) {
    eachRandomUser([](RandomUser& somebody) {
        Random& random = somebody.random;
        GameServer server;
        // Every other one has the school behind him, and plays in the cup.
        const bool isInCup = somebody.seed % 2 == 1;
        Phone phone({.server = &server, .player = isInCup ? Phone::Player::KnowsTheGame : Phone::Player::HasLearned});
        const auto onServer = [&](const std::function<void(ServerCall&)>& change) {
            server.attempt("a test's call",
                           [&] { change(server.callOf(server.player(phone.onServer().get<User>().id))); });
        };
        if (isInCup)
            onServer([](ServerCall& call) { call.player.change<User>().leagueUserData->maxDivisionIdReached = 3; });
        for (int step = 0; step < 50; ++step) {
            for (const char* way : {"qSchoolCard", "LeaderboardsButton", "CrestalCupToaster"})
                if (random.between(0, 2) == 0 && phone.canTap(way)) phone.tap(way);
            if (random.between(0, 4) == 0)
                onServer([](ServerCall& call) {
                    call.server.tell(call, MatchPlayed{.end = MatchPlayed::End::Won, .coins = 200});
                    std::optional<CrestalCupStats> stats;
                    call.server.tell(call,
                                     CupTournamentEnded{call.server.now(), {.displayName = "Nine", .rank = 5}, stats});
                });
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
