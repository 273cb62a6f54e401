#pragma once
#include "server/WrittenContent.h"

// Knows when events, seasons and offers take place. Designers write them in content/events (see the README there).
//
//     class CupPage : public ServerPage {
//     public:
//         explicit CupPage(GameServer& server) : server(server), cups(server, "cups.json") {
//             cups.tryAll([this](const Calendar<Cup>::Run& cup) { pointsIn(cup); });
//             cups.whenChanged([this](const Calendar<Cup>::Change& change) {
//                 if (change.what == EventChange::Ended) settle(change.run.id(), change.run.entry->rewards);
//             });
//         }
//         void show(ServerPlayer& player) {
//             for (auto& run : cups.on(server.now())) ...  // run.id(), run.entry->holes, run.end()
//         }
//         GameServer& server;
//         Calendar<Cup> cups;
//     };
namespace Game {

// One occurrence of a series.
struct EventRun {
    std::string series;
    int number = 0;              // counts from 0 in its series, and never changes
    std::vector<Instant> times;  // the start of each stage, and the end of the last one

    std::string id() const { return series + "-" + std::to_string(number); }  // unique in its file
    Instant start() const { return times.front(); }
    Instant end() const { return times.back(); }  // the first instant at which it no longer runs
    int stageAt(Instant when) const;              // before the start the first one, after the end the last one
};

enum class EventChange { Ended, NextStage, Began };  // the order for changes at the same instant

// Knows when the series of one file take place. It does not get slower for series that began long ago.
class EventTimes {
public:
    struct Series {
        Instant first{};                 // when it takes place for the first time
        std::optional<Period> interval;  // from one start to the next; none: it takes place once
        std::vector<Period> stages;      // the length of each stage
        std::optional<Period> length;    // used if there are no stages
        std::vector<Instant> calledOff;  // the run that would have begun last at each of these does not take place
        static void describe(Fields<Series>& f);
    };
    struct Change {
        EventChange what{};
        EventRun run;
        int stage = 0;  // the stage that begins, or has ended
        Instant when{};
    };
    using Named = Map<std::string, Series>;

    EventTimes() = default;
    explicit EventTimes(const Named& series);  // Throws std::runtime_error for a series that could never run

    std::vector<EventRun> between(Instant from, Instant to) const;  // all that run at some time in between, sorted
    std::optional<EventRun> next(Instant after) const;              // the next one that begins after this instant
    std::optional<EventRun> find(const std::string& series, int number) const;
    std::optional<EventRun> findCalledOff(const std::string& series, int number) const;  // none if it takes place

    // Lists in order what has changed since the last look at each series. For a new series, it lists the changes that
    // led to the runs of now.
    std::vector<Change> changes(const Map<std::string, Instant>& lastLooks, Instant now) const;
    std::vector<std::string> names() const;

private:
    struct Times {
        std::string name;
        Instant first;
        Duration interval;                // 0: it takes place once
        std::vector<Duration> stageEnds;  // counted from the start
        std::set<std::int64_t> calledOff;
        bool has(std::int64_t number) const { return number == 0 || (number > 0 && interval != Duration()); }
        std::int64_t lastBefore(Instant when) const;  // the number of the last one that has begun; below 0: none
        EventRun run(std::int64_t number) const;
        void addBetween(std::vector<EventRun>& runs, Instant from, Instant to) const;
    };
    const Times* timesOf(const std::string& series, int number) const;  // none if there is no such time
    std::vector<Times> all;
};

// Reports when events begin and end. While the server runs, this takes a second at most. Changes that came while the
// server slept are reported when it wakes up, before a player comes in. Each change is reported once. If the listener
// throws, all new changes are undone and reported again a minute later.
class EventChanges {
public:
    EventChanges(GameServer& server, std::string file, const EventTimes& times, Duration late,
                 std::function<void(const EventTimes::Change&)> hearer);
    EventChanges(const EventChanges&) = delete;
    void look();

private:
    GameServer& server;
    const std::string file;
    const EventTimes& times;
    const Duration late;
    const std::function<void(const EventTimes::Change&)> hearer;
    Instant notBefore{};
};

// The series of a file together with their entries, which take turns. It lives as long as the page that owns it. While the
// server runs, the file is read anew within a minute after it has changed. What is wrong in it is told when it is read. An
// entry that is of no use keeps its turn, and nothing happens then.
template <class Entry>
class Calendar {
public:
    struct Run : EventRun {
        const Entry* entry;  // never null; lives as long as the calendar
    };
    struct Change {
        EventChange what;
        Run run;
        int stage;     // the stage that begins, or has ended
        Instant when;  // may be long ago
    };
    struct Series : EventTimes::Series {  // as it is written in the file
        std::vector<Entry> entries;
        static void describe(Fields<Series>& f) {
            f.template inherit<EventTimes::Series>();
            f("entries", &Series::entries);
        }
    };

    // If there is no file, nothing ever runs. `names` checks what only this file names (readContent).
    Calendar(GameServer& server, const std::string& file, WrittenReferences names = {})
        : server(server), file(file), path("events/" + file), names(std::move(names)) {
        read();
        whenWritten(server, path, [this] {
            read();
            if (use) tryAll();
            if (written) written();
        });
    }
    Calendar(const Calendar&) = delete;

    // All events that run at this instant, sorted by their start.
    std::vector<Run> on(Instant when) const { return between(when, when); }
    std::vector<Run> between(Instant from, Instant to) const {
        std::vector<Run> runs;
        for (auto& run : times.between(from, to))
            if (auto found = withEntry(run)) runs.push_back(*found);
        return runs;
    }
    std::optional<Run> next(Instant after) const {
        constexpr int most = 1000;  // entries of no use to skip: perhaps all are
        auto next = times.next(after);
        for (int i = 0; next && i < most; ++i, next = times.next(next->start()))
            if (auto found = withEntry(*next)) return found;
        return std::nullopt;
    }
    std::optional<Run> find(const std::string& name, int number) const {
        const auto run = times.find(name, number);
        return run ? withEntry(*run) : std::nullopt;
    }
    // For giving back what players had paid for it.
    std::optional<Run> findCalledOff(const std::string& name, int number) const {
        const auto run = times.findCalledOff(name, number);
        return run ? withEntry(*run) : std::nullopt;
    }

    // Uses each entry as its first event will. If that throws, the mistake is told now, and not on that day, when
    // players are there.
    void tryAll(std::function<void(const Run&)> tried) {
        use = std::move(tried);
        tryAll();
    }

    // Called when somebody has written the file anew: what runs may be another thing than before.
    void follow(std::function<void()> hearer) { written = std::move(hearer); }

    void eachEntry(const std::function<void(const Entry&)>& see) const {
        for (auto& [name, one] : series)
            for (const Entry& entry : one.entries) see(entry);
    }

    // Call this once for each calendar. With `late` the listener is called that much later than each change, so that
    // actions that players took in time have arrived.
    void whenChanged(std::function<void(const Change&)> hearer, Duration late = {}) {
        changes.emplace(server, file, times, late,
                        [this, hearer = std::move(hearer)](const EventTimes::Change& change) {
                            if (const auto run = withEntry(change.run))
                                hearer({change.what, *run, change.stage, change.when});
                        });
    }

    // Reports at once all changes that would be reported soon. For code whose results depend on them.
    void catchUp() {
        if (changes) changes->look();
    }

private:
    void read() {
        earlier.push_back(std::move(series));
        series = readContent<Map<std::string, Series>>(server, path, names);
        series.eraseIf([&](auto& each) {
            return !isOfUse(server, path, {each.first}, [&] {
                if (each.second.entries.empty()) throw std::runtime_error("the series has no entries");
                EventTimes({{each.first, each.second}});
            });
        });
        EventTimes::Named named;
        for (auto& [name, one] : series) named[name] = one;
        times = EventTimes(named);
    }

    void tryAll() {
        for (auto& [name, one] : series)
            for (std::size_t i = 0; i < one.entries.size(); ++i) {
                const auto run = find(name, int(i));
                if (run && !isOfUse(server, path, {name, "entries", std::to_string(i)}, [&] { use(*run); }))
                    useless.insert(run->entry);
            }
    }

    std::optional<Run> withEntry(const EventRun& run) const {
        const auto& entries = series.at(run.series).entries;
        const Entry* entry = &entries[std::size_t(run.number) % entries.size()];
        return useless.contains(entry) ? std::nullopt : std::optional<Run>({run, entry});
    }

    GameServer& server;
    const std::string file, path;
    const WrittenReferences names;
    Map<std::string, Series> series;
    std::vector<Map<std::string, Series>> earlier;  // their entries may still be in use
    std::set<const Entry*> useless;
    std::function<void(const Run&)> use;
    std::function<void()> written;
    EventTimes times;
    std::optional<EventChanges> changes;
};

}
