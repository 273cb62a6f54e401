/*
 * Counts the entries of a collection whose id is among the released balls; what is stored beside
 * the id plays no part.
 */
#include "features/equipment/BallCollectionLoadData.h"

#include "core/services/ServiceLocator.h"
#include "features/equipment/InventoryServiceApi.h"

namespace Game {

int collectedBalls(const UserSummary& userSummary) {
    const auto released = getService<InventoryServiceApi>().getReleasedBallProgressionItemList();
    return int(std::ranges::count_if(userSummary.ballCollection.ballsAcquired,
                                     [&](auto& ball) { return released.contains(ball.first); }));
}

}
