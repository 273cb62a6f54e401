#pragma once
#include "features/minigames/LuckyShotServiceApi.h"
#include "features/minigames/MiniGamesServiceApi.h"
#include "models/BattleConfig.h"

namespace Game {

// One day of a small game, as designers write it in content/events. The days of the series "daily" take turns.
template <class Config>
struct MiniGameDay {
    int freeShots = 0;       // for each player
    std::vector<Vec3> cups;  // the middle of the rings; for mini golf, one for each of the event's pins
    std::vector<Vec3> tees;  // for mini golf, one for each of the event's tees
    MatchWindInfo wind;      // for the lucky shot
    MiniGameEvent<Config> event;
    std::vector<std::string> players;  // of a pause: the ids of those to whom the game is closed; without any, to all

    static void describe(auto& f) {
        f("freeShots", &MiniGameDay::freeShots);
        f("cups", &MiniGameDay::cups);
        f("tees", &MiniGameDay::tees);
        f("wind", &MiniGameDay::wind);
        f("event", &MiniGameDay::event);
        f("players", &MiniGameDay::players);
    }
};
using LuckyShotDay = MiniGameDay<LuckyShotConfig>;
using MiniGolfDay = MiniGameDay<MiniGameConfig>;

}
