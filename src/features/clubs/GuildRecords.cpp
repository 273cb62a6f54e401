/*
 * Lists the stored or transmitted fields of club summaries, settings, searches, leaderboards,
 * cohorts and snapshots. Most fields are bound straight to a member under a fixed name. Where the
 * written form differs from the one in memory, as with the logo and the snapshot's division, a
 * property goes through a pair of conversion methods instead.
 */
#include "features/clubs/GuildRecords.h"

#include "core/tasks/ZipUtils.h"
#include "engine/describe/Fields.h"

namespace Game {

void GuildSummary::describe(Fields<GuildSummary>& f) {
    using G = GuildSummary;
    f("id", &G::id), f("name", &G::name), f("description", &G::description), f("joinMode", &G::joinMode);
    f("memberCount", &G::memberCount), f("minimumDivision", &G::minimumDivision);
    f("createdTime", &G::createdTime), f("lastActivity", &G::lastActivity);
    f("seasonDivision", &G::seasonDivision), f("lastSeasonDivision", &G::lastSeasonDivision);
    f("logo", &G::logo), f("location", &G::location), f("seasonPoints", &G::seasonPoints);
    f("trophyCount", &G::trophyCount);
}

// Without picture bytes this writes a null, which readLogo takes as no picture. The two methods
// must stay inverse to each other.
Json GuildSettings::writtenLogo() const {
    return logoBytes.empty() ? Json() : Json(ZipUtils::encodeBytesToString(logoBytes));
}
void GuildSettings::readLogo(const Json& text) {
    // A null leaves logoBytes as it was and does not clear it, so reading into settings that
    // already hold a picture keeps that picture.
    if (!text.isNull()) logoBytes = ZipUtils::decodeStringToBytes(text.asText());
}
void GuildSettings::describe(Fields<GuildSettings>& f) {
    using G = GuildSettings;
    f("name", &G::name), f("description", &G::description), f("location", &G::location), f("joinMode", &G::joinMode);
    f("minimumJoinDivisionId", &G::minimumJoinDivisionId), f("stockLogoId", &G::stockLogoId);
    f.property("logoBytes", &G::writtenLogo, &G::readLogo);
}

void GuildSearchParams::describe(Fields<GuildSearchParams>& f) {
    using G = GuildSearchParams;
    f("name", &G::name), f("location", &G::location), f("minimumLastSeasonDivision", &G::minimumLastSeasonDivision);
    f("includeFull", &G::includeFull), f("inviteOnly", &G::inviteOnly);
    f("checkQualifications", &G::checkQualifications);
}

void GuildLeaderboardEntry::RowData::describe(Fields<RowData>& f) { f("clubPoints", &RowData::clubPoints); }
void GuildLeaderboardEntry::describe(Fields<GuildLeaderboardEntry>& f) {
    f("rank", &GuildLeaderboardEntry::rank), f("guildId", &GuildLeaderboardEntry::guildId);
    f("rowData", &GuildLeaderboardEntry::rowData);
}

// guildId is left out because the entry's key in the map carries it; whoever reads the map has to
// fill it in from there.
void GuildSeasonCohort::GuildEntry::describe(Fields<GuildEntry>& f) { f("createdTime", &GuildEntry::createdTime); }
void GuildSeasonCohort::LeaderboardEntry::describe(Fields<LeaderboardEntry>& f) {
    f("guildId", &LeaderboardEntry::guildId), f("points", &LeaderboardEntry::points);
    f("rank", &LeaderboardEntry::rank);
}

// Only the two raw numbers are described. The average is computed on demand, so it cannot disagree
// with them.
void SeasonScoreSnapshot::ScoreStats::describe(Fields<ScoreStats>& f) {
    f("total", &ScoreStats::total), f("population", &ScoreStats::population);
}
void SeasonScoreSnapshot::describe(Fields<SeasonScoreSnapshot>& f) {
    f("windowStart", &SeasonScoreSnapshot::windowStart), f("overallPoints", &SeasonScoreSnapshot::overallPoints);
    f("eventPoints", &SeasonScoreSnapshot::eventPoints);
}

void GuildSnapshot::SnapshotMember::describe(Fields<SnapshotMember>& f) {
    f("id", &SnapshotMember::id), f("points", &SnapshotMember::points);
}
void GuildSnapshot::describe(Fields<GuildSnapshot>& f) {
    using G = GuildSnapshot;
    f("seasonId", &G::seasonId), f("guildId", &G::guildId), f("members", &G::members);
    // Goes through int both ways to keep the stored form a number. Reordering the values of
    // GuildSeasonDivision would therefore change the meaning of snapshots already on devices.
    f.property("snapshotDivision", &G::divisionNumber, &G::setDivisionNumber);
}

}
