#pragma once
#include "server/GameServer.h"

namespace Game {

// What a deed adds to missions, in the words of content/events/tasks.json.
struct MissionProgress {
    std::string_view action;
    int amount = 1;
    bool endsStreak = false;
    std::string_view with{};  // a ball or a bag, for tasks that name one
};

bool isCountedForMissions(const std::string& action);
void hearMissionDeeds(GameServer& server, std::function<void(ServerCall&, const MissionProgress&)> count);

}
