/*
 * Turns the calendar's runs into numbered club seasons and works out what residents earn in them.
 * at() ties a moment to a number and notes its series in the server's shared state; number() and
 * find() look numbers up there. Built seasons are kept in known and residents' days in workedOut,
 * and number() drops a season's days when its id or times have changed. formCohorts then groups
 * and ranks clubs by the points in their standings.
 */
#include "features/clubs/server/ClubSeasons.h"

#include <cmath>

#include "engine/text/PlainText.h"
#include "features/clubs/server/ResidentClubs.h"
#include "server/GameDataPage.h"
#include "server/WrittenContent.h"

namespace Game {

static constexpr Duration windowLength = std::chrono::days(1);
static constexpr Duration farthestAhead = std::chrono::days(100);  // seasons are kept, and anybody may ask for any
static constexpr std::size_t mostWorkedOut = 6'000;  // seasons of residents that are remembered: some of all clubs

// The series by which seasons have gone, one after the other.
struct ClubSeries {
    // A season's number is before plus the run's own number. If one series ended at 12 and the
    // next is met at its run 3, that one gets before 10, so its run 3 becomes season 13 and its
    // run 4 season 14.
    struct One {
        std::string name;
        int before = 0;  // what its own numbers leave out: seasons of other series
        int latest = 0;  // the last season that has begun by it
        static void describe(auto& f) { f("name", &One::name), f("before", &One::before), f("latest", &One::latest); }
    };
    std::vector<One> all;
    static void describe(Fields<ClubSeries>& f) { f("all", &ClubSeries::all); }
};

// --- one season

GuildSeasonStage ClubSeason::stageOf(Instant when) const {
    return when >= config->seasonEnd      ? GuildSeasonStage::END_SEASON
           : when >= config->finalsStart  ? GuildSeasonStage::FINALS
           : when >= config->playoffStart ? GuildSeasonStage::PLAYOFFS
                                          : GuildSeasonStage::REGULAR_SEASON;
}
// Steps back from the first window that begins after the given moment. Before the first window
// this gives 0.
int ClubSeason::windowAt(Instant when) const {
    return std::max(0, int(std::ranges::upper_bound(windows, when) - windows.begin()) - 1);
}
Instant ClubSeason::windowEnd(int window) const {
    return window + 1 < int(windows.size()) ? windows[std::size_t(window) + 1] : end();
}

// --- all seasons

ClubSeasons::ClubSeasons(GameServer& server)
    : server(server),
      calendar(server, "clubs.json", noSeries,
               {{typeid(decltype(Name::title)),
                 [&server](auto& title, auto&) { return missingText(server, "guilds.season." + title + "-title"); }}}),
      rules(readContent<GuildSeasonConfig>(server, "clubs/season.json")),
      tours(std::max(1, int(gameDataOf(server).h2hConfig.size()))) {
    for (auto& [division, types] : rules.activeRewardConfigs)
        for (auto& [type, places] : types)
            for (auto& [place, item] : places) item.bracket = division, item.type = type, item.place = place;
    for (auto& [division, item] : rules.passiveRewardConfigs) item.bracket = division;
}

// Looks for a series that counts one of the runs, the newest first. Only the last series may grow,
// because the numbers after an older one's latest belong to its successors. If none fits, the
// first run opens a new series with the next free number.
const ClubSeason* ClubSeasons::at(Instant when) {
    const auto runs = calendar.on(when);
    if (runs.empty()) return nullptr;
    const auto& series = server.shared().get<ClubSeries>().all;
    for (std::size_t i = series.size(); i-- > 0;)
        for (auto& run : runs) {
            const int its = series[i].before + run.number;
            const bool isNew = its > series[i].latest;
            if (run.series != series[i].name || (isNew && i + 1 < series.size())) continue;
            if (isNew) server.shared().change<ClubSeries>().all.back().latest = its;
            return number(its);
        }
    const auto& run = runs.front();
    const int first = series.empty() ? run.number : series.back().latest + 1;
    server.shared().change<ClubSeries>().all.push_back({run.series, first - run.number, first});
    return number(first);
}

// latest rises from series to series, so the first one that reaches the number counts it. With
// series ending at 12 and 20, number 13 belongs to the second; 25 is looked up there too, as a
// season still to come.
std::optional<Calendar<ClubSeasons::Name>::Run> ClubSeasons::runOf(int number) const {
    const auto& series = server.shared().get<ClubSeries>().all;
    if (series.empty() || number < 0) return std::nullopt;
    const auto found = std::ranges::lower_bound(series, number, {}, &ClubSeries::One::latest);
    const auto& its = found == series.end() ? series.back() : *found;
    return calendar.find(its.name, number - its.before);
}

std::string ClubSeasons::idOf(const Calendar<Name>::Run& run, int number) {
    return run.entry->title + "_***_" + std::to_string(number);
}

// Gives the remembered season unless the calendar now names or times it differently; then the
// entry is filled anew in place. Pointers to it stay valid, since a map does not move its entries,
// but what they show changes. Null unless the run has exactly four times.
const ClubSeason* ClubSeasons::number(int number) {
    const auto run = runOf(number);
    if (!run || run->times.size() != 4) return nullptr;
    const std::string id = idOf(*run, number);
    ClubSeason& season = known[number];
    if (season.id == id && season.times == run->times) return &season;
    // Each list of remembered days is as long as the season's windows, so it must go when these
    // are rebuilt.
    std::erase_if(workedOut, [number](auto& each) { return int(each.first >> 32) == number; });
    season = {.number = number, .id = id, .times = run->times};  // the host may have written it anew, or mended it
    auto config = std::make_shared<GuildSeasonConfig>(rules);
    config->guildSeasonId = config->pointsConfig.guildSeasonId = season.id;
    config->seasonStart = run->times[0], config->playoffStart = run->times[1];
    config->finalsStart = run->times[2], config->seasonEnd = run->times[3];
    // Windows start anew with each stage, so none spans two stages. A stage of 60 hours gets
    // three, the last only 12 hours long.
    for (std::size_t stage = 0; stage + 1 < run->times.size(); ++stage)
        for (Instant begin = run->times[stage]; begin < run->times[stage + 1]; begin += windowLength)
            season.windows.push_back(begin);
    season.config = std::move(config);
    return &season;
}

// Reads the number behind the last underscore, then compares the whole id, so that a right number
// with a wrong title finds nothing.
const ClubSeason* ClubSeasons::find(const std::string& id) {
    at(server.now());  // the series is known from then on
    const auto its = readNumber<int>(id.substr(id.rfind('_') + 1));
    const auto run = its ? runOf(*its) : std::nullopt;
    // Has to come before number(), which would store a season for each far number that is asked
    // for.
    if (!run || run->start() > server.now() + farthestAhead) return nullptr;
    const ClubSeason* season = number(*its);
    const bool isMeant = season && (season->id == id || idOf(calendar.asBegun(*run), *its) == id);
    return isMeant ? season : nullptr;
}

// --- residents

const ClubSeasons::Day& ClubSeasons::earned(const Resident& resident, const ClubSeason& season, int window) {
    if (const auto& known = dayOf(resident, season, window)) return *known;
    // This also drops the empty entry that dayOf has just made, so the entry is looked up again
    // below.
    if (workedOut.size() > mostWorkedOut) workedOut.clear();
    const GuildSeasonStage stage = season.stageOf(season.windows[std::size_t(window)]);
    // Days of the regular season stand alone, so workOutTogether can ask for them here without
    // coming back to itself. Later stages are shared out within the club, so one request fills the
    // whole stage for all members.
    const StoredClub* club =
        stage == GuildSeasonStage::REGULAR_SEASON ? nullptr : findResidentClub(server, firstClubOf(server, resident));
    if (!club) return dayOf(resident, season, window).emplace(workOut(resident, season, window));
    workOutTogether(*club, season, stage);
    return dayOf(resident, season, window).value();
}

// Those of a season lie side by side, since boards go through all of them.
std::optional<ClubSeasons::Day>& ClubSeasons::dayOf(const Resident& resident, const ClubSeason& season, int window) {
    auto& days = workedOut[std::uint64_t(season.number) << 32 | std::uint64_t(resident.number)];
    if (days.empty()) days.resize(season.windows.size());
    return days[std::size_t(window)];
}

// The first pass adds up the regular season, which decides the division, and goes through
// earned(), which may clear workedOut. Only the second pass keeps pointers to days, and it uses
// dayOf directly, so nothing clears them away meanwhile.
void ClubSeasons::workOutTogether(const StoredClub& club, const ClubSeason& season, GuildSeasonStage stage) {
    std::vector<const Resident*> members;
    for (auto& member : club.members) members.push_back(findResident(server, member.userId));
    int before = 0;  // in the regular season
    for (int window = 0; window < int(season.windows.size()); ++window)
        if (season.stageOf(season.windows[std::size_t(window)]) == GuildSeasonStage::REGULAR_SEASON)
            for (const Resident* member : members)
                for (auto& each : earned(*member, season, window)) before += each.points;

    int all = 0;  // if they play as always
    std::vector<Day*> days;
    for (int window = 0; window < int(season.windows.size()); ++window)
        if (season.stageOf(season.windows[std::size_t(window)]) == stage)
            for (const Resident* member : members) {
                days.push_back(&dayOf(*member, season, window).emplace(workOut(*member, season, window)));
                for (auto& each : *days.back()) all += each.points;
            }
    const auto* bracket = rules.bracketConfigs.brackets.get(rules.bracketConfigs.getDivisionForPoints(before));
    const bool arePlayoffs = stage == GuildSeasonStage::PLAYOFFS;
    const int most = !bracket ? 0 : arePlayoffs ? bracket->botPlayoffMax : bracket->botFinalsMax;
    if (most <= 0) return;  // the rules say nothing of this division
    const int least = arePlayoffs ? bracket->botPlayoffMin : bracket->botFinalsMin;
    Random chance = members.front()->chance("for the club " + season.id + std::string(enumText(stage)));
    const int wanted = chance.between(least, std::max(least, most) + 1);
    int seen = 0, given = 0;
    for (auto* day : days) {
        for (auto& each : *day) {
            seen += each.points;
            // Each entry gets the growth of the rounded running total, so the shares add up to
            // exactly wanted. With wanted 10 and three entries of 3 points, the totals 3, 6 and 10
            // give 3, 3 and 4.
            const int upToHere = int(std::int64_t(wanted) * seen / all);
            each.points = upToHere - std::exchange(given, upToHere);
        }
        std::erase_if(*day, [](auto& each) { return each.points <= 0; });
    }
}

// About as much as a player earns who plays half a dozen matches a day, and now and then a tournament.
ClubSeasons::Day ClubSeasons::workOut(const Resident& resident, const ClubSeason& season, int window) const {
    constexpr std::size_t mostOfADay = 7 + 1 + 3;  // matches, a tournament, missions
    Day all;
    // Everything below draws from this one source in a fixed order. An added or moved draw changes
    // those after it, and with them the points of days already past.
    Random chance = resident.chance("for his club " + std::to_string(season.number * 8 + window));
    if (chance.unit() < 0.15f) return all;  // a day off
    all.reserve(mostOfADay);

    const Instant begin = season.windows[std::size_t(window)];
    const Duration length = season.windowEnd(window) - begin;
    auto add = [&](GuildPointsCategory category, int points) {
        // Within the resident's hours. Those that lie past midnight count as the first hours of the day.
        const Duration since = std::chrono::minutes(chance.between(0, resident.hours * 60));
        // Goes on to the next step, so 13:04 after the window's begin becomes 13:10. The cap keeps
        // late ones inside the window: in a full day, 23:55 becomes 23:50.
        const Duration inDay = (std::chrono::hours(resident.firstHour) + since) % windowLength;
        const Instant when = begin + std::min<Duration>((inDay / step + 1) * step, length - step);
        if (points > 0) all.push_back({when, category, points});
    };

    const auto& points = rules.pointsConfig;
    // A skill of 0.5 with 7 tours gives 1 + 3 = 4. The clamp keeps a skill of 1 on the last tour.
    const int tour = 1 + std::clamp(int(resident.skill * float(tours)), 0, tours - 1);
    if (const auto* match = points.h2hPoints.get(tour))
        for (int left = chance.between(2, 8); left > 0; --left)
            add(GuildPointsCategory::H2H, chance.unit() < 0.42f + 0.16f * resident.skill ? match->win : match->loss);
    const auto division = DivisionType(std::clamp(int(resident.skill * 6), 0, 5));
    if (const auto* places = points.tournamentRankPoints.get(division); places && !places->empty())
        if (chance.unit() < 0.45f) {
            // 0 stands for the first place and 1 for the last. At skill 0.5, best is 0.2, and a
            // draw of 0.25 gives 0.2 + 0.8 * 0.5 = 0.6, which is index 4 of 8 places.
            const float best = 0.4f * (1 - resident.skill);
            const float place = best + (1 - best) * std::sqrt(chance.unit());  // few are first
            add(GuildPointsCategory::TOURNAMENT,
                (*places)[std::size_t(std::clamp(int(place * float(places->size())), 0, int(places->size()) - 1))]
                    .seasonPoints);
        }
    if (const auto* missions = points.achievementPoints.get("daily"); missions && !missions->empty())
        for (int left = chance.between(0, 4); left > 0; --left)
            add(GuildPointsCategory::MISSION, missions->front().rewardAmount);
    std::ranges::sort(all, {}, &Earned::when);
    return all;
}

using Cohort = std::vector<ClubStanding*>;

// Ranks the clubs by their points of this stage. Those with equal points stay in the order of the stage before.
static void rankIn(Cohort& cohort, GuildSeasonStage stage, int ClubStanding::*rank) {
    const auto points = [stage](const ClubStanding* club) { return club->points[std::size_t(stage)]; };
    std::ranges::stable_sort(cohort, std::greater(), points);
    for (int place = 1; ClubStanding * club : cohort) club->*rank = place++;
}

// Clubs without points in the regular season are left out and so get no cohort. The pointers lead
// into rows, which must not be resized while they are in use.
static std::vector<ClubStanding*> byRegularSeason(std::vector<ClubStanding>& rows) {
    std::vector<ClubStanding*> order;
    for (auto& row : rows)
        if (row.points[0] > 0) order.push_back(&row);
    std::ranges::sort(order, {}, [](const ClubStanding* club) {
        return std::pair(-club->points[0], std::string_view(club->clubId));
    });
    return order;
}

// Goes once through the ordered clubs, from the highest division down; next marks the first club
// not yet placed. A division without a usable bracket leaves next where it is, so its clubs fall
// to the next lower one that forms cohorts.
void formCohorts(std::vector<ClubStanding>& rows, const ClubSeason& season, Instant when) {
    const auto& brackets = season.config->bracketConfigs;
    const auto order = byRegularSeason(rows);
    auto next = order.begin();
    for (int number = int(GuildSeasonDivision::DIAMOND); number > int(GuildSeasonDivision::TIN); --number) {
        const auto division = GuildSeasonDivision(number);
        const auto* bracket = brackets.brackets.get(division);
        if (!bracket || bracket->playoffCohortSize < 1) continue;
        const auto isBelow = [&](const ClubStanding* club) {
            return brackets.getDivisionForPoints(club->points[0]) < division;
        };
        const std::ptrdiff_t size = bracket->playoffCohortSize, count = std::find_if(next, order.end(), isBelow) - next;
        // Rounds up: 13 clubs at size 8 make 2 cohorts, whose 16 places take up to 3 clubs from
        // further down the order. Without clubs there are no cohorts, and the dealing loop does
        // not run.
        std::vector<Cohort> cohorts(std::size_t((count + size - 1) / size));
        const auto end = next + std::min(std::ssize(cohorts) * size, order.end() - next);
        for (std::size_t place = 0; next != end; ++place) cohorts[place % cohorts.size()].push_back(*next++);
        for (int cohortNumber = 1; auto& cohort : cohorts) {
            const std::string name = std::string(enumText(division)) + "-" + std::to_string(cohortNumber++);
            for (ClubStanding* club : cohort) club->cohortId = season.id + ":" + name, club->cohortDivision = division;
            rankIn(cohort, GuildSeasonStage::PLAYOFFS, &ClubStanding::playoffRank);
            if (when < season.config->finalsStart) continue;
            // The ranking above has sorted the cohort by playoff points, so cutting its tail
            // leaves those who reach the finals.
            cohort.resize(std::min(cohort.size(), std::size_t(bracket->finalsCohortSize)));
            rankIn(cohort, GuildSeasonStage::FINALS, &ClubStanding::finalsRank);
        }
    }
}

}
