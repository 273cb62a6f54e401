/*
 * Registers three examples, for the bag, the club info modal and the club upgrade modal. Each
 * fills the player's inventory through ownMuch before it builds the load data for its view. A
 * running counter varies the levels, points and amounts without randomness.
 */
#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "features/equipment/ClubWindows.h"
#include "features/equipment/InventoryServiceApi.h"
#include "features/store/StoreServiceApi.h"
#include "models/GameDataServiceApi.h"
#include "ui/views/ViewExample.h"

// An example for looking at the bag and its windows: a player who has played for a while.
namespace Game {

namespace {

void ownMuch() {
    const User& user = player();
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    int number = 0;
    for (auto& [id, levels] : gameData->clubProgressionConfig) {
        const int count = int(levels.size());
        // The counter rises only for clubs that pass the first two tests, so reordering them
        // changes the result. Counts 4, 9, 14 and so on are skipped.
        if (levels.front()->level != 1 || levels.front()->cardType == CardType::beginner || ++number % 5 == 4) continue;
        auto& club = user.inventory->clubs[id] = std::make_shared<InventoryClub>();
        club->clubId = id;
        club->level = 1 + number % count;
        // Levels start at 1 and the vector at 0, so this index is the next level's entry. At
        // number 5 the share is 2/4: 10 instances give 5 points.
        if (club->level < count)
            club->upgradePoints = levels[std::size_t(club->level)]->instances * (number % 4 + 1) / 4;
        if (number % 3 == 0) {
            auto& bag = user.inventory->selectedBag().selectedClubIds;
            // Clubs of the same type leave the bag first, so the new one takes their place.
            std::erase_if(bag, [&](const std::string& other) {
                return gameData->clubProgressionConfig.at(other).front()->clubType == levels.front()->clubType;
            });
            bag.insert(id);
        }
    }
    // Two of every three counts add a ball, with 0 to 39 pieces; balls already owned stay
    // untouched.
    for (auto& [id, ball] : gameData->ballProgressionConfig)
        if (++number % 3 && !user.inventory->balls.contains(id))
            user.inventory->balls[id] =
                std::make_shared<InventoryBall>(InventoryBall{.ballId = id, .quantity = number * 7 % 40});
    getService<InventoryServiceApi>().updateInventoryReferences(*user.inventory);
}

const ViewExample bag(bagInventoryScreen, [] {
    ownMuch();
    return ViewData(BagInventoryLoadData());
});

const ViewExample clubInfo(clubInfoModal, [] {
    ownMuch();
    return ViewData(ClubInfoLoadData{
        .clubProgressionItem = getService<InventoryServiceApi>().getClubProgressionItem("long_iron_lark", 1)});
});

const ViewExample clubOffer(clubUpgradeModal, [] {
    ownMuch();
    return ViewData(
        ClubUpgradeLoadData{getService<StoreServiceApi>().getItemsByStoreType(StoreItemType::DAILY_CLUB).at(0)});
});

}

}
