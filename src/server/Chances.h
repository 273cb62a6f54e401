#pragma once
#include "engine/math/ContentHash.h"
#include "engine/random/Random.h"
#include "engine/time/Time.h"

namespace Game {

// Random numbers for what happens at a time: the same whenever it is worked out again. `whose`: a player or a club.
inline engine::Random chanceOf(std::string_view whose, std::string_view what, engine::Instant when) {
    return engine::Random(engine::ContentHash().add(whose).add(what).add(engine::toText(when)).value());
}
inline engine::Duration between(engine::Random& chance, engine::Duration from, engine::Duration to) {
    return from + std::chrono::duration_cast<engine::Duration>((to - from) * double(chance.unit()));
}

}
