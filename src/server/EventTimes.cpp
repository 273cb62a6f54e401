/*
 * Works out when the runs of repeating series take place, from the versions in which each series
 * was written. The constructor hands the versions to Times::add in the order in which they were
 * written, which settles the first start and the interval that all numbers count by. The start of
 * a run is then first + interval * number, while versionAt and isMended choose the version that
 * gives it its stages. Runs are built anew by runBy when asked for, so the queries share no state
 * but the versions, and isCalledOff tells which runs do not count.
 */
#include "server/EventTimes.h"

#include <algorithm>
#include <stdexcept>

#include "engine/describe/Fields.h"
#include "engine/text/PlainText.h"

namespace Game {

static constexpr int mostAtOnce = 100;  // of one series

// Plain division cuts towards 0 and would turn -1 h / 24 h into 0. The rest of -1 h is negative,
// so one is taken off and the result is -1. The interval must not be 0.
static std::int64_t wholeTimes(Duration length, Duration interval) {  // rounds down, also for negative values
    return length / interval - (length % interval < Duration() ? 1 : 0);
}

// The last of the times is an end and begins no stage, hence the + 2. With times on days 0, 2, 5
// and 9, day 5 gives stage 2, and so does day 20.
int EventRun::stageAt(Instant when) const {
    int stage = 0;
    while (stage + 2 < int(times.size()) && times[std::size_t(stage + 1)] <= when) ++stage;
    return stage;
}

std::pair<std::string, int> EventRun::partsOf(const std::string& id) {
    const auto dash = id.rfind('-');
    const int number = dash == id.npos ? -1 : readNumber<int>(id.substr(dash + 1)).value_or(-1);
    const std::string series = id.substr(0, dash);
    // Writing the id anew and comparing admits one spelling for each run: "cup-7" gives 7, but
    // "cup-07" gives -1, and so does a text without a dash.
    return {series, series + "-" + std::to_string(number) == id ? number : -1};
}

// --- one series

void EventTimes::Series::describe(Fields<Series>& f) {
    f("first", &Series::first), f("interval", &Series::interval);
    f("stages", &Series::stages), f("length", &Series::length);
    f("calledOff", &Series::calledOff);
}

Duration EventTimes::Series::duration() const {
    Duration all = length ? length->duration() : Duration();
    for (auto& stage : stages) all += stage.duration();
    return all;
}
bool EventTimes::Series::isTooOften() const {
    // With a new start each day, a run of 100 days is still allowed and one of 101 days is not.
    return interval && toSeconds(duration()) > mostAtOnce * toSeconds(interval->duration());
}
void EventTimes::Series::check() const {
    const auto isAboveZero = [](const Period& period) { return period.duration() > Duration(); };
    // stages.empty() == !length is true if both are given or neither is, so exactly one of them
    // has to be there.
    if (stages.empty() == !length || !std::ranges::all_of(stages, isAboveZero) || (length && !isAboveZero(*length)) ||
        (interval && !isAboveZero(*interval)))
        throw std::runtime_error("the series needs a length or stages, and an interval above 0 or none");
    if (isTooOften()) throw std::runtime_error("the series begins anew more than 100 times before one is over");
}

void EventTimes::Times::add(const EventTimes::Version& version) {
    Version& added = versions.emplace_back(Version{version.since, {}, {}, version.mistakes, version.mends});
    if (!version.series) return;
    const Series& series = *version.series;
    const Duration rhythm = series.interval ? series.interval->duration() : Duration();
    // The rhythm can change until the series has begun. If it was to begin on the 10th, a version
    // from the 5th may move that, but one from the 12th may not: numbers already in use would come
    // to mean other days.
    const bool hasBegun = versions.size() > 1 && (version.mends || first <= version.since);
    if (!hasBegun) first = series.first, interval = rhythm;
    hasOtherRhythm = first != series.first || interval != rhythm;
    Duration end{};
    // The ends add up: stages of 1, 2 and 1 days give 1, 3 and 4 days.
    for (auto& stage : series.stages) added.stageEnds.push_back(end += stage.duration());
    if (series.length) added.stageEnds.push_back(end = series.length->duration());
    // Covers all versions, so that addBetween looks back far enough for a run that goes by an
    // older, longer one.
    longest = std::max(longest, end);
    // Counts in the rhythm settled above. An instant before the first start gives -1, which is the
    // number of no run.
    for (Instant when : series.calledOff) added.calledOff.insert(lastBefore(when));
}

// A run counts as begun at the very instant of its start.
std::int64_t EventTimes::Times::lastBefore(Instant when) const {
    return when < first ? -1 : interval == Duration() ? 0 : wholeTimes(when - first, interval);
}

// While a series is taken out, what would have begun goes by the version with which it comes back, else by the last one.
std::size_t EventTimes::Times::versionAt(Instant when) const {
    // Goes back to the newest version in force at that instant, then forward over a gap, then back
    // if the series did not return. The last walk needs a first version that holds a series and
    // mends nothing.
    std::size_t version = versions.size() - 1;
    while (version > 0 && (versions[version].mends || versions[version].since > when)) --version;
    while (version + 1 < versions.size() && !versions[version].isForNewOnes()) ++version;
    while (!versions[version].isForNewOnes()) --version;
    return version;
}

EventRun EventTimes::Times::run(std::int64_t number, Instant asOf) const {
    EventRun run = runBy(versionAt(std::min(first + interval * number, asOf)), number);
    const std::size_t begunBy = run.version;
    // A mend names its target by distance: version 3 with mends 2 belongs to version 1. Several
    // mends of one version are tried in turn, each against the result so far.
    for (std::size_t later = begunBy + 1; later < versions.size(); ++later)
        if (later - versions[later].mends == begunBy)
            if (EventRun other = runBy(later, number); isMended(run, other)) run = std::move(other);
    run.begunBy = begunBy;
    return run;
}
// Not after its end, nor if the other one would end a stage that goes on, or begin one anew.
bool EventTimes::Times::isMended(const EventRun& run, const EventRun& later) const {
    const Instant when = versions[later.version].since;
    const auto past = [when](const EventRun& its) {
        return std::vector(its.times.begin(), std::ranges::upper_bound(its.times, when));
    };
    // The times up to the mend have to agree. If stages end on days 1 and 3 and the mend is from
    // day 2, it can move the last end to day 4, but not the first one to day 1.5.
    return when < run.end() && when < later.end() && past(run) == past(later);
}
EventRun EventTimes::Times::runBy(std::size_t version, std::int64_t number) const {
    const Instant start = first + interval * number;
    EventRun run{name, int(number), {start}, version, version, versions[version].mistakes};
    // The cap keeps an end from passing the latest instant, however long the stages are. The start
    // must not lie beyond it, which has() makes sure of.
    for (Duration end : versions[version].stageEnds) run.times.push_back(start + std::min(end, latest - start));
    return run;
}

bool EventTimes::Times::isCalledOff(const EventRun& run) const {
    std::size_t since = versions.size();
    while (since > 0 && (versions[since - 1].mends || versions[since - 1].callsOff(run.number))) --since;
    return since == 0 || (since < versions.size() && versions[since].since < run.end());
}

void EventTimes::Times::addBetween(std::vector<EventRun>& runs, Instant from, Instant to) const {
    const bool isOnce = interval == Duration();
    const std::int64_t last = lastBefore(to);
    // No run is longer than `longest`, so lower numbers are over by `from`. With a daily start, a
    // longest of 3 days and `from` on day 10, it begins at 7 + 1 = 8, as run 7 ends on day 10 at
    // the latest. A series that takes place once has no interval to divide by.
    for (auto number = isOnce ? 0 : std::max<std::int64_t>(wholeTimes(from - first - longest, interval) + 1, 0);
         number <= last; ++number)
        if (EventRun one = run(number); one.end() > from && !isCalledOff(one)) runs.push_back(std::move(one));
}

// --- all of them

EventTimes::EventTimes(const Named& series) {
    for (auto& [name, versions] : series) {
        Times& times = all.emplace_back();
        times.name = name;
        for (auto& version : versions) times.add(version);
    }
}

std::vector<EventRun> EventTimes::between(Instant from, Instant to) const {
    std::vector<EventRun> runs;
    for (auto& series : all) series.addBetween(runs, from, to);
    std::ranges::stable_sort(runs, {}, &EventRun::start);
    return runs;
}

std::optional<EventRun> EventTimes::next(Instant after) const {
    std::optional<EventRun> next;
    for (auto& series : all) {
        // A series that was taken out calls off each number to come, so the search below would go
        // on to the year 9999.
        if (series.isTakenOut()) continue;
        // For a series that takes place once and has begun this is 1, which has() refuses.
        std::int64_t number = series.lastBefore(after) + 1;
        while (series.has(number) && series.isCalledOff(series.run(number))) ++number;
        if (!series.has(number)) continue;
        EventRun run = series.run(number);
        if (!next || run.start() < next->start()) next = std::move(run);
    }
    return next;
}

const EventTimes::Times* EventTimes::find(const std::string& series) const {
    const auto found = std::ranges::find(all, series, &Times::name);
    return found == all.end() ? nullptr : &*found;
}
std::optional<EventRun> EventTimes::find(const std::string& series, int number, Instant asOf) const {
    const Times* times = find(series);
    if (!times || !times->has(number)) return std::nullopt;
    EventRun run = times->run(number, asOf);
    return times->isCalledOff(run) ? std::nullopt : std::optional(std::move(run));
}
std::optional<EventRun> EventTimes::findCalledOff(const std::string& series, int number) const {
    const Times* times = find(series);
    if (!times || !times->has(number)) return std::nullopt;
    EventRun run = times->run(number);
    return times->isCalledOff(run) ? std::optional(std::move(run)) : std::nullopt;
}
// Takes the version as given, without mends or call-offs. The caller must name a known series and
// one of its versions.
EventRun EventTimes::by(std::size_t version, const std::string& series, int number) const {
    return find(series)->runBy(version, number);
}

std::vector<EventTimes::Change> EventTimes::changes(const Map<std::string, Instant>& lastLooks, Instant now) const {
    std::vector<Change> changes;
    for (auto& series : all) {
        const Instant* last = lastLooks.get(series.name);
        std::vector<EventRun> runs;
        series.addBetween(runs, last ? *last : now, now);
        for (auto& run : runs) {
            const int stages = int(run.times.size()) - 1;
            for (int stage = 0; stage <= stages; ++stage) {
                const Instant when = run.times[std::size_t(stage)];
                // A change at the very instant of the last look was told then, while one at `now`
                // is told now.
                if (when > now || (last && when <= *last)) continue;
                const auto what = stage == 0       ? EventChange::Began
                                  : stage < stages ? EventChange::NextStage
                                                   : EventChange::Ended;
                // Times on Monday, Wednesday and Friday make two stages: Wednesday begins stage 1
                // and Friday ends it, so the end must not count as stage 2.
                changes.push_back({what, run, std::min(stage, stages - 1), when});
            }
        }
    }
    std::ranges::stable_sort(changes, {}, [](const Change& change) { return std::pair(change.when, change.what); });
    return changes;
}

std::vector<std::string> EventTimes::names() const {
    std::vector<std::string> names;
    for (auto& series : all) names.push_back(series.name);
    return names;
}
bool EventTimes::has(const std::string& series) const { return find(series); }
bool EventTimes::isOnce(const std::string& series) const {
    const Times* times = find(series);
    return times && times->interval == Duration();
}
bool EventTimes::hasOtherRhythm(const std::string& series) const {
    const Times* times = find(series);
    return times && times->hasOtherRhythm;
}

}
