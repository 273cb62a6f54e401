/*
 * Defines the commands by which a client plays, leaves and asks about tournaments, and the message
 * that brings it the schedule. A command pairs Params, what the client sends, with Result, what it
 * gets back. Commands that only ask are marked as a Question. Each `describe` lists the fields
 * under their names, so a new field has to be added there as well, or code that goes by the
 * description won't see it.
 */
#pragma once
#include "core/Failures.h"
#include "features/leaderboards/LeaderboardEntry.h"
#include "features/matches/MatchInfo.h"
#include "features/tournaments/TournamentInfo.h"
#include "features/tournaments/TournamentLeaderboard.h"
#include "net/commands/ClientCommand.h"

// What client and server say to each other about tournaments. A result with an `exception` means that the server has
// refused what the player wanted, and has changed nothing.
namespace Game {

// Lends its Params to commands that need nothing but the tournament's id; they add a Result of
// their own.
struct TournamentCommand : ClientCommand {
    struct Params {
        std::string tournamentId;
        static void describe(auto& f) { f("tournamentId", &Params::tournamentId); }
    };
};

// Names the round fully, by tournament, division, stage and number of the replay, together with
// the terms of payment the player has agreed to.
struct PlayTournamentCommand : ClientCommand {
    struct Params {
        std::string tournamentId;
        DivisionType division{};
        int stageIndex = 0;
        int replayNumber = 0;         // 0 for the first round of a stage
        CurrencyType currencyType{};  // of the fee
        bool usingMasteryPin = false;
        // Optional, so that a client that says nothing differs from one that has seen a price of
        // 0.
        std::optional<float> expectedPrice;  // that the player has seen; older clients don't say
        static void describe(auto& f) {
            f("tournamentId", &Params::tournamentId), f("division", &Params::division);
            f("stageIndex", &Params::stageIndex), f("replayNumber", &Params::replayNumber);
            f("currencyType", &Params::currencyType), f("usingMasteryPin", &Params::usingMasteryPin);
            f("expectedPrice", &Params::expectedPrice);
        }
    };
    struct Result {
        std::string tournamentInstanceId;
        std::shared_ptr<MatchInfo> matchInfo;
        std::optional<ServiceException> exception;
        static void describe(auto& f) {
            f("tournamentInstanceId", &Result::tournamentInstanceId), f("matchInfo", &Result::matchInfo);
            f("exception", &Result::exception);
        }
    };
};

// Nothing comes back but a possible refusal: an empty `exception` means that the player is in
// again.
struct RejoinTournamentCommand : TournamentCommand {  // after a missed cut; what costs is PlayTournamentCommand
    struct Result {
        std::optional<ServiceException> exception;
        static void describe(auto& f) { f("exception", &Result::exception); }
    };
};

// Has a plain yes or no instead of an exception, and it is no until somebody sets it.
struct ForfeitTournamentMatchCommand : TournamentCommand {
    struct Result {
        bool success = false;
        static void describe(auto& f) { f("success", &Result::success); }
    };
};

struct GetTournamentInfoCommand : TournamentCommand {
    static constexpr Kind kind = Question;
    struct Result {
        std::shared_ptr<TournamentInfo> tournamentInfo;
        static void describe(auto& f) { f("tournamentInfo", &Result::tournamentInfo); }
    };
};

// Goes by the instance id, which stands for one division of a tournament, and so can't use the
// Params of TournamentCommand.
struct GetTournamentLeaderboardCommand : ClientCommand {
    static constexpr Kind kind = Question;
    struct Params {
        std::string tournamentInstanceId;
        std::optional<int> stageIndex;  // none for all stages together
        static void describe(auto& f) {
            f("tournamentInstanceId", &Params::tournamentInstanceId), f("stageIndex", &Params::stageIndex);
        }
    };
    struct Result {
        std::shared_ptr<TournamentLeaderboard> leaderboard;
        static void describe(auto& f) { f("leaderboard", &Result::leaderboard); }
    };
};

// Asks about several instances at once, so one call is enough for a player with entries in more
// than one tournament.
struct GetLatestTournamentEntriesCommand : ClientCommand {
    static constexpr Kind kind = Question;
    struct Params {
        std::vector<std::string> tournamentInstanceIds;
        static void describe(auto& f) { f("tournamentInstanceIds", &Params::tournamentInstanceIds); }
    };
    struct Result {
        std::optional<ServiceException> exception;
        Map<std::string, TournamentLeaderboard::Entry> tournamentEntries;  // the player's own rows
        static void describe(auto& f) {
            f("exception", &Result::exception), f("tournamentEntries", &Result::tournamentEntries);
        }
    };
};

// Returns the whole configuration, since the rewards hang on its divisions and their tiers.
struct GetTournamentRewardsCommand : TournamentCommand {
    static constexpr Kind kind = Question;
    struct Result {
        std::shared_ptr<TournamentConfigItem> tournamentConfig;
        static void describe(auto& f) { f("tournamentConfig", &Result::tournamentConfig); }
    };
};

// Names no tournament, only a span, as this leaderboard goes across tournaments.
struct GetGlobalTournamentLeaderboardCommand : ClientCommand {
    static constexpr Kind kind = Question;
    struct Params {
        LeaderboardSpan leaderboardSpan{};
        static void describe(auto& f) { f("leaderboardSpan", &Params::leaderboardSpan); }
    };
    struct Result {
        std::vector<TournamentLeaderboardEntry> topPlayers, userLocalPlayers;  // the best, and those around the player
        static void describe(auto& f) {
            f("topPlayers", &Result::topPlayers), f("userLocalPlayers", &Result::userLocalPlayers);
        }
    };
};

struct TournamentTopic {
    static constexpr std::string_view id = "tournament";
};
// Unlike the commands, it answers no question and has no Params. `inherit` adds the fields of the
// base; without it the description would hold the schedule alone.
struct TournamentScheduleUpdatedMessage : ApplicationMessage {
    std::vector<std::shared_ptr<TournamentInfo>> scheduledTournaments;  // all of them, as this player sees them
    static void describe(Fields<TournamentScheduleUpdatedMessage>& f) {
        f.inherit<ApplicationMessage>();
        f("scheduledTournaments", &TournamentScheduleUpdatedMessage::scheduledTournaments);
    }
};

}
