#pragma once
#include "features/clubs/GuildRecords.h"
#include "net/commands/ClientCommand.h"

// What client and server say to each other about clubs. A refusal is an ordinary answer.
namespace Game {

struct GuildCommand : ClientCommand {
    struct Result {
        std::optional<ServiceException> exception;
        static void describe(Fields<Result>& f);
    };
    struct OfGuild {
        std::string guildId;
        static void describe(Fields<OfGuild>& f);
    };
    struct OfUser {
        std::string userId;
        static void describe(Fields<OfUser>& f);
    };
    struct OfSeason {
        std::string guildSeasonId;
        static void describe(Fields<OfSeason>& f);
    };
};
struct GuildQuery : GuildCommand {
    static constexpr Kind kind = Question;
};

struct CheckGuildNameCommand : GuildQuery {
    struct Params {
        std::string guildName;
        static void describe(Fields<Params>& f);
    };
};
struct CreateGuildCommand : GuildCommand {
    struct Params {
        GuildSettings guildSettings;
        static void describe(Fields<Params>& f);
    };
    struct Result : GuildCommand::Result {
        std::string guildId;
        static void describe(Fields<Result>& f);
    };
};
struct LeaveGuildCommand : GuildCommand {
    using Params = OfGuild;
    using Result = Empty;
};
struct GetOpenGuildsCommand : GuildQuery {
    struct Params {
        GuildSearchParams terms;
        static void describe(Fields<Params>& f);
    };
    struct Result {
        std::vector<GuildSummary> guilds;
        static void describe(Fields<Result>& f);
    };
};
struct GuildInfoResult : GuildCommand::Result {
    std::shared_ptr<GuildInfo> guildInfo;
    static void describe(Fields<GuildInfoResult>& f);
};
struct GetGuildInfoCommand : GuildQuery {
    using Params = OfGuild;
    using Result = GuildInfoResult;
};
struct GetGuildSummariesCommand : GuildQuery {
    struct Params {
        std::vector<std::string> guildIds;
        static void describe(Fields<Params>& f);
    };
    struct Result : GuildCommand::Result {
        Map<std::string, GuildSummary> guildSummaries;
        static void describe(Fields<Result>& f);
    };
};
struct GetGuildSeasonConfigCommand : GuildQuery {
    using Params = OfSeason;
    struct Result : GuildCommand::Result {
        std::shared_ptr<GuildSeasonConfig> guildSeasonConfig;
        static void describe(Fields<Result>& f);
    };
};
struct GetGuildSeasonIdCommand : GuildQuery {
    struct Result : GuildCommand::Result {
        std::string guildSeasonId;
        static void describe(Fields<Result>& f);
    };
};
struct GetGuildSeasonCohortInfoCommand : GuildQuery {
    struct Params {
        std::string guildSeasonCohortId;
        static void describe(Fields<Params>& f);
    };
    struct Result {
        Map<std::string, GuildSeasonCohort::GuildEntry> guilds;
        GuildSeasonDivision division{};
        void afterRead();
        static void describe(Fields<Result>& f);
    };
};
struct GetGuildSeasonCohortLeaderboardCommand : GuildQuery {
    struct Params {
        std::string guildSeasonCohortId;
        GuildSeasonStage stage{};
        static void describe(Fields<Params>& f);
    };
    struct Result {
        std::vector<GuildSeasonCohort::LeaderboardEntry> leaderboard;
        static void describe(Fields<Result>& f);
    };
};
struct GetGuildLeaderboardCommand : GuildQuery {
    struct Params {
        LeaderboardScope scope{};
        std::string guildSeasonId;
        std::optional<GuildSeasonDivision> division;
        std::string guildId;  // whose neighbours are wanted, too
        static void describe(Fields<Params>& f);
    };
    struct Result : GuildCommand::Result {
        std::vector<GuildLeaderboardEntry> topEntries, userLocalEntries;
        int totalEntries = 0;
        static void describe(Fields<Result>& f);
    };
};
struct GetGuildLeaderboardEntryCommand : GuildQuery {
    struct Params {
        LeaderboardScope scope{};
        std::string seasonId;
        std::vector<std::string> guildIds;
        static void describe(Fields<Params>& f);
    };
    struct Result {
        int totalEntries = 0;
        std::vector<GuildLeaderboardEntry> entries;
        static void describe(Fields<Result>& f);
    };
};
struct GetAverageGuildSeasonPointsCommand : GuildQuery {
    using Params = OfSeason;
    struct Result : GuildCommand::Result {
        std::vector<SeasonScoreSnapshot> averageScoreSnapshots;
        static void describe(Fields<Result>& f);
    };
};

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
struct ResolveGuildInvitationCommand : GuildCommand {
    struct Params {
        std::string guildId;
        bool accepted = false;
        static void describe(Fields<Params>& f);
    };
};
struct ResolveGuildApplicationCommand : GuildCommand {
    struct Params {
        std::string userId;
        bool accepted = false;
        static void describe(Fields<Params>& f);
    };
};
struct UpdateGuildMemberRoleCommand : GuildCommand {
    struct Params {
        std::string targetUserId;
        GuildRole newRole{};
        static void describe(Fields<Params>& f);
    };
};
struct KickGuildMemberCommand : GuildCommand {
    using Params = OfUser;
};
struct ModifyGuildSettingsCommand : GuildCommand {
    struct Params {
        std::string guildId;
        GuildSettings guildSettings;
        static void describe(Fields<Params>& f);
    };
};
struct SendGuildMessageCommand : GuildCommand {
    static constexpr Kind kind = Report;
    struct Params {
        std::string messageBody;
        static void describe(Fields<Params>& f);
    };
};
struct DismissGuildMessageCommand : GuildCommand {
    static constexpr Kind kind = Report;
    struct Params {
        std::string messageId;
        static void describe(Fields<Params>& f);
    };
};
struct AddGuildPointsDebugCommand : GuildCommand {  // for developers
    struct Params {
        std::string eventType;  // a GuildPointsCategory
        int points = 0;
        static void describe(Fields<Params>& f);
    };
};

struct GuildTopic {
    static constexpr std::string_view id = "guild";
};
struct GuildUpdatedMessage : ApplicationMessage {
    std::string guildId;
    static void describe(Fields<GuildUpdatedMessage>& f);
};

}
