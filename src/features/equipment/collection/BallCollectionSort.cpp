#include "features/equipment/collection/BallCollectionSort.h"

#include <algorithm>

namespace Game {

void sortBallCollectionList(std::vector<std::shared_ptr<BallProgressionItem>>& balls,
                            const Map<std::string, GameplayStats>& ballStats,
                            const Map<std::string, int>& ballsAcquired, bool isAscending, BallCollectionSortType sort) {
    using Ball = std::shared_ptr<BallProgressionItem>;
    auto by = [&](auto key, bool smallestFirst) {
        std::ranges::stable_sort(
            balls, [&](const Ball& a, const Ball& b) { return smallestFirst ? key(*a) < key(*b) : key(*b) < key(*a); });
    };
    // Balls without statistics come after those with some, and balls that the player never had come last.
    auto stat = [&](auto member) {
        by(
            [&, member](const BallProgressionItem& ball) -> float {
                if (auto* stats = ballStats.get(ball.ballId)) return float(stats->*member);
                return ballsAcquired.contains(ball.ballId) ? 0 : -1;
            },
            !isAscending);
    };
    switch (sort) {
        case BallCollectionSortType::ALBATROSS: return stat(&GameplayStats::albatrosses);
        case BallCollectionSortType::BIRDIE: return stat(&GameplayStats::birdies);
        case BallCollectionSortType::EAGLE: return stat(&GameplayStats::eagles);
        case BallCollectionSortType::HOLE_IN_ONE: return stat(&GameplayStats::holeInOnes);
        case BallCollectionSortType::LONGEST_DRIVE: return stat(&GameplayStats::longestDrive);
        case BallCollectionSortType::LONGEST_PUTT: return stat(&GameplayStats::longestPutt);
        case BallCollectionSortType::POWER: return by([](auto& ball) { return ball.powerMult; }, !isAscending);
        case BallCollectionSortType::SIDESPIN: return by([](auto& ball) { return ball.bounceSideSpin; }, !isAscending);
        case BallCollectionSortType::WIND: return by([](auto& ball) { return ball.windResistence; }, !isAscending);
        case BallCollectionSortType::DATE_LAUNCHED:
            return by([](auto& ball) { return ball.dateReleased.value_or(Instant::min()); }, isAscending);
        default: return by([](auto& ball) { return std::string_view(ball.getName()); }, isAscending);
    }
}

}
