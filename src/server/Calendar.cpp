#include "server/Calendar.h"

namespace Game {

namespace {

constexpr Duration lookAgain = 1s, afterFailure = 1min;

// For one file of events: up to when the changes of each series have been reported.
struct EventsTold {
    Map<std::string, Instant> until;
    static void describe(Fields<EventsTold>& f) { f("until", &EventsTold::until); }
};

std::int64_t wholeTimes(Duration length, Duration interval) {  // rounds down, also for negative values
    return length / interval - (length % interval < Duration() ? 1 : 0);
}

}

int EventRun::stageAt(Instant when) const {
    int stage = 0;
    while (stage + 2 < int(times.size()) && times[std::size_t(stage + 1)] <= when) ++stage;
    return stage;
}

void EventTimes::Series::describe(Fields<Series>& f) {
    f("first", &Series::first), f("interval", &Series::interval);
    f("stages", &Series::stages), f("length", &Series::length);
    f("calledOff", &Series::calledOff);
}

EventTimes::EventTimes(const Named& series) {
    for (auto& [name, one] : series) {
        Times times{name, one.first, one.interval ? one.interval->duration() : Duration(), {}, {}};
        std::vector<Period> stages = one.stages;
        if (one.length) stages.push_back(*one.length);
        Duration end{};
        bool isSound =
            !stages.empty() && !(one.length && !one.stages.empty()) && (!one.interval || times.interval > Duration());
        for (auto& stage : stages) {
            isSound = isSound && stage.duration() > Duration();
            times.stageEnds.push_back(end += stage.duration());
        }
        if (!isSound)
            throw std::runtime_error("the series " + name +
                                     " needs a length or stages, and an interval above 0 or none");
        for (Instant when : one.calledOff) times.calledOff.insert(times.lastBefore(when));
        all.push_back(std::move(times));
    }
}

std::int64_t EventTimes::Times::lastBefore(Instant when) const {
    return when < first ? -1 : interval == Duration() ? 0 : wholeTimes(when - first, interval);
}

EventRun EventTimes::Times::run(std::int64_t number) const {
    const Instant start = first + interval * number;
    EventRun run{name, int(number), {start}};
    for (Duration end : stageEnds) run.times.push_back(start + end);
    return run;
}

void EventTimes::Times::addBetween(std::vector<EventRun>& runs, Instant from, Instant to) const {
    const Duration length = stageEnds.back();
    if (to < first) return;
    if (interval == Duration()) {
        if (first + length > from && !calledOff.contains(0)) runs.push_back(run(0));
        return;
    }
    const std::int64_t last = wholeTimes(to - first, interval);
    for (auto number = std::max<std::int64_t>(wholeTimes(from - first - length, interval) + 1, 0); number <= last;
         ++number)
        if (!calledOff.contains(number)) runs.push_back(run(number));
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
        std::int64_t number = series.lastBefore(after) + 1;
        while (series.calledOff.contains(number)) ++number;
        if (number > 0 && series.interval == Duration()) continue;
        EventRun run = series.run(number);
        if (!next || run.start() < next->start()) next = std::move(run);
    }
    return next;
}

const EventTimes::Times* EventTimes::timesOf(const std::string& series, int number) const {
    const auto found = std::ranges::find(all, series, &Times::name);
    return found != all.end() && found->has(number) ? &*found : nullptr;
}
std::optional<EventRun> EventTimes::find(const std::string& series, int number) const {
    const Times* times = timesOf(series, number);
    return times && !times->calledOff.contains(number) ? std::optional(times->run(number)) : std::nullopt;
}
std::optional<EventRun> EventTimes::findCalledOff(const std::string& series, int number) const {
    const Times* times = timesOf(series, number);
    return times && times->calledOff.contains(number) ? std::optional(times->run(number)) : std::nullopt;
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
                if (when > now || (last && when <= *last)) continue;
                const auto what = stage == 0       ? EventChange::Began
                                  : stage < stages ? EventChange::NextStage
                                                   : EventChange::Ended;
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

EventChanges::EventChanges(GameServer& server, std::string file, const EventTimes& times, Duration late,
                           std::function<void(const EventTimes::Change&)> hearer)
    : server(server), file(std::move(file)), times(times), late(late), hearer(std::move(hearer)) {
    server.every(lookAgain, [this] { look(); });
    server.when(PlayerMoment::Came, [this](ServerPlayer&) { look(); });
}

void EventChanges::look() {
    if (server.now() < notBefore) return;
    const Instant now = server.now() - late;
    const auto& until = server.shared().get<EventsTold>(file).until;
    const auto changes = times.changes(until, now);
    const auto names = times.names();
    if (changes.empty() && std::ranges::all_of(names, [&](auto& name) { return until.contains(name); })) return;
    notBefore = server.now() + afterFailure;
    for (auto& change : changes) hearer(change);
    for (auto& name : names) server.shared().change<EventsTold>(file).until[name] = now;
    notBefore = {};
}

}
