/*
 * Orders the ball collection in place by one chosen criterion, and builds the title and value that
 * a ball's card shows for that same criterion. Both parts switch on the same enum, so a new
 * criterion needs a case in each: without one, the sorting falls back to the name and the figure
 * stays empty. The sorting looks statistics up by ball id in a map, while the figure takes the
 * statistics of one ball through a pointer that may be null. Nothing is remembered between calls
 * except the order of the list itself, which decides ties in the next sorting.
 */
#include "features/equipment/collection/BallCollectionSort.h"

#include <algorithm>

#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "play/ui/GolfTextUtil.h"

namespace Game {

// Statistics and attributes pass isAscending on negated, so true puts their largest value first.
// For the date and the name it is passed on as it is, so true puts the oldest, or the first in the
// alphabet, on top.
void sortBallCollectionList(std::vector<std::shared_ptr<BallProgressionItem>>& balls,
                            const Map<std::string, GameplayStats>& ballStats,
                            const Map<std::string, int>& ballsAcquired, bool isAscending, BallCollectionSortType sort) {
    using Ball = std::shared_ptr<BallProgressionItem>;
    auto by = [&](auto key, bool smallestFirst) {
        // Swapping the operands, instead of reversing a finished list, leaves balls with equal
        // keys in their previous order in both directions.
        std::ranges::stable_sort(
            balls, [&](const Ball& a, const Ball& b) { return smallestFirst ? key(*a) < key(*b) : key(*b) < key(*a); });
    };
    // Balls without statistics come after those with some, and balls that the player never had come last.
    auto stat = [&](auto member) {
        by(
            [&, member](const BallProgressionItem& ball) -> float {
                // With the largest first, values of 12 and 3 come before an owned ball without
                // statistics, which counts as 0, and a ball never acquired ends the list with -1.
                // In the other direction the balls with -1 lead.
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
            // A ball without a date counts as the earliest possible instant, so it leads when
            // ascending and comes last otherwise.
            return by([](auto& ball) { return ball.dateReleased.value_or(Instant::min()); }, isAscending);
        // BALL_NAME has no case of its own and arrives here. The names are compared by character
        // codes, not by the rules of a language.
        default: return by([](auto& ball) { return std::string_view(ball.getName()); }, isAscending);
    }
}

using Sort = BallCollectionSortType;

static std::string countOf(const GameplayStats* stats, int GameplayStats::*member) {
    return toText(stats ? stats->*member : 0, NumberFormat::Thousands);
}
static std::string perCent(int value, bool isMore) {
    return inPercent((isMore ? "+" : "-") + std::to_string(std::abs(value)));
}

std::string releaseDateOf(const BallProgressionItem& ball) {
    if (!ball.dateReleased) return {};
    const LocalDate date(std::chrono::floor<std::chrono::days>(*ball.dateReleased));
    return translate("ballCollection", "date",
                     {{"month", std::to_string(unsigned(date.month()))},
                      {"day", std::to_string(unsigned(date.day()))},
                      {"year", std::to_string(int(date.year()))}});
}

BallFigure figureOf(const BallProgressionItem& ball, Sort sort, const GameplayStats* stats) {
    switch (sort) {
        case Sort::ALBATROSS:
            return {translate("ballCollection", "albatross"), countOf(stats, &GameplayStats::albatrosses)};
        case Sort::BIRDIE: return {translate("game", "hole.result.birdie"), countOf(stats, &GameplayStats::birdies)};
        case Sort::EAGLE: return {translate("game", "hole.result.eagle"), countOf(stats, &GameplayStats::eagles)};
        case Sort::HOLE_IN_ONE:
            return {translate("game", "hole.result.hole-in-one"), countOf(stats, &GameplayStats::holeInOnes)};
        case Sort::DATE_LAUNCHED: return {translate("ballCollection", "release-date"), releaseDateOf(ball)};
        case Sort::POWER: {
            // Turns a multiplier into a difference from 100 percent: 1.07 gives 7 and 0.95 gives
            // -5. Rounding matters because the product may land just below 7, which a plain cast
            // would cut to 6.
            const int more = int(std::lround(ball.powerMult * 100 - 100));
            return {translate("inventory", "stat.power"), perCent(more, more >= 0)};
        }
        case Sort::SIDESPIN:
            return {translate("inventory", "stat.sidespin"), perCent(ball.bounceSideSpin, ball.bounceSideSpin >= 0)};
        case Sort::WIND:  // less wind is better
            return {translate("inventory", "stat.wind"), perCent(ball.windResistence, ball.windResistence < 0)};
        case Sort::LONGEST_DRIVE:
            if (!stats || stats->longestDrive <= 0) return {};
            return {translate("profile", "label.longest-drive"),
                    GolfTextUtil::getFormattedDistance(stats->longestDrive, true)};
        case Sort::LONGEST_PUTT:
            if (!stats || stats->longestPutt <= 0) return {};
            return {translate("profile", "label.longest-putt"),
                    GolfTextUtil::getPuttingFormattedDistance(stats->longestPutt, true)};
        case Sort::BALL_NAME: return {};
    }
    return {};
}

}
