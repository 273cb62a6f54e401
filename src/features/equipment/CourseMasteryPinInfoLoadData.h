#pragma once
#include "models/GameDataVocabulary.h"
#include "ui/views/Window.h"

namespace Game {

// Somebody's mastery pin, and what it is good for.
struct CourseMasteryPinInfoLoadData {
    CourseMasteryTier masteryPinTier{};
    int percentageCompleted = 0;           // of all course points
    std::optional<int> masteryPinCount{};  // the player's own; none for anybody else's
    bool hideChargesRow = false;
};
inline constexpr Window<CourseMasteryPinInfoLoadData> courseMasteryPinInfoModal{
    "Blueprints/Modals/CourseMastery/CourseMasteryPinModal"};

}
