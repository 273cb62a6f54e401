#pragma once
#include <string>

#include "engine/time/Time.h"

namespace Game {

using namespace engine;

// Writes a day in the way of the player's language: "3/7/2026", "7.3.2026", "2026/3/7". The day is taken in the
// player's time zone.
std::string shortDate(Instant when);
std::string shortDate(LocalDate date);

}
