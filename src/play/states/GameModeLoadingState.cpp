#include "play/states/GameModeLoadingState.h"

#include "assets/AssetManager.h"
#include "assets/BlueprintPaths.h"
#include "core/CrashManager.h"
#include "engine/blueprint/States.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<GameModeLoadingState> gameModeLoadingStateClass("GameModeLoadingState");

static void close(const Ref<UIView>& view) {
    if (view && view->layer) view->layer->unloadAndHideView(view.get());
}

// The view may arrive when the state was left, or is no more.
void GameModeLoadingState::onEnterState() {
    GolfGameState::onEnterState();
    auto* interface = UIManager::instance();
    auto* assets = AssetManager::instance();
    if (!interface || !assets) return;
    const std::string path = assets->constructAssetPath(false, BlueprintPaths::GameModeLoadingScreen, ".blueprint");
    interface->loadViewIntoLayer(path, LayerType::Notification)
        .then(interface,
              [self = Ref<GameModeLoadingState>(this), number = entry()](const Ref<UIView>& view) {
                  if (!self || !self->isCurrentEntry(number)) return close(view);
                  self->loadingView = view;
                  if (view) setState(view->node(), "hole");  // names it
              })
        .catchError([](const Failure& failure) { CrashManager::logNonFatalHandledException(failure); });
}

void GameModeLoadingState::closeLoadingView() { close(std::exchange(loadingView, nullptr)); }

void GameModeLoadingState::onExitState() {
    closeLoadingView();
    GolfGameState::onExitState();
}
void GameModeLoadingState::onCancelState() {
    closeLoadingView();
    GolfGameState::onCancelState();
}

}
