#pragma once
#include "server/EventTimes.h"
#include "server/GameServer.h"
#include "server/MendedContent.h"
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

// What a file in content/events has said about its series, one version after the other. The server's state keeps them for
// as long as a time that began with one may count for somebody.
class SeriesHistory {
public:
    struct Version {
        Instant since{};
        JsonText series;          // empty: it was taken out
        MistakenPlaces mistaken;  // in it
        std::size_t mends = 0;    // as in EventTimes
        friend bool operator==(const Version&, const Version&) = default;
        static void describe(Fields<Version>& f) {
            f("since", &Version::since), f("series", &Version::series), f("mistaken", &Version::mistaken);
            f("mends", &Version::mends);
        }
    };
    using Versions = std::vector<Version>;

    // Of series that count at once, only the present version is known.
    SeriesHistory(GameServer& server, std::string file, std::function<bool(const std::string& series)> countsAtOnce);
    SeriesHistory& operator=(SeriesHistory&&) = delete;
    ~SeriesHistory();

    // The file was read: takes its series as they are now. One that is no longer there was taken out, but not if a
    // mistake in the file may hide it.
    void take(const Map<std::string, JsonText>& sound, const std::set<std::string>& unsound);
    // An entry of no use is a mistake in a new version, and none any more once it is of use.
    void tried(const std::string& series, std::size_t version, std::size_t entry, bool isOfUse);
    void findMistakes();  // again, once all of them are known

    const Map<std::string, Versions>& series() const { return all; }
    const EventTimes& times() const { return known; }

private:
    bool isNew(const Version& version) const;
    MistakenPlaces placesIn(const std::string& name, const JsonText& series) const;
    void store();
    void workOutTimes();

    GameServer& server;
    const std::string file;
    const std::function<bool(const std::string&)> countsAtOnce;
    Map<std::string, Versions> all;
    std::set<std::string> unchanged;  // since the file was read before
    EventTimes known;
    GameServer::Timer firstStep = 0;
    bool hasBegun = false;  // the server knows the time from then on
};

// Reports when events begin and end. While the server runs, this takes a second at most. Changes that came while the
// server slept are reported when it wakes up, before a player comes in. Each change is reported once. If the listener
// throws, this is undone, and the changes of that event are reported again each minute until it succeeds. All others go on.
class EventChanges {
public:
    EventChanges(GameServer& server, std::string file, const EventTimes& times, Duration late,
                 std::function<void(const EventTimes::Change&)> hearer);
    EventChanges& operator=(EventChanges&&) = delete;
    void look();

private:
    void lookAtLate(const std::string& id);

    GameServer& server;
    const std::string file;
    const EventTimes& times;
    const Duration late;
    const std::function<void(const EventTimes::Change&)> hearer;
    std::set<std::string> failing;  // events that the next look puts aside
};

// Says for which series of a file a change counts at once, and not only from their next time on: for what a host says,
// gives or closes.
using CountsAtOnce = std::function<bool(const std::string& series)>;
inline bool noSeries(const std::string&) { return false; }
inline bool allSeries(const std::string&) { return true; }

// The series of a file together with their entries, which take turns. It lives as long as the page that owns it. While the
// server runs, the file is read anew within a minute after it has changed. What is wrong in it is told when it is read. An
// entry that is of no use keeps its turn, and nothing happens then.
//
// A time that has begun keeps its entry and its times whatever is written meanwhile, also over a new start of the server.
// Only a host who calls it off, or takes out its series, ends it. So no page needs to remember what an event was like.
// If a mistake was told when it began, it goes on with what the host mends there, and only there. Then a page that has given
// something by the old entry makes up for it, and what is being played stays as it was (`asBegun`).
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
    Calendar(GameServer& server, const std::string& file, CountsAtOnce atOnce = noSeries, WrittenReferences names = {})
        : server(server), file(file), path("events/" + file), names(std::move(names)), history(server, file, atOnce) {
        read();
        whenWritten(server, path, [this] {
            read();
            if (use) tryAll();
            history.findMistakes();
            if (written) written();
        });
    }
    Calendar& operator=(Calendar&&) = delete;

    // All events that run at this instant, sorted by their start.
    std::vector<Run> on(Instant when) const { return between(when, when); }
    std::vector<Run> between(Instant from, Instant to) const {
        std::vector<Run> runs;
        for (auto& run : times().between(from, to))
            if (auto found = withEntry(run)) runs.push_back(*found);
        return runs;
    }
    std::optional<Run> next(Instant after) const {
        constexpr int most = 1000;  // entries of no use to skip: perhaps all are
        auto next = times().next(after);
        for (int i = 0; next && i < most; ++i, next = times().next(next->start()))
            if (auto found = withEntry(*next)) return found;
        return std::nullopt;
    }
    // For an event that can begin before its time: it keeps what was written at `asOf`.
    std::optional<Run> find(const std::string& name, int number, Instant asOf = EventTimes::never) const {
        const auto run = times().find(name, number, asOf);
        return run ? withEntry(*run) : std::nullopt;
    }
    // With the entry that it had before a mistake in it was mended; else the same.
    Run asBegun(const Run& run) const {
        const Entry* entry = entryIn(run.begunBy, run);
        return entry ? Run{times().by(run.begunBy, run.series, run.number), entry} : run;
    }
    // From its beginning to the next one of its series; 0 if it takes place once.
    Duration intervalOf(const Run& run) const {
        return times().by(run.version, run.series, run.number + 1).start() - run.start();
    }
    // For giving back what players had paid for it. None if it was over before.
    std::optional<Run> findCalledOff(const std::string& name, int number) const {
        const auto run = times().findCalledOff(name, number);
        return run ? withEntry(*run) : std::nullopt;
    }
    // True also for a series of which nobody knows any more: whoever is in it would wait for ever.
    bool isCalledOff(const std::string& name, int number) const {
        return !has(name) || times().findCalledOff(name, number);
    }
    bool has(const std::string& name) const { return times().has(name); }  // now, or until it was taken out
    bool isOnce(const std::string& name) const { return times().isOnce(name); }
    // Also if its entry is of no use any more, such as on a course that has left the game. Then nobody hears of its end.
    bool isOver(const std::string& name, int number, Instant now) const {
        const auto run = times().find(name, number);
        return run && run->end() <= now;
    }
    // The entry whose turn comes so many times later. An event that takes another one's place can have it.
    const Entry& entryAfter(const Run& run, int times) const {
        const auto& its = *entries.at(run.series)[run.version];
        const Entry& found = its[std::size_t(run.number + times) % its.size()];
        return useless.contains(&found) ? *run.entry : found;
    }

    // Uses each entry as its first event will. If that throws, the mistake is told now, and not on that day, when
    // players are there.
    void tryAll(std::function<void(const Run&)> tried) {
        use = std::move(tried);
        tryAll();
    }

    // Called when somebody has written the file anew: what comes may be another thing than before.
    void follow(std::function<void()> hearer) { written = std::move(hearer); }

    // Those of use: of today, and of times that began earlier.
    void eachEntry(const std::function<void(const Entry&)>& see) const {
        for (auto& [name, versions] : entries)
            for (auto* version : versions)
                for (std::size_t i = 0; version && i < version->size(); ++i)
                    if (!useless.contains(&(*version)[i])) see((*version)[i]);
    }

    // Call this once for each calendar. With `late` the listener is called that much later than each change, so that
    // actions that players took in time have arrived.
    void whenChanged(std::function<void(const Change&)> hearer, Duration late = {}) {
        changes.emplace(server, file, times(), late,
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
    using Entries = std::vector<Entry>;

    const EventTimes& times() const { return history.times(); }

    void read() {
        Map<std::string, JsonText> sound;
        std::set<std::string> unsound;
        for (auto& [name, one] : readContent<Map<std::string, Series>>(server, path, names)) {
            const bool isSound = isOfUse(server, path, {name}, [&, &one = one] {
                if (one.entries.empty()) throw std::runtime_error("the series has no entries");
                // For a wrong length stands that of another series, which may take place once, for years.
                if (one.isTooOften() && mistakenPlaces(server, path, writeJson(one), name).contains("length"))
                    one.length = one.interval;
                one.check();
            });
            if (isSound)
                known.try_emplace({name, sound[name].text = writeJson(one)}, std::move(one.entries));
            else
                unsound.insert(name);
        }
        history.take(sound, unsound);
        entries = {};
        for (auto& [name, versions] : history.series())
            for (auto& version : versions) entries[name].push_back(entriesOf(name, version.series.text));
    }
    const Entries* entriesOf(const std::string& name, const std::string& series) {
        if (series.empty()) return nullptr;
        const auto [found, isNew] = known.try_emplace({name, series});
        if (isNew) found->second = readJson<Series>(series).entries;
        return &found->second;
    }

    void tryAll() {
        useless.clear();
        for (auto& [name, versions] : entries)
            for (std::size_t version = 0; version < versions.size(); ++version)
                for (std::size_t i = 0; versions[version] && i < versions[version]->size(); ++i) {
                    const Run run{times().by(version, name, int(i)), &(*versions[version])[i]};
                    const bool isPresent = version + 1 == versions.size();
                    const bool isGood =
                        isPresent ? isOfUse(server, path, {name, "entries", std::to_string(i)}, [&] { use(run); })
                                  : isStillOfUse(run);
                    if (!isGood) useless.insert(run.entry);
                    history.tried(name, version, i, isGood);
                }
    }
    bool isStillOfUse(const Run& run) const {  // nobody can mend what is no longer in the file
        try {
            use(run);
        } catch (const SmallMistake&) {
        } catch (const std::exception&) {
            return false;
        }
        return true;
    }

    // With what was mended in it, an entry may have become of no use: then its time stays as it was before.
    std::optional<Run> withEntry(const EventRun& run) const {
        for (const std::size_t version : {run.version, run.begunBy})
            if (const Entry* entry = entryIn(version, run))
                return Run{version == run.version ? run : times().by(version, run.series, run.number), entry};
        return std::nullopt;
    }
    const Entry* entryIn(std::size_t version, const EventRun& run) const {  // or none of use
        const auto* its = entries.at(run.series)[version];
        const Entry* entry = its ? &(*its)[std::size_t(run.number) % its->size()] : nullptr;
        return useless.contains(entry) ? nullptr : entry;
    }

    GameServer& server;
    const std::string file, path;
    const WrittenReferences names;
    SeriesHistory history;
    // By the name and the text of their series, since the same entry may be of use in one and not in another. None ever
    // goes, since it may be in use.
    std::map<std::pair<std::string, std::string>, Entries> known;
    Map<std::string, std::vector<const Entries*>> entries;  // by series and version; null where it was taken out
    std::set<const Entry*> useless;
    std::function<void(const Run&)> use;
    std::function<void()> written;
    std::optional<EventChanges> changes;
};

}
