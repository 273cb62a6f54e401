/*
 * Keeps locked features closed: passesSchool guards an action and opens the explaining popup on
 * refusal, while matchesUntilOpen only supplies text.
 */
#include "features/leaderboards/QSchoolGate.h"

#include "core/text/Translation.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "ui/views/UIManager.h"

namespace Game {

bool passesSchool(QSchoolUnlock feature) {
    if (isUnlockedBySchool(feature)) return true;
    openWindow(qSchoolLockedPopup, {feature});
    return false;
}

std::string matchesUntilOpen(QSchoolUnlock feature) {
    if (isUnlockedBySchool(feature)) return "";
    const auto [played, needed] = getService<QSchoolServiceApi>().getProgress(feature);
    // With 7 of 10 matches played, the text says 3.
    return translate("qschool", "locked.matches-left", {{"value", std::to_string(needed - played)}});
}

}
