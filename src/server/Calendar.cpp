#include "server/Calendar.h"

namespace Game {

namespace {

constexpr Duration lookAgain = 1s, afterFailure = 1min;

// For one file of events: up to when the changes of each series have been reported.
struct EventsTold {
    Map<std::string, Instant> until;
    static void describe(Fields<EventsTold>& f) { f("until", &EventsTold::until); }
};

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
