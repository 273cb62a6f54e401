/*
 * Answers questions about a club's seasons, members and pending requests from data already in
 * memory. Season sums come from one filtered walk over stages, time windows, users and categories,
 * and the callers choose what counts by the filters they hand in. Titles pass through categoryOf
 * to the category whose points decide them, and club-wide answers combine the active season with
 * the completed ones. A season's afterRead has to run before its title text is asked for.
 */
#include "features/clubs/GuildInfo.h"

#include "core/text/Translation.h"
#include "engine/describe/Fields.h"

namespace Game {

using Season = GuildInfo::GuildSeasonInstance;

static constexpr auto any = [](const auto&) { return true; };
// The returned filter holds a reference to wanted, not a copy, so it must not outlive that
// argument. The calls here use it up within the same expression.
template <class T>
static auto only(const T& wanted) {
    return [&wanted](const T& each) { return each == wanted; };
}

GuildPointsCategory categoryOf(GuildSeasonTitle title) {
    switch (title) {
        case GuildSeasonTitle::FIRST_H2H:
        case GuildSeasonTitle::HIGHEST_H2H: return GuildPointsCategory::H2H;
        case GuildSeasonTitle::FIRST_TOURNAMENT:
        case GuildSeasonTitle::HIGHEST_TOURNAMENT: return GuildPointsCategory::TOURNAMENT;
        // Takes in FIRST_BATTLE and HIGHEST_BATTLE, and would silently take in a new title that
        // has no case of its own.
        default: return GuildPointsCategory::BATTLE;
    }
}

// When the separator is absent, find gives npos and substr returns the whole id.
std::string guildSeasonBase(const std::string& seasonId) { return seasonId.substr(0, seasonId.find("_***_")); }

// The first band that holds the rank wins, so order matters where bands overlap. Both ends are
// inclusive, and a band without maxRank is open: with bands 1 to 1 and 2 upwards, rank 5 gets the
// points of the second.
int battleBonusOf(const GuildSeasonConfig::PointsConfig& points, int clubRank) {
    const auto band = std::ranges::find_if(points.guildBattleBonusPoints, [clubRank](const auto& each) {
        return each.minRank <= clubRank && (!each.maxRank || clubRank <= *each.maxRank);
    });
    return band == points.guildBattleBonusPoints.end() ? 0 : band->seasonPoints;
}

// --- one season

std::optional<int> GuildInfo::CohortData::lastRank() const {
    // The order decides: a club ranked 5 in the playoffs and 2 in the finals gets 2.
    for (const auto stage : {GuildSeasonStage::FINALS, GuildSeasonStage::PLAYOFFS})
        if (const int* rank = stageRanks.get(stage)) return *rank;
    return std::nullopt;
}
bool GuildInfo::CohortData::hasTrophy() const {
    const int* rank = stageRanks.get(GuildSeasonStage::FINALS);
    // Only a finals rank counts. With maxTrophyRank 3, rank 3 wins a trophy and rank 4 does not;
    // with the default of 0, no rank from 1 up does.
    return rank && *rank <= maxTrophyRank;
}
int countTrophies(const Map<std::string, Season>& seasons) {
    return int(std::ranges::count_if(
        seasons, [](auto& each) { return each.second.cohortData && each.second.cohortData->hasTrophy(); }));
}

int Season::getClubPointsForUser(const std::string& userId) const { return getPoints(any, any, only(userId)); }
int Season::getPointsForUser(const std::string& userId, GuildPointsCategory category) const {
    return getPoints(any, only(category), only(userId));
}
// Sums every user in the scores without consulting the member list, so points of people who are no
// longer members stay in the total.
int Season::getTotalClubPoints() const { return getPoints(any, any, any); }
int Season::getStagePoints(GuildSeasonStage stage) const { return getPoints(only(stage), any, any); }
int Season::getTitlePointsForUser(const std::string& userId, GuildSeasonTitle title) const {
    return getPointsForUser(userId, categoryOf(title));
}

std::optional<std::pair<std::string, int>> Season::getHighestUserScoreByCategory(GuildPointsCategory category) const {
    std::optional<std::pair<std::string, int>> highest;
    for (auto& [userId, points] : getPointsPerUser(any, only(category)))
        if (points > 0 && (!highest || points > highest->second)) highest = {userId, points};
    return highest;
}
std::optional<std::string> Season::getTitleLeader(GuildSeasonTitle title) const {
    const auto highest = getHighestUserScoreByCategory(categoryOf(title));
    return highest ? std::optional(highest->first) : std::nullopt;
}
Map<GuildSeasonTitle, bool> Season::getTitlesForUser(const std::string& userId) const {
    Map<GuildSeasonTitle, bool> isTheirs;
    // Only titles present in this season's map get an entry, so a missing key means that no award
    // is recorded.
    for (auto& [title, award] : titles) isTheirs[title] = award.userId == userId;
    return isTheirs;
}

GuildInfo::PointsSpecialization Season::getPointsSpecializationForUser(const std::string& userId,
                                                                       int benchWarmerThreshold) const {
    using enum PointsSpecialization;
    const auto h2h = float(getPointsForUser(userId, GuildPointsCategory::H2H));
    const auto tournament = float(getPointsForUser(userId, GuildPointsCategory::TOURNAMENT));
    const auto battle = float(getPointsForUser(userId, GuildPointsCategory::BATTLE));
    const float all = h2h + tournament + battle;
    // Leaving here also keeps the divisions below away from a zero total, as long as the threshold
    // is not negative.
    if (all <= float(benchWarmerThreshold)) return BenchWarmer;
    // Half of the points is enough, and the order settles ties: 50 H2H and 50 tournament points
    // make an H2HSpecialist. Shares of 40, 30 and 30 reach no half and make a TripleThreat.
    return h2h / all >= 0.5f          ? H2HSpecialist
           : tournament / all >= 0.5f ? TournamentSpecialist
           : battle / all >= 0.5f     ? BattleSpecialist
                                      : TripleThreat;
}

std::string Season::localizedSeasonTitle() const { return translate("guilds", "season." + idBase + "-title"); }
// idBase is derived and not among the described fields, so it has to be rebuilt from the id after
// reading.
void Season::afterRead() { idBase = guildSeasonBase(guildSeasonId); }

// --- the club

const Season* GuildInfo::getGuildSeasonInstance(const std::string& seasonId) const {
    // The active season is looked at first and wins over a completed one with the same id. The
    // pointer leads into this object and must not outlive it.
    if (activeSeason && activeSeason->guildSeasonId == seasonId) return &*activeSeason;
    return completedSeasons.get(seasonId);
}
int GuildInfo::getActiveSeasonPointsForUser(const std::string& userId, std::optional<GuildSeasonStage> stage) const {
    if (!activeSeason) return 0;
    return stage ? activeSeason->getPoints(only(*stage), any, only(userId))
                 : activeSeason->getClubPointsForUser(userId);
}
int GuildInfo::getSpecifiedSeasonPointsForUser(const std::string& userId, const std::string& seasonId) const {
    const Season* season = getGuildSeasonInstance(seasonId);
    return season ? season->getClubPointsForUser(userId) : 0;
}
int GuildInfo::getAllSeasonPointsForUser(const std::string& userId) const {
    int sum = getActiveSeasonPointsForUser(userId);
    for (auto& [id, season] : completedSeasons) sum += season.getClubPointsForUser(userId);
    return sum;
}
GuildInfo::PointsSpecialization GuildInfo::getActiveSeasonSpecializationForUser(const std::string& userId,
                                                                                int benchWarmerThreshold) const {
    return activeSeason ? activeSeason->getPointsSpecializationForUser(userId, benchWarmerThreshold)
                        : PointsSpecialization::BenchWarmer;
}
Map<GuildSeasonTitle, int> GuildInfo::getAllTitleCountsForUser(const std::string& userId) const {
    Map<GuildSeasonTitle, int> counts;
    // Seasons report only the titles they have awarded, so the zeros put in beforehand are what
    // guarantees an entry for each title.
    for (GuildSeasonTitle title : allGuildSeasonTitles) counts[title] = 0;
    auto count = [&](const Season& season) {
        for (auto& [title, isTheirs] : season.getTitlesForUser(userId)) counts[title] += isTheirs;
    };
    for (auto& [id, season] : completedSeasons) count(season);
    if (activeSeason) count(*activeSeason);
    return counts;
}

const GuildInfo::GuildMember* GuildInfo::findMember(const std::string& userId) const {
    const auto found = std::ranges::find(members, userId, &GuildMember::userId);
    return found == members.end() ? nullptr : &*found;
}
GuildRole GuildInfo::getGuildMemberRole(const std::string& userId) const {
    const GuildMember* member = findMember(userId);
    return member ? member->role : GuildRole::MEMBER;
}
bool GuildInfo::isUserMembershipPending(const std::string& userId) const {
    auto isIn = [&](auto& list) { return std::ranges::count(list, userId, &PendingMembership::userId) > 0; };
    // An empty id never counts as pending, even if a list entry has one. expiresAt is not compared
    // with the time: an entry counts for as long as it is listed.
    return !userId.empty() && (isIn(applications) || isIn(invitations));
}

// --- as they are sent

void Season::describe(Fields<Season>& f) {
    f("guildSeasonId", &Season::guildSeasonId), f("stagesProcessedThrough", &Season::stagesProcessedThrough);
    f("seasonScores", &Season::seasonScores), f("titles", &Season::titles), f("division", &Season::division);
    f("cohortData", &Season::cohortData), f("seasonEnd", &Season::seasonEnd);
}

static const SubtypeOf<GuildMessageBase, GuildMessage> guildMessage("GuildMessage");
static const SubtypeOf<GuildMessageBase, GuildApplicationMessage> applicationMessage("GuildApplicationMessage");
static const SubtypeOf<GuildMessageBase, GuildInvitationMessage> invitationMessage("GuildInvitationMessage");
static const SubtypeOf<GuildMessageBase, GuildUserKickMessage> kickMessage("GuildUserKickMessage");

}
