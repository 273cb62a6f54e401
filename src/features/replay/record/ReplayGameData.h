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

    static void describe(Fields<ReplayGameData>& f);
};

}
