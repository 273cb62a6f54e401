/*
 * Passes other players' shots to the RemoteShotManager, whose node doubles as the switch for
 * showing ghosts: holeGoes turns it off, holeIsThere turns it on. Without a manager, these
 * functions do nothing and show returns false.
 */
#include "features/matches/GhostBalls.h"

#include "models/User.h"
#include "play/modes/RemoteShotManager.h"

namespace Game::GhostBalls {

void begin(int secondsOfRest) {
    constexpr int mostAtOnce = 5;
    if (auto* ghosts = RemoteShotManager::instance()) ghosts->initialize(mostAtOnce, secondsOfRest);
    holeGoes();
}

void holeGoes() {
    if (auto* ghosts = RemoteShotManager::instance()) ghosts->node().setActive(false);
}

void holeIsThere() {
    auto* ghosts = RemoteShotManager::instance();
    if (!ghosts) return;
    ghosts->cleanup();
    ghosts->node().setActive(true);
}

void end() { holeIsThere(); }  // ready for the next mode that shows some

bool show(const UserShotTakenAction& shot, const User* viewer) {
    auto* ghosts = RemoteShotManager::instance();
    // A shot that comes between holeGoes and holeIsThere is dropped, not kept for later.
    if (!ghosts || !ghosts->node().isActive()) return false;
    // Without a viewer the ball still flies, but with its avatar hidden.
    const bool isNamed = viewer && viewer->clientSettings->showShotArcs;
    ghosts->launchBall({shot.userId, shot.shotSetupData, shot.shotReplayData},
                       isNamed ? RemoteShotManager::Avatar::Shown : RemoteShotManager::Avatar::Hidden);
    return true;
}

}
