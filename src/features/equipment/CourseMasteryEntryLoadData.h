#pragma once
#include "engine/async/Promise.h"
#include "features/equipment/MasteryPinEntryController.h"
#include "ui/views/Window.h"

namespace Game {

// Asks whether to use mastery pins in a match. If there is nothing to gain, it does not ask: the answer is no,
// and the window closes while it opens.
struct CourseMasteryEntryLoadData {
    MasteryPinEntryController::LoadData masteryPinLoadData;
    std::string title;
    Promise<bool> onEnterPromise;
};
inline constexpr Window<CourseMasteryEntryLoadData> courseMasteryEnterModal{
    "Blueprints/Modals/CourseMastery/CourseMasteryEnterModal"};

}
