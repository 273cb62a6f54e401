/*
 * Binds the field names of the club commands, their answers and the update message to the members
 * that hold the values. A describe function hands f one name and one member pointer per field, and
 * answers that build on a base take over its fields through inherit. One answer also needs a step
 * after reading, in which the map keys are copied into the entries.
 */
#include "features/clubs/service/GuildCommands.h"

namespace Game {

// The string is the name that f is given, and it stays the same if the C++ member is renamed.
// Changing the string changes what client and server have to agree on.
void GuildCommand::Result::describe(Fields<Result>& f) { f("exception", &Result::exception); }
void GuildCommand::OfGuild::describe(Fields<OfGuild>& f) { f("guildId", &OfGuild::guildId); }
void GuildCommand::OfUser::describe(Fields<OfUser>& f) { f("userId", &OfUser::userId); }
void GuildCommand::OfSeason::describe(Fields<OfSeason>& f) { f("guildSeasonId", &OfSeason::guildSeasonId); }
void CheckGuildNameCommand::Params::describe(Fields<Params>& f) { f("guildName", &Params::guildName); }
void CreateGuildCommand::Params::describe(Fields<Params>& f) { f("guildSettings", &Params::guildSettings); }
// The inherited part brings in the exception, so the same answer can hold either the new club's id
// or a refusal. Without inherit a refusal would look like an empty guildId.
void CreateGuildCommand::Result::describe(Fields<Result>& f) {
    f.inherit<GuildCommand::Result>();
    f("guildId", &Result::guildId);
}
void GetOpenGuildsCommand::Params::describe(Fields<Params>& f) { f("terms", &Params::terms); }
// There is no exception among these fields, so a refusal cannot be told from this answer itself.
void GetOpenGuildsCommand::Result::describe(Fields<Result>& f) { f("guilds", &Result::guilds); }
// Serves two commands, the one that fetches a club and the one that joins it, so a field added
// here appears in both answers.
void GuildInfoResult::describe(Fields<GuildInfoResult>& f) {
    f.inherit<GuildCommand::Result>();
    f("guildInfo", &GuildInfoResult::guildInfo);
}
void GetGuildSummariesCommand::Params::describe(Fields<Params>& f) { f("guildIds", &Params::guildIds); }
void GetGuildSummariesCommand::Result::describe(Fields<Result>& f) {
    f.inherit<GuildCommand::Result>();
    f("guildSummaries", &Result::guildSummaries);
}
void GetGuildSeasonConfigCommand::Result::describe(Fields<Result>& f) {
    f.inherit<GuildCommand::Result>();
    f("guildSeasonConfig", &Result::guildSeasonConfig);
}
void GetGuildSeasonIdCommand::Result::describe(Fields<Result>& f) {
    f.inherit<GuildCommand::Result>();
    f("guildSeasonId", &Result::guildSeasonId);
}
void GetGuildSeasonCohortInfoCommand::Params::describe(Fields<Params>& f) {
    f("guildSeasonCohortId", &Params::guildSeasonCohortId);
}
void GetGuildSeasonCohortInfoCommand::Result::describe(Fields<Result>& f) {
    f("guilds", &Result::guilds), f("division", &Result::division);
}
void GetGuildSeasonCohortLeaderboardCommand::Params::describe(Fields<Params>& f) {
    f("guildSeasonCohortId", &Params::guildSeasonCohortId), f("stage", &Params::stage);
}
void GetGuildSeasonCohortLeaderboardCommand::Result::describe(Fields<Result>& f) {
    f("leaderboard", &Result::leaderboard);
}
// The division is optional in Params: it is filled for the board of one division and left empty
// for a board across divisions.
void GetGuildLeaderboardCommand::Params::describe(Fields<Params>& f) {
    f("scope", &Params::scope), f("guildSeasonId", &Params::guildSeasonId), f("division", &Params::division);
    f("guildId", &Params::guildId);
}
void GetGuildLeaderboardCommand::Result::describe(Fields<Result>& f) {
    f.inherit<GuildCommand::Result>();
    f("topEntries", &Result::topEntries), f("userLocalEntries", &Result::userLocalEntries);
    f("totalEntries", &Result::totalEntries);
}
void GetGuildLeaderboardEntryCommand::Params::describe(Fields<Params>& f) {
    f("scope", &Params::scope), f("seasonId", &Params::seasonId), f("guildIds", &Params::guildIds);
}
void GetGuildLeaderboardEntryCommand::Result::describe(Fields<Result>& f) {
    f("totalEntries", &Result::totalEntries), f("entries", &Result::entries);
}
void GetAverageGuildSeasonPointsCommand::Result::describe(Fields<Result>& f) {
    f.inherit<GuildCommand::Result>();
    f("averageScoreSnapshots", &Result::averageScoreSnapshots);
}
void ResolveGuildInvitationCommand::Params::describe(Fields<Params>& f) {
    f("guildId", &Params::guildId), f("accepted", &Params::accepted);
}
void ResolveGuildApplicationCommand::Params::describe(Fields<Params>& f) {
    f("userId", &Params::userId), f("accepted", &Params::accepted);
}
void UpdateGuildMemberRoleCommand::Params::describe(Fields<Params>& f) {
    f("targetUserId", &Params::targetUserId), f("newRole", &Params::newRole);
}
void ModifyGuildSettingsCommand::Params::describe(Fields<Params>& f) {
    f("guildId", &Params::guildId), f("guildSettings", &Params::guildSettings);
}
void SendGuildMessageCommand::Params::describe(Fields<Params>& f) { f("messageBody", &Params::messageBody); }
void DismissGuildMessageCommand::Params::describe(Fields<Params>& f) { f("messageId", &Params::messageId); }
void AddGuildPointsDebugCommand::Params::describe(Fields<Params>& f) {
    f("eventType", &Params::eventType), f("points", &Params::points);
}
// Besides what ApplicationMessage describes, only the id is named. The receiver learns which club
// has changed, but not what.
void GuildUpdatedMessage::describe(Fields<GuildUpdatedMessage>& f) {
    f.inherit<ApplicationMessage>();
    f("guildId", &GuildUpdatedMessage::guildId);
}

// An entry stored under "a" gets the guildId "a", so code that is handed the entry without its map
// still knows the club. An empty map is left as it is.
void GetGuildSeasonCohortInfoCommand::Result::afterRead() {
    for (auto& [id, guild] : guilds) guild.guildId = id;
}

}
