/*
 * Runs one place for a pin: it keeps the pin and the lock, and after a change of either, tell
 * fires the one event that fits. Taps go to the callback given to initialize, together with the
 * place's index.
 */
#include "features/equipment/pins/PinSlotItem.h"

namespace Game {

static const ComponentClass<PinSlotItem> pinSlotItemClass("PinSlotItem");

void PinSlotItem::describe(Fields<PinSlotItem>& f) {
    f("pinSlotIndex", &PinSlotItem::pinSlotIndex);
    f("lockedRankLabel", &PinSlotItem::lockedRankLabel);
    f("inventoryItem", &PinSlotItem::inventoryItem);
    f.event("onEmpty", &PinSlotItem::onEmpty);
    f.event("onLocked", &PinSlotItem::onLocked);
    f.event("onEquipped", &PinSlotItem::onEquipped);
    f.method("onPinSlotButton", &PinSlotItem::onPinSlotButton);
}

void PinSlotItem::created() {
    inventoryItem->setAction([this](InventoryItemController&) { onPinSlotButton(); });
}

void PinSlotItem::initialize(const std::string& unlockTourName, Callback pinSlotButtonCallback) {
    onPinSlotButtonCallback = std::move(pinSlotButtonCallback);
    // An empty name leaves the label's text as it was.
    if (!unlockTourName.empty()) lockedRankLabel->setText(unlockTourName);
}

// A place that holds a pin shows it, even when the place itself is locked.
void PinSlotItem::tell() { item ? onEquipped() : isLocked ? onLocked() : onEmpty(); }

void PinSlotItem::setLocked(bool isLockedVal) {
    isLocked = isLockedVal;
    tell();
}

void PinSlotItem::setupWithPin(const OwnedPin& pin) {
    item = pin;
    inventoryItem->showPin(pin);
    tell();
}

// Goes through setupWithPin, so the card is updated too and tell falls back to onLocked or
// onEmpty.
void PinSlotItem::removePin() { setupWithPin(nullptr); }

void PinSlotItem::onPinSlotButton() {
    if (onPinSlotButtonCallback) onPinSlotButtonCallback(pinSlotIndex);
}

}
