#pragma once
#include "net/services/DivoServiceApi.h"

namespace Game {

// A time in which nobody loses trophies, as the remote configuration sets it. A part of the world.
struct ZeroTrophiesLostSchedule {
    std::optional<Instant> start, end;  // both, or it is in effect at no time

    static ZeroTrophiesLostSchedule of(const DivoConfigs& configs);  // none for a damaged text
    bool isInEffect(Instant now) const { return start && end && now >= *start && now <= *end; }
    // Follows a change of the configuration, which is told again when the time begins and when it ends.
    static void update(const DivoUpdatedEvent& event, Object* owner);
};

}
