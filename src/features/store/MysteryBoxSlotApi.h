#pragma once
#include "engine/interface/Element.h"
#include "features/store/MysteryBoxUserData.h"

namespace Game {

enum class MysteryBoxSlotState {
    DEFAULT,  // at the very instant at which the wait ends; and of a slot that has not loaded
    EMPTY,
    LOCKED,
    UNLOCKING,  // its wait is running
    READY,      // to be opened
};
inline MysteryBoxSlotState slotStateOf(const MysteryBoxEntry* entry) {
    if (!entry) return MysteryBoxSlotState::EMPTY;
    if (entry->locked) return MysteryBoxSlotState::LOCKED;
    if (entry->canBeSpeedUp()) return MysteryBoxSlotState::UNLOCKING;
    return entry->canBeOpened() ? MysteryBoxSlotState::READY : MysteryBoxSlotState::DEFAULT;
}

// One place for a bag, as home and the results of a match show it (Components/MysteryBoxSlot).
class MysteryBoxSlotApi {
public:
    int slotIndex = -1;                          // set by the blueprint
    std::shared_ptr<MysteryBoxEntry> userEntry;  // the bag in it, or none

    virtual MysteryBoxSlotState getCurrentState() const = 0;  // not the one that it is on its way to
    virtual void setState(MysteryBoxSlotState state) = 0;
    virtual void refreshState() = 0;  // shows what `userEntry` says
    virtual void simplify() = 0;      // leaves out the words, where there is little room
    virtual void localizeText() = 0;  // after a change of language
    virtual void onButtonPress() = 0;
    virtual Element& container() const = 0;  // what is seen of it: for lessons that point there, and bags that fly

protected:
    ~MysteryBoxSlotApi() = default;
};

}
