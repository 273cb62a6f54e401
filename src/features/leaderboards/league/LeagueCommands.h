/*
 * Defines the question that fetches one league's table by its id, with the table as its result,
 * and the topic and message for a league whose processing is complete. The message adds no fields
 * to its base.
 */
#pragma once
#include "features/leaderboards/LeagueServiceApi.h"
#include "net/commands/ClientCommand.h"

namespace Game {

struct GetLeagueLeaderboardCommand : ClientCommand {
    static constexpr Kind kind = Question;
    struct Params {
        std::string leagueId;
        static void describe(auto& f) { f("leagueId", &Params::leagueId); }
    };
    struct Result {
        LeagueLeaderboard leaderboard;
        static void describe(auto& f) { f("leaderboard", &Result::leaderboard); }
    };
};

struct LeagueTopic {
    static constexpr std::string_view id = "league";
};
struct LeagueProcessingCompletedMessage : ApplicationMessage {
    static void describe(Fields<LeagueProcessingCompletedMessage>& f) { f.inherit<ApplicationMessage>(); }
};

}
