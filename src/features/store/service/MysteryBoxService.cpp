/*
 * Keeps the player's bag slots in step with the server: it unlocks, speeds up and opens bags, and
 * works out their prices and configs. A command goes out through the connection, its answer
 * changes the entries in the user's document, and then boxesUpdated tells the listeners. Bags that
 * arrive with a sideband go through updateUserData to the same publish. Game data comes by event,
 * and until it has come the config lookup throws and the distribution lookups return nothing.
 */
#include "account/UserServiceApi.h"
#include "core/events/EventHub.h"
#include "core/services/ServiceLocator.h"
#include "features/store/MysteryBoxServiceApi.h"
#include "features/store/service/MysteryBoxCommands.h"
#include "models/GameDataServiceApi.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

namespace {

// Locked bags ask to be unlocked as long as no bag is waiting.
std::shared_ptr<MysteryBoxUserData> withHeaders(const std::shared_ptr<MysteryBoxUserData>& data) {
    // Read once before the loop, so that all entries get the same answer. The entries are changed
    // in place and the same pointer is handed back, so the player's document carries the flags
    // too.
    const bool isWaiting = data->isOneWaiting();
    for (auto& entry : data->entries) entry->canAnimateHeaders = !isWaiting;
    return data;
}

// The cast drops the fraction towards zero: 119 seconds give 1, and 59 seconds give 0.
std::int64_t wholeMinutes(Duration duration) {
    return std::chrono::duration_cast<std::chrono::minutes>(duration).count();
}

// Works directly on the bags in the player's document, and keeps no copy.
class MysteryBoxService final : public Object, public MysteryBoxServiceApi {
public:
    // The callback of boxesUpdated looks up the user each time it runs, so it tells the bags of
    // the current document, or nothing while there is no user.
    MysteryBoxService()
        : connection(getService<ConnectionServiceApi>()),
          users(getService<UserServiceApi>()),
          boxesUpdated([this](auto& tell) {
              const auto user = users.getUser();
              if (user) tell({.mysteryBoxUserData = withHeaders(user->mysteryBoxUserData)});
          }) {
        EventHub::instance()->subscribe<GlobalGameDataEvent>(
            this, [this](const GlobalGameDataEvent& event) { globalGameData = event.globalGameData; });
        EventHub::instance()->subscribe<SidebandDataUpdatedEvent>(this, [this](const SidebandDataUpdatedEvent& event) {
            // A sideband without bags leaves the present ones as they are.
            if (event.sidebandData && event.sidebandData->mysteryBoxUserData)
                updateUserData(event.sidebandData->mysteryBoxUserData);
        });
    }

    void updateUserData(std::shared_ptr<MysteryBoxUserData> updatedMysteryBoxUserData) override {
        const auto user = users.getUser();
        if (!user) return;
        // The parameter is empty after the move, so the next line has to publish the user's field.
        // Without a user the update is dropped.
        user->mysteryBoxUserData = std::move(updatedMysteryBoxUserData);
        publish(user->mysteryBoxUserData);
    }

    // The sideband of the answer may have replaced the list, and another bag may be in the slot by now. That bag is
    // kept.
    Promise<Entry> unlockMysteryBox(const std::shared_ptr<User>& user, const Entry& userEntry) override {
        return connection.runCommand<UnlockMysteryBoxCommand>({userEntry->slotIndex})
            .then(this, [this, user, userEntry](const UnlockMysteryBoxCommand::Result& result) {
                const Entry& updated = result.updatedEntry;
                if (!updated)
                    throw NonFatalException("there is no bag in slot " + std::to_string(userEntry->slotIndex));
                // Looked up when the answer arrives, not captured when the command is sent,
                // because updateUserData may have put in another object meanwhile.
                auto& entries = user->mysteryBoxUserData->entries;
                // The pointer finds the bag while the list is still the same one, and the id finds
                // it after a sideband has brought new objects. If neither matches, the list stays
                // as it is, but the caller still gets the updated entry.
                auto known = std::ranges::find_if(
                    entries, [&](auto& entry) { return entry == userEntry || entry->id == updated->id; });
                if (known != entries.end()) *known = updated;
                // The updated entry carries its own slotIndex, so the order by slot is restored
                // before anyone is told.
                std::ranges::stable_sort(entries, {}, &MysteryBoxEntry::slotIndex);
                publish(user->mysteryBoxUserData);
                return updated;
            });
    }

    Promise<Rewards> speedUpMysteryBox(const std::shared_ptr<User>& user, const Entry& userEntry,
                                       int speedUpCost) override {
        return emptySlot(user, userEntry,
                         connection.runCommand<SpeedUpMysteryBoxCommand>({userEntry->slotIndex, speedUpCost}));
    }

    Promise<Rewards> openMysteryBox(const std::shared_ptr<User>& user, const Entry& userEntry) override {
        return emptySlot(
            user, userEntry,
            connection.runCommand<ClaimMysteryBoxRewardCommand>({MysteryBoxType::SLOT, userEntry->slotIndex}));
    }

    Promise<Rewards> openFreeBronzeMysteryBox(const std::shared_ptr<User>&) override {
        // Bags of this kind are in no slot. Nothing is erased or published here, unlike in
        // emptySlot; the rewards are just passed on.
        constexpr int noSlot = -1;
        return connection.runCommand<ClaimMysteryBoxRewardCommand>({MysteryBoxType::BRONZE_BAG, noSlot})
            .then(this, [](const OpenedMysteryBox& opened) { return opened.rewardedItems; });
    }

    // Never returns null: an empty slot is an exception, so callers can use the entry straight
    // away.
    Entry getUserEntry(const User& user, int slotIndex) const override {
        if (Entry found = user.mysteryBoxUserData->inSlot(slotIndex)) return found;
        throw std::out_of_range("Can't find MysteryBoxEntry for slot index");
    }

    // Returns a copy, which stays valid when a later event replaces the game data. Missing game
    // data and an unknown bag type end in the same exception.
    MysteryBagConfig getMysteryBoxConfig(const MysteryBoxEntry& entry) const override {
        const MysteryBagConfig* config = globalGameData ? globalGameData->mysteryBagConfig.get(entry.bagType) : nullptr;
        if (!config) throw std::out_of_range("no game data for bags of type " + std::string(enumText(entry.bagType)));
        return *config;
    }

    std::optional<MysteryBagDistribution> getMysteryBagDistribution(BagType bagType, int tier) const override {
        // The key is not known here, so the values are searched one by one, and the first that
        // fits both type and tier wins.
        if (globalGameData)
            for (auto& [key, distribution] : globalGameData->mysteryBagDistribution)
                if (distribution.bagType == bagType && distribution.tier == tier) return distribution;
        return std::nullopt;
    }

    std::optional<MysteryBagDistribution> getMysteryBagDistribution(const std::string& key) const override {
        const auto* found = globalGameData ? globalGameData->mysteryBagDistribution.get(key) : nullptr;
        return found ? std::optional(*found) : std::nullopt;
    }

    CurrencyPrice getSpeedUpCost(const MysteryBoxEntry& entry) const override {
        const MysteryBagConfig config = getMysteryBoxConfig(entry);
        const Duration whole = config.durationToOpen.value_or(Period()).duration();
        // The openTime counts only once a bag is unlocked. For a locked bag the user service says
        // how long opening would take.
        const Duration remaining =
            entry.locked ? users.getDurationToOpenBag(whole) : entry.openTime - TimeUtil::gameTimeNow();
        // The qualifier is needed because the member of the same name hides the free function.
        // With a starting cost of 25 and 60 of 180 minutes left, 25 - 16.67 + 0.99 is 9.32, so the
        // price is 9. A bag that is overdue has a negative remainder and costs 1.
        const int price =
            Game::getSpeedUpCost(float(config.speedupStartingCost), int(wholeMinutes(whole)), wholeMinutes(remaining));
        return {float(price), CurrencyType::Premium};
    }

private:
    void publish(const std::shared_ptr<MysteryBoxUserData>& data) {
        if (data) boxesUpdated.publish({.mysteryBoxUserData = withHeaders(data)});
    }

    // Takes the bag out of its slot, unless the server has found nothing to open.
    Promise<Rewards> emptySlot(const std::shared_ptr<User>& user, const Entry& bag,
                               const Promise<OpenedMysteryBox>& answer) {
        return answer.then(this, [this, user, bag](const OpenedMysteryBox& opened) {
            // No rewards means that the bag stays in its slot and no event goes out.
            if (opened.rewardedItems.empty()) return opened.rewardedItems;
            // As when unlocking, the id finds the bag if a sideband has replaced the objects since
            // the command was sent.
            std::erase_if(user->mysteryBoxUserData->entries,
                          [&](auto& entry) { return entry == bag || entry->id == bag->id; });
            publish(user->mysteryBoxUserData);
            return opened.rewardedItems;
        });
    }

    ConnectionServiceApi& connection;
    UserServiceApi& users;
    GameData globalGameData;  // none before the first login
    Published<MysteryBoxUpdatedEvent> boxesUpdated;
};

}

// The class is in an unnamed namespace, so other code gets at it through this function and the
// interface.
std::shared_ptr<MysteryBoxServiceApi> makeMysteryBoxService() { return std::make_shared<MysteryBoxService>(); }

}
