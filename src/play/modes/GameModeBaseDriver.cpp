/*
 * Ties a mode's life as a screen to the rest of the game. On creation it becomes the current mode
 * and is announced; while loading it starts listening to the game states and passes their events
 * to handlers that a derived mode can override. Unloading announces the end first and then gives
 * up the place as current mode, which also calls quit.
 */
#include "play/modes/GameModeBaseDriver.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "engine/device/Device.h"
#include "play/states/MessageStates.h"
#include "ui/views/UIManager.h"

namespace Game {

std::string GameModeBaseDriver::text() const {
    // typeid gives the class of the actual object, so a derived mode gets its own name if it is
    // registered as a component, and the fallback if not.
    const ComponentInfo* known = findComponentClass(typeid(*this));
    return known ? known->name : "GameModeBaseDriver";
}

void GameModeBaseDriver::created() {
    user = playerIfAny();
    gameStateMgr = GameStateManager::instance();
    // Set before the start is announced, so that listeners who ask for the current mode find this
    // one.
    GameModeManager::setCurrentGameMode(*this);
    if (auto* manager = GameModeManager::instance()) manager->onEnterGameMode(*this);
    UIScreen::created();
}

void GameModeBaseDriver::beginLoad(const ViewPromise& loadPromise, const ViewData&, const ViewData& restoreState) {
    auto& events = GameState::events();
    events.done.subscribe(this, [this](GameState& state) { handleGameStateDone(state); });
    events.stateChanged.subscribe(this, [this](GameState* from, GameState& to) { handleGameStateChanged(from, to); });
    events.stateCancelled.subscribe(this, [this](GameState& state) { handleGameStateCancelled(state); });
    // Views inside the mode are opened with the mode itself as their data. The pointer does not own it: the
    // mode outlives them.
    UIScreen::beginLoad(loadPromise, std::shared_ptr<GameModeBaseDriver>(std::shared_ptr<void>(), this), restoreState);
}

void GameModeBaseDriver::afterLoad() {
    UIScreen::afterLoad();
    Device::current().keepAwake(this);
}

void GameModeBaseDriver::beginUnload(const ViewPromise& unloadPromise) {
    GameState::events().done.unsubscribe(this);
    GameState::events().stateChanged.unsubscribe(this);
    Device::current().letSleep(this);
    UIScreen::beginUnload(unloadPromise);
    if (auto* manager = GameModeManager::instance()) {
        // The reverse of created: listeners hear of the end while the mode is still the current
        // one.
        manager->onExitGameMode(*this);
        manager->endCurrentGameMode(*this);
    }
}

// A game that starts anew unloads nothing.
void GameModeBaseDriver::destroyed() {
    Device::current().letSleep(this);
    UIScreen::destroyed();
}

void GameModeBaseDriver::registerReadyToShowCB(Object* owner, std::function<void()> callback) {
    // The subscription stays even if the callback runs at once, so a later raiseReadyToShow calls
    // it again.
    onReadyToShow.subscribe(owner, callback);
    if (isReadyToShow) callback();
}

void GameModeBaseDriver::raiseReadyToShow() {
    // Set before the callbacks run, so that one which registers another or opens a window already
    // finds the mode ready.
    isReadyToShow = true;
    onReadyToShow();
}

LayerType GameModeBaseDriver::windowLayer() const {
    const bool isCovered = !isReadyToShow || dynamic_cast<GameModeLoadingState*>(gameStateMgr->getCurrentState());
    return isCovered ? LayerType::FatalMessage : LayerType::Popups;
}

}
