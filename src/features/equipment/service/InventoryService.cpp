/*
 * Keeps the client's copy of the player's clubs, balls and pins in step with the server and tells
 * listeners what changed. Sideband data is the main way in: apply stores new items, then new
 * choices, and publishes each. The select commands only send a wish and then read the bag that the
 * sideband has updated. Items point to their definitions in the game data, so these links are
 * renewed when an item, the tables or a login arrives. The getters answer empty for what they
 * can't find.
 */
#include "features/equipment/service/InventoryService.h"

#include "core/services/ServiceLocator.h"
#include "core/time/TimeUtil.h"
#include "features/equipment/AttributeStats.h"
#include "features/equipment/PlayersGear.h"
#include "features/equipment/service/InventoryCommands.h"
#include "models/UserEvents.h"

namespace Game {

// Drops entries that hold no item, so listeners needn't check for null.
template <class T>
static std::vector<std::shared_ptr<T>> itemsOf(const Map<std::string, std::shared_ptr<T>>& all) {
    std::vector<std::shared_ptr<T>> items;
    for (auto& [id, item] : all)
        if (item) items.push_back(item);
    return items;
}
// Takes the list by value, so that erasing the nulls leaves the sideband's own list alone.
template <class T>
static std::vector<std::shared_ptr<T>> present(std::vector<std::shared_ptr<T>> items) {
    std::erase(items, nullptr);
    return items;
}
// Guards the selected index: with two bags, 0 and 1 give a bag, while -1 and 2 give null.
// Inventory::selectedBag is called after this check, never in place of it.
static const InventoryBag* selectedBagOf(const Inventory* inventory) {
    const bool hasBag = inventory && inventory->selectedBagIndex >= 0 &&
                        std::size_t(inventory->selectedBagIndex) < inventory->bags.size();
    return hasBag ? &inventory->selectedBag() : nullptr;
}

// --- what a new subscriber hears

InventoryService::InventoryService()
    : connection(getService<ConnectionServiceApi>()),
      users(getService<UserServiceApi>()),
      gameData(getService<GameDataServiceApi>()),
      clubsUpdated([this](auto& tell) {
          // This and the callbacks below give a new subscriber the present state. Before there is
          // a user they stay silent, and the subscriber hears the first change instead.
          if (auto inventory = playersInventory()) tell({.inventoryClubs = itemsOf(inventory->clubs)});
      }),
      ballsUpdated([this](auto& tell) {
          if (auto inventory = playersInventory()) tell({.inventoryBalls = itemsOf(inventory->balls)});
      }),
      ballSelected([this](auto& tell) {
          // A found inventory means that there is a user, so the pointer can be followed.
          if (playersInventory()) tell({.inventoryBall = getSelectedBall(*users.getUser())});
      }),
      clubsSelected([this](auto& tell) {
          // Carries no clubs. Listeners are expected to look up the selection themselves.
          if (playersInventory()) tell({});
      }),
      pinsUpdated([this](auto& tell) {
          if (auto inventory = playersInventory()) tell({.inventoryPins = itemsOf(inventory->pins)});
      }),
      pinsSelected([this](auto& tell) {
          if (playersInventory()) tell({.inventoryPins = getSelectedPins(*users.getUser())});
      }),
      specialPinsUpdated([this](auto& tell) {
          if (playersInventory()) tell({});
      }) {
    auto& hub = *EventHub::instance();
    // Items that came before the tables, or with older ones, get their links here.
    hub.subscribe<GlobalGameDataEvent>(this, [this](const GlobalGameDataEvent&) {
        if (auto inventory = playersInventory()) updateInventoryReferences(*inventory);
    });
    hub.subscribe<SidebandDataUpdatedEvent>(this, [this](const SidebandDataUpdatedEvent& event) {
        if (event.sidebandData) apply(*event.sidebandData);
    });
    // The user is taken from the event, and its inventory must exist. The service counts as
    // initialised after the first such event.
    hub.subscribe<UserLoginEvent>(this, [this](const UserLoginEvent& event) {
        if (event.user) updateInventoryReferences(*event.user->inventory);
        fullyInitialized = true;
    });
}

// Returns a shared pointer, so the inventory stays alive for the caller even if the user is
// replaced meanwhile.
std::shared_ptr<Inventory> InventoryService::playersInventory() const {
    const auto user = users.getUser();
    return user ? user->inventory : nullptr;
}

// --- what the server says

void InventoryService::apply(const SidebandData& sideband) {
    const auto inventory = playersInventory();
    if (!inventory) return;
    // Items go first, because takeChoices looks the chosen ball and pins up in the inventory. A
    // ball that is won and selected in one message would otherwise be told as empty.
    takeItems(*inventory, sideband);
    takeChoices(*inventory, sideband);
}

void InventoryService::takeItems(Inventory& inventory, const SidebandData& sideband) {
    const GameData definitions = tables();
    // Adds the item or replaces the one with the same id. Items that are null or have no id are
    // skipped.
    auto take = [&definitions](auto& owned, const auto& item, const std::string& id) {
        if (!item || id.empty()) return;
        // Without tables the item is stored unlinked, and the subscription to GlobalGameDataEvent
        // links it later.
        if (definitions) updateReferences(*item, *definitions);
        owned[id] = item;
    };
    if (auto& clubs = sideband.updatedInventoryClubs) {
        for (auto& club : *clubs) take(inventory.clubs, club, club ? club->clubId : "");
        // Tells just the clubs that came with this message, not the whole collection. Balls and
        // pins do the same.
        clubsUpdated.publish({.inventoryClubs = present(*clubs)});
    }
    if (auto& balls = sideband.updatedInventoryBalls) {
        for (auto& ball : *balls) take(inventory.balls, ball, ball ? ball->ballId : "");
        ballsUpdated.publish({.inventoryBalls = present(*balls)});
    }
    if (auto& pins = sideband.inventoryPins) {
        // Pins come as a map, so its key serves as the id here.
        for (auto& [id, pin] : *pins) take(inventory.pins, pin, id);
        pinsUpdated.publish({.inventoryPins = itemsOf(*pins)});
    }
    if (sideband.specialPins) {
        // Replaces the whole map instead of merging, so a special pin that the message leaves out
        // is gone afterwards.
        inventory.specialPins = *sideband.specialPins;
        specialPinsUpdated.publish({});
    }
    // Data on head-to-head play counts only with an active match, while for tournaments and
    // battles their presence is enough. The event sent for it has no pins in it and merely prompts
    // listeners to look again.
    const bool hasEntered = (sideband.h2hUserData && sideband.h2hUserData->activeMatch) ||
                            sideband.tournamentUserData || sideband.battleUserData;
    if (hasEntered && selectedBagOf(&inventory)) pinsUpdated.publish({});
}

void InventoryService::takeChoices(Inventory& inventory, const SidebandData& sideband) {
    // Runs through choices keyed by bag index and skips indexes that have no bag. With two bags
    // and bag 0 selected, a choice for 1 is stored with isSelected false, and one for 5 is
    // ignored.
    auto forEachBag = [&inventory](const auto& choices, auto take) {
        if (!choices) return;
        for (auto& [index, choice] : *choices)
            if (index >= 0 && std::size_t(index) < inventory.bags.size())
                take(inventory.bags[std::size_t(index)], choice, index == inventory.selectedBagIndex);
    };
    forEachBag(sideband.updatedSelectedBallIds, [&](InventoryBag& bag, const std::string& ballId, bool isSelected) {
        bag.selectedBallId = ballId;
        // Choices for other bags are stored without an event, since listeners care about the ball
        // in use. An id that isn't in the inventory is told as an empty ball.
        if (isSelected) ballSelected.publish({.inventoryBall = inventory.balls.valueOr(ballId)});
    });
    forEachBag(sideband.updatedSelectedPinIds,
               [&](InventoryBag& bag, const std::vector<std::string>& pinIds, bool isSelected) {
                   bag.selectedPinIds = pinIds;
                   if (isSelected) pinsSelected.publish({.inventoryPins = inventory.getInventoryPins(pinIds)});
               });
    // Clubs come without a bag index and so belong to the selected bag. Nothing may be added below
    // this return that has to run for every message.
    if (!sideband.selectedClubIds) return;
    if (selectedBagOf(&inventory)) inventory.selectedBag().selectedClubIds = *sideband.selectedClubIds;
    clubsSelected.publish({});
}

// --- what the player asks for. The change itself comes beside the answer, and everybody has been told by then. Telling
// it again would interrupt the player's swing a second time.

template <class C>
static Promise<InventoryBag> choose(ConnectionServiceApi& connection, InventoryService* service, const User& user,
                                    const typename C::Params& params) {
    // Holds on to the inventory, not to the user, whose reference may no longer be valid when the
    // answer comes. The bag is read only then, so it shows the choice as the server left it.
    return connection.runCommand<C>(params).then(service, [inventory = user.inventory](const Empty&) {
        const InventoryBag* bag = selectedBagOf(inventory.get());
        // Returns a copy, so what the caller does to it doesn't reach the inventory.
        return bag ? *bag : InventoryBag();
    });
}

Promise<OwnedClub> InventoryService::upgradeClub(const User& user, const std::string& clubId, int level) {
    return connection.runCommand<UpgradeClubCommand>({clubId, level})
        .then(this, [this, clubId, inventory = user.inventory](const UpgradeClubCommand::Result& result) {
            const OwnedClub& told = result.updatedInventoryClub;
            // Read after the answer, so it already includes what the sideband brought.
            const OwnedClub known = getInventoryClub(*inventory, clubId);
            // Usually the sideband has stored the club by now and both sides agree, for example on
            // level 4 with 10 points, so nothing is published. A club that is missing here or
            // differs in level or points is stored and told. An answer without a club leaves the
            // known one, which may itself be empty.
            const bool isNews =
                told && (!known || known->level != told->level || known->upgradePoints != told->upgradePoints);
            if (!isNews) return known;
            updateClub(told, *inventory);
            clubsUpdated.publish({.inventoryClubs = {told}});
            return told;
        });
}
Promise<InventoryBag> InventoryService::selectClub(const User& user, const std::string& clubId) {
    return choose<SelectClubCommand>(connection, this, user, {clubId});
}
Promise<InventoryBag> InventoryService::selectBall(const User& user, const std::string& ballId,
                                                   const std::string& from) {
    return choose<SelectBallCommand>(connection, this, user, {ballId, from});
}
Promise<InventoryBag> InventoryService::selectPin(const User& user, const std::string& pinId, int pinIndex) {
    // An empty id stands for taking the pin out, which the command expresses by having no id.
    return choose<SelectPinCommand>(connection, this, user,
                                    {pinId.empty() ? std::nullopt : std::optional(pinId), pinIndex});
}

// The club must not be null. The method is const because it changes the inventory passed in and
// not the service.
void InventoryService::updateClub(const OwnedClub& updatedClub, Inventory& userInventory) const {
    if (auto definitions = tables()) updateReferences(*updatedClub, *definitions);
    userInventory.clubs[updatedClub->clubId] = updatedClub;
}
void InventoryService::updateInventoryReferences(Inventory& inventory) const {
    // The qualifier is needed, as the member of the same name hides the free function.
    if (auto definitions = tables()) Game::updateInventoryReferences(inventory, *definitions);
}

// --- clubs

OwnedClub InventoryService::getUserInventoryClub(const User& user, const std::string& clubId) const {
    return getInventoryClub(*user.inventory, clubId);
}
OwnedClub InventoryService::getInventoryClub(const Inventory& inventory, const std::string& clubId) const {
    return inventory.clubs.valueOr(clubId);
}

// Searches the levels by their number, not by position, so gaps or another order do no harm. Null
// means that the tables, the club or the level is missing.
std::shared_ptr<ClubProgressionItem> InventoryService::getClubProgressionItem(const std::string& clubId,
                                                                              int level) const {
    const GameData definitions = tables();
    const auto* levels = definitions ? definitions->clubProgressionConfig.get(clubId) : nullptr;
    if (!levels) return nullptr;
    const auto found = std::ranges::find_if(*levels, [level](auto& item) { return item && item->level == level; });
    return found == levels->end() ? nullptr : *found;
}

bool InventoryService::isInventoryClubUpgradeable(const InventoryClub& club) const {
    // The link to the next level is weak. It is expired at the top level and also while the club
    // hasn't been linked to the tables.
    return club.config && !club.config->nextLevelClubProgressionItem.expired();
}
bool InventoryService::isInventoryClubUpgradeableAndAffordable(const InventoryClub& club) const {
    const auto next = club.config ? club.config->nextLevelClubProgressionItem.lock() : nullptr;
    // Exactly enough is enough: if the next level needs 10, then 10 points pass and 9 don't. Coins
    // are not considered.
    return next && club.upgradePoints >= next->instances;
}

OwnedClub InventoryService::getSelectedClub(const User& user, ClubType clubType) const {
    return getSelectedClub(*user.inventory, clubType);
}
OwnedClub InventoryService::getSelectedClub(const Inventory& inventory, ClubType clubType) const {
    const InventoryBag* bag = selectedBagOf(&inventory);
    if (!bag) return nullptr;
    // The bag knows only ids, so each club's type is taken from its entry for level 1. The first
    // club of the type decides, even if the inventory turns out not to hold it, and the result is
    // then null.
    for (const std::string& id : bag->selectedClubIds)
        if (const auto item = getClubProgressionItem(id, 1); item && item->clubType == clubType)
            return getInventoryClub(inventory, id);
    return nullptr;
}

// Looks at every level of each club of that type, owned or not: with levels of 40 and 55 in one
// club and 50 in another, the result is 55. The type is read from a club's first level, and 0
// remains when nothing matches.
float InventoryService::getHighestClubAttribute(ClubType clubType, ClubAttributes attribute) const {
    float highest = 0;
    if (const GameData definitions = tables())
        for (auto& [id, levels] : definitions->clubProgressionConfig)
            if (!levels.empty() && levels.front()->clubType == clubType)
                for (auto& level : levels) highest = std::max(highest, valueOf(*level, attribute));
    return highest;
}

// --- balls

OwnedBall InventoryService::getSelectedBall(const User& user) const {
    // Empty without a valid bag, and also when the bag names a ball that the inventory doesn't
    // have.
    const InventoryBag* bag = selectedBagOf(user.inventory.get());
    return bag ? user.inventory->balls.valueOr(bag->selectedBallId) : nullptr;
}
OwnedBall InventoryService::getUserInventoryBall(const User& user, const std::string& ballId) const {
    return user.inventory->balls.valueOr(ballId);
}
// Counts the entries of the map, so each kind of ball counts once, however many of it there are.
int InventoryService::getTotalInventoryBallsCollected(const User& user) const {
    return int(user.inventory->balls.size());
}

std::shared_ptr<BallProgressionItem> InventoryService::getBallProgressionItem(const std::string& ballId) const {
    const GameData definitions = tables();
    return definitions ? definitions->ballProgressionConfig.valueOr(ballId) : nullptr;
}
Map<std::string, std::shared_ptr<BallProgressionItem>> InventoryService::getBallProgressionItemList() const {
    const GameData definitions = tables();
    // decltype only names the map's type and doesn't evaluate its operand, so null definitions are
    // not followed.
    return definitions ? definitions->ballProgressionConfig : decltype(definitions->ballProgressionConfig)();
}
Map<std::string, std::shared_ptr<BallProgressionItem>> InventoryService::getReleasedBallProgressionItemList() const {
    auto balls = getBallProgressionItemList();
    // Erases from a copy, so the tables keep their unreleased balls. The time is taken once, so
    // that all balls are measured against the same moment.
    balls.eraseIf([now = TimeUtil::gameTimeNow()](auto& entry) {
        // Drops balls without a release date and those whose date is still to come or exactly now.
        return !entry.second->dateReleased || *entry.second->dateReleased >= now;
    });
    return balls;
}

int InventoryService::getBallAttributeLevel(const std::string& ballId, BallAttributes attribute) const {
    const auto ball = getBallProgressionItem(ballId);
    // An unknown ball or missing tables give 0.
    return ball ? levelOf(attribute, valueOf(*ball, attribute)) : 0;
}

// --- pins

std::vector<OwnedPin> InventoryService::getSelectedPins(const User& user) const {
    const InventoryBag* bag = selectedBagOf(user.inventory.get());
    return bag ? user.inventory->getInventoryPins(bag->selectedPinIds) : std::vector<OwnedPin>();
}
OwnedPin InventoryService::getUserInventoryPin(const User& user, const std::string& pinId) const {
    return user.inventory->pins.valueOr(pinId);
}
int InventoryService::getUserInventorySpecialPin(const User& user, SpecialPin specialPin) const {
    // A special pin without an entry gives the map's default value.
    return user.inventory->specialPins.valueOr(specialPin);
}

std::shared_ptr<PinProgressionItem> InventoryService::getPinProgressionItem(const std::string& pinId) const {
    const GameData definitions = tables();
    return definitions ? definitions->pinProgressionConfig.valueOr(pinId) : nullptr;
}
std::vector<std::shared_ptr<PinProgressionItem>> InventoryService::getPinProgressionItems(
    const std::vector<std::string>& pinIds) const {
    std::vector<std::shared_ptr<PinProgressionItem>> items;
    // Unknown ids add a null instead of being left out, so the result has the same length and
    // order as pinIds.
    for (auto& id : pinIds) items.push_back(getPinProgressionItem(id));
    return items;
}

}
