#pragma once
#include "server/GameServer.h"

namespace Game {

// A player has done a task of their missions.
struct TaskAchieved {
    std::string groupId;  // of this player
    int index = 0;        // in that group
    std::string kind;     // of the group: "daily", "weekly", "season"
    int trophies = 0;     // that the player has
};

// What the player's club got for it: the player is told when the task is claimed.
void nameClubPoints(ServerCall& call, const TaskAchieved& task, int points);

}
