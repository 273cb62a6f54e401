#pragma once
#include "features/equipment/bag/InventoryItemController.h"

namespace Game {

// One of the bag's places for a pin: empty, with a pin, or not open yet.
class PinSlotItem : public Component {
public:
    using Callback = std::function<void(int pinSlotIndex)>;

    int pinSlotIndex = 0;
    Event<> onEmpty, onLocked, onEquipped;

    void initialize(const std::string& unlockTourName, Callback pinSlotButtonCallback);  // the division that opens it
    void setLocked(bool isLocked);
    void setupWithPin(const OwnedPin& pin);
    void removePin();
    void setSelected(bool isSelected) { inventoryItem->setSelected(isSelected); }

    bool hasPinEquipped() const { return item != nullptr; }
    const OwnedPin& getPinEquipped() const { return item; }
    bool canEquipPin() const { return !isLocked && !item; }
    bool getIsLocked() const { return isLocked; }

    void onPinSlotButton();
    void created() override;
    static void describe(Fields<PinSlotItem>& f);

private:
    void tell();

    Ref<Label> lockedRankLabel;
    Ref<InventoryItemController> inventoryItem;
    OwnedPin item;
    bool isLocked = false;
    Callback onPinSlotButtonCallback;
};

}
