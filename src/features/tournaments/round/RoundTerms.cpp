/*
 * Settles what a round is played with: a lent bag and the wind of a practice. lentBagOf finds the
 * bag and fillWith packs it into an inventory, throwing out what it replaces, so it should be
 * given a copy of the player's own. vary takes its seed from seedOf and its draws from pick.
 */
#include "features/tournaments/round/RoundTerms.h"

#include "core/services/ServiceLocator.h"
#include "engine/math/ContentHash.h"
#include "engine/random/Random.h"
#include "features/equipment/InventoryServiceApi.h"
#include "models/GameDataServiceApi.h"

namespace Game {

const ClubBagItem* lentBagOf(const TournamentInfo& tournament) {
    const auto id = tournament.getLockedBagId();
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    // None if no bag is locked, the game data is not cached yet, or it has no such bag.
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
    // Has to come before the clearing below, so that a bag without clubs leaves the player's own
    // in place.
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

std::int32_t seedOf(std::string_view text) {
    const std::uint64_t hash = ContentHash().add(text).value();
    // The shift comes first, so the upper half is mixed into the lower one, which is kept:
    // 0x0000000100000003 gives 3 ^ 1 = 2.
    return std::int32_t(std::uint32_t(hash ^ hash >> 32));
}

// A range of a single step always gives its lower end.
static int pick(Random& random, int least, int most) {
    return most - least > 1 ? random.between(least, most + 1) : least;
}

MatchWindInfo PracticeWind::vary(MatchWindInfo wind, const TournamentConfigItem::DivisionStageConfig& stage) const {
    // Speed, turn and direction are drawn from this one generator in turn. Another order would
    // give other winds for the same seed.
    Random random(std::uint32_t(seedOf(matchId + std::to_string(holeAttempt) + std::to_string(windIndex))));
    // The draw is a percentage: a speed of 10 with -20 becomes 8. Without both bounds the speed
    // stays.
    if (stage.practiceWindVaryMin && stage.practiceWindVaryMax)
        wind.speed += wind.speed * float(pick(random, *stage.practiceWindVaryMin, *stage.practiceWindVaryMax)) / 100;
    if (stage.practiceWindVaryAngleMin && stage.practiceWindVaryAngleMax) {
        const int turn = pick(random, *stage.practiceWindVaryAngleMin, *stage.practiceWindVaryAngleMax);
        wind.angle += random.unit() >= 0.5f ? turn : -turn;
        // Brings the angle into 0 to 359: 370 becomes 10, and -20 becomes 340.
        wind.angle = (wind.angle % 360 + 360) % 360;
    }
    return wind;
}

}
