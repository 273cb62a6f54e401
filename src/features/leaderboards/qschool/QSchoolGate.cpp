#include "features/leaderboards/QSchoolGate.h"

#include "assets/BlueprintPaths.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "ui/views/UIManager.h"

namespace Game {

bool passesSchool(QSchoolUnlock feature) {
    if (isUnlockedBySchool(feature)) return true;
    UIManager::instance()->loadViewIntoLayer(BlueprintPaths::QSchoolLockedPopup, LayerType::Popups,
                                             QSchoolLockedLoadData{feature});
    return false;
}

}
