#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/describe/Fields.h"
#include "engine/time/Time.h"

namespace Game {

using namespace engine;

enum class GameModeType { H2H, Battle, Tournament };

// What the list shows of a kept shot. Names may be texts of the server: see ReplayGameModeData.
struct ReplayShotSummary {
    std::string replayId, userId, replayShotName, courseAssetName, courseDisplayName, eventName;
    int holeIndex = 0;       // the number of the hole on its course
    int eventHoleIndex = 0;  // its place in the event, from 0
    std::optional<Instant> createdDate;
    GameModeType gameModeType{};
    int serviceVersion = 0;     // of the format
    bool isCompatible = false;  // it can be watched: the ground is as it was
    bool isFavorite = false;

    static void describe(auto& f) {
        using S = ReplayShotSummary;
        f("replayId", &S::replayId), f("userId", &S::userId), f("replayShotName", &S::replayShotName);
        f("courseAssetName", &S::courseAssetName), f("courseDisplayName", &S::courseDisplayName);
        f("holeIndex", &S::holeIndex), f("eventName", &S::eventName), f("createdDate", &S::createdDate);
        f("eventHoleIndex", &S::eventHoleIndex), f("gameModeType", &S::gameModeType);
        f("serviceVersion", &S::serviceVersion), f("isCompatible", &S::isCompatible), f("isFavorite", &S::isFavorite);
    }
};

struct ReplayCatalog {
    std::string userId;
    int maxReplays = 0;  // that the player may keep
    std::vector<std::shared_ptr<ReplayShotSummary>> replaySummaries;

    bool isFull() const { return int(replaySummaries.size()) >= maxReplays; }
    static void describe(auto& f) {
        f("userId", &ReplayCatalog::userId), f("maxReplays", &ReplayCatalog::maxReplays);
        f("replaySummaries", &ReplayCatalog::replaySummaries);
    }
};

}
