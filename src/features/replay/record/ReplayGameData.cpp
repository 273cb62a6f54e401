#include "features/replay/record/ReplayGameData.h"

#include "features/replay/ReplayShotData.h"

namespace Game {

RoundStart::RoundStart(std::shared_ptr<Inventory> owned, int maxTrophyCount, DivisionType division, int stage)
    : startingBallId(owned->selectedBag().selectedBallId),
      inventory(std::move(owned)),
      startingPinIds(inventory->selectedBag().selectedPinIds),
      maxTrophyCount(maxTrophyCount),
      division(division),
      stage(stage) {}

}
