/*
 * Builds what clients receive about clubs: the full page of one club, short summaries, search
 * results, leaderboards and the season records on a golfer's profile. Nothing here changes a club;
 * points, standings and past seasons come from Clubs, worked out for the server's present time. In
 * ClubBoards, search filters and sorts light entries before it makes summaries with summaryFor,
 * cohortTable picks from the rows of cohort, and leaders cuts its two lists out of what board
 * returns. showHonours registers the listeners that fill in a golfer's club and records through
 * addHonours.
 */
#include "features/clubs/server/ClubViews.h"

#include "account/server/AccountPage.h"
#include "engine/text/Letters.h"
#include "features/clubs/server/ResidentClubs.h"
#include "features/social/server/SocialPage.h"
#include "server/GameDataPage.h"
#include "ui/localization/server/PlayerLanguage.h"

namespace Game {

static const std::string& descriptionFor(ServerCall& call, const StoredClub& club) {
    return descriptionFor(call.server, club, call.player.get<PlayerLanguage>().language);
}

std::shared_ptr<GuildInfo> infoFor(ServerCall& call, Clubs& clubs, const StoredClub& club) {
    const Instant now = call.server.now();
    auto info = std::make_shared<GuildInfo>();
    info->id = club.id, info->name = club.name, info->description = descriptionFor(call, club);
    info->joinMode = club.joinMode;
    for (auto& member : club.members) info->members.push_back({member.userId, member.role});
    for (auto& member : club.formerMembers) info->formerMembers.push_back({member.userId, member.role});
    info->minimumJoinDivisionId = club.minimumDivisionId;
    info->createdTime = club.founded, info->lastActivity = club.lastActivity;
    info->completedSeasons = clubs.completedSeasons(club, now);
    // Works on the copy in info, so the club keeps its seasons. A season without an end stays too,
    // since an empty optional compares less than any time.
    info->completedSeasons.eraseIf([now](auto& each) { return each.second.seasonEnd > now; });  // by a wrong clock
    if (const ClubSeason* season = clubs.seasons.at(now)) info->activeSeason = clubs.seasonOf(club, *season, now);
    // Taken after the erasure above, so that a season which ends in the future cannot decide the
    // last division.
    info->lastSeasonDivision = Clubs::lastDivision(info->completedSeasons);
    info->logo = pictureAddress(call, club.logo);
    info->location = club.location;
    // Outsiders leave here with the remaining fields at their defaults. A new field that only
    // members may see has to be filled below this line.
    if (!club.member(call.player.id)) return info;
    auto open = [now](const std::vector<StoredClub::Request>& requests) {
        std::vector<GuildInfo::PendingMembership> waiting;
        for (auto& request : requests)
            if (now < request.expiresAt) waiting.push_back({request.userId, request.expiresAt});
        return waiting;
    };
    info->applications = open(club.applications), info->invitations = open(club.invitations);
    info->kickedMembers = club.kickedMembers;
    for (auto& message : club.messages)
        if (now < message->expiresAt) info->messages.push_back(message);
    if (!club.pendingLogo.empty()) info->pendingLogo = pictureAddress(call, club.pendingLogo);
    info->chatChannelId = club.channel();
    return info;
}

GuildSummary summaryFor(ServerCall& call, Clubs& clubs, const StoredClub& club) {
    const Instant now = call.server.now();
    // A reference to what the club or Clubs holds, not a copy, so it is only read here.
    const auto& completed = clubs.completedSeasons(club, now);
    GuildSummary summary{.id = club.id, .name = club.name, .joinMode = club.joinMode};
    summary.description = descriptionFor(call, club);
    summary.memberCount = int(club.members.size());
    for (auto& division : gameDataOf(call.server).leagueDivisions)
        if (division.id == club.minimumDivisionId) summary.minimumDivision = division.divisionType;
    summary.createdTime = club.founded, summary.lastActivity = club.lastActivity;
    summary.lastSeasonDivision = Clubs::lastDivision(completed);
    summary.logo = pictureAddress(call, club.logo);
    summary.location = club.location;
    summary.trophyCount = countTrophies(completed);
    // Completed seasons go in first. If the present season is among them, its live total below
    // replaces the stored one.
    for (auto& [id, season] : completed) summary.seasonPoints[id] = season.getTotalClubPoints();
    if (const ClubSeason* season = clubs.seasons.at(now))
        if (const ClubStanding* standing = clubs.standing(*season, now, club.id)) {
            summary.seasonDivision = standing->division;
            summary.seasonPoints[season->id] = standing->total();
        }
    return summary;
}

static constexpr std::size_t mostFound = 40;
// Signed, because std::min in leaders compares them with differences of iterators and needs both
// arguments to have the same type.
static constexpr std::ptrdiff_t topOfBoard = 25, neighbours = 5;

std::vector<GuildSummary> ClubBoards::search(ServerCall& call, const GuildSearchParams& terms) {
    // An empty name is found at position 0 of every club's name, so it excludes no club.
    const std::string name = plainLetters(terms.name), language = call.player.get<PlayerLanguage>().language;
    const ClubSeason* present = clubs.seasons.at(server.now());
    std::vector<std::tuple<bool, int, std::string, const StoredClub*>> found;
    for (const StoredClub* club : clubs.all()) {
        if (club->members.empty() || plainLetters(club->name).find(name) == std::string::npos) continue;
        if (!terms.location.empty() && club->location != terms.location) continue;
        if (!terms.includeFull && int(club->members.size()) >= clubs.mostMembers()) continue;
        // The flag widens the search: with inviteOnly set, closed clubs are listed beside the
        // others, not instead of them.
        if (!terms.inviteOnly && club->joinMode == GuildJoinMode::CLOSED) continue;
        if (terms.checkQualifications && !members.meetsDivision(*club, call.player.id, server.now())) continue;
        if (terms.minimumLastSeasonDivision > GuildSeasonDivision::TIN &&
            clubs.lastDivision(*club, server.now()) < terms.minimumLastSeasonDivision)
            continue;
        const ClubStanding* standing = present ? clubs.standing(*present, server.now(), club->id) : nullptr;
        // The tuple is the sort key. False sorts before true, so clubs in the player's language
        // lead; points are negated, so 300 becomes -300 and comes before -120 and before the 0 of
        // a club without a standing. The id settles ties, which keeps the order stable from call
        // to call.
        found.emplace_back(club->language != language, standing ? -standing->total() : 0, club->id, club);
    }
    // The limit applies after sorting. Cutting earlier would lose better matches, and summaries,
    // which cost more, are made for at most 40 clubs.
    std::ranges::sort(found);
    std::vector<GuildSummary> summaries;
    for (auto& each : found)
        if (summaries.size() < mostFound) summaries.push_back(summaryFor(call, clubs, *std::get<3>(each)));
    return summaries;
}

std::vector<ClubStanding> ClubBoards::cohort(const std::string& cohortId) {
    // The part of a cohort's id before the colon is the id of its season. Without a colon, find
    // gives npos and the whole text is looked up as a season.
    const ClubSeason* its = clubs.seasons.find(cohortId.substr(0, cohortId.find(':')));
    std::vector<ClubStanding> rows;
    if (its)
        for (auto& row : clubs.standings(*its, server.now()))
            if (row.cohortId == cohortId) rows.push_back(row);
    return rows;
}

std::vector<GuildSeasonCohort::LeaderboardEntry> ClubBoards::cohortTable(const std::string& cohortId,
                                                                         GuildSeasonStage stage) {
    // Any stage but the finals gives the table of the playoffs. A rank of 0 means that the club
    // has no place in that stage, and its row is left out. The points are those of that stage
    // alone, not the season's total.
    const bool isFinal = stage == GuildSeasonStage::FINALS;
    std::vector<GuildSeasonCohort::LeaderboardEntry> table;
    for (auto& row : cohort(cohortId))
        if (const int rank = isFinal ? row.finalsRank : row.playoffRank)
            table.push_back({row.clubId, row.points[isFinal ? 2 : 1], rank});
    std::ranges::sort(table, {}, &GuildSeasonCohort::LeaderboardEntry::rank);
    return table;
}

std::vector<GuildLeaderboardEntry> ClubBoards::board(LeaderboardScope scope, const std::string& seasonId,
                                                     std::optional<GuildSeasonDivision> division) {
    const Instant now = server.now();
    // Only the season scope looks at seasonId; the other scopes start from the present season.
    const ClubSeason* its =
        seasonId.empty() || scope != LeaderboardScope::SEASON ? clubs.seasons.at(now) : clubs.seasons.find(seasonId);
    std::vector<std::pair<int, std::string>> points;
    if (its)
        for (auto& row : std::vector(clubs.standings(*its, now))) {  // earlier seasons may push this table out
            if (division && row.division != *division) continue;
            const int before = scope == LeaderboardScope::ALL_TIME ? clubs.pointsBefore(*its, row.clubId) : 0;
            points.emplace_back(-row.total() - before, row.clubId);
        }
    // Sorted anew, as the points of earlier seasons can change the order of the standings. Sums
    // are negative here, so the most points come first and equal sums go by club id.
    std::ranges::sort(points);
    std::vector<GuildLeaderboardEntry> rows;
    for (auto& [sum, id] : points) rows.push_back({int(rows.size()) + 1, id, {-sum}});
    // With three clubs in higher divisions, the first row of this one moves from rank 1 to rank 4.
    if (division && its) {  // places are counted through all divisions
        int better = 0;
        for (auto& row : clubs.standings(*its, now)) better += row.division > *division;
        for (auto& row : rows) row.rank += better;
    }
    return rows;
}

GetGuildLeaderboardCommand::Result ClubBoards::leaders(const GetGuildLeaderboardCommand::Params& asked) {
    const auto rows = board(asked.scope, asked.guildSeasonId, asked.division);
    GetGuildLeaderboardCommand::Result result;
    // Counts the whole board, not just the rows that are sent.
    result.totalEntries = int(rows.size());
    result.topEntries.assign(rows.begin(), rows.begin() + std::min(std::ssize(rows), topOfBoard));
    const auto own = std::ranges::find(rows, asked.guildId, &GuildLeaderboardEntry::guildId);
    if (own == rows.end()) return result;
    // Keeps the slice inside the board. For the third of 30 clubs, before is 2 and after is 5,
    // which gives 8 rows; for the last one they are 5 and 0, which gives 6. The 1 is taken off
    // because end lies one past the last row.
    const auto before = std::min(own - rows.begin(), neighbours), after = std::min(rows.end() - own - 1, neighbours);
    result.userLocalEntries.assign(own - before, own + after + 1);
    return result;
}

static void addHonours(const SummaryAsked& asked, Clubs& clubs, Instant now) {
    // Without a resident, asked.player is used unchecked, so one of the two has to be set.
    const std::string id = asked.resident ? asked.resident->id : asked.player->id;
    asked.summary.guildId = clubs.clubOf(id);
    // Created before anything is looked up, so a golfer without a club still gets a summary, with
    // no records in it.
    UserGuildSummary& shown = asked.summary.userGuildSummary.emplace();
    auto add = [&](const std::string& clubId, const Clubs::Season& season) {
        GuildSeasonRecord record;
        record.id = season.guildSeasonId, record.guildId = clubId;
        record.stagesProcessedThrough = GuildSeasonStage::FINALS;
        for (auto& [title, isTheirs] : season.getTitlesForUser(id))
            if (isTheirs) record.titles.insert(title);
        record.seasonDivision = season.division;
        record.completedSeasonWithGuild = true;
        // A season without cohort data leaves the playoff division and the ranks at their
        // defaults.
        if (season.cohortData) {
            const auto& cohort = *season.cohortData;
            record.playoffsDivision = cohort.division, record.maxTrophyRank = cohort.maxTrophyRank;
            record.rank = cohort.lastRank();
        }
        record.seasonEnd = season.seasonEnd.value_or(Instant());
        shown.seasonRecords.push_back(record);
    };
    // A resident gets all completed seasons of the present club. For a player, the records in
    // their own data name the clubs and seasons, so clubs other than the active one can appear; a
    // season that the club does not hold is skipped.
    if (asked.resident) {
        if (const StoredClub* club = clubs.find(asked.summary.guildId))
            for (auto& [seasonId, season] : clubs.completedSeasons(*club, now)) add(club->id, season);
        return;
    }
    const auto membership = asked.player->get<User>().guildUserData;
    if (!membership) return;
    for (auto& [clubId, records] : membership->guildRecords)
        for (auto& [seasonId, record] : records.seasonRecords)
            if (const StoredClub* club = clubs.find(clubId))
                if (const auto* season = club->completedSeasons.get(seasonId)) add(clubId, *season);
}

void showHonours(GameServer& server, Clubs& clubs) {
    // The listeners keep references to the server and the clubs, so both must live as long as the
    // listeners can be called.
    server.hear<SocialInfoAsked>([&clubs](ServerCall&, const SocialInfoAsked& asked) {
        if (asked.resident) asked.info.guildId = clubs.clubOf(asked.resident->id);
    });
    server.hear<SummaryAsked>([&](ServerCall&, const SummaryAsked& asked) { addHonours(asked, clubs, server.now()); });
}

}
