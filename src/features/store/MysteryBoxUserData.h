#pragma once
#include "core/time/TimeUtil.h"
#include "engine/describe/Fields.h"
#include "models/GameDataVocabulary.h"

namespace Game {

// A bag that the player has won and not opened yet, or his free one. At exactly `openTime` it can neither be opened nor
// sped up.
struct MysteryBoxEntry {
    std::string id;
    Instant openTime{};   // when the wait ends; of the free bag, when it can be had again
    bool locked = false;  // the player has not begun the wait
    int slotIndex = 0;
    BagType bagType{};
    int tier = 0;                    // the tour that it was won on
    int numClubCards = 0;            // how many things are in it
    bool canAnimateHeaders = false;  // a locked one may ask to be unlocked: no other wait is running

    bool canBeOpened() const { return !locked && TimeUtil::now() > openTime; }
    bool canBeSpeedUp() const { return TimeUtil::now() < openTime; }  // of a locked one, openTime lies in the past

    static void describe(Fields<MysteryBoxEntry>& f) {
        using M = MysteryBoxEntry;
        f("id", &M::id), f("openTime", &M::openTime), f("locked", &M::locked), f("slotIndex", &M::slotIndex);
        f("bagType", &M::bagType), f("tier", &M::tier), f("numClubCards", &M::numClubCards);
        f("canAnimateHeaders", &M::canAnimateHeaders);
    }
};

struct MysteryBoxUserData {
    std::vector<std::shared_ptr<MysteryBoxEntry>> entries;  // in the order of their slots
    std::shared_ptr<MysteryBoxEntry> bronzeBag;             // the free one

    static void describe(Fields<MysteryBoxUserData>& f) {
        f("entries", &MysteryBoxUserData::entries);
        f("bronzeBag", &MysteryBoxUserData::bronzeBag);
    }
};

}
