#pragma once
#include <string>

#include "engine/time/Time.h"

namespace Game {

using namespace engine;

// A day as the player's language writes it: "3/7/2026", "7.3.2026", "2026/3/7". Of an instant, in their own time zone.
std::string shortDate(Instant when);
std::string shortDate(LocalDate date);

}
