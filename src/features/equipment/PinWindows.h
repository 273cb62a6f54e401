#pragma once
#include "engine/async/Promise.h"
#include "models/Inventory.h"
#include "models/Pins.h"
#include "ui/views/UIView.h"
#include "ui/views/Window.h"

namespace Game {

// What the windows about a pin open with. Each tells once, when it closes, whether its main button was pressed.

// A stat pin or a prop pin, to look at, to put on the bag or to take off.
struct PinSelectLoadData {
    Promise<bool> onEnterPromise{};
    std::shared_ptr<InventoryPin> viewingPin;
    bool pinSlotsFull = false;  // no place for it
    bool isGearLocked = false;  // the hole is being played with what was on the bag
    bool isPreview = false;     // only to look at
    bool isEquipped = false;    // it is on the bag
};
inline constexpr Window<PinSelectLoadData> pinSelectModal{"Blueprints/Modals/Pins/PinSelectModal"};

// Opens it only to look at: somebody can win or buy so many of this pin. An unknown pin opens nothing.
void previewPin(const std::string& pinId, int quantity);

struct SpecialPinLoadData {
    Promise<bool> onEnterPromise{};
    SpecialPin specialPinType{};
    int pinCount = 0;
    bool allowSelect = false;  // it can be used where the player is now
    bool isPracticeEnabled = false;
};
inline constexpr Window<SpecialPinLoadData> specialPinModal{"Blueprints/Modals/Pins/SpecialPinModal"};

// Opens the window about a practice pin. `quantity` is how many of them the player has. If the running mode has
// practice, the window can also start and end it.
ViewPromise openSpecialPinWindow(SpecialPin pin, int quantity);

}
