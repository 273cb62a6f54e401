#pragma once
#include "features/replay/ReplayShotData.h"
#include "features/replay/record/ReplayGameActions.h"

namespace Game {

// A whole round as somebody played it: the shots, and what the player saw between them.
struct ReplayGameData {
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

    // --- how the round began
    DivisionType division{};
    int stage = 0;
    std::string startingBallId;
    std::shared_ptr<Inventory> inventory;
    std::vector<std::string> startingPinIds;
    int maxTrophyCount = 0;

    static void describe(Fields<ReplayGameData>& f);
};

}
