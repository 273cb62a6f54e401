#include "server/Calendar.h"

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

}
