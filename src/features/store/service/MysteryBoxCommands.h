#pragma once
#include <cstdint>

#include "features/store/MysteryBoxUserData.h"
#include "models/RewardGrants.h"
#include "net/commands/ClientCommand.h"

namespace Game {

struct UnlockMysteryBoxCommand : ClientCommand {
    struct Params {
        int slotIndex = 0;
        static void describe(auto& f) { f("slotIndex", &Params::slotIndex); }
    };
    struct Result {
        std::shared_ptr<MysteryBoxEntry> updatedEntry;  // none if the slot is empty
        static void describe(auto& f) { f("updatedEntry", &Result::updatedEntry); }
    };
};

struct OpenedMysteryBox {
    std::vector<RewardedItem> rewardedItems;  // empty if nothing was opened
    static void describe(auto& f) { f("rewardedItems", &OpenedMysteryBox::rewardedItems); }
};
struct SpeedUpMysteryBoxCommand : ClientCommand {
    struct Params {
        int slotIndex = 0, speedupCost = 0;  // the price that the player has seen
        static void describe(auto& f) { f("slotIndex", &Params::slotIndex), f("speedupCost", &Params::speedupCost); }
    };
    using Result = OpenedMysteryBox;
};
struct ClaimMysteryBoxRewardCommand : ClientCommand {
    struct Params {
        MysteryBoxType mysteryBoxType{};
        std::optional<int> slotIndex;
        static void describe(auto& f) {
            f("mysteryBoxType", &Params::mysteryBoxType), f("slotIndex", &Params::slotIndex);
        }
    };
    using Result = OpenedMysteryBox;
};

// For developers: puts a bag into the next free slot. `reset` empties all slots first; without a
// type it does only that.
struct AddMysteryBoxCommand : ClientCommand {
    struct Params {
        std::optional<BagType> bagType;
        int tier = 0;
        bool reset = false;
        static void describe(auto& f) {
            f("bagType", &Params::bagType), f("tier", &Params::tier), f("reset", &Params::reset);
        }
    };
    struct Result {
        std::shared_ptr<MysteryBoxUserData> updatedMysteryBoxUserData;
        static void describe(auto& f) { f("updatedMysteryBoxUserData", &Result::updatedMysteryBoxUserData); }
    };
};

// The price in gems for opening a bag early: it falls evenly from the starting cost to 1. The server charges the same
// price that the windows show.
inline int getSpeedUpCost(float speedupStartingCost, int cooldownInMin, std::int64_t curMinRemaining) {
    if (cooldownInMin < 1) return 1;
    const float share = float(cooldownInMin - curMinRemaining) / float(cooldownInMin);
    return int(std::max(1.0f, speedupStartingCost - share * speedupStartingCost + 0.99f));
}

}
