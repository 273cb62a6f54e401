#include "server/Calendar.h"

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

EventChanges::EventChanges(GameServer& gameServer, std::string fileName, const EventTimes& times, Duration late,
                           std::function<void(const EventTimes::Change&)> hearer)
    : server(gameServer), file(std::move(fileName)), times(times), late(late), hearer(std::move(hearer)) {
    server.every(lookAgain, [this] { look(); });
    server.every(afterFailure, [this] {
        for (auto& [id, until] : server.shared().get<EventsTold>(file).late)
            server.later({}, [this, id = id] { lookAtLate(id); });
    });
    server.when(PlayerMoment::Came, [this](ServerPlayer&) { look(); });
}

void EventChanges::look() {
    const Instant now = server.now() - late;
    const auto& until = server.shared().get<EventsTold>(file).until;
    const auto changes = times.changes(until, now);
    const auto names = times.names();
    if (changes.empty() && std::ranges::all_of(names, [&](auto& name) { return until.contains(name); })) return;
    for (auto& change : changes) {
        const std::string id = change.run.id();
        if (server.shared().get<EventsTold>(file).late.contains(id)) continue;
        if (failing.contains(id)) {
            server.shared().change<EventsTold>(file).late[id] = change.when - Duration(1);
            continue;
        }
        try {
            hearer(change);
        } catch (...) {
            failing.insert(id);
            throw;
        }
    }
    for (auto& name : names) server.shared().change<EventsTold>(file).until[name] = now;
    failing.clear();
}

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
    if (version.series.text.empty()) return {version.since, std::nullopt, version.mistakes};
    return {version.since, readJson<EventTimes::Series>(version.series.text), version.mistakes};
}

// The version whose rhythm the series keeps: the last one that was written before it had begun.
std::size_t rhythmIn(const SeriesHistory::Versions& versions) {
    std::size_t its = 0;
    for (std::size_t i = 1; i < versions.size(); ++i)
        if (!versions[i].series.text.empty() && versions[i].since < timesOf(versions[its]).series->first) its = i;
    return its;
}
bool haveSameRhythm(const SeriesHistory::Version& one, const SeriesHistory::Version& other) {
    const auto intervalOf = [](const EventTimes::Series& its) { return its.interval.value_or(Period()).duration(); };
    const auto its = *timesOf(one).series, others = *timesOf(other).series;
    return its.first == others.first && intervalOf(its) == intervalOf(others);
}

void forgetOldOnes(SeriesHistory::Versions& versions) {
    const auto isOld = [&](const SeriesHistory::Version& version, Instant until) {
        const auto its = timesOf(version).series;
        Duration longest = its && its->length ? its->length->duration() : Duration();
        for (auto& stage : its ? its->stages : std::vector<Period>()) longest += stage.duration();
        return until + longest + isRemembered < versions.back().since;
    };
    std::size_t old = 0;
    while (old + 1 < versions.size() && isOld(versions[old], versions[old + 1].since)) ++old;
    while (old > 0 && versions[old].series.text.empty()) --old;  // the first one has a series
    const SeriesHistory::Version rhythm = versions[rhythmIn(versions)];
    versions.erase(versions.begin(), versions.begin() + std::ptrdiff_t(old));
    if (!haveSameRhythm(rhythm, versions[rhythmIn(versions)])) versions.insert(versions.begin(), rhythm);
}

}

SeriesHistory::SeriesHistory(GameServer& gameServer, std::string fileName,
                             std::function<bool(const std::string&)> atOnce)
    : server(gameServer), file(std::move(fileName)), countsAtOnce(std::move(atOnce)) {
    const std::string begins = file + "/";
    for (auto& place : server.shared().names<KeptSeries>()) {
        if (!place.starts_with(begins)) continue;
        const std::string name = place.substr(begins.size());
        const Versions& kept = server.shared().get<KeptSeries>(place).versions;  // none if the disk has lost them
        if (!countsAtOnce(name) && !kept.empty()) forgetOldOnes(all[name] = kept);
    }
    firstStep = server.later({}, [this] {
        hasBegun = true;
        countMistakes();
    });
}
SeriesHistory::~SeriesHistory() { server.callOff(firstStep); }

void SeriesHistory::take(const Map<std::string, JsonText>& sound, const std::set<std::string>& unsound) {
    const Instant now = hasBegun ? server.now() : EventTimes::never;
    const auto mistakes = mistakesByMember(server, "events/" + file);
    const auto add = [&](const std::string& name, JsonText text) {
        Versions& versions = all[name];
        const int its = mistakes(name);
        while (versions.size() > 1 && versions.back().series == versions.end()[-2].series &&
               versions.back().mistakes == versions.end()[-2].mistakes)
            versions.pop_back();  // a mistake in the file was mended, and had changed nothing in this series
        if (versions.empty() || versions.back().series != text || versions.back().mistakes < its)
            versions.push_back({now, std::move(text), its});
    };
    Map<std::string, Versions> earlier = std::exchange(all, {});  // from now on in the order of the file
    for (auto& [name, text] : sound) {
        Versions& versions = all[name] = std::move(earlier[name]);
        if (countsAtOnce(name)) versions.clear();
        add(name, text);
    }
    for (auto& [name, versions] : earlier)
        if (!sound.contains(name) && !countsAtOnce(name)) all[name] = std::move(versions);
    const auto isMissing = [&](auto& each) {
        return !sound.contains(each.first) && !unsound.contains(each.first) && !each.second.back().series.text.empty();
    };
    if (std::ranges::any_of(all, isMissing) && isWhole(server, "events/" + file))
        for (auto& each : all)
            if (isMissing(each)) each.second.push_back({now, {}});
    for (auto& [name, versions] : all)  // with a mistake that hides what is written, it is as before for now
        if (!sound.contains(name) && !versions.back().series.text.empty()) add(name, versions.back().series);
    if (hasBegun)
        store();
    else
        workOutTimes();
}

void SeriesHistory::countMistakes() {
    const auto mistakes = mistakesByMember(server, "events/" + file);
    for (auto& [name, versions] : all) {
        Version& present = versions.back();
        const bool isNew = present.since == EventTimes::never || present.since == server.now();
        if (isNew || mistakes(name) < present.mistakes) present.mistakes = mistakes(name);
    }
    hasBegun ? store() : workOutTimes();
}

void SeriesHistory::store() {
    for (auto& [name, versions] : all) {
        if (countsAtOnce(name)) continue;
        for (Version& version : versions) version.since = std::min(version.since, server.now());
        const std::string place = file + "/" + name;
        if (server.shared().get<KeptSeries>(place).versions != versions)
            server.shared().change<KeptSeries>(place).versions = versions;
    }
    workOutTimes();
    for (auto& [name, versions] : all)
        if (known.hasOtherRhythm(name))
            (void)isOfUse(server, "events/" + file, {name}, [] {
                throw std::runtime_error("the series has begun and keeps its rhythm; another one needs another name");
            });
}

void SeriesHistory::workOutTimes() {
    EventTimes::Named named;
    for (auto& [name, versions] : all)
        for (auto& version : versions) named[name].push_back(timesOf(version));
    known = EventTimes(named);
}

}
