/*
 * Finds the bag that a tournament locks its players to and puts it into an inventory. lentBagOf
 * looks the bag up in the cached game data. fillWith then replaces the balls and the clubs
 * separately, each only if the lent bag has some, and selects what it has put in.
 */
#include "features/tournaments/round/LentBag.h"

#include "core/services/ServiceLocator.h"
#include "features/equipment/InventoryServiceApi.h"
#include "models/GameDataServiceApi.h"

namespace Game {

const ClubBagItem* lentBagOf(const TournamentInfo& tournament) {
    const auto id = tournament.getLockedBagId();
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    // Null when the tournament locks no bag, and also when no game data is cached; callers cannot
    // tell these cases apart.
    return id && gameData ? gameData->clubBags.get(*id) : nullptr;
}

void fillWith(Inventory& inventory, const ClubBagItem& lent) {
    const auto& made = getService<InventoryServiceApi>();
    InventoryBag& bag = inventory.selectedBag();
    if (!lent.ballId.empty()) {
        const InventoryBall ball{.ballId = lent.ballId,
                                 .quantity = 1,
                                 .lastUsedIndex = {},
                                 .config = made.getBallProgressionItem(lent.ballId)};
        inventory.balls.clear();
        inventory.balls[lent.ballId] = std::make_shared<InventoryBall>(ball);
        bag.selectedBallId = lent.ballId;
    }
    // Without lent clubs, the player's own clubs and their selection stay as they were.
    if (lent.clubItems.empty()) return;
    inventory.clubs.clear(), bag.selectedClubIds.clear();
    for (const ClubBagItem::ClubItem& item : lent.clubItems) {
        const InventoryClub club{.clubId = item.clubId,
                                 .level = item.level,
                                 .upgradePoints = 0,
                                 .config = made.getClubProgressionItem(item.clubId, item.level)};
        inventory.clubs[item.clubId] = std::make_shared<InventoryClub>(club);
        bag.selectedClubIds.insert(item.clubId);
    }
}

}
