/*
 * Puts the loading view into the notification layer when the state is entered, and leaves it to
 * the base class to close that view with the entry.
 */
#include "play/states/GameModeLoadingState.h"

#include "assets/AssetManager.h"
#include "core/Failures.h"
#include "engine/blueprint/States.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<GameModeLoadingState> gameModeLoadingStateClass("GameModeLoadingState");

const char* GameModeLoadingState::screenPath() const { return FlowManager::gameModeLoadingScreen; }

void GameModeLoadingState::onEnterState() {
    GolfGameState::onEnterState();
    auto* assets = AssetManager::instance();
    // Without these managers the state is still entered, just without a screen.
    if (!UIManager::instance() || !assets) return;
    const std::string path = assets->constructAssetPath(false, screenPath(), ".blueprint");
    // A view that arrives after the entry has ended is closed by openScreen.
    openScreen(UIManager::instance()->loadViewIntoLayer(path, LayerType::Notification))
        .then([](const Ref<UIView>& view) {
            if (view) setState(view->node(), "hole");  // names it
        })
        .catchError(reportFailure);
}

}
