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

}
