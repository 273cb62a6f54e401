/*
 * Keeps the clubs and works out their points, standings, titles and past seasons. A club of
 * residents comes from residentClubs until its first change puts a copy into the shared state, and
 * from then on the copy counts. Points flow from eachScore through pointsOf into rowsOf, and table
 * sorts those rows and keeps them by season and time step; standing, seasonOf and pointsBefore
 * read from there. change and add raise the version, which makes outdated tables be rebuilt when
 * next asked for. Rows and pointers from a table last only until it is rebuilt or dropped.
 */
#include "features/clubs/server/Clubs.h"

#include "features/clubs/server/ResidentClubs.h"
#include "models/GlobalGameData.h"
#include "server/GameDataPage.h"

namespace Game {

namespace {

// Limits both tables and residentPoints. The size is checked before a new key goes in, so each can
// reach 25 entries before the next new key empties it.
constexpr std::size_t mostTables = 24;

struct ClubsFounded {  // by players, in the shared state
    int count = 0;
    static void describe(Fields<ClubsFounded>& f) { f("count", &ClubsFounded::count); }
};

constexpr GuildSeasonStage stages[] = {GuildSeasonStage::REGULAR_SEASON, GuildSeasonStage::PLAYOFFS,
                                       GuildSeasonStage::FINALS};

}

// --- the clubs

const StoredClub* Clubs::find(const std::string& clubId) { return findClub(server, clubId); }

StoredClub& Clubs::change(const std::string& clubId) {
    // Whoever alters a club has to come through here, or the tables go on showing the old state.
    // Finish writing to the returned club before asking for standings: a table built in between
    // already carries the new version and would count as current.
    ++version;
    if (server.shared().has<StoredClub>(clubId)) return server.shared().change<StoredClub>(clubId);
    const StoredClub* resident = findResidentClub(server, clubId);
    if (!resident) throw std::out_of_range("no club " + clubId);
    // Worked out and copied before the stored club exists. As soon as it does, completedSeasons
    // returns the club's own list, and the resident club's past would be lost.
    const auto past = completedSeasons(*resident, server.now());
    StoredClub& club = server.shared().change<StoredClub>(clubId) = *resident;
    club.completedSeasons = past;
    return club;
}

StoredClub& Clubs::add(StoredClub club) {
    ++version;
    // Replaces any id that the caller has set. The counter is kept in the shared state and only
    // goes up here, so the first club is club-1 and the next club-2.
    club.id = "club-" + std::to_string(++server.shared().change<ClubsFounded>().count);
    return server.shared().change<StoredClub>(club.id) = std::move(club);
}

std::vector<std::string> Clubs::stored() {
    // The binary searches in all and rowsOf rely on this order as well.
    auto names = server.shared().names<StoredClub>();
    std::ranges::sort(names);  // the order in which things happen must not depend on the disk
    return names;
}

std::vector<const StoredClub*> Clubs::all() {
    std::vector<const StoredClub*> clubs;
    const auto names = stored();
    // A resident club with a stored copy is passed over here and comes in with the stored ones, so
    // it is not listed twice.
    for (const StoredClub& club : residentClubs(server))
        if (!std::ranges::binary_search(names, club.id)) clubs.push_back(&club);
    for (auto& name : names) clubs.push_back(&server.shared().get<StoredClub>(name));
    return clubs;
}

std::string Clubs::clubOf(const std::string& userId) {
    if (const Resident* resident = findResident(server, userId)) {
        // The first club counts only while the resident is still on its list. Otherwise the stored
        // clubs are searched, because joining another club changes it and so stores it. An empty
        // string stands for no club.
        const std::string& first = firstClubOf(server, *resident);
        if (!first.empty() && find(first)->member(userId)) return first;
        for (auto& name : stored())
            if (server.shared().get<StoredClub>(name).member(userId)) return name;
        return "";
    }
    ServerPlayer* player = server.findPlayer(userId);
    if (!player || !player->has<User>()) return "";
    // For a player, their own data decides, not the clubs' lists of members.
    const auto membership = player->get<User>().guildUserData;
    return membership ? membership->activeGuild : "";
}

int Clubs::mostMembers() { return numberSetting(gameDataOf(server), "guildMaxMembers", 25); }

bool Clubs::takesPart(const StoredClub& club, const ClubSeason& season) {
    // Recorded results count even if the founding date lies after the season's end.
    return club.founded < season.end() || club.completedSeasons.contains(season.id) ||
           (club.season == season.number && !club.scores.empty());
}

// --- points

template <class F>
void Clubs::eachScore(const StoredClub& club, const ClubSeason& season, Instant when, F see) {
    // Scores of players are stored as sums for each window, and only for the season named by
    // club.season. Their exact time is not known here, so see gets the start of the window, and a
    // window counts in full once it has begun. The list of members is not consulted for them.
    if (club.season == season.number)
        for (std::size_t window = 0; window < std::min(club.scores.size(), season.windows.size()); ++window)
            if (season.windows[window] <= when)
                for (auto& [userId, scores] : club.scores[window])
                    for (auto& [category, points] : scores)
                        see(userId, int(window), category, points, season.windows[window]);
    for (auto& member : club.members) {
        const Resident* resident = findResident(server, member.userId);
        // Points of residents are not stored but worked out at each call, for present members
        // only. Someone who joined before the season is counted from window 0; someone who joined
        // during window 2 starts there, and only with what was earned after joining.
        if (!resident || member.since >= season.end()) continue;
        const int last = season.windowAt(when);
        for (int window = member.since < season.start() ? 0 : season.windowAt(member.since); window <= last; ++window)
            for (auto& earned : seasons.earned(*resident, season, window))
                if (earned.when > member.since && earned.when <= when)
                    see(member.userId, window, earned.category, earned.points, earned.when);
    }
}

std::array<int, 3> Clubs::pointsOf(const StoredClub& club, const ClubSeason& season, Instant when) {
    std::array<int, 3> sums{};
    const auto* past = club.completedSeasons.get(season.id);
    if (past && club.season != season.number) {  // else the clock was ahead when it was settled, and it goes on
        for (GuildSeasonStage stage : stages) sums[std::size_t(stage)] = past->getStagePoints(stage);
        return sums;
    }
    eachScore(club, season, when, [&](const std::string&, int window, GuildPointsCategory, int points, Instant) {
        // A window belongs as a whole to the stage in which it begins. The sums are indexed by the
        // stage's number, which is why readers of points use 1 for the playoffs and 2 for the
        // finals.
        sums[std::size_t(season.stageOf(season.windows[std::size_t(window)]))] += points;
    });
    return sums;
}

// The last step before this time. Between two steps only players change anything.
Instant Clubs::inSteps(const ClubSeason& season, Instant when) {
    if (when >= season.end()) return season.end();
    // The division drops the remainder. If a step were 10 minutes, 34 minutes after the start
    // would give 3 steps, and so the 30th minute. All times within a step thus share one table,
    // and all times after the season share the one at its end.
    return season.start() + (when - season.start()) / ClubSeasons::step * ClubSeasons::step;
}

const Clubs::Table& Clubs::table(const ClubSeason& season, Instant when) {
    const Instant step = inSteps(season, when);
    const std::pair key(season.number, step);
    // Drops all tables at once, including rows that callers still refer to. Whoever needs rows
    // while asking for other seasons must copy them first, as ClubBoards::board does.
    if (tables.size() > mostTables && !tables.contains(key)) tables.clear();
    Table& table = tables[key];
    // A season that is over does not change any more, whoever joins or leaves a club.
    const bool isFinal = step == season.end() && table.version >= 0 && server.now() > season.end() + ClubSeasons::step;
    // A final table must have been built once and is trusted only when a full step has passed
    // since the end. Until then a change to a club still leads to a new one.
    if (table.version == version || isFinal) return table;
    table = {.version = version, .rows = rowsOf(season, step), .byClub = {}};
    std::ranges::sort(table.rows, {},
                      [](const ClubStanding& row) { return std::pair(-row.total(), std::string_view(row.clubId)); });
    // Done after sorting, since the index is the row's place in the finished order.
    for (std::size_t i = 0; i < table.rows.size(); ++i) table.byClub[table.rows[i].clubId] = i;
    return table;
}

std::vector<ClubStanding> Clubs::rowsOf(const ClubSeason& season, Instant step) {
    std::vector<ClubStanding> rows;
    const auto add = [&](const StoredClub& club, const std::array<int, 3>& points) {
        // A club that has lost all its members keeps its row as long as it has points.
        if (!takesPart(club, season) || (club.members.empty() && points == std::array<int, 3>{})) return;
        ClubStanding& row = rows.emplace_back();
        row.clubId = club.id, row.points = points;
        row.division = season.config->bracketConfigs.getDivisionForPoints(row.total());
    };
    const auto names = stored();
    const auto& residents = residentClubs(server);
    const auto& points = pointsOfResidents(season, step);
    // Both lists are in the order of residentClubs, so one index serves for the club and its
    // points.
    for (std::size_t i = 0; i < residents.size(); ++i)
        if (!std::ranges::binary_search(names, residents[i].id)) add(residents[i], points[i]);
    for (auto& name : names) {
        const StoredClub& club = server.shared().get<StoredClub>(name);
        add(club, pointsOf(club, season, step));
    }
    // Before the playoffs the rows have no cohort, and seasonOf then leaves out the cohort data.
    if (step >= season.config->playoffStart) formCohorts(rows, season, step);
    return rows;
}

// Those of the clubs that no player has changed. They stay the same, so they are worked out once.
const std::vector<std::array<int, 3>>& Clubs::pointsOfResidents(const ClubSeason& season, Instant step) {
    const std::pair key(season.number, step);
    if (residentPoints.size() > mostTables && !residentPoints.contains(key)) residentPoints.clear();
    auto& known = residentPoints[key];
    // Filled for all clubs of residents, even those with a stored copy, since rowsOf finds the
    // points by position. No version is needed, because a change goes to the copy and not to these
    // clubs.
    if (known.empty())
        for (const StoredClub& club : residentClubs(server)) known.push_back(pointsOf(club, season, step));
    return known;
}

const std::vector<ClubStanding>& Clubs::standings(const ClubSeason& season, Instant when) {
    return table(season, when).rows;
}
const ClubStanding* Clubs::standing(const ClubSeason& season, Instant when, const std::string& clubId) {
    const Table& all = table(season, when);
    // A club that takes no part in the season has no row, so callers must expect null.
    const auto found = all.byClub.find(clubId);
    return found == all.byClub.end() ? nullptr : &all.rows[found->second];
}

// --- one club's season

Clubs::Season Clubs::seasonOf(const StoredClub& club, const ClubSeason& season, Instant when, Detail detail) {
    // Rounded first, so that the scores below belong to the same moment as the standing, which
    // comes from a table.
    when = inSteps(season, when);
    Season shown;
    shown.guildSeasonId = season.id;
    shown.idBase = guildSeasonBase(season.id);
    if (when >= season.end()) shown.seasonEnd = season.end();
    std::vector<GuildInfo::TimeSeriesScoreData*> places;  // by window
    for (GuildSeasonStage stage : stages) {
        auto& windows = shown.seasonScores[stage];
        // Keeps the vector from moving its elements while it grows, because places holds pointers
        // to them.
        windows.reserve(season.windows.size());
        for (const Instant begin : season.windows)
            if (season.stageOf(begin) == stage) {
                // With less detail a stage gets a single window, and all its places point to that
                // one: three windows of a stage then add up in one entry instead of filling three.
                // Places are looked up by window number later, so the season's windows must be in
                // the order of the stages.
                if (detail == Detail::AllWindows || windows.empty()) windows.push_back({begin, {}});
                places.push_back(&windows.back());
            }
    }
    // In the order of the club's list, which so decides between equals for a title, too.
    for (auto& member : club.members)
        for (GuildSeasonTitle title : allGuildSeasonTitles)
            places.front()->userScores[member.userId][categoryOf(title)] = 0;
    eachScore(club, season, when,
              [&](const std::string& userId, int window, GuildPointsCategory category, int points, Instant) {
                  places[std::size_t(window)]->userScores[userId][category] += points;
              });
    // Has to follow the scores, as the titles given at the end go to the leader found in shown.
    addTitles(shown, club, season, when);

    // Inside its own initializer the new variable already hides the method of the same name, hence
    // the this.
    const ClubStanding* standing = this->standing(season, when, club.id);
    if (!standing) return shown;
    shown.division = standing->division;
    const GuildSeasonStage stage = season.stageOf(when);
    // The stage before the present one is the last that is finished: during the playoffs that is
    // the regular season.
    if (stage != GuildSeasonStage::REGULAR_SEASON) shown.stagesProcessedThrough = GuildSeasonStage(int(stage) - 1);
    if (standing->cohortId.empty()) return shown;
    auto& cohort = shown.cohortData.emplace(GuildInfo::CohortData{});
    cohort.guildSeasonCohortId = standing->cohortId;
    cohort.division = standing->cohortDivision;
    cohort.maxTrophyRank = season.config->bracketConfigs.brackets.at(cohort.division).maxTrophyRank;
    cohort.stageRanks[GuildSeasonStage::PLAYOFFS] = standing->playoffRank;
    if (standing->finalsRank) cohort.stageRanks[GuildSeasonStage::FINALS] = standing->finalsRank;
    return shown;
}

// A title for a number of points goes at once to the first member who has reached it. All others go to the member who
// has the most points when the season is over.
void Clubs::addTitles(Season& shown, const StoredClub& club, const ClubSeason& season, Instant when) {
    for (GuildSeasonTitle title : allGuildSeasonTitles) {
        const int needed = season.config->getRequiredPointsForTitle(title);
        std::optional<GuildInfo::TitleAward> award;
        if (needed > 0) {
            // The stored firsts belong to the season in club.season and must not count for
            // another.
            if (club.season == season.number)
                if (const auto* players = club.firsts.get(title); players && players->timestamp <= when)
                    award = *players;
            std::map<std::string, int> sums;
            eachScore(club, season, when,
                      [&](const std::string& userId, int, GuildPointsCategory category, int points, Instant earned) {
                          // Players are skipped because eachScore knows only the start of their
                          // window, while club.firsts holds the time at which they got there.
                          if (category != categoryOf(title) || !findResident(server, userId)) return;
                          int& sum = sums[userId];
                          // Catches the moment when the sum crosses the limit. With 100 needed, a
                          // sum of 80 and 30 more points, 80 is below and 110 is not, so this is
                          // the time. An equally early award stays with whoever already holds it.
                          if (sum < needed && sum + points >= needed && (!award || earned < award->timestamp))
                              award = {earned, userId};
                          sum += points;
                      });
        } else if (when >= season.end()) {
            if (const auto leader = shown.getTitleLeader(title)) award = {season.end(), *leader};
        }
        if (award) shown.titles[title] = *award;
    }
}

const Map<std::string, Clubs::Season>& Clubs::completedSeasons(const StoredClub& club, Instant when) {
    // Players' clubs, and those of residents once stored, carry their own past. Only untouched
    // clubs of residents have theirs worked out below.
    if (!findResidentClub(server, club.id) || server.shared().has<StoredClub>(club.id)) return club.completedSeasons;
    static const Map<std::string, Season> none;
    const ClubSeason* present = seasons.at(when);
    if (!present) return none;
    auto& [number, past] = pasts[club.id];
    // Kept until the number of the present season changes. A club with an empty past is worked out
    // again at each call.
    if (number == present->number && !past.empty()) return past;
    number = present->number;
    past.clear();
    // If seasonsWorkedOut were 4 and the present season number 10, this would go through 6 to 9.
    // Seasons that began before the club was founded are left out.
    for (int before = present->number - seasonsWorkedOut; before < present->number; ++before)
        if (const ClubSeason* season = seasons.number(before); season && season->start() >= club.founded)
            past[season->id] = seasonOf(club, *season, season->end(), Detail::Short);
    return past;
}

// The tables of the past are the same for all clubs of residents, and quicker than the seasons of each of them.
int Clubs::pointsBefore(const ClubSeason& season, const std::string& clubId) {
    const StoredClub* club = find(clubId);
    if (!club) return 0;
    int sum = 0;
    if (server.shared().has<StoredClub>(clubId)) {
        for (auto& [id, past] : club->completedSeasons) sum += past.getTotalClubPoints();
        return sum;
    }
    // The range and the founding rule are the same as in completedSeasons; change them together,
    // or the all-time board will not match the seasons shown.
    for (int before = season.number - seasonsWorkedOut; before < season.number; ++before)
        if (const ClubSeason* past = seasons.number(before); past && past->start() >= club->founded)
            if (const ClubStanding* its = standing(*past, past->end(), clubId)) sum += its->total();
    return sum;
}

void Clubs::prepare() {
    constexpr int clubsAtOnce = 10;
    const ClubSeason* present = seasons.at(server.now());
    if (!present) return;
    // A new season starts the preparation over, as the range of past seasons has moved on by one.
    if (prepared.season != present->number) prepared = {.season = present->number};
    if (prepared.seasons < seasonsWorkedOut) {
        // Each call does a small share, so it has to be called again and again. The tables of past
        // seasons come first, one per call from the latest back, because completedSeasons reads
        // its standings from them; then ten clubs at a time.
        const ClubSeason* before = seasons.number(present->number - ++prepared.seasons);
        if (before) standings(*before, server.now());
        return;
    }
    const auto& residents = residentClubs(server);
    for (int i = 0; i < clubsAtOnce && prepared.clubs < residents.size(); ++i)
        completedSeasons(residents[prepared.clubs++], server.now());
}

GuildSeasonDivision Clubs::lastDivision(const Map<std::string, Season>& completed) {
    if (completed.empty()) return {};
    // Takes the last key as the latest season, so the ids must sort in order of time.
    const auto& cohort = std::prev(completed.end())->second.cohortData;
    return cohort ? cohort->division : GuildSeasonDivision::TIN;
}

// Whoever searches for clubs asks this of all of them. For clubs of residents it stands in the table of the last
// season.
GuildSeasonDivision Clubs::lastDivision(const StoredClub& club, Instant when) {
    if (server.shared().has<StoredClub>(club.id)) return lastDivision(club.completedSeasons);
    const ClubSeason* present = seasons.at(when);
    const ClubSeason* last = present ? seasons.number(present->number - 1) : nullptr;
    // Reads one row instead of working out all past seasons of the club, which matters in a search
    // through all clubs.
    const ClubStanding* its = last && last->start() >= club.founded ? standing(*last, last->end(), club.id) : nullptr;
    return its ? its->cohortDivision : GuildSeasonDivision::TIN;
}

std::vector<SeasonScoreSnapshot> Clubs::averages(const ClubSeason& season, Instant when) {
    std::vector<SeasonScoreSnapshot> snapshots;
    // One snapshot for each window, even without points, so the window number from eachScore can
    // serve as the index.
    for (const Instant begin : season.windows) snapshots.push_back({.windowStart = begin});
    const auto clubs = all();
    for (const StoredClub* club : clubs)
        eachScore(*club, season, inSteps(season, when),
                  [&](const std::string&, int window, GuildPointsCategory category, int points, Instant) {
                      auto& snapshot = snapshots[std::size_t(window)];
                      snapshot.overallPoints.total += points;
                      snapshot.eventPoints[category].total += points;
                  });
    for (auto& snapshot : snapshots) {
        // Total and population are handed over undivided: 200 points among 4 clubs stay 200 and 4.
        // Clubs without any points count in the population too.
        snapshot.overallPoints.population = int(clubs.size());
        for (auto& [category, points] : snapshot.eventPoints) points.population = int(clubs.size());
    }
    return snapshots;
}

}
