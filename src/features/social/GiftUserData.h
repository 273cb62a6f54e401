#pragma once
#include "engine/describe/Fields.h"
#include "models/Model.h"

namespace Game {

struct GiftEntry {
    std::string senderUserId;
    int coins = 0;
    Instant claimTime{};  // when it can be claimed
    static void describe(auto& f) {
        f("senderUserId", &GiftEntry::senderUserId), f("coins", &GiftEntry::coins);
        f("claimTime", &GiftEntry::claimTime);
    }
};

struct GiftUserData {
    std::vector<GiftEntry> pendingGifts;
    Map<std::string, Instant> acceptedGiftTimestamps;  // by friend, the latest time
    std::set<std::string> sentInitialGiftUserIds;      // friends who have had a first gift from the player
    static void describe(auto& f) {
        f("pendingGifts", &GiftUserData::pendingGifts);
        f("acceptedGiftTimestamps", &GiftUserData::acceptedGiftTimestamps);
        f("sentInitialGiftUserIds", &GiftUserData::sentInitialGiftUserIds);
    }
};

}
