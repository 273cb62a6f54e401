/*
 * Opens the pages at the end of a battle, at most once at a time for the same battle, and the
 * popup for a cancelled one.
 */
#include "features/battles/windows/BattleWindows.h"

#include "core/text/Translation.h"
#include "features/battles/BattleScreens.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"

namespace Game {

struct BattleEndOnItsWay {  // one in each world
    std::string battleId;
};

void openBattleEndFlow(const BattleEventEndFlowLoadData& data) {
    auto& onItsWay = World::current().part<BattleEndOnItsWay>().battleId;
    // The exchange stores the new id and returns the old one: "b7" after "b7" stops here, while
    // "b8" goes on.
    if (std::exchange(onItsWay, data.battleId) == data.battleId) return;
    // Runs on success and on failure, since an id left behind would block this battle's flow from
    // then on.
    const auto there = [&onItsWay] { onItsWay.clear(); };
    FlowManager::instance()
        ->loadFrontEndScreen(battleEventEndFlow, data, battleStageLoadingScreen)
        .then(detached(there))
        .catchError(detached([there] { there(); }));  // whoever led the player elsewhere has told why
}

void showEventCancelled(std::function<void()> then) {
    UIManager::instance()
        ->openGenericPopup(translate("battle", "alert-title"), translate("battle", "alert-cancelled"))
        .then(detached([then = std::move(then)] { then(); }));
}

}
