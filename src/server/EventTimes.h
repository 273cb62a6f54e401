#pragma once
#include <set>

#include "engine/time/Time.h"
#include "models/Model.h"

namespace Game {

// One occurrence of a series.
struct EventRun {
    std::string series;
    int number = 0;              // counts from 0 in its series, and never changes
    std::vector<Instant> times;  // the start of each stage, and the end of the last one
    std::size_t version = 0;     // of its series, by which it goes
    std::size_t begunBy = 0;     // the one that was there when it began; another one if a mistake was mended since
    int mistakes = 0;            // that were told of the version by which it goes

    std::string id() const { return series + "-" + std::to_string(number); }  // unique in its file
    Instant start() const { return times.front(); }
    Instant end() const { return times.back(); }  // the first instant at which it no longer runs
    int stageAt(Instant when) const;              // before the start the first one, after the end the last one

    // What an id is made of. A text that is no id gives a number below 0, which no event has.
    static std::pair<std::string, int> partsOf(const std::string& id);
};

enum class EventChange { Ended, NextStage, Began };  // the order for changes at the same instant

// Knows when the series of one file take place, each by the version that was there when it began. If that was mended, it
// counts from when this was written; what was over by then stays over. It does not get slower for series that began long
// ago.
class EventTimes {
public:
    static constexpr Instant never = Instant::max();
    static constexpr Instant latest = std::chrono::sys_days(std::chrono::year(9999) / 12 / 31);  // that a text can name

    struct Series {
        Instant first{};                 // when it takes place for the first time
        std::optional<Period> interval;  // from one start to the next; none: it takes place once
        std::vector<Period> stages;      // the length of each stage
        std::optional<Period> length;    // used if there are no stages
        std::vector<Instant> calledOff;  // the run that would have begun last at each of these does not take place
        Duration duration() const;       // of all stages
        bool isTooOften() const;         // so many of it would run at once that nobody can have meant it
        void check() const;              // throws std::runtime_error if it could never run, or is too often
        static void describe(Fields<Series>& f);
    };
    struct Version {  // of a series, as it was written from `since` on
        Instant since{};
        std::optional<Series> series;  // none: it was taken out, which the first one never was
        int mistakes = 0;              // that were told of it
        std::size_t mends = 0;         // the version so many before this one, and counts for nothing else; 0: none
    };
    struct Change {
        EventChange what{};
        EventRun run;
        int stage = 0;  // the stage that begins, or has ended
        Instant when{};
    };
    using Named = Map<std::string, std::vector<Version>>;

    EventTimes() = default;
    explicit EventTimes(const Named& series);

    std::vector<EventRun> between(Instant from, Instant to) const;  // all that run at some time in between, sorted
    std::optional<EventRun> next(Instant after) const;              // the next one that begins after this instant
    // With `asOf` it goes by what was written then, unless it had begun before.
    std::optional<EventRun> find(const std::string& series, int number, Instant asOf = never) const;
    // None if it takes place, or was over before anybody called it off.
    std::optional<EventRun> findCalledOff(const std::string& series, int number) const;
    EventRun by(std::size_t version, const std::string& series, int number) const;

    // Lists in order what has changed since the last look at each series. For a new series, it lists the changes that
    // led to the runs of now.
    std::vector<Change> changes(const Map<std::string, Instant>& lastLooks, Instant now) const;
    std::vector<std::string> names() const;
    bool has(const std::string& series) const;  // now, or until it was taken out
    bool isOnce(const std::string& series) const;
    // Numbers and ids count in the rhythm in which a series has begun, so it keeps that. True if the file has another.
    bool hasOtherRhythm(const std::string& series) const;

private:
    struct Times {
        struct Version {
            Instant since;
            std::vector<Duration> stageEnds;  // counted from the start; empty: it was taken out
            std::set<std::int64_t> calledOff;
            int mistakes = 0;
            std::size_t mends = 0;
            bool isForNewOnes() const { return !mends && !stageEnds.empty(); }
            bool callsOff(std::int64_t number) const { return stageEnds.empty() || calledOff.contains(number); }
        };
        std::string name;
        Instant first;
        Duration interval;  // 0: it takes place once
        Duration longest{};
        std::vector<Version> versions;
        bool hasOtherRhythm = false;

        void add(const EventTimes::Version& version);
        bool isTakenOut() const { return versions.back().stageEnds.empty(); }
        bool has(std::int64_t number) const {  // clients may ask for any
            return number == 0 || (number > 0 && interval != Duration() && number <= (latest - first) / interval);
        }
        std::int64_t lastBefore(Instant when) const;  // the number of the last one that has begun; below 0: none
        std::size_t versionAt(Instant when) const;
        EventRun run(std::int64_t number, Instant asOf = never) const;
        EventRun runBy(std::size_t version, std::int64_t number) const;
        bool isMended(const EventRun& run, const EventRun& later) const;  // by the version of the other one
        bool isCalledOff(const EventRun& run) const;
        void addBetween(std::vector<EventRun>& runs, Instant from, Instant to) const;
    };
    const Times* find(const std::string& series) const;
    std::vector<Times> all;
};

}
