#pragma once
#include "server/EventTimes.h"

namespace Game {

// What one player has had of a file of events whose gifts come once. A gift doesn't come again because its series was taken
// out and put back, but a later time of the series has one of its own.
struct GivenOnce {
    Map<std::string, Instant> had;  // by the event's id

    bool contains(const std::string& id, Instant start) const {
        const Instant* when = had.get(id);
        return when && *when >= start;
    }
    // With all events that run now: earlier ones of this series are over, and can be forgotten.
    void add(const std::string& id, Instant now, const std::set<std::string>& running) {
        const std::string series = EventRun::partsOf(id).first;
        std::vector<std::string> over;
        for (auto& [each, when] : had)
            if (EventRun::partsOf(each).first == series && !running.contains(each)) over.push_back(each);
        for (auto& each : over) had.erase(each);
        had[id] = now;
    }
    static void describe(Fields<GivenOnce>& f) { f("had", &GivenOnce::had); }
};

}
