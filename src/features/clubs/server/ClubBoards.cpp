/*
 * Answers the questions that compare clubs: a search, the table of a cohort, and the leaderboards.
 * Each one gathers rows from the clubs or their standings, sorts them, and cuts or numbers the
 * result. Points are negated while sorting, so that plain ascending order puts the highest first
 * and the id settles ties.
 */
#include "features/clubs/server/ClubBoards.h"

#include "engine/text/PlainText.h"
#include "features/clubs/server/ClubViews.h"
#include "ui/localization/server/PlayerLanguage.h"

namespace Game {

static constexpr std::size_t mostFound = 40;
// Signed, so that std::min can compare them with iterator distances and std::ssize without a cast.
static constexpr std::ptrdiff_t topOfBoard = 25, neighbours = 5;

std::vector<GuildSummary> ClubBoards::search(ServerCall& call, const GuildSearchParams& terms) {
    const std::string name = inLowerCase(terms.name), language = call.player.get<PlayerLanguage>().language;
    const ClubSeason* present = clubs.seasons.at(server.now());
    std::vector<std::tuple<bool, int, std::string, const StoredClub*>> found;
    for (const StoredClub* club : clubs.all()) {
        // An empty search term is found in every name, so it filters nothing.
        if (club->members.empty() || inLowerCase(club->name).find(name) == std::string::npos) continue;
        if (!terms.location.empty() && club->location != terms.location) continue;
        if (!terms.includeFull && int(club->members.size()) >= clubs.mostMembers()) continue;
        // Asking for inviteOnly adds the closed clubs to the others; it does not show them alone.
        if (!terms.inviteOnly && club->joinMode == GuildJoinMode::CLOSED) continue;
        if (terms.checkQualifications && !members.meetsDivision(*club, call.player.id, server.now())) continue;
        if (terms.minimumLastSeasonDivision > GuildSeasonDivision::TIN &&
            clubs.lastDivision(*club, server.now()) < terms.minimumLastSeasonDivision)
            continue;
        const ClubStanding* standing = present ? clubs.standing(*present, server.now(), club->id) : nullptr;
        // Sorts the player's own language first, as false comes before true, then by points: -120
        // stands before -50. The id comes before the pointer, so addresses do not decide the
        // order.
        found.emplace_back(club->language != language, standing ? -standing->total() : 0, club->id, club);
    }
    std::ranges::sort(found);
    std::vector<GuildSummary> summaries;
    for (auto& each : found)
        if (summaries.size() < mostFound) summaries.push_back(summaryFor(call, clubs, *std::get<3>(each)));
    return summaries;
}

std::vector<ClubStanding> ClubBoards::cohort(const std::string& cohortId) {
    // The season's id is the part before the colon, so "s4:2" is looked up as "s4". Without a
    // colon the whole text is used.
    const ClubSeason* its = clubs.seasons.find(cohortId.substr(0, cohortId.find(':')));
    std::vector<ClubStanding> rows;
    if (its)
        for (auto& row : clubs.standings(*its, server.now()))
            if (row.cohortId == cohortId) rows.push_back(row);
    return rows;
}

std::vector<GuildSeasonCohort::LeaderboardEntry> ClubBoards::cohortTable(const std::string& cohortId,
                                                                         GuildSeasonStage stage) {
    const bool isFinal = stage == GuildSeasonStage::FINALS;
    std::vector<GuildSeasonCohort::LeaderboardEntry> table;
    // A rank of 0 means no place in that stage, and such clubs are left out. Any stage but the
    // finals reads the playoff rank and points.
    for (auto& row : cohort(cohortId))
        if (const int rank = isFinal ? row.finalsRank : row.playoffRank)
            table.push_back({row.clubId, row.points[isFinal ? 2 : 1], rank});
    std::ranges::sort(table, {}, &GuildSeasonCohort::LeaderboardEntry::rank);
    return table;
}

std::vector<GuildLeaderboardEntry> ClubBoards::board(LeaderboardScope scope, const std::string& seasonId,
                                                     std::optional<GuildSeasonDivision> division) {
    const Instant now = server.now();
    // A season id counts only in the season scope; otherwise the present season is used. An
    // unknown season gives an empty board.
    const ClubSeason* its =
        seasonId.empty() || scope != LeaderboardScope::SEASON ? clubs.seasons.at(now) : clubs.seasons.find(seasonId);
    std::vector<std::pair<int, std::string>> points;
    if (its)
        for (auto& row : clubs.standings(*its, now)) {
            if (division && row.division != *division) continue;
            const int before = scope == LeaderboardScope::ALL_TIME ? clubs.pointsBefore(*its, row.clubId) : 0;
            points.emplace_back(-row.total() - before, row.clubId);
        }
    std::ranges::sort(points);
    std::vector<GuildLeaderboardEntry> rows;
    for (auto& [sum, id] : points) rows.push_back({int(rows.size()) + 1, id, {-sum}});
    if (division && its) {  // places are counted through all divisions
        // With 12 clubs in higher divisions, the first three rows here get the ranks 13, 14 and
        // 15.
        int better = 0;
        for (auto& row : clubs.standings(*its, now)) better += row.division > *division;
        for (auto& row : rows) row.rank += better;
    }
    return rows;
}

GetGuildLeaderboardCommand::Result ClubBoards::leaders(const GetGuildLeaderboardCommand::Params& asked) {
    const auto rows = board(asked.scope, asked.guildSeasonId, asked.division);
    GetGuildLeaderboardCommand::Result result;
    result.totalEntries = int(rows.size());
    result.topEntries.assign(rows.begin(), rows.begin() + std::min(std::ssize(rows), topOfBoard));
    const auto own = std::ranges::find(rows, asked.guildId, &GuildLeaderboardEntry::guildId);
    if (own == rows.end()) return result;
    // Near an end of the board there are fewer neighbours: the third of 40 clubs has 2 before and
    // 5 after, which makes 8 rows with its own.
    const auto before = std::min(own - rows.begin(), neighbours), after = std::min(rows.end() - own - 1, neighbours);
    result.userLocalEntries.assign(own - before, own + after + 1);
    return result;
}

}
