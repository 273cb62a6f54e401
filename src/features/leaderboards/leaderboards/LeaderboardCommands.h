/*
 * Defines what client and server exchange about rankings, leagues and the school: commands with
 * their Params and Result, and a message without fields of its own. The commands that read are
 * marked as Question, while the one that skips a school item is not. Each describe() ties the
 * names of fields to members, so a new member is carried only once it is listed there.
 */
#pragma once
#include "features/leaderboards/LeaderboardServiceApi.h"
#include "features/leaderboards/LeagueServiceApi.h"
#include "net/commands/ClientCommand.h"

namespace Game {

// Shared by the three commands that return a list, so that the service can unpack them with one
// template. It passes on entries and drops totalEntries.
struct LeaderboardEntriesResult {
    std::vector<LeaderboardEntry> entries;
    int totalEntries = 0;
    static void describe(auto& f) {
        f("entries", &LeaderboardEntriesResult::entries), f("totalEntries", &LeaderboardEntriesResult::totalEntries);
    }
};

struct GetUserLeaderboardEntryCommand : ClientCommand {
    static constexpr Kind kind = Question;
    struct Result {
        UserLeaderboardRecord record;
        static void describe(auto& f) { f("record", &Result::record); }
    };
};
struct GetLeaderboardEntriesRangeCommand : ClientCommand {
    static constexpr Kind kind = Question;
    struct Params {
        // Ranks count from 1: the service asks for the top with minRank 1.
        int minRank = 0, maxRank = 0;
        static void describe(auto& f) { f("minRank", &Params::minRank), f("maxRank", &Params::maxRank); }
    };
    using Result = LeaderboardEntriesResult;
};
struct GetLocalLeaderboardEntriesCommand : ClientCommand {
    static constexpr Kind kind = Question;
    struct Params {
        // Numbers of entries, not ranks; the service sends no place of the player along with them.
        int numEntriesAbove = 0, numEntriesBelow = 0;
        static void describe(auto& f) {
            f("numEntriesAbove", &Params::numEntriesAbove), f("numEntriesBelow", &Params::numEntriesBelow);
        }
    };
    using Result = LeaderboardEntriesResult;
};
struct GetFriendsLeaderboardEntriesCommand : ClientCommand {
    static constexpr Kind kind = Question;
    struct Params {
        // A set, so an id given twice is sent once. The service fills it with the friends' ids and
        // does not add the player's own.
        std::set<std::string> uids;
        static void describe(auto& f) { f("uids", &Params::uids); }
    };
    using Result = LeaderboardEntriesResult;
};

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

struct SkipQSchoolItemCommand : ClientCommand {
    struct Params {
        std::optional<std::string> itemToSkip;  // none: all that is left
        static void describe(auto& f) { f("itemToSkip", &Params::itemToSkip); }
    };
};

}
