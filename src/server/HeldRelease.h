#pragma once
#include "engine/describe/Fields.h"

namespace Game {

// In the shared state: the release of the content on which the host holds all players, while testers look at newer ones
// (content/events/release.json). 0: they have the newest.
struct HeldRelease {
    int manifestId = 0;
    static void describe(engine::Fields<HeldRelease>& f) { f("manifestId", &HeldRelease::manifestId); }
};

}
