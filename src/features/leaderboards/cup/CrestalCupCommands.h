/*
 * Pairs each question the client can ask about a cup with the parameters it sends and the result
 * it gets back. One template fixes the kind and names the two types, so a new question needs a
 * single line. The questions about a player share one parameter struct, while the one about
 * rewards asks by cup and bracket.
 */
#pragma once
#include "features/leaderboards/CrestalCupServiceApi.h"
#include "features/leaderboards/SetStandings.h"
#include "net/commands/ClientCommand.h"
#include "net/proxy/Topic.h"

namespace Game {

template <class ParamsType, class ResultType>
struct CrestalCupCommand : ClientCommand {
    static constexpr Kind kind = Question;
    using Params = ParamsType;
    using Result = ResultType;
};

// The strings in describe name the fields separately from the members, so a renamed member leaves
// its string as it was.
struct CrestalCupPlayerParams {
    std::string crestalCupInstanceId, userId;
    static void describe(auto& f) {
        f("crestalCupInstanceId", &CrestalCupPlayerParams::crestalCupInstanceId);
        f("userId", &CrestalCupPlayerParams::userId);
    }
};

struct CrestalCupLeaderboardResult {
    using Ids = std::vector<std::string>;
    // Entries stand apart from the six lists, which hold only strings. In the table that
    // leaderboard() returns, the lists of the same names hold the entries themselves.
    std::vector<CrestalCupLeaderboard::Entry> entries;
    Ids topCrestalCupPlayers, userLocalCrestalCupPlayers, topTournamentPlayers, userLocalTournamentPlayers,
        topBattlePlayers, userLocalBattlePlayers;
    CrestalCupLeaderboard leaderboard() const;
    static void describe(Fields<CrestalCupLeaderboardResult>& f);
};
struct GetCrestalCupLeaderboardCommand : CrestalCupCommand<CrestalCupPlayerParams, CrestalCupLeaderboardResult> {};
struct GetCrestalCupTournamentTrophiesCommand
    : CrestalCupCommand<CrestalCupPlayerParams, CrestalCupTournamentTrophies> {};
struct GetCrestalCupBattleTrophiesCommand : CrestalCupCommand<CrestalCupPlayerParams, CrestalCupBattleTrophies> {};

struct CrestalCupRewardsParams {
    std::string crestalCupId;
    // The braces make a bracket that nobody has set zero instead of indeterminate.
    CrestalCupBracket bracket{};
    static void describe(auto& f) {
        f("crestalCupId", &CrestalCupRewardsParams::crestalCupId), f("bracket", &CrestalCupRewardsParams::bracket);
    }
};
struct GetCrestalCupRewardsCommand : CrestalCupCommand<CrestalCupRewardsParams, CrestalCupRewards> {};

struct CrestalCupTopic {  // nothing comes on it: what changes of a cup is part of the player's document
    static constexpr std::string_view id = "crestalCup";
};

}
