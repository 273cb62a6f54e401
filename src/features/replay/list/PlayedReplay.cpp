/*
 * Passes a shot record for showing when it is valid and whole, and tests each pointer before
 * reading through it.
 */
#include "features/replay/list/PlayedReplay.h"

namespace Game {

bool PlayedReplay::canBeShown(const ReplayShotData& shot) {
    return shot.isDataValid() && shot.isWhole() && shot.gameModeData && shot.courseConfig && shot.inventory &&
           !shot.inventory->bags.empty() && shot.inventory->balls.contains(shot.startingBallId);
}

}
