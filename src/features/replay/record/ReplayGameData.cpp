#include "features/replay/record/ReplayGameData.h"

#include "features/replay/ReplayGameModeData.h"
#include "features/replay/record/ReplayUserActions.h"

namespace Game {

void ReplayGameData::describe(Fields<ReplayGameData>& f) {
    using G = ReplayGameData;
    f("replayId", &G::replayId), f("userId", &G::userId), f("serviceVersion", &G::serviceVersion);
    f("createdTime", &G::createdTime), f("gameActions", &G::gameActions), f("replayShotData", &G::replayShotsData);
    f("replayShotsDataPerHole", &G::replayShotsDataPerHole), f("division", &G::division), f("stage", &G::stage);
    f("startingBallId", &G::startingBallId), f("inventory", &G::inventory), f("startingPinIds", &G::startingPinIds);
    f("maxTrophyCount", &G::maxTrophyCount);
}

}
