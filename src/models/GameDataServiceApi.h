#pragma once
#include "core/events/EventHub.h"
#include "engine/async/Promise.h"
#include "models/GlobalGameData.h"

namespace Game {

using GameData = std::shared_ptr<const GlobalGameData>;

// The document that is in use from now on; none as long as there was no login.
struct GlobalGameDataEvent : EventHubEvent {
    GameData globalGameData;
};

class GameDataServiceApi {
public:
    virtual ~GameDataServiceApi() = default;
    // Asks the server whether the stored copy is current, and takes it or the new one.
    virtual Promise<GameData> getGlobalGameData(bool forceRefresh) = 0;
    virtual GameData getCachedGlobalGameData() const = 0;
    virtual void deletePersistedGameData() = 0;
};

}
