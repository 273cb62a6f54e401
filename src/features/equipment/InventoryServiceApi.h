#pragma once
#include "engine/async/Promise.h"
#include "models/Inventory.h"

namespace Game {

using namespace engine;

// Keeps the player's inventory (User::inventory) as the server says, each item linked to its definition.
class InventoryServiceApi {
public:
    virtual ~InventoryServiceApi() = default;
    // None for an id that is not in the game data, and before the first login.
    virtual std::shared_ptr<ClubProgressionItem> getClubProgressionItem(const std::string& clubId, int level) const = 0;
    virtual std::shared_ptr<BallProgressionItem> getBallProgressionItem(const std::string& ballId) const = 0;
    virtual std::shared_ptr<PinProgressionItem> getPinProgressionItem(const std::string& pinId) const = 0;
    // Puts a ball of the player into his selected bag, which comes back. A hole that is being played hears of it by
    // InventoryBallSelectedEvent. `from`: where he chose it.
    virtual Promise<InventoryBag> selectBall(const std::string& ballId, const std::string& from) = 0;
};

}
