/*
 * Loads the pages that close a battle and shows the notice of a cancelled one. Both settle their
 * state when loading fails, too: the first can then be asked for again, and the second still calls
 * its callback.
 */
#include "features/battles/play/BattleEnd.h"

#include "assets/BlueprintPaths.h"
#include "core/text/Translation.h"
#include "ui/modals/GenericModalData.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"

namespace Game {

struct BattleEndOnItsWay {  // one in each world
    std::string battleId;
};

void openBattleEndFlow(const BattleEventEndFlowLoadData& data) {
    auto& onItsWay = World::current().part<BattleEndOnItsWay>().battleId;
    // The id is stored and compared in one step, so a second call for the same battle stops here
    // while the first is still loading.
    if (std::exchange(onItsWay, data.battleId) == data.battleId) return;
    const auto there = [&onItsWay] { onItsWay.clear(); };
    FlowManager::instance()
        ->loadFrontEndScreen(BlueprintPaths::BattleEventEndFlow, data, BlueprintPaths::BattleStageLoadingScreen)
        .then(detached(there))
        .catchError(detached([there](const Failure&) { there(); }));  // whoever led the player elsewhere has told why
}

void showEventCancelled(std::function<void()> then) {
    auto modal = std::make_shared<GenericModalData>(
        translate("battle", "alert-title"), translate("battle", "alert-cancelled"), true, SoundClipTypes::popupEnter);
    modal->addButton("OK", inCapitals(translate("common", "ok")));
    const UIManager::Answer answer;
    // The modal gets the answer before it is loaded, so that its button has something to settle.
    modal->alertPromise = answer;
    UIManager::instance()
        ->loadViewIntoLayer(BlueprintPaths::GenericModal, LayerType::Popups, modal)
        .catchError(detached([answer](const Failure&) { answer.resolveIfPending(); }));
    // Which answer came does not matter: closing the notice without a button, or a failed load,
    // leads on as "OK" does.
    answer.then(detached([then = std::move(then)](const std::optional<std::string>&) { then(); }));
}

}
