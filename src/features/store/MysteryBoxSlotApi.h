#pragma once
#include "engine/interface/Element.h"
#include "features/store/MysteryBoxUserData.h"

namespace Game {

enum class MysteryBoxSlotState {
    DEFAULT,  // at the very instant when the waiting time ends, and before the slot has loaded
    EMPTY,
    LOCKED,
    UNLOCKING,  // its waiting time is running
    READY,      // can be opened
};
inline MysteryBoxSlotState slotStateOf(const MysteryBoxEntry* entry) {
    if (!entry) return MysteryBoxSlotState::EMPTY;
    if (entry->locked) return MysteryBoxSlotState::LOCKED;
    if (entry->canBeSpeedUp()) return MysteryBoxSlotState::UNLOCKING;
    return entry->canBeOpened() ? MysteryBoxSlotState::READY : MysteryBoxSlotState::DEFAULT;
}

// One slot for a bag, as the main menu and the results of a match show it (Components/MysteryBoxSlot).
class MysteryBoxSlotApi {
public:
    int slotIndex = -1;  // set by the blueprint
    // The bag in it, or none.
    std::shared_ptr<MysteryBoxEntry> userEntry;

    virtual MysteryBoxSlotState getCurrentState() const = 0;  // the present state, even while it changes to another
    virtual void setState(MysteryBoxSlotState state) = 0;
    virtual void refreshState() = 0;  // shows what `userEntry` says
    virtual void simplify() = 0;      // leaves out the words, for places with little room
    virtual void localizeText() = 0;  // after a change of language
    virtual void onButtonPress() = 0;
    virtual Element& container() const = 0;  // its visible part: lessons point there, and bags fly there

protected:
    ~MysteryBoxSlotApi() = default;
};

// The chest that fills with the pins a player wins, as the results of a match show it.
class PinChestApi {
public:
    virtual bool getIsClaimable() const = 0;  // it is full
    // Takes out a pin that has just been won, so that the player sees it arrive with the next update.
    virtual void removeLastPin() = 0;
    virtual void updateUI() = 0;

protected:
    ~PinChestApi() = default;
};

}
