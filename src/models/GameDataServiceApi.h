#pragma once
#include "core/events/EventHub.h"
#include "engine/async/Promise.h"
#include "models/GlobalGameData.h"

namespace Game {

using GameData = std::shared_ptr<const GlobalGameData>;

// Tells which game data document is in use from now on. There is none before the first login.
struct GlobalGameDataEvent : EventHubEvent {
    GameData globalGameData;
};

class GameDataServiceApi {
public:
    virtual ~GameDataServiceApi() = default;
    // Asks the server whether the stored copy is current. Resolves with the copy, or with a newer document.
    virtual Promise<GameData> getGlobalGameData(bool forceRefresh) = 0;
    virtual GameData getCachedGlobalGameData() const = 0;
    virtual void deletePersistedGameData() = 0;
};

// The same with the current game data. None before the login and in previews, where there is no game data.
std::shared_ptr<const CourseConfigItem> courseOfAsset(const std::string& asset);

}
