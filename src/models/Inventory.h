#pragma once
#include "models/Equipment.h"
#include "models/Pins.h"

namespace Game {

// An owned club, ball or pin names its definition by id. The inventory service sets `config` to that definition.
struct InventoryClub {
    std::string clubId;
    int level = 0, upgradePoints = 0;
    std::shared_ptr<ClubProgressionItem> config;
    bool isUpgradeableType() const { return config && config->cardType != CardType::beginner; }
    std::string toString() const;  // for logs, like the other two
    static void describe(auto& f) {
        f("clubId", &InventoryClub::clubId), f("level", &InventoryClub::level),
            f("upgradePoints", &InventoryClub::upgradePoints);
    }
};
struct InventoryBall {
    std::string ballId;
    int quantity = 0;
    std::optional<int> lastUsedIndex;
    std::shared_ptr<BallProgressionItem> config;
    std::string toString() const;
    static void describe(auto& f) {
        f("ballId", &InventoryBall::ballId), f("quantity", &InventoryBall::quantity),
            f("lastUsedIndex", &InventoryBall::lastUsedIndex);
    }
};
struct InventoryPin {
    std::string pinId;
    int quantity = 0;
    std::shared_ptr<PinProgressionItem> config;
    std::shared_ptr<StatPinProgressionItem> statConfig;  // the same definition, if the pin is of this kind
    std::shared_ptr<PropPinProgressionItem> propConfig;
    std::optional<SpecialPin> specialPinType;
    std::string toString() const;
    static void describe(auto& f) { f("pinId", &InventoryPin::pinId), f("quantity", &InventoryPin::quantity); }
};
struct InventoryBag {
    std::set<std::string> selectedClubIds;
    std::string selectedBallId;
    std::vector<std::string> selectedPinIds;
    static void describe(auto& f) {
        f("selectedClubIds", &InventoryBag::selectedClubIds), f("selectedBallId", &InventoryBag::selectedBallId);
        f("selectedPinIds", &InventoryBag::selectedPinIds);
    }
};

struct Inventory {
    Map<std::string, std::shared_ptr<InventoryClub>> clubs;
    Map<std::string, std::shared_ptr<InventoryBall>> balls;
    Map<std::string, std::shared_ptr<InventoryPin>> pins;
    Map<SpecialPin, int> specialPins;
    std::vector<InventoryBag> bags;
    int selectedBagIndex = 0;

    InventoryBag& selectedBag() { return bags.at(std::size_t(selectedBagIndex)); }  // throws std::out_of_range
    const InventoryBag& selectedBag() const { return bags.at(std::size_t(selectedBagIndex)); }
    std::set<std::string> getExistingClubAndBallIds() const;
    // Leaves out pins that the player does not own.
    std::vector<std::shared_ptr<InventoryPin>> getInventoryPins(const std::vector<std::string>& pinIds) const;
    // A copy that shares nothing with this inventory. The inventory service must link it to the definitions before it
    // is used.
    std::shared_ptr<Inventory> clone() const;
    static void describe(auto& f) {
        f("clubs", &Inventory::clubs), f("balls", &Inventory::balls), f("pins", &Inventory::pins),
            f("specialPins", &Inventory::specialPins);
        f("bags", &Inventory::bags), f("selectedBagIndex", &Inventory::selectedBagIndex);
    }
};

}
