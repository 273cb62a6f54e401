#pragma once
#include "engine/describe/Json.h"
#include "features/replay/record/ReplayCatalog.h"

namespace Game {

// A kept shot has two records in the player's own state, both under the replay's id. So the list is read without the
// shots.
struct KeptReplay {
    ReplayShotSummary summary;
    std::string ground;  // on which the ball flew
    static void describe(auto& f) { f("summary", &KeptReplay::summary), f("ground", &KeptReplay::ground); }
};
struct ReplayRecord {
    JsonText shot;
    static void describe(auto& f) { f("shot", &ReplayRecord::shot); }
};

}
