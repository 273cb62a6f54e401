#pragma once
#include "server/GameDataDocument.h"
#include "server/GameServer.h"

// What runs when: events, seasons and offers, as designers write them in content/events (see the README there).
//
//     class CupPage : public ServerPage {
//     public:
//         explicit CupPage(GameServer& server) : server(server), cups(server, "cups.json") {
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

// One time that a series takes place.
struct EventRun {
    std::string series;
    int number = 0;              // in its series, from 0, and the same for ever
    std::vector<Instant> times;  // when each stage begins, and when the last one ends

    std::string id() const { return series + "-" + std::to_string(number); }  // no other in its file has it
    Instant start() const { return times.front(); }
    Instant end() const { return times.back(); }  // it does not run any more at this instant
    int stageAt(Instant when) const;              // the first one before the start, the last one after the end
};

enum class EventChange { Ended, NextStage, Began };  // in this order, where they meet

// When the series of one file take place. Costs the same however long ago they began.
class EventTimes {
public:
    struct Series {
        Instant first{};                 // when it takes place for the first time
        std::optional<Period> interval;  // from one beginning to the next; none: it does not come again
        std::vector<Period> stages;      // how long each of them is
        std::optional<Period> length;    // of what has no stages
        static void describe(Fields<Series>& f);
    };
    struct Change {
        EventChange what{};
        EventRun run;
        int stage = 0;  // the one that begins, or has ended
        Instant when{};
    };
    using Named = Map<std::string, Series>;

    EventTimes() = default;
    explicit EventTimes(const Named& series);  // Throws std::runtime_error for one that could never run

    std::vector<EventRun> between(Instant from, Instant to) const;  // that run then or for a part of it, by their start
    std::optional<EventRun> next(Instant after) const;              // the first to begin later than that
    std::optional<EventRun> find(const std::string& series, int number) const;

    // What has changed since each series was looked at last, in order. Of one that is new here, how those that run now
    // came to be.
    std::vector<Change> changes(const Map<std::string, Instant>& lastLooks, Instant now) const;
    std::vector<std::string> names() const;

private:
    struct Times {
        std::string name;
        Instant first;
        Duration interval;                // 0: it takes place once
        std::vector<Duration> stageEnds;  // from the start
        EventRun run(std::int64_t number) const;
        void addBetween(std::vector<EventRun>& runs, Instant from, Instant to) const;
    };
    std::vector<Times> all;
};

// Tells what begins and ends: while the server runs, within a second; what came while it slept, when it is awake again
// and before a player comes in. Each change is told once, whole or not at all: when a hearer throws, all that was new
// comes again a minute later.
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

// The series of a file with their entries, which take turns. Lives as long as the page that has it.
template <class Entry>
class Calendar {
public:
    struct Run : EventRun {
        const Entry* entry;  // never none; lives as long as the calendar
    };
    struct Change {
        EventChange what;
        Run run;
        int stage;     // the one that begins, or has ended
        Instant when;  // it may be long ago
    };
    struct Series : EventTimes::Series {  // as the file has it
        std::vector<Entry> entries;
        static void describe(Fields<Series>& f) {
            f.template inherit<EventTimes::Series>();
            f("entries", &Series::entries);
        }
    };

    // Without the file nothing ever runs. Throws std::runtime_error for what cannot be read.
    Calendar(GameServer& server, const std::string& file) : server(server), file(file) {
        if (auto text = Folder(server.settings().content).inside("events").read(file))
            series = fromJson<Map<std::string, Series>>(withTablesWrittenOut(readJson(*text)));
        EventTimes::Named named;
        for (auto& [name, one] : series) {
            if (one.entries.empty()) throw std::runtime_error(file + ": " + name + " has no entries");
            named[name] = one;
        }
        times = EventTimes(named);
    }
    Calendar(const Calendar&) = delete;

    // All that run at this instant, the latest to begin last.
    std::vector<Run> on(Instant when) const { return between(when, when); }
    std::vector<Run> between(Instant from, Instant to) const {
        std::vector<Run> runs;
        for (auto& run : times.between(from, to)) runs.push_back(withEntry(run));
        return runs;
    }
    std::optional<Run> next(Instant after) const { return withEntry(times.next(after)); }
    std::optional<Run> find(const std::string& name, int number) const { return withEntry(times.find(name, number)); }

    void eachEntry(const std::function<void(const Entry&)>& see) const {
        for (auto& [name, one] : series)
            for (const Entry& entry : one.entries) see(entry);
    }

    // Once for each calendar. `late`: so long after each change, when what was done in time has come in.
    void whenChanged(std::function<void(const Change&)> hearer, Duration late = {}) {
        changes.emplace(server, file, times, late,
                        [this, hearer = std::move(hearer)](const EventTimes::Change& change) {
                            hearer({change.what, withEntry(change.run), change.stage, change.when});
                        });
    }

    // Tells now what it would tell soon: for who settles something that depends on it.
    void catchUp() {
        if (changes) changes->look();
    }

private:
    Run withEntry(const EventRun& run) const {
        const auto& entries = series.at(run.series).entries;
        return {run, &entries[std::size_t(run.number) % entries.size()]};
    }
    std::optional<Run> withEntry(const std::optional<EventRun>& run) const {
        if (!run) return std::nullopt;
        return withEntry(*run);
    }

    GameServer& server;
    const std::string file;
    Map<std::string, Series> series;
    EventTimes times;
    std::optional<EventChanges> changes;
};

}
