/*
 * Declares the service behind the bag slots, which sends commands through the connection and
 * changes the entries in the user's document. Its callers hold it as a MysteryBoxServiceApi.
 * Changes are told through boxesUpdated, and publish is the step that leads there.
 */
#pragma once
#include "account/UserServiceApi.h"
#include "core/events/EventHub.h"
#include "features/store/MysteryBoxServiceApi.h"
#include "models/GameDataServiceApi.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

// Declaring the name is enough, because it appears here only as the argument of a Promise in a
// declaration. Code that includes this header does not need the command definitions.
struct OpenedMysteryBox;

// Works directly on the bags in the player's document, and keeps no copy.
class MysteryBoxService final : public Object, public MysteryBoxServiceApi {
public:
    MysteryBoxService();
    void updateUserData(std::shared_ptr<MysteryBoxUserData> updatedMysteryBoxUserData) override;
    Promise<Entry> unlockMysteryBox(const std::shared_ptr<User>& user, const Entry& userEntry) override;
    Promise<Rewards> speedUpMysteryBox(const std::shared_ptr<User>& user, const Entry& userEntry,
                                       int speedUpCost) override;
    Promise<Rewards> openMysteryBox(const std::shared_ptr<User>& user, const Entry& userEntry) override;
    Promise<Rewards> openFreeBronzeMysteryBox(const std::shared_ptr<User>& user) override;
    Entry getUserEntry(const User& user, int slotIndex) const override;
    MysteryBagConfig getMysteryBoxConfig(const MysteryBoxEntry& entry) const override;
    std::optional<MysteryBagDistribution> getMysteryBagDistribution(BagType bagType, int tier) const override;
    std::optional<MysteryBagDistribution> getMysteryBagDistribution(const std::string& key) const override;
    CurrencyPrice getSpeedUpCost(const MysteryBoxEntry& entry) const override;

private:
    void publish(const std::shared_ptr<MysteryBoxUserData>& data);
    // Takes the bag out of its slot, unless the server has found nothing to open.
    Promise<Rewards> emptySlot(const std::shared_ptr<User>& user, const Entry& bag,
                               const Promise<OpenedMysteryBox>& answer);

    // References have to be bound in the constructor's initializer list, so both services must be
    // obtainable when this one is made.
    ConnectionServiceApi& connection;
    UserServiceApi& users;
    GameData globalGameData;  // none before the first login
    Published<MysteryBoxUpdatedEvent> boxesUpdated;
};

}
