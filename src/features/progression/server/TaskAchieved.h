#pragma once
#include <string>

namespace Game {

// A player has done a task of their missions. Whoever pays something for it at once says here how much it was.
struct TaskAchieved {
    std::string group;  // "daily", "weekly", "season"
    int trophies = 0;
    int& clubPoints;  // for the player's club
};

}
