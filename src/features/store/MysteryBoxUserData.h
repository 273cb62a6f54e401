#pragma once
#include "core/time/TimeUtil.h"
#include "engine/describe/Fields.h"
#include "models/GameDataVocabulary.h"

namespace Game {

// A bag that the player has won and not opened yet, or the free bag. At exactly `openTime` it can neither be
// opened nor sped up.
struct MysteryBoxEntry {
    std::string id;
    Instant openTime{};   // when the waiting time ends; for the free bag, when the next one can be opened
    bool locked = false;  // the player has not started the waiting time
    int slotIndex = 0;
    BagType bagType{};
    int tier = 0;                    // the tour on which it was won
    int numClubCards = 0;            // how many things are in it
    bool canAnimateHeaders = false;  // a locked bag may ask to be unlocked: no other one is waiting

    bool canBeOpened() const { return !locked && TimeUtil::now() > openTime; }
    bool canBeSpeedUp() const { return TimeUtil::now() < openTime; }  // for a locked one, openTime lies in the past

    static void describe(auto& f) {
        using M = MysteryBoxEntry;
        f("id", &M::id), f("openTime", &M::openTime), f("locked", &M::locked), f("slotIndex", &M::slotIndex);
        f("bagType", &M::bagType), f("tier", &M::tier), f("numClubCards", &M::numClubCards);
        f("canAnimateHeaders", &M::canAnimateHeaders);
    }
};

struct MysteryBoxUserData {
    std::vector<std::shared_ptr<MysteryBoxEntry>> entries;  // in the order of their slots
    std::shared_ptr<MysteryBoxEntry> bronzeBag;             // the free one

    std::shared_ptr<MysteryBoxEntry> inSlot(int slotIndex) const {  // none if the slot is empty
        const auto found = std::ranges::find(entries, slotIndex, &MysteryBoxEntry::slotIndex);
        return found == entries.end() ? nullptr : *found;
    }
    bool isOneWaiting() const { return std::ranges::any_of(entries, &MysteryBoxEntry::canBeSpeedUp); }
    static void describe(auto& f) {
        f("entries", &MysteryBoxUserData::entries);
        f("bronzeBag", &MysteryBoxUserData::bronzeBag);
    }
};

}
