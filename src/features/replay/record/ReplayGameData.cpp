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

void ReplayGameData::describe(Fields<ReplayGameData>& f) {
    using G = ReplayGameData;
    f("replayId", &G::replayId), f("userId", &G::userId), f("serviceVersion", &G::serviceVersion);
    f("createdTime", &G::createdTime), f("gameActions", &G::gameActions), f("replayShotData", &G::replayShotsData);
    f("replayShotsDataPerHole", &G::replayShotsDataPerHole), f("division", &G::division), f("stage", &G::stage);
    f("startingBallId", &G::startingBallId), f("inventory", &G::inventory), f("startingPinIds", &G::startingPinIds);
    f("maxTrophyCount", &G::maxTrophyCount), f("manifestId", &G::manifestId);
}

}
