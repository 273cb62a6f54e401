/*
 * Carries out what players ask to do with clubs, balls and pins, and takes from the inventory what
 * a play uses up. InventoryPage's constructor ties commands and events to static functions, which
 * fetch the inventory through inventoryOf, check the request against the content and against what
 * is owned, change the inventory and then write the change to the sideband. A request that fails a
 * check returns early, without an error. useUpGear works on the same selected bag: it lowers
 * quantities, hands the pins to wearPins so that their tasks can be judged later, and tells the
 * server what was used.
 */
#include "features/equipment/server/GearPage.h"

#include "features/equipment/PlayersGear.h"
#include "features/equipment/server/PropPins.h"
#include "features/equipment/service/InventoryCommands.h"
#include "features/equipment/service/PinRules.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/progression/Deeds.h"
#include "features/store/server/Holdings.h"
#include "features/store/server/Rewards.h"
#include "models/User.h"
#include "server/GameDataPage.h"
#include "server/GameServer.h"

namespace Game {

namespace {

// The player's own inventory, to be changed. Everybody has one.
Inventory& inventoryOf(ServerCall& call) {
    // The inventory is made on first use, so the reference can be relied on, but callers still
    // have to ask bagOf whether there is a bag.
    auto& inventory = call.player.change<User>().inventory;
    if (!inventory) inventory = std::make_shared<Inventory>();
    return *inventory;
}
InventoryBag* bagOf(Inventory& inventory) {
    // The sign is checked before the cast, as -1 would become a huge unsigned number. With two
    // bags, 0 and 1 give a bag and 2 gives null.
    const bool isThere =
        inventory.selectedBagIndex >= 0 && std::size_t(inventory.selectedBagIndex) < inventory.bags.size();
    return isThere ? &inventory.selectedBag() : nullptr;
}

template <class T>
T& choiceIn(std::optional<Map<int, T>>& told, const Inventory& inventory) {
    // The map is made with the first change told in a call. A second change to the same bag in
    // that call overwrites the first, so only the final choice is told.
    if (!told) told.emplace();
    return (*told)[inventory.selectedBagIndex];
}
void tellPinPlaces(ServerCall& call) {
    Inventory& inventory = inventoryOf(call);
    if (const InventoryBag* bag = bagOf(inventory))
        choiceIn(call.sideband().updatedSelectedPinIds, inventory) = bag->selectedPinIds;
}

// Answers what players do with their equipment. If they choose something that they do not own, nothing changes.
class InventoryPage : public ServerPage {
public:
    explicit InventoryPage(GameServer& server) {
        server.on<UpgradeClubCommand>([](ServerCall& call, const UpgradeClubCommand::Params& params) {
            return UpgradeClubCommand::Result{upgrade(call, params.clubId, params.level)};
        });
        server.on<SelectClubCommand>([](ServerCall& call, const SelectClubCommand::Params& params) {
            selectClub(call, params.clubId);
            return Empty();
        });
        server.on<SelectBallCommand>([](ServerCall& call, const SelectBallCommand::Params& params) {
            selectBall(call, params.ballId);
            return Empty();
        });
        server.on<SelectPinCommand>([](ServerCall& call, const SelectPinCommand::Params& params) {
            // A command without a pin id asks for the place to be emptied, which selectPin knows
            // by the empty id.
            selectPin(call, params.pinId.value_or(""), params.slotIndex);
            return Empty();
        });
        server.hear<HolePlayed>([](ServerCall& call, const HolePlayed&) {
            const auto& settings = call.player.get<User>().clientSettings;
            if (settings && settings->removePinsAfterHole) emptyPinPlaces(call);
        });
        server.when(PlayerMoment::Came, [&server](ServerPlayer& player) {
            if (player.get<User>().inventory) replaceLost(server, player);
        });
    }

private:
    // Things may have been taken out of the content while the player was away. In the bags, what everybody begins with
    // takes their place. The player still owns them, in case they return.
    static void replaceLost(GameServer& server, ServerPlayer& player) {
        // Built once, when first needed, and shared by all players, so it is const. The static
        // pointer keeps it alive for the references taken from it.
        static const std::shared_ptr<const Inventory> beginners = beginnersInventory();
        const InventoryBag& first = beginners->selectedBag();
        const GlobalGameData& gameData = gameDataOf(server);
        for (std::size_t i = 0; i < player.get<User>().inventory->bags.size(); ++i) {
            // Works on a copy, so that the player's document is opened for change only when this
            // bag has lost something.
            InventoryBag bag = player.get<User>().inventory->bags[i];
            bool isLost = false;
            if (!gameData.ballProgressionConfig.contains(bag.selectedBallId))
                isLost = true, bag.selectedBallId = first.selectedBallId;
            // Only types left without a club are filled up. If the bag has clubs of types A and B
            // and the one of type A is gone, the beginners' club of type A comes in and the other
            // stays.
            if (std::erase_if(bag.selectedClubIds, [&](auto& id) { return !typeOf(server, id); })) {
                isLost = true;
                for (auto& id : first.selectedClubIds)
                    if (std::ranges::none_of(bag.selectedClubIds,
                                             [&](auto& each) { return typeOf(server, each) == typeOf(server, id); }))
                        bag.selectedClubIds.insert(id);
            }
            // A lost pin gets no substitute. Its place is emptied but not removed, because
            // selectPin takes the number of places from this list.
            for (auto& pin : bag.selectedPinIds)
                if (!pin.empty() && !gameData.pinProgressionConfig.contains(pin)) isLost = true, pin.clear();
            if (isLost) player.change<User>().inventory->bags[i] = bag;
        }
    }

    // Returns the club as it is afterwards; none when the player does not have it. The player pays for the level, not
    // for the command: a command that comes twice finds the level reached.
    static std::shared_ptr<InventoryClub> upgrade(ServerCall& call, const std::string& clubId, int level) {
        const auto club = inventoryOf(call).clubs.valueOr(clubId);
        // Only the next level can be bought. At level 3 a command for 4 goes through; sent again,
        // it finds level 4, where only 5 would do, and returns the club without a second payment.
        if (!club || level != club->level + 1) return club;
        const auto levels = gameDataOf(call.server).clubProgressionConfig.valueOr(clubId);
        const auto next = std::ranges::find_if(levels, [level](auto& each) { return each->level == level; });
        // The level is looked up by its number, not by its position in the list. A club for which
        // the content has no such level cannot go higher.
        if (next == levels.end() || club->upgradePoints < (*next)->instances) return club;
        // Payment is the last thing that can fail, so a command refused by the checks above costs
        // nothing, and a paid one is sure to raise the level.
        if (!pay(call, {float((*next)->cost), CurrencyType::Virtual})) return club;
        club->upgradePoints -= (*next)->instances;
        club->level = level;
        tellChanged(call, club);
        call.server.tell(call, ClubImproved{clubId, level});
        return club;
    }

    // Reads the type from the first level, which stands for all of them. No result means that the
    // content has no levels for the club, which is how replaceLost finds lost clubs.
    static std::optional<ClubType> typeOf(GameServer& server, const std::string& clubId) {
        const auto levels = gameDataOf(server).clubProgressionConfig.valueOr(clubId);
        return levels.empty() ? std::nullopt : std::optional(levels.front()->clubType);
    }

    static void selectClub(ServerCall& call, const std::string& clubId) {
        Inventory& inventory = inventoryOf(call);
        InventoryBag* bag = bagOf(inventory);
        const auto type = typeOf(call.server, clubId);
        if (!bag || !type || !inventory.clubs.contains(clubId) || bag->selectedClubIds.contains(clubId)) return;
        // The bag keeps one club of a type, so those of the same type leave before the new one
        // enters.
        std::erase_if(bag->selectedClubIds, [&](auto& id) { return typeOf(call.server, id) == type; });
        bag->selectedClubIds.insert(clubId);
        call.sideband().selectedClubIds = bag->selectedClubIds;
    }

    static void selectBall(ServerCall& call, const std::string& ballId) {
        Inventory& inventory = inventoryOf(call);
        InventoryBag* bag = bagOf(inventory);
        const auto ball = gameDataOf(call.server).ballProgressionConfig.valueOr(ballId);
        if (!bag || !ball || bag->selectedBallId == ballId) return;
        auto owned = inventory.balls.valueOr(ballId);
        // Unlimited balls that are not hidden may be chosen by everybody, whatever the quantity. A
        // hidden or limited one must be owned with a quantity above 0.
        const bool isForAll = ball->refillType == RefillType::unlimited && !ball->metadata.hidden;
        if (isForAll && !owned) {  // from now on the player has it like others
            owned = inventory.balls[ballId] =
                std::make_shared<InventoryBall>(InventoryBall{.ballId = ballId, .quantity = 1});
            tellChanged(call, owned);
        }
        if (!isForAll && (!owned || owned->quantity <= 0)) return;
        bag->selectedBallId = ballId;
        choiceIn(call.sideband().updatedSelectedBallIds, inventory) = ballId;
    }

    static void selectPin(ServerCall& call, const std::string& pinId, int place) {
        InventoryBag* bag = bagOf(inventoryOf(call));
        if (!bag || place < 0 || std::size_t(place) >= bag->selectedPinIds.size()) return;
        std::string& worn = bag->selectedPinIds[std::size_t(place)];
        // Emptying is allowed for each existing place, even one that is not open. A pin goes only
        // into an empty place, so to exchange pins the player has to empty the place first.
        if (!pinId.empty() && (!worn.empty() || !isOpen(call, place) || !canWear(call, *bag, pinId))) return;
        worn = pinId;
        tellPinPlaces(call);
    }

    static bool isOpen(const ServerCall& call, int place) {
        // A place that needs no division is open to everybody. If it needs division 4, a player
        // who has reached 3, or has no league data, is refused.
        const auto division = divisionThatOpens(gameDataOf(call.server), place);
        const auto& leagues = call.player.get<User>().leagueUserData;
        return !division || (leagues && leagues->maxDivisionIdReached >= *division);
    }

    static bool canWear(ServerCall& call, const InventoryBag& bag, const std::string& pinId) {
        const auto& pins = gameDataOf(call.server).pinProgressionConfig;
        const auto pin = pins.valueOr(pinId);
        const auto owned = inventoryOf(call).pins.valueOr(pinId);
        if (!pin || !owned || owned->quantity <= 0) return false;
        std::vector<std::shared_ptr<PinProgressionItem>> others;
        // The new pin is compared with everything in the bag. No pin that is about to leave is
        // among them, since selectPin asks only when the place is empty.
        for (auto& id : bag.selectedPinIds) others.push_back(pins.valueOr(id));
        return clashOf(*pin, others) == PinClash::None;
    }

    static void emptyPinPlaces(ServerCall& call) {
        InventoryBag* bag = bagOf(inventoryOf(call));
        // Without this check a hole played without pins would still report a change in the
        // sideband.
        if (!bag || std::ranges::all_of(bag->selectedPinIds, &std::string::empty)) return;
        std::ranges::fill(bag->selectedPinIds, std::string());
        tellPinPlaces(call);
    }
};
const ServerPageClass<InventoryPage> inventoryPage;

// --- what is used up

bool isUnlimited(const ServerCall& call, const std::string& ballId) {
    // A ball that the content does not have counts as limited.
    const auto ball = gameDataOf(call.server).ballProgressionConfig.valueOr(ballId);
    return ball && ball->refillType == RefillType::unlimited;
}

// The chosen ball, or an unlimited one when it is used up. None when the player has neither.
std::shared_ptr<InventoryBall> ballToPlay(ServerCall& call, const Inventory& inventory, const InventoryBag& bag) {
    const auto* chosen = inventory.balls.get(bag.selectedBallId);
    if (chosen && ((*chosen)->quantity > 0 || isUnlimited(call, bag.selectedBallId))) return *chosen;
    // The first unlimited ball in the map's order steps in. The choice stored in the bag stays as
    // it is.
    for (auto& [id, ball] : inventory.balls)
        if (isUnlimited(call, id)) return ball;
    return nullptr;
}

// A pin with a task is left alone where it cannot pay.
bool isOfUse(const ServerCall& call, const PinProgressionItem* pin, const Occasion& on, int tour) {
    // The cast gives null for a pin without a task, and also for a null `pin`, which useUpGear
    // passes when the content has no definition. Both count as of use.
    const auto* prop = dynamic_cast<const PropPinProgressionItem*>(pin);
    return !prop || canPay(call, *prop, on, tour);
}

}

GearUsedUp useUpGear(ServerCall& call, const Occasion& on, int tour) {
    GearUsedUp used;
    Inventory& inventory = inventoryOf(call);
    const InventoryBag* bag = bagOf(inventory);
    if (!bag) return used;
    if (const auto ball = ballToPlay(call, inventory, *bag)) {
        used.ballId = ball->ballId;
        // Cannot fall below 0 here, because ballToPlay gives a limited ball only while its
        // quantity is above 0.
        if (!isUnlimited(call, ball->ballId)) --ball->quantity;
        int latest = 0;  // the lower, the later
        // Finds the lowest index given so far, and the ball then goes one below it. With -4 and -2
        // stored it gets -5; the first ball ever used gets -1.
        for (auto& [id, each] : inventory.balls) latest = std::min(latest, each->lastUsedIndex.value_or(0));
        ball->lastUsedIndex = latest - 1;
        tellChanged(call, ball);
    }
    for (auto& id : bag->selectedPinIds) {
        const auto* pin = inventory.pins.get(id);
        if (!pin || (*pin)->quantity <= 0) continue;
        const auto definition = gameDataOf(call.server).pinProgressionConfig.valueOr(id);
        // Asked before the pin is noted, so that one that cannot pay here is neither worn nor
        // taken.
        if (!isOfUse(call, definition.get(), on, tour)) continue;
        used.pinIds.push_back(id);
        // An unlimited pin is played with but keeps its quantity. One without a definition is
        // taken like a limited one.
        if (definition && definition->refillType == RefillType::unlimited) continue;
        --(*pin)->quantity;
        tellChanged(call, *pin);
    }
    // Has to happen before a hole or the match is told, because payHole and payPins know the pins
    // only from the play stored here.
    wearPins(call, on, used.pinIds);
    call.server.tell(call, used);
    return used;
}

}
