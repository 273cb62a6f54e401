#pragma once
#include "engine/time/Clock.h"
#include "engine/world/World.h"

// So much time goes by at once, as while a machine sleeps. ManualClock::set is a clock that somebody sets: the game
// goes on by its own.
inline void passTimeUntil(engine::ManualClock& clock, engine::Instant when) {
    clock.advance(engine::toSeconds(when - clock.utc()));
}
inline void passTimeUntil(engine::World& world, engine::Instant when) {
    passTimeUntil(const_cast<engine::ManualClock&>(dynamic_cast<const engine::ManualClock&>(world.clock())), when);
}
