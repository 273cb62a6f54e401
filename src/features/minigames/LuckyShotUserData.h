#pragma once
#include "features/minigames/MiniGameShots.h"
#include "models/BattleConfig.h"

namespace Game {

struct LuckyShotUserData : MiniGameShots {
    bool luckyShotRestriction = false;  // the server does not let this player in
    int shotsTaken = 0;                 // in all events
    MatchWindInfo wind;                 // of the event

    static void describe(Fields<LuckyShotUserData>& f) {
        f.inherit<MiniGameShots>();
        f("luckyShotRestriction", &LuckyShotUserData::luckyShotRestriction);
        f("shotsTaken", &LuckyShotUserData::shotsTaken);
        f("wind", &LuckyShotUserData::wind);
    }
};

}
