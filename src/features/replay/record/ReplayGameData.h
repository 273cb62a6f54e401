#pragma once
#include "features/replay/ReplayServiceApi.h"
#include "features/replay/ReplayShotData.h"
#include "models/ReplayAction.h"

namespace Game {

// A whole round as somebody played it: the shots, and what the player saw between them.
struct ReplayGameData : RoundStart {
    using Shots = std::vector<std::shared_ptr<ReplayShotData>>;

    std::string replayId;  // given by the server
    std::string userId;
    int serviceVersion = 0;  // of the format
    std::optional<Instant> createdTime;
    ReplayGameActions gameActions;  // in the order in which they happened
    Shots replayShotsData;          // likewise
    // By hole, attempt and shot, all from 0. Only for a round that is put together from a stream: a shot that has not
    // come leaves its place empty.
    Map<int, Map<int, Shots>> replayShotsDataPerHole;

    static void describe(auto& f) {
        using G = ReplayGameData;
        f("replayId", &G::replayId), f("userId", &G::userId), f("serviceVersion", &G::serviceVersion);
        f("createdTime", &G::createdTime), f("gameActions", &G::gameActions), f("replayShotData", &G::replayShotsData);
        f("replayShotsDataPerHole", &G::replayShotsDataPerHole), f("division", &G::division), f("stage", &G::stage);
        f("startingBallId", &G::startingBallId), f("inventory", &G::inventory), f("startingPinIds", &G::startingPinIds);
        f("maxTrophyCount", &G::maxTrophyCount), f("manifestId", &G::manifestId);
    }
};

}
