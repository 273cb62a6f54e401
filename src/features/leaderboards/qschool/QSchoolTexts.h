#pragma once
#include "core/text/Translation.h"
#include "models/RewardGrants.h"
#include "models/User.h"

// The words of the qualifying school.
namespace Game {

std::string getQSchoolUnlockLocalizedName(QSchoolUnlock feature);
Replacements getUnlockReplacements(const QSchoolItem& item);  // value0, value1 ...: the names of what it opens
std::string getReplacementsCombined(const Replacements& replacements);
// A step without texts of its own has the names of what it opens for both.
std::string getLocalizedName(const QSchoolItem& item);
std::string getLocalizedDescription(const QSchoolItem& item);

}
