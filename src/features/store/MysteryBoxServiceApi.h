#pragma once
#include "core/events/EventHub.h"
#include "features/store/MysteryBoxUserData.h"
#include "models/GlobalGameData.h"
#include "models/User.h"
#include "ui/views/Window.h"

namespace Game {

// The player's bags have changed. A new subscriber gets the present ones as soon as somebody is signed in.
struct MysteryBoxUpdatedEvent : EventHubEvent {
    std::shared_ptr<MysteryBoxUserData> mysteryBoxUserData;  // the player's own, not a copy
};

// The bags that the player has won. Each lies in a slot, locked until the player starts its waiting time. After that
// time it can be opened, or at once for gems.
//
// A promise is rejected if its command fails; the bags are then as they were. When it resolves, the player already owns
// what the list says. To show what is new, note what the player owns before the call.
class MysteryBoxServiceApi {
public:
    using Entry = std::shared_ptr<MysteryBoxEntry>;
    using Rewards = std::vector<RewardedItem>;  // empty if the server found nothing to open
    virtual ~MysteryBoxServiceApi() = default;

    virtual void updateUserData(std::shared_ptr<MysteryBoxUserData> updatedMysteryBoxUserData) = 0;

    // Starts the waiting time. Returns the bag as it is now: still locked if another bag was already waiting.
    virtual Promise<Entry> unlockMysteryBox(const std::shared_ptr<User>& user, const Entry& userEntry) = 0;
    virtual Promise<Rewards> speedUpMysteryBox(const std::shared_ptr<User>& user, const Entry& userEntry,
                                               int speedUpCost) = 0;
    virtual Promise<Rewards> openMysteryBox(const std::shared_ptr<User>& user, const Entry& userEntry) = 0;
    virtual Promise<Rewards> openFreeBronzeMysteryBox(const std::shared_ptr<User>& user) = 0;

    virtual Entry getUserEntry(const User& user,
                               int slotIndex) const = 0;  // Throws std::out_of_range for an empty slot

    // What the game data says. The first and the last of these throw std::out_of_range for an unknown type.
    virtual MysteryBagConfig getMysteryBoxConfig(const MysteryBoxEntry& entry) const = 0;
    virtual std::optional<MysteryBagDistribution> getMysteryBagDistribution(BagType bagType, int tier) const = 0;
    virtual std::optional<MysteryBagDistribution> getMysteryBagDistribution(const std::string& key) const = 0;
    // The price in gems for opening it now: it falls during the waiting time, and is never less than 1.
    virtual CurrencyPrice getSpeedUpCost(const MysteryBoxEntry& entry) const = 0;
};
std::shared_ptr<MysteryBoxServiceApi> makeMysteryBoxService();

// Opens with the number of a slot.
inline constexpr Window<int> mysteryBoxUnlockModal{"Blueprints/Modals/MysteryBoxUnlockModal"};

}
