/*
 * Runs a client against a server that the caller owns and that has to outlive it. The constructor
 * takes it through the whole login at a chosen time. After that, matches are told to the server
 * directly, while leagues, tables and rewards are read through the client's services, so a test
 * sees what has really reached the player.
 */
#pragma once
#include "../../server/InCall.h"
#include "PassTime.h"
#include "account/UserServiceApi.h"
#include "features/leaderboards/LeaderboardServiceApi.h"
#include "features/leaderboards/LeagueServiceApi.h"
#include "features/progression/Deeds.h"
#include "features/store/RewardServiceApi.h"
#include "models/GameDataServiceApi.h"
#include "models/User.h"

namespace Game {

// A player who looks in for a while, with the services alone. Their account lives on the server.
struct LeagueVisit : LocalGame {
    // The clock is set before signing in, so the login already happens at the given time. A second
    // passes before it is finalized, for the answers to arrive.
    LeagueVisit(GameServer& server, const std::string& who, Instant when) : LocalGame({.server = &server}) {
        passTimeUntil(*clock, when);
        signInAs(who);
        getService<GameDataServiceApi>().getGlobalGameData(false);
        getService<UserServiceApi>().loginUser({});
        run(1);
        getService<UserServiceApi>().finalizeLogin();
        run(0.1);
    }
    User& user() { return *getService<UserServiceApi>().getUser(); }
    const LeagueUserData& leagues() { return *user().leagueUserData; }

    // Reports matches as the page of matches does.
    void play(int won, int lost = 0, bool isPlayedToTheEnd = true) {
        asServer([&](ServerCall& call) {
            for (int i = 0; i < won + lost; ++i)
                call.server.tell(call, MatchPlayed{.end = i < won ? MatchPlayed::End::Won : MatchPlayed::End::Lost,
                                                   .isPlayedToTheEnd = isPlayedToTheEnd,
                                                   .coins = i < won ? purse : 0});
        });
    }
    // A request that fails marks the test as failed and gives an empty table.
    LeagueLeaderboard table(const std::string& leagueId) {
        const auto asked = getService<LeagueServiceApi>().getLeagueLeaderboard(leagueId);
        runUntil([&] { return !asked.isPending(); });
        EXPECT_TRUE(asked.isResolved()) << report();
        return asked.isResolved() ? asked.value() : LeagueLeaderboard();
    }
    LeagueLeaderboard table() { return table(leagues().currentLeague->leagueId); }
    std::vector<std::shared_ptr<LeagueRewardGrant>> results() {
        std::vector<std::shared_ptr<LeagueRewardGrant>> found;
        // Grants of other kinds may wait in the same list; the cast keeps those of leagues.
        for (auto& grant : user().rewards->rewardsToClaim)
            if (auto league = std::dynamic_pointer_cast<LeagueRewardGrant>(grant)) found.push_back(league);
        return found;
    }

    static constexpr int purse = 200;  // of the first tour
};

}
