/*
 * Turns what event files say into times, and those times into reports of what begins and ends.
 * SeriesHistory keeps the versions of each series: take adds what was just read, tried notes which
 * entries fail, and findMistakes then stores the versions in the shared state and works out their
 * times. Until its first step on the server, versions carry a placeholder instead of an instant
 * and nothing is stored. EventChanges compares the times with marks in the shared state that say
 * how far each series has been told, so a new start goes on from there.
 */
#include "server/Calendar.h"

#include "engine/text/PlainText.h"
#include "server/WrittenContent.h"

namespace Game {

namespace {

constexpr Duration lookAgain = 1s, afterFailure = 1min;

// For one file of events: up to when the changes of each series have been reported.
struct EventsTold {
    Map<std::string, Instant> until;
    Map<std::string, Instant> late;  // the same of single events, by id: there the listener fails
    static void describe(Fields<EventsTold>& f) { f("until", &EventsTold::until), f("late", &EventsTold::late); }
};

}

// The times are held by reference and read at each look, so their owner must outlive this object
// and put new times into the same place, as workOutTimes does.
EventChanges::EventChanges(GameServer& gameServer, std::string fileName, const EventTimes& times, Duration late,
                           std::function<void(const EventTimes::Change&)> hearer)
    : server(gameServer), file(std::move(fileName)), times(times), late(late), hearer(std::move(hearer)) {
    server.every(lookAgain, [this] { look(); });
    server.every(afterFailure, [this] {
        // Each retry is a step of its own: it erases its id from the map that is walked here, and
        // one that throws doesn't keep the others from their turn.
        for (auto& [id, until] : server.shared().get<EventsTold>(file).late)
            server.later({}, [this, id = id] { lookAtLate(id); });
    });
    server.when(PlayerMoment::Came, [this](ServerPlayer&) { look(); });
}

// The marks move on only after the whole pass. If the hearer throws, the next look starts from the
// same marks, finds the id in `failing` and puts that event aside, so the others get through.
void EventChanges::look() {
    const Instant now = server.now() - late;
    // The clock was ahead at an earlier start: what has been told since then takes place now.
    for (auto& [name, told] : Map(server.shared().get<EventsTold>(file).until))
        if (told > now) server.shared().change<EventsTold>(file).until[name] = now;
    const auto& until = server.shared().get<EventsTold>(file).until;
    const auto changes = times.changes(until, now);
    const auto names = times.names();
    // Most looks end here without writing anything. A series without a mark must go on even if
    // nothing has changed, to get its first one below.
    if (changes.empty() && std::ranges::all_of(names, [&](auto& name) { return until.contains(name); })) return;
    for (auto& change : changes) {
        const std::string id = change.run.id();
        if (server.shared().get<EventsTold>(file).late.contains(id)) continue;
        if (failing.contains(id)) {
            // One tick before the change that failed, so that the span which lookAtLate asks for
            // covers this change too.
            server.shared().change<EventsTold>(file).late[id] = change.when - Duration(1);
            continue;
        }
        try {
            hearer(change);
        } catch (...) {
            // Kept in memory and not in the shared state. If A fails in one look and B in the
            // next, both ids stay until a pass gets through and clears them.
            failing.insert(id);
            throw;
        }
    }
    for (auto& name : names) server.shared().change<EventsTold>(file).until[name] = now;
    failing.clear();
}

// Times are asked for by series, so other events of the same series are passed over by their id.
// If the hearer throws again, the erasing isn't reached and the event stays late for the next
// minute.
void EventChanges::lookAtLate(const std::string& id) {
    const Instant since = server.shared().get<EventsTold>(file).late.at(id);
    for (auto& change : times.changes({{EventRun::partsOf(id).first, since}}, server.now() - late))
        if (change.run.id() == id) hearer(change);
    server.shared().change<EventsTold>(file).late.erase(id);
}

// --- what the files have said

namespace {

// Somebody who comes back after that long finds the prizes of today for what was played then.
constexpr Duration isRemembered = std::chrono::days(60);

struct KeptSeries {  // in the shared state, by file and series
    SeriesHistory::Versions versions;
    static void describe(Fields<KeptSeries>& f) { f("versions", &KeptSeries::versions); }
};

EventTimes::Version timesOf(const SeriesHistory::Version& version) {
    EventTimes::Version times{version.since, std::nullopt, int(version.mistaken.size()), version.mends};
    if (!version.series.text.empty()) times.series = readJson<EventTimes::Series>(version.series.text);
    return times;
}

// What has begun by an earlier version goes on by one of its own: as it was, with what the present one has mended of it.
void addMended(SeriesHistory::Versions& versions, const SeriesHistory::Version& present) {
    // `mends` counts the steps back to the version that is mended, so it stays right when versions
    // in front are dropped or added. With two versions, a mended form of the first goes to index 2
    // with `mends` 2, and one of the second to index 3, also with 2. The size is taken beforehand,
    // so that the appended ones aren't visited.
    for (std::size_t i = 0, all = versions.size(); i < all; ++i) {
        if (versions[i].mends) continue;
        std::size_t latest = i;
        for (std::size_t later = i + 1; later < all; ++later)
            if (later - versions[later].mends == i) latest = later;
        // Mending builds on the latest mended form, so that earlier repairs aren't lost.
        MistakenPlaces left = versions[latest].mistaken;
        std::string text = withMended(left, versions[latest].series.text, present.series.text, present.mistaken);
        if (!text.empty()) versions.push_back({present.since, {std::move(text)}, std::move(left), versions.size() - i});
    }
}

// The version whose rhythm the series keeps: the last one that was written before it had begun.
std::size_t rhythmIn(const SeriesHistory::Versions& versions) {
    // The first version must have a series, as its start is read unchecked. Say it starts on the
    // 10th: a version written on the 5th that starts on the 20th takes over, and so does one
    // written on the 15th, but not one written on the 25th.
    std::size_t its = 0;
    for (std::size_t i = 1; i < versions.size(); ++i)
        if (!versions[i].mends && !versions[i].series.text.empty() &&
            versions[i].since < timesOf(versions[its]).series->first)
            its = i;
    return its;
}
bool haveSameRhythm(const SeriesHistory::Version& one, const SeriesHistory::Version& other) {
    const auto intervalOf = [](const EventTimes::Series& its) { return its.interval.value_or(Period()).duration(); };
    const auto its = *timesOf(one).series, others = *timesOf(other).series;
    return its.first == others.first && intervalOf(its) == intervalOf(others);
}

void forgetOldOnes(SeriesHistory::Versions& versions) {
    // Counted from when the next version replaced it. With events of 7 days, one replaced on day 0
    // is old once the newest version dates from day 68, since 0 + 7 + 60 is less than 68.
    const auto isOld = [&](const SeriesHistory::Version& version, Instant until) {
        const auto its = timesOf(version).series;
        return until + (its ? its->duration() : Duration()) + isRemembered < versions.back().since;
    };
    std::size_t old = 0;
    while (old + 1 < versions.size() && isOld(versions[old], versions[old + 1].since)) ++old;
    while (old > 0 && (versions[old].mends || versions[old].series.text.empty())) --old;  // the first one has a series
    // A copy, since the erasing may remove it. It goes back to the front if the remaining versions
    // would give another rhythm.
    const SeriesHistory::Version rhythm = versions[rhythmIn(versions)];
    versions.erase(versions.begin(), versions.begin() + std::ptrdiff_t(old));
    if (!haveSameRhythm(rhythm, versions[rhythmIn(versions)])) versions.insert(versions.begin(), rhythm);
}

}

SeriesHistory::SeriesHistory(GameServer& gameServer, std::string fileName,
                             std::function<bool(const std::string&)> atOnce)
    : server(gameServer), file(std::move(fileName)), countsAtOnce(std::move(atOnce)) {
    // With the slash, a file whose name merely begins with this one isn't taken for it.
    const std::string begins = file + "/";
    for (auto& place : server.shared().names<KeptSeries>()) {
        if (!place.starts_with(begins)) continue;
        const std::string name = place.substr(begins.size());
        const Versions& kept = server.shared().get<KeptSeries>(place).versions;  // none if the disk has lost them
        if (!countsAtOnce(name) && !kept.empty()) forgetOldOnes(all[name] = kept);
    }
    firstStep = server.later({}, [this] {
        hasBegun = true;
        findMistakes();
    });
}
// The step holds `this`, so it must not run after the object is gone.
SeriesHistory::~SeriesHistory() { server.callOff(firstStep); }

void SeriesHistory::take(const Map<std::string, JsonText>& sound, const std::set<std::string>& unsound) {
    const Instant now = hasBegun ? server.now() : EventTimes::never;
    Map<std::string, Versions> earlier = std::exchange(all, {});  // from now on in the order of the file
    unchanged.clear();
    for (auto& [name, text] : sound) {
        Versions& versions = all[name] = std::move(earlier[name]);
        // Without earlier versions there is nothing to compare with or to mend, so the present
        // text applies to what is already running.
        if (countsAtOnce(name)) versions.clear();
        if (!versions.empty() && versions.back().series == text) {
            unchanged.insert(name);
            continue;
        }
        // What was no mistake any more before this was written takes nothing of it.
        if (!versions.empty() && !versions.back().series.text.empty())
            addMended(versions, Version{now, versions.back().series, versions.back().mistaken});
        const Version present{now, text, placesIn(name, text)};
        addMended(versions, present);
        versions.push_back(present);
    }
    for (auto& [name, versions] : earlier)
        if (!sound.contains(name) && !countsAtOnce(name)) all[name] = std::move(versions);
    // A series whose last version is already empty doesn't count, or each reading would add
    // another empty one. An unsound one stays as it was.
    const auto isMissing = [&](auto& each) {
        return !sound.contains(each.first) && !unsound.contains(each.first) && !each.second.back().series.text.empty();
    };
    if (std::ranges::any_of(all, isMissing) && isWhole(server, "events/" + file))
        for (auto& each : all)
            if (isMissing(each)) each.second.push_back({now, {}});
    if (hasBegun)
        store();
    else
        workOutTimes();
}

// The second test relies on server.now() still giving the instant that take has stamped.
bool SeriesHistory::isNew(const Version& version) const {
    return version.since == EventTimes::never || (hasBegun && version.since == server.now());
}
MistakenPlaces SeriesHistory::placesIn(const std::string& name, const JsonText& series) const {
    MistakenPlaces places = mistakenPlaces(server, "events/" + file, series.text, name);
    places.erase("/");  // it would not run without its times
    return places;
}

static const std::string inEntries = "entries/";
// The index is that of the version in `all`, so this belongs after take. It changes memory only,
// and findMistakes has to follow to store the result.
void SeriesHistory::tried(const std::string& series, std::size_t version, std::size_t entry, bool isOfUse) {
    Version& its = all[series][version];
    const std::string place = inEntries + std::to_string(entry);
    if (isOfUse)
        its.mistaken.erase(place);
    else if (isNew(its))
        its.mistaken.insert(place);
}
void SeriesHistory::findMistakes() {
    const auto isTried = [](const std::string& place) {  // a whole entry, of which only its use tells
        return place.starts_with(inEntries) && readNumber<int>(place.substr(inEntries.size()));
    };
    // A new version gains the mistakes told since take. One with unchanged text can only lose some
    // here, and whole entries are left to tried.
    for (auto& [name, versions] : all) {
        Version& present = versions.back();
        if (isNew(present) && !present.series.text.empty())
            present.mistaken.merge(placesIn(name, present.series));
        else if (unchanged.contains(name))
            std::erase_if(present.mistaken, [&, told = placesIn(name, present.series)](auto& place) {
                return !isTried(place) && !told.contains(place);
            });
    }
    hasBegun ? store() : workOutTimes();
}

void SeriesHistory::store() {
    for (auto& [name, versions] : all) {
        if (countsAtOnce(name)) continue;
        // None lies ahead. If all of them do, the clock is behind, and will be right again.
        for (Version& version : versions)
            if (version.since == EventTimes::never || versions.front().since <= server.now())
                version.since = std::min(version.since, server.now());
        const std::string place = file + "/" + name;
        // Compared first, so that a reading without news doesn't touch the shared state.
        if (server.shared().get<KeptSeries>(place).versions != versions)
            server.shared().change<KeptSeries>(place).versions = versions;
    }
    // Has to come before the loop below, which asks `known` about the versions just stamped.
    workOutTimes();
    for (auto& [name, versions] : all)
        if (known.hasOtherRhythm(name))
            (void)isOfUse(server, "events/" + file, {name}, [] {
                // The throw tells the designers of the mistake. The result is dropped, as the
                // series runs on regardless.
                throw std::runtime_error("the series has begun and keeps its rhythm; another one needs another name");
            });
}

// Keeps the order of the versions, since Calendar uses a run's version as an index into its own
// lists.
void SeriesHistory::workOutTimes() {
    EventTimes::Named named;
    for (auto& [name, versions] : all)
        for (auto& version : versions) named[name].push_back(timesOf(version));
    known = EventTimes(named);
}

}
