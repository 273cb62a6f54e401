#pragma once
#include "features/equipment/CourseMasteryInfo.h"
#include "features/progression/Deeds.h"

namespace Game {

constexpr CourseMasteryTier masteryTiers[] = {CourseMasteryTier::BRONZE, CourseMasteryTier::SILVER,
                                              CourseMasteryTier::GOLD, CourseMasteryTier::MASTERED};

// Counts a hole on its course, with the challenges that it has mastered.
void countHole(CourseMasteryProgress& progress, const CourseMasteryInfo& course, const HolePlayed& hole);

}
