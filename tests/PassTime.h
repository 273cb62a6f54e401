#pragma once
#include "engine/time/Time.h"
#include "engine/world/World.h"

// Lets so much time go by at once, as while a machine sleeps. ManualClock::set is different: it is as if somebody set
// the clock, and the game's own time goes on as before.
inline void passTimeUntil(engine::ManualClock& clock, engine::Instant when) {
    clock.advance(engine::toSeconds(when - clock.utc()));
}
inline void passTimeUntil(engine::World& world, engine::Instant when) {
    passTimeUntil(const_cast<engine::ManualClock&>(dynamic_cast<const engine::ManualClock&>(world.clock())), when);
}
