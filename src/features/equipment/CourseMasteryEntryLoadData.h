#pragma once
#include "engine/async/Promise.h"
#include "features/equipment/MasteryPinEntryController.h"

namespace Game {

// What the window at BlueprintPaths::CourseMasteryEnterModal opens with: whether mastery pins are to be used in a match.
// Who has nothing to gain is not asked: then the answer is no, and the window closes while it opens.
struct CourseMasteryEntryLoadData {
    MasteryPinEntryController::LoadData masteryPinLoadData;
    std::string title;
    Promise<bool> onEnterPromise;
};

}
