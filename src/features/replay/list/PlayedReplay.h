#pragma once
#include "features/replay/ReplayShotData.h"

namespace Game {

// With which the mode is opened that shows a kept shot.
struct PlayedReplay {
    std::shared_ptr<const ReplayShotData> shot;

    // Everything is there that was used in it.
    static bool canBeShown(const ReplayShotData& shot);
};

}
