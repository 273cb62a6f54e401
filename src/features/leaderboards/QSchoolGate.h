#pragma once
#include "models/GameDataRecords.h"

namespace Game {

// For a button that leads to a feature: true when the player may go there. Else a window opens that says how many
// matches are left until then, and leads to the school.
//     if (passesSchool(QSchoolUnlock::Tournaments)) openHub();
bool passesSchool(QSchoolUnlock feature);

// On such a button: how many matches are left until then. Empty when the player may go there.
std::string matchesUntilOpen(QSchoolUnlock feature);

}
