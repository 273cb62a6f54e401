#pragma once
#include "features/matches/server/ShotLanding.h"
#include "features/minigames/server/MiniGameEvents.h"
#include "physics/shots/ShotDefault.h"
#include "server/Calendar.h"

// The days of a small game as its file in content/events has them.
template <class Day>
std::vector<Day> smallGameDays(const char* file) {
    using Series = typename Game::Calendar<Day>::Series;
    const auto text = engine::Folder("content/events").read(file).value();
    return engine::readJson<Game::Map<std::string, Series>>(text).at("daily").entries;
}

// The middle of the rings: the flag of the hole that comes with the game.
inline engine::Vec3 cupOf(const Game::LuckyShotDay& day) {
    const auto& config = day.event.config;
    return Game::HoleInPlay("build/content", config.courseDefn.course, config.courseDefn.hole, 0, int(config.pin)).cup;
}

// What the game sends of a shot that began and came to rest there.
inline Game::ReplayShotData smallGameShot(const std::string& player, int number, const engine::Vec3& from,
                                          const engine::Vec3& rest) {
    using namespace Game;
    ReplayShotData record(player, number, -1);
    record.shotSetupData = std::make_shared<ShotSetupDataModel>();
    record.shotReplayData = std::make_shared<ShotReplayDataModel>();
    record.shotSetupData->shot = std::make_shared<ShotDefault>(engine::forward);
    auto first = std::make_shared<SnapshotData>(), end = std::make_shared<SnapshotData>();
    first->position = from;
    end->type = SnapshotType::End, end->time = 10, end->position = rest;
    record.shotReplayData->snapshotAdd(first);
    record.shotReplayData->results.stopPosition = rest;
    record.shotReplayData->snapshotAdd(end);
    return record;
}
