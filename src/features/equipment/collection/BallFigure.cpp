/*
 * Turns one ball and the player's statistics for it into the two short texts of a card, chosen by
 * the sort criterion. Titles come from the translations, while values pass through helpers for
 * counts, percentages, dates or distances. Missing statistics count as zero for the tallies but
 * suppress the whole figure for the distances.
 */
#include "features/equipment/collection/BallCollectionSort.h"

#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "play/ui/GolfTextUtil.h"

namespace Game {

using Sort = BallCollectionSortType;

static std::string countOf(const GameplayStats* stats, int GameplayStats::*member) {
    return toText(stats ? stats->*member : 0, NumberFormat::Thousands);
}
// The sign comes from isMore alone and the value's own sign is dropped, so a caller can mark a
// negative number as a gain.
static std::string perCent(int value, bool isMore) {
    return inPercent((isMore ? "+" : "-") + std::to_string(std::abs(value)));
}

std::string releaseDateOf(const BallProgressionItem& ball) {
    if (!ball.dateReleased) return {};
    // Flooring to whole days drops the time of day, so 23:30 UTC on 7 April still gives the 7th.
    // It rounds towards the past for instants before 1970 too.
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
            const int more = int(std::lround(ball.powerMult * 100 - 100));
            return {translate("inventory", "stat.power"), perCent(more, more >= 0)};
        }
        case Sort::SIDESPIN:
            return {translate("inventory", "stat.sidespin"), perCent(ball.bounceSideSpin, ball.bounceSideSpin >= 0)};
        // A stored -4 is shown with a plus and a stored 4 with a minus.
        case Sort::WIND:  // less wind is better
            return {translate("inventory", "stat.wind"), perCent(ball.windResistence, ball.windResistence < 0)};
        case Sort::LONGEST_DRIVE:
            // A distance of zero means that there is no drive to show, so the card gets neither
            // title nor value.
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
