/*
 * Gathers ids and pins from the maps of an inventory, makes an independent copy of it, and writes
 * owned things as one line of text for logs. Balls and pins share one format; clubs have a shorter
 * one.
 */
#include "models/Inventory.h"

namespace Game {

// An id that occurs both as a club and as a ball is in the set once.
std::set<std::string> Inventory::getExistingClubAndBallIds() const {
    std::set<std::string> ids;
    for (auto& [id, club] : clubs) ids.insert(id);
    for (auto& [id, ball] : balls) ids.insert(id);
    return ids;
}

std::vector<std::shared_ptr<InventoryPin>> Inventory::getInventoryPins(const std::vector<std::string>& pinIds) const {
    std::vector<std::shared_ptr<InventoryPin>> owned;
    for (auto& id : pinIds) owned.push_back(pins.valueOr(id));
    return owned;
}

std::shared_ptr<Inventory> Inventory::clone() const { return std::make_shared<Inventory>(deepCopy(*this)); }

// An empty id is made visible: stock("InventoryBall", "", 3) gives "InventoryBall: <null> --> qty
// [3]".
static std::string stock(std::string_view type, const std::string& id, int quantity) {
    return std::string(type) + ": " + (id.empty() ? "<null>" : id) + " --> qty [" + std::to_string(quantity) + "]";
}
std::string InventoryClub::toString() const { return "InventoryClub: " + clubId + ":" + std::to_string(level); }
std::string InventoryBall::toString() const { return stock("InventoryBall", ballId, quantity); }
std::string InventoryPin::toString() const { return stock("InventoryPin", pinId, quantity); }

}
