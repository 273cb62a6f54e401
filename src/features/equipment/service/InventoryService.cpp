#include "features/equipment/service/InventoryService.h"

#include "core/services/ServiceLocator.h"
#include "features/equipment/InventoryReferences.h"

namespace Game {

InventoryService::InventoryService()
    : connection(getService<ConnectionServiceApi>()),
      users(getService<UserServiceApi>()),
      gameData(getService<GameDataServiceApi>()) {
    EventHub::instance()->subscribe<SidebandDataUpdatedEvent>(this, [this](const SidebandDataUpdatedEvent& event) {
        if (event.sidebandData) apply(*event.sidebandData);
    });
}

void InventoryService::apply(const SidebandData& sideband) {
    const auto user = users.getUser();
    if (!user || !user->inventory) return;
    Inventory& inventory = *user->inventory;
    bool isChanged = false;
    auto take = [&isChanged](auto& owned, const auto& item, const std::string& id) {
        if (!item || id.empty()) return;
        owned[id] = item;
        isChanged = true;
    };
    if (sideband.updatedInventoryClubs)
        for (auto& club : *sideband.updatedInventoryClubs) take(inventory.clubs, club, club ? club->clubId : "");
    if (sideband.updatedInventoryBalls)
        for (auto& ball : *sideband.updatedInventoryBalls) take(inventory.balls, ball, ball ? ball->ballId : "");
    if (sideband.inventoryPins)
        for (auto& [id, pin] : *sideband.inventoryPins) take(inventory.pins, pin, id);
    if (sideband.specialPins) inventory.specialPins = *sideband.specialPins;
    if (const auto definitions = gameData.getCachedGlobalGameData(); definitions && isChanged)
        updateInventoryReferences(inventory, *definitions);
    if (sideband.updatedSelectedBallIds) selectBalls(inventory, *sideband.updatedSelectedBallIds);
}

void InventoryService::selectBalls(Inventory& inventory, const Map<int, std::string>& ballIds) {
    for (auto& [index, ballId] : ballIds) {
        if (index < 0 || std::size_t(index) >= inventory.bags.size()) continue;
        inventory.bags[std::size_t(index)].selectedBallId = ballId;
        const auto* owned = inventory.balls.get(ballId);
        if (index == inventory.selectedBagIndex) ballSelected.publish({.inventoryBall = owned ? *owned : nullptr});
    }
}

// The bag changes with what the server sends beside its answer.
Promise<InventoryBag> InventoryService::selectBall(const std::string& ballId, const std::string& from) {
    return connection.runCommand<SelectBallCommand>({ballId, from}).then(this, [this] {
        return users.getUser()->inventory->selectedBag();
    });
}

template <class T>
static T definitionIn(const GameData& gameData, Map<std::string, T> GlobalGameData::*table, const std::string& id) {
    const T* found = gameData ? ((*gameData).*table).get(id) : nullptr;
    return found ? *found : T();
}

std::shared_ptr<ClubProgressionItem> InventoryService::getClubProgressionItem(const std::string& clubId,
                                                                              int level) const {
    for (auto& item : definitionIn(gameData.getCachedGlobalGameData(), &GlobalGameData::clubProgressionConfig, clubId))
        if (item && item->level == level) return item;
    return nullptr;
}

std::shared_ptr<BallProgressionItem> InventoryService::getBallProgressionItem(const std::string& ballId) const {
    return definitionIn(gameData.getCachedGlobalGameData(), &GlobalGameData::ballProgressionConfig, ballId);
}

std::shared_ptr<PinProgressionItem> InventoryService::getPinProgressionItem(const std::string& pinId) const {
    return definitionIn(gameData.getCachedGlobalGameData(), &GlobalGameData::pinProgressionConfig, pinId);
}

}
