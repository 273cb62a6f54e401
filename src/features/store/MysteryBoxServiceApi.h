#pragma once
#include "core/events/EventHub.h"
#include "features/store/MysteryBoxUserData.h"
#include "models/GlobalGameData.h"
#include "models/User.h"

namespace Game {

// The player's bags have changed. A new subscriber hears the present ones once somebody is signed in.
struct MysteryBoxUpdatedEvent : EventHubEvent {
    std::shared_ptr<MysteryBoxUserData> mysteryBoxUserData;  // his own, not a copy
};

// The bags that the player has won: each lies in a slot, locked until he begins its wait, and is opened after that or,
// for gems, at once. The window of a slot (BlueprintPaths::MysteryBoxUnlockModal) opens with its number, an int.
//
// A promise is rejected when its command is; the bags are then as they were. When it resolves, the player has what the
// list says already: whoever wants to show what is new notes what he owned before he asks.
class MysteryBoxServiceApi {
public:
    using Entry = std::shared_ptr<MysteryBoxEntry>;
    using Rewards = std::vector<RewardedItem>;  // empty when the server has found nothing to open
    virtual ~MysteryBoxServiceApi() = default;

    virtual void updateUserData(std::shared_ptr<MysteryBoxUserData> updatedMysteryBoxUserData) = 0;

    // Begins the wait. Gives the bag as it is now: still locked when another one's wait was running.
    virtual Promise<Entry> unlockMysteryBox(const std::shared_ptr<User>& user, const Entry& userEntry) = 0;
    virtual Promise<Rewards> speedUpMysteryBox(const std::shared_ptr<User>& user, const Entry& userEntry,
                                               int speedUpCost) = 0;
    virtual Promise<Rewards> openMysteryBox(const std::shared_ptr<User>& user, const Entry& userEntry) = 0;
    virtual Promise<Rewards> openFreeBronzeMysteryBox(const std::shared_ptr<User>& user) = 0;

    virtual Entry getUserEntry(const User& user,
                               int slotIndex) const = 0;  // Throws std::out_of_range for an empty slot

    // What the game data says. The first and the last throw std::out_of_range for a type that it does not know.
    virtual MysteryBagConfig getMysteryBoxConfig(const MysteryBoxEntry& entry) const = 0;
    virtual std::optional<MysteryBagDistribution> getMysteryBagDistribution(BagType bagType, int tier) const = 0;
    virtual std::optional<MysteryBagDistribution> getMysteryBagDistribution(const std::string& key) const = 0;
    // In gems, to open it now: less as the wait goes on, and never less than 1.
    virtual CurrencyPrice getSpeedUpCost(const MysteryBoxEntry& entry) const = 0;
};

}
