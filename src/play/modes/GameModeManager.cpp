/*
 * Keeps track of the one mode that is running and answers questions about it. A mode registers
 * itself here when it is made and gives up its place when it unloads, and both moments are
 * published on the event bus. The static questions also work without a manager and then find no
 * mode.
 */
#include "play/modes/GameModeManager.h"

#include "core/CrashManager.h"
#include "play/input/Golfer.h"
#include "play/modes/GameModeBaseDriver.h"

namespace Game {

static const ComponentClass<GameModeManager> gameModeManagerClass("GameModeManager");

void GameModeManager::created() {
    SceneBehaviourSingleton::created();
    PlayParts::current().modes = this;
}

std::optional<GameModeKind> GameModeManager::runningMode() const {
    return currentGameModeDriver ? std::optional(currentGameModeDriver->kind()) : std::nullopt;
}

// Goes by the present state, not by the kind of the mode as isReplayGameMode does.
bool GameModeManager::isReplaying() const {
    auto* states = GameStateManager::instance();
    return states && states->getCurrentState() && states->getCurrentState()->replay;
}

GolferBase* GameModeManager::localGolfer() const {
    // Null both without a mode and for a mode that has no golfer to offer; the cast covers the two
    // cases.
    auto* mode = dynamic_cast<IContainsGolfer*>(currentGameModeDriver.get());
    return mode ? mode->getGolfer() : nullptr;
}

GameModeBaseDriver* GameModeManager::getCurrentGameMode() {
    return instance() ? instance()->currentGameModeDriver.get() : nullptr;
}

std::string GameModeManager::getCurrentGameModeName() {
    auto* mode = getCurrentGameMode();
    return mode ? mode->text() : "<null>";
}

bool GameModeManager::isReplayGameMode(const GameModeBaseDriver* mode) {
    // Null stands for the current mode.
    if (!mode) mode = getCurrentGameMode();
    return mode && Game::isReplay(mode->kind());
}

void GameModeManager::setCurrentGameMode(GameModeBaseDriver& gameMode) {
    if (!instance()) return;
    // The new mode takes the place all the same, and quit is not called on the old one. When the
    // old one ends later, endCurrentGameMode sees that it is no longer current.
    if (instance()->currentGameModeDriver)
        CrashManager::leaveBreadcrumb("GameModeManager: Setting game mode before previous game mode was ended. [" +
                                      getCurrentGameModeName() + "] --> [" + gameMode.text() + "]");
    instance()->currentGameModeDriver = gameMode;
}

void GameModeManager::endCurrentGameMode(GameModeBaseDriver& gameMode) {
    if (!currentGameModeDriver) return;
    // A mode that has been replaced must not clear the place of its successor.
    if (currentGameModeDriver.get() != &gameMode) {
        CrashManager::leaveBreadcrumb("GameModeManager: Game mode [" + gameMode.text() +
                                      "] ending, but current game mode is [" + getCurrentGameModeName() +
                                      "] - IGNORING");
        return;
    }
    // Called while the mode is still registered, so code that runs in quit can still ask for the
    // current mode.
    gameMode.quit();
    currentGameModeDriver = nullptr;
}

static void publishChange(GameModeBaseDriver& mode, GameModeChangeType type) {
    // Without a bus, the change passes unannounced.
    if (!EventBusRef::instanceValid()) return;
    GameModeChangeEvent event;
    event.gameModeBaseDriver = &mode;
    event.changeType = type;
    eventBus().Publish(event);
}
void GameModeManager::onEnterGameMode(GameModeBaseDriver& mode) {
    publishChange(mode, GameModeChangeType::GameModeStarted);
}
void GameModeManager::onExitGameMode(GameModeBaseDriver& mode) {
    publishChange(mode, GameModeChangeType::GameModeStopped);
}

}
