#pragma once
#include <string>

#include "engine/world/World.h"

namespace Game {

// What a language does with numbers beyond NumberStyle's signs. The localization manager sets both.
struct NumberHabits {
    std::string firstPlace{};      // where the first one has an ending of its own, as in "1er"
    std::string beforePlace{};     // as in "第2名"
    std::string percent = "{}%";   // the number stands in place of {}
    std::size_t leastGrouped = 4;  // digits: Spanish writes "1234", and "12.345"
};
inline NumberHabits& numberHabits() { return engine::World::current().part<NumberHabits>(); }

}
