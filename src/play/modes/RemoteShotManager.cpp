/*
 * Plays the recorded shots of remote players with ghosts, each a golfer with a ball, kept by user
 * id. launchBall reuses the player's ghost or makes one, as far as maxShots allows, and launches
 * its ball from the record. Once the ball has stopped, a timer may hide the ghost and mark it
 * finished, but it keeps its place until its player shoots again or makeRoom needs the room.
 */
#include "play/modes/RemoteShotManager.h"

#include "core/tasks/TaskManager.h"
#include "core/time/TimeUtil.h"
#include "play/input/Golfer.h"
#include "presentation/PlayParts.h"
#include "presentation/effects/EffectsController.h"

namespace Game {

static const ComponentClass<RemoteShotManager> remoteShotManagerClass("RemoteShotManager");

void RemoteShotManager::created() {
    SceneBehaviourSingleton::created();
    Ball::events().onBallStopped.subscribe(this, [this](Ball& ball) { handleBallStopped(ball); });
}
void RemoteShotManager::destroyed() {
    cleanup();
    SceneBehaviourSingleton::destroyed();
}

void RemoteShotManager::launchBall(ShotData shotData, Avatar avatar) {
    if (maxShots <= 0 || !shotData.shotSetupData || !shotData.shotReplayData) return;
    // Copied, because shotData is moved away below while the id is still needed.
    const std::string userId = shotData.userId;
    if (RemotePlayerContainer* known = remotePlayers.get(userId)) {
        // A timer left from the shot before would hide the ball during the new flight.
        clearFadeOffTimer(*known);
        known->golfer->displayAvatar(false);
    } else {
        if (!makeRoom(userId)) return;
        remotePlayers[userId] = makeGhost(userId);
    }
    RemotePlayerContainer& ghost = remotePlayers.at(userId);
    ghost.finishedTime.reset();  // otherwise the ghost could be removed in mid-air
    ghost.shotData = std::move(shotData);
    Golfer& golfer = *ghost.golfer;
    golfer.setAvatarInfo(userId, false);
    golfer.displayAvatar(avatar == Avatar::Shown);
    golfer.shotSetupData = ghost.shotData.shotSetupData;
    if (!golfer.ball) return;
    // The timer may have switched the ball off after the last shot.
    golfer.ball->node().setActive(true);
    golfer.ball->updateMeshRenderer(golfer.shotSetupData->ballParameters.ballId, false);
    golfer.ball->launchFromReplayData(ghost.shotData.shotSetupData, ghost.shotData.shotReplayData);
}

bool RemoteShotManager::makeRoom(const std::string& userId) {
    // Keeps one place for the expected user who has no ghost yet. With maxShots at 4, others get a
    // new place only while there are fewer than 3 ghosts; after that a finished one has to go, or
    // the shot is dropped.
    const bool isKept = !expectedUser.empty() && userId != expectedUser && !remotePlayers.contains(expectedUser);
    if (int(remotePlayers.size()) < maxShots - isKept) return true;
    const auto finished =
        std::ranges::find_if(remotePlayers, [](auto& each) { return each.second.finishedTime.has_value(); });
    if (finished == remotePlayers.end()) return false;
    end(finished->second);
    // The key is copied, since a reference to it would point into the element being erased.
    remotePlayers.erase(std::string(finished->first));
    return true;
}

RemoteShotManager::RemotePlayerContainer RemoteShotManager::makeGhost(const std::string& userId) {
    Node& node = Node::create("remote user " + userId);
    RemotePlayerContainer ghost;
    ghost.golfer = &node.add<Golfer>();
    // Outside the numbers from 0 upwards that the golfers of a mode get.
    ghost.golfer->playerIndex = -1;
    ghost.golfer->ingamePlayerType = InGamePlayerType::REMOTE;
    ghost.golfer->ball = Ball::createDefaultBall();
    if (ghost.golfer->ball) ghost.golfer->ball->node().setParent(&node);
    return ghost;
}

// --- a ball that lies still

void RemoteShotManager::handleBallStopped(const Ball& ball) {
    for (auto& [userId, ghost] : remotePlayers)
        if (ghost.golfer && ghost.golfer->ball.get() == &ball) {
            const bool isInCup = ball.shotResultsData->isBallInCup;
            // With a time of zero or less, a ball that missed stays where it lies. One in the cup
            // gets its timer even so.
            if (shotFadeOffTimeInSecs > 0 || isInCup) startFadeOffTimer(userId);
            if (isInCup && PlayParts::isPlayingBattle()) celebrate();
            return;
        }
}

// In a battle everybody plays the same single shot to the green, so a ball in the cup is a hole-in-one.
void RemoteShotManager::celebrate() {
    if (auto* effects = EffectsController::current()) effects->playHoleInOneEffectForRemotePlayer().ifPossible();
}

void RemoteShotManager::startFadeOffTimer(const std::string& userId) {
    RemotePlayerContainer& ghost = remotePlayers.at(userId);
    clearFadeOffTimer(ghost);
    auto* timer = AutoPromiseTimer::instance();
    if (!timer) return;
    ghost.fadeOffTimer = timer->WaitFor(float(shotFadeOffTimeInSecs));
    // Captures the id and looks the ghost up again, because the entry may have been removed by the
    // time the timer ends.
    ghost.fadeOffTimer->done(this, [this, userId] {
        RemotePlayerContainer* finished = remotePlayers.get(userId);
        if (!finished || !finished->golfer) return;
        finished->fadeOffTimer.reset();
        // From now on makeRoom may give this place to somebody else.
        finished->finishedTime = TimeUtil::now();
        if (finished->golfer->ball) finished->golfer->ball->node().setActive(false);
        finished->golfer->displayAvatar(false);
    });
}
void RemoteShotManager::clearFadeOffTimer(RemotePlayerContainer& ghost) {
    if (const auto timer = std::exchange(ghost.fadeOffTimer, std::nullopt); timer && AutoPromiseTimer::instance())
        AutoPromiseTimer::instance()->Cancel(*timer);
}

void RemoteShotManager::end(RemotePlayerContainer& ghost) {
    // Stopped first, so that no timer fires for a ghost whose golfer is gone.
    clearFadeOffTimer(ghost);
    if (ghost.golfer) ghost.golfer->cleanup();
    ghost.golfer = nullptr;
}
void RemoteShotManager::cleanup() {
    for (auto& [userId, ghost] : std::exchange(remotePlayers, {})) end(ghost);
}

}
