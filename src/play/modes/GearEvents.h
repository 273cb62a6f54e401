#pragma once
#include "core/events/EventHub.h"
#include "models/Inventory.h"

// What the player has chosen to play with. Once it is locked in, a new choice counts from the next hole on,
// or in practice from the next shot on. The running mode publishes these events, and a new subscriber gets
// the present choice.
namespace Game {

struct SelectedGamePlayBallEvent : EventHubEvent {
    std::shared_ptr<InventoryBall> inventoryBall;
    bool lockedIn = false;
};

struct SelectedGamePlayClubsEvent : EventHubEvent {};  // the club in hand has changed, or has got better

struct SelectedGamePlayPinEvent : EventHubEvent {
    // One for each slot, none for an empty slot. Nothing at all if the bag has no slots.
    std::optional<std::vector<std::shared_ptr<InventoryPin>>> selectedInventoryPins;
    bool lockedIn = false;

    std::optional<std::vector<std::shared_ptr<PinProgressionItem>>> getProgressionItems() const {
        return eachPin<std::shared_ptr<PinProgressionItem>>([](const InventoryPin& pin) { return pin.config; });
    }
    std::optional<std::vector<std::string>> getPinIds() const {  // an empty text for an empty slot
        return eachPin<std::string>([](const InventoryPin& pin) { return pin.pinId; });
    }

private:
    template <class T, class Get>
    std::optional<std::vector<T>> eachPin(Get get) const {
        if (!selectedInventoryPins) return std::nullopt;
        std::vector<T> values;
        for (auto& pin : *selectedInventoryPins) values.push_back(pin ? get(*pin) : T());
        return values;
    }
};

}
