#pragma once
#include "features/minigames/server/MiniGameEvents.h"
#include "server/Calendar.h"

// The days of a small game as its file in content/events has them.
template <class Day>
std::vector<Day> smallGameDays(const char* file) {
    using Series = typename Game::Calendar<Day>::Series;
    const auto text = engine::Folder("content/events").read(file).value();
    return engine::readJson<Game::Map<std::string, Series>>(text).at("daily").entries;
}
