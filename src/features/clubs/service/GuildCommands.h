/*
 * Declares the commands as pairs of plain structs, Params for the question and Result for the
 * answer, with describe naming their fields. Command types build on GuildCommand or GuildQuery and
 * inherit the shared Result unless they name their own. GuildService fills Params with braces, so
 * the order in which members are declared is part of the contract: swapping two of the same type
 * would compile and send the values under the wrong names. At the end stand the topic and the
 * message by which the server reports a changed club.
 */
#pragma once
#include "features/clubs/GuildRecords.h"
#include "net/commands/ClientCommand.h"

// What client and server say to each other about clubs. A refusal is an ordinary answer.
namespace Game {

// Holds the parts that several commands share. A command that names no Result of its own finds
// this one by inheritance, and its answer then says only whether the server refused.
struct GuildCommand : ClientCommand {
    struct Result {
        // Empty when the server agreed. GuildService::ask looks for a member of this name and
        // throws it as a ServiceApiException, so renaming it would silently switch that check off.
        std::optional<ServiceException> exception;
        static void describe(auto& f) { f("exception", &Result::exception); }
    };
    // Has a single string member, which lets the cache loader in GuildService build the parameters
    // from nothing but a key. A second member would be left at its default there.
    struct OfGuild {
        std::string guildId;
        static void describe(auto& f) { f("guildId", &OfGuild::guildId); }
    };
    struct OfUser {
        std::string userId;
        static void describe(auto& f) { f("userId", &OfUser::userId); }
    };
    struct OfSeason {
        std::string guildSeasonId;
        static void describe(auto& f) { f("guildSeasonId", &OfSeason::guildSeasonId); }
    };
};
// Gives the commands derived from it the kind Question, so that they need not repeat it.
struct GuildQuery : GuildCommand {
    static constexpr Kind kind = Question;
};

// Its answer is the bare shared Result: no exception means that the name has passed.
struct CheckGuildNameCommand : GuildQuery {
    struct Params {
        std::string guildName;
        static void describe(auto& f) { f("guildName", &Params::guildName); }
    };
};
struct CreateGuildCommand : GuildCommand {
    struct Params {
        GuildSettings guildSettings;
        static void describe(auto& f) { f("guildSettings", &Params::guildSettings); }
    };
    struct Result : GuildCommand::Result {
        std::string guildId;
        // The base is described first, so the exception is among the fields next to the id.
        static void describe(auto& f) { GuildCommand::Result::describe(f), f("guildId", &Result::guildId); }
    };
};
struct LeaveGuildCommand : GuildCommand {
    using Params = OfGuild;
    using Result = Empty;
};
struct GetOpenGuildsCommand : GuildQuery {
    struct Params {
        GuildSearchParams terms;
        static void describe(auto& f) { f("terms", &Params::terms); }
    };
    // Does not derive from the shared Result. The check for a refusal in GuildService::ask is
    // therefore left out at compile time for this command.
    struct Result {
        std::vector<GuildSummary> guilds;
        static void describe(auto& f) { f("guilds", &Result::guilds); }
    };
};
struct GuildInfoResult : GuildCommand::Result {
    // May be null even without an exception; GuildService::getGuildInfo turns that case into a
    // failure of its own.
    std::shared_ptr<GuildInfo> guildInfo;
    static void describe(auto& f) { GuildCommand::Result::describe(f), f("guildInfo", &GuildInfoResult::guildInfo); }
};
struct GetGuildInfoCommand : GuildQuery {
    using Params = OfGuild;
    using Result = GuildInfoResult;
};
struct GetGuildSummariesCommand : GuildQuery {
    struct Params {
        std::vector<std::string> guildIds;
        static void describe(auto& f) { f("guildIds", &Params::guildIds); }
    };
    struct Result : GuildCommand::Result {
        // Keyed by club id, so that answers to a batch can be matched to those who asked, whatever
        // their order.
        Map<std::string, GuildSummary> guildSummaries;
        static void describe(auto& f) {
            GuildCommand::Result::describe(f), f("guildSummaries", &Result::guildSummaries);
        }
    };
};
struct GetGuildSeasonConfigCommand : GuildQuery {
    using Params = OfSeason;
    struct Result : GuildCommand::Result {
        // GuildService checks this for null after loading, as it does with a club.
        std::shared_ptr<GuildSeasonConfig> guildSeasonConfig;
        static void describe(auto& f) {
            GuildCommand::Result::describe(f), f("guildSeasonConfig", &Result::guildSeasonConfig);
        }
    };
};
// Needs no parameters, so it names none and is asked with empty braces.
struct GetGuildSeasonIdCommand : GuildQuery {
    struct Result : GuildCommand::Result {
        std::string guildSeasonId;
        static void describe(auto& f) { GuildCommand::Result::describe(f), f("guildSeasonId", &Result::guildSeasonId); }
    };
};
struct GetGuildSeasonCohortInfoCommand : GuildQuery {
    struct Params {
        std::string guildSeasonCohortId;
        static void describe(auto& f) { f("guildSeasonCohortId", &Params::guildSeasonCohortId); }
    };
    struct Result {
        Map<std::string, GuildSeasonCohort::GuildEntry> guilds;
        GuildSeasonDivision division{};
        // Fills the id of an entry from its map key, so that the entry can be used away from the
        // map.
        void afterRead() {
            for (auto& [id, guild] : guilds) guild.guildId = id;
        }
        static void describe(auto& f) { f("guilds", &Result::guilds), f("division", &Result::division); }
    };
};
struct GetGuildSeasonCohortLeaderboardCommand : GuildQuery {
    struct Params {
        std::string guildSeasonCohortId;
        GuildSeasonStage stage{};
        static void describe(auto& f) {
            f("guildSeasonCohortId", &Params::guildSeasonCohortId), f("stage", &Params::stage);
        }
    };
    struct Result {
        std::vector<GuildSeasonCohort::LeaderboardEntry> leaderboard;
        static void describe(auto& f) { f("leaderboard", &Result::leaderboard); }
    };
};
struct GetGuildLeaderboardCommand : GuildQuery {
    struct Params {
        LeaderboardScope scope{};
        std::string guildSeasonId;
        // Left empty for a board that is not limited to one division.
        std::optional<GuildSeasonDivision> division;
        std::string guildId;  // whose neighbours are wanted, too
        static void describe(auto& f) {
            f("scope", &Params::scope), f("guildSeasonId", &Params::guildSeasonId), f("division", &Params::division);
            f("guildId", &Params::guildId);
        }
    };
    struct Result : GuildCommand::Result {
        // Two separate lists: the head of the board, and the stretch around the club named in
        // guildId.
        std::vector<GuildLeaderboardEntry> topEntries, userLocalEntries;
        int totalEntries = 0;
        static void describe(auto& f) {
            GuildCommand::Result::describe(f);
            f("topEntries", &Result::topEntries), f("userLocalEntries", &Result::userLocalEntries);
            f("totalEntries", &Result::totalEntries);
        }
    };
};
// Asks for the places of particular clubs, several in one request, where the leaderboard command
// above asks for a stretch of the board.
struct GetGuildLeaderboardEntryCommand : GuildQuery {
    struct Params {
        LeaderboardScope scope{};
        std::string seasonId;
        std::vector<std::string> guildIds;
        static void describe(auto& f) {
            f("scope", &Params::scope), f("seasonId", &Params::seasonId), f("guildIds", &Params::guildIds);
        }
    };
    struct Result {
        int totalEntries = 0;
        std::vector<GuildLeaderboardEntry> entries;
        static void describe(auto& f) { f("totalEntries", &Result::totalEntries), f("entries", &Result::entries); }
    };
};
struct GetAverageGuildSeasonPointsCommand : GuildQuery {
    using Params = OfSeason;
    struct Result : GuildCommand::Result {
        std::vector<SeasonScoreSnapshot> averageScoreSnapshots;
        static void describe(auto& f) {
            GuildCommand::Result::describe(f), f("averageScoreSnapshots", &Result::averageScoreSnapshots);
        }
    };
};

// Answers with the whole club, which lets GuildService::joinGuild put it into its cache without a
// second request.
struct JoinGuildCommand : GuildCommand {
    using Params = OfGuild;
    using Result = GuildInfoResult;
};
struct SubmitGuildApplicationCommand : GuildCommand {
    using Params = OfGuild;
};
struct InviteToGuildCommand : GuildCommand {
    static constexpr Kind kind = Report;
    using Params = OfUser;
};
// The player's own answer to a club, so it names the club. The next command goes the other way: a
// club answers an applicant and names the user.
struct ResolveGuildInvitationCommand : GuildCommand {
    struct Params {
        std::string guildId;
        // False by default, so parameters that are not filled in decline.
        bool accepted = false;
        static void describe(auto& f) { f("guildId", &Params::guildId), f("accepted", &Params::accepted); }
    };
};
struct ResolveGuildApplicationCommand : GuildCommand {
    struct Params {
        std::string userId;
        bool accepted = false;
        static void describe(auto& f) { f("userId", &Params::userId), f("accepted", &Params::accepted); }
    };
};
struct UpdateGuildMemberRoleCommand : GuildCommand {
    struct Params {
        std::string targetUserId;
        GuildRole newRole{};
        static void describe(auto& f) { f("targetUserId", &Params::targetUserId), f("newRole", &Params::newRole); }
    };
};
struct KickGuildMemberCommand : GuildCommand {
    using Params = OfUser;
};
struct ModifyGuildSettingsCommand : GuildCommand {
    static constexpr bool goesAtOnce = true;  // the latest choice counts
    struct Params {
        std::string guildId;
        GuildSettings guildSettings;
        static void describe(auto& f) { f("guildId", &Params::guildId), f("guildSettings", &Params::guildSettings); }
    };
};
struct SendGuildMessageCommand : GuildCommand {
    static constexpr Kind kind = Report;
    struct Params {
        std::string messageBody;
        static void describe(auto& f) { f("messageBody", &Params::messageBody); }
    };
};
struct DismissGuildMessageCommand : GuildCommand {
    static constexpr Kind kind = Report;
    struct Params {
        std::string messageId;
        static void describe(auto& f) { f("messageId", &Params::messageId); }
    };
};
// Its refusals come back in the shared Result, which the testers' button checks itself.
struct AddGuildPointsDebugCommand : GuildCommand {  // for developers
    struct Params {
        // Sent as text; the testers' button fills it with enumText of the category.
        std::string eventType;  // a GuildPointsCategory
        int points = 0;
        static void describe(auto& f) { f("eventType", &Params::eventType), f("points", &Params::points); }
    };
};

struct GuildTopic {
    static constexpr std::string_view id = "guild";
};
// Carries no club data. GuildService drops its kept copies on receiving it, and the next request
// loads them anew.
struct GuildUpdatedMessage : ApplicationMessage {
    std::string guildId;
    static void describe(auto& f) {
        // The word template is needed because the type of f is a template parameter here; without
        // it the angle bracket would be read as a comparison.
        f.template inherit<ApplicationMessage>(), f("guildId", &GuildUpdatedMessage::guildId);
    }
};

}
