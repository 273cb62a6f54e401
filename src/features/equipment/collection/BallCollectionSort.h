#pragma once
#include "models/UserSummary.h"

namespace Game {

enum class BallCollectionSortType {
    ALBATROSS,
    BALL_NAME,
    BIRDIE,
    EAGLE,
    HOLE_IN_ONE,
    LONGEST_DRIVE,
    LONGEST_PUTT,
    DATE_LAUNCHED,
    POWER,
    SIDESPIN,
    WIND
};

void sortBallCollectionList(std::vector<std::shared_ptr<BallProgressionItem>>& balls,
                            const Map<std::string, GameplayStats>& ballStats,
                            const Map<std::string, int>& ballsAcquired, bool isAscending, BallCollectionSortType sort);

// What a card of the ball collection says below the ball's name: the figure by which the collection is sorted.
struct BallFigure {
    std::string title, value;  // both empty where there is none
};
BallFigure figureOf(const BallProgressionItem& ball, BallCollectionSortType sort,
                    const GameplayStats* stats);  // of the player with this ball, or none

// "7.4.2021", in the order of the player's language; by UTC, and empty without one.
std::string releaseDateOf(const BallProgressionItem& ball);

}
