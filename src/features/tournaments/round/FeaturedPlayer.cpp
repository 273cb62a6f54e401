/*
 * Plays the recorded shots of a challenge's featured user beside the player's own, and keeps the
 * end of a hole waiting for them. A shot is requested, launched as a remote ball after a pause,
 * and followed until that ball stops, which completes the hole, starts the next shot or leaves it
 * ready. isReady is false from the request until then, so shots do not overlap. resetVipPlayer has
 * to start a hole: it clears the counters and makes late answers void.
 */
#include "features/tournaments/round/FeaturedPlayer.h"

#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/tournaments/round/TournamentGameModeController.h"
#include "models/GameDataServiceApi.h"
#include "models/GlobalGameData.h"
#include "play/input/Golfer.h"
#include "play/modes/RemoteShotManager.h"
#include "play/states/WaitForGameCompleteState.h"
#include "presentation/ball/BallTrailEffect.h"

namespace Game {

// The challenge must have a featured result, as its first one gives the id. played has been moved
// from by then, so the id is read from the member.
FeaturedPlayer::FeaturedPlayer(std::shared_ptr<const Challenge> played, Golfer& player,
                               std::function<void(Ball&, int)> hasFinished)
    : challenge(std::move(played)),
      id(challenge->challengeTournament.featuredUserResults.begin()->first),
      player(&player),
      hasFinished(std::move(hasFinished)) {
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    vipShotStartDelay = numberSetting(gameData, "vipShotStartDelay", vipShotStartDelay, 0.0f);
    if (auto* ghosts = RemoteShotManager::instance()) ghosts->expectedUser = id;
    Ball::events().onBallStopped.subscribe(this, [this](Ball& ball) { handleOnBallStopped(ball); });
}

FeaturedPlayer::~FeaturedPlayer() {
    // Takes back what the constructor set; the manager may already be gone.
    if (auto* ghosts = RemoteShotManager::instance()) ghosts->expectedUser.clear();
}

int FeaturedPlayer::strokes() const {
    const auto& card = challenge->challengeTournament.featuredUserResults.begin()->second.scorecard.scorecard;
    // A hole without a score counts 0 strokes. A negative index becomes a huge unsigned number and
    // gives 0, too.
    return std::size_t(holeIndex) < card.holeScores.size() ? card.holeScores[std::size_t(holeIndex)].strokes : 0;
}

void FeaturedPlayer::resetVipPlayer(int newHoleIndex) {
    pause.kill();
    // Counts resets, not hole indices, so that answers still under way are recognised as old even
    // when the same hole is played again.
    ++hole;
    holeIndex = newHoleIndex;
    ghost = nullptr;
    shotIndex = -1, targetShotIndex = 0;
    isReady = true;
    isPlayerFinished = isComplete = false;
}

void FeaturedPlayer::completeHole() {
    pause.kill();
    // Stops further shots until the next reset.
    isComplete = true;
}

// When the player comes back to a hole, the featured player goes on from the same shot.
void FeaturedPlayer::playVipShot(int open) {
    if (isComplete) return;
    targetShotIndex = open;
    // After a reset, a player who returns with shot 2 open sets shotIndex to 1, and the increment
    // then plays shot 2. If a shot is still running, only the target moves, and
    // handleOnBallStopped catches up.
    if (shotIndex < 0) shotIndex = open - 1;
    if (isReady && shotIndex < targetShotIndex) incrementAndPlayVipShot();
}

void FeaturedPlayer::playToTheEnd() {
    // From now on each stopped ball leads to the next shot, without waiting for the player.
    isPlayerFinished = true;
    if (isReady && !isComplete) incrementAndPlayVipShot();
}

void FeaturedPlayer::incrementAndPlayVipShot() {
    isReady = false;
    ++shotIndex;
    // Requested before the pause begins, so that loading and waiting overlap.
    const auto asked =
        getService<ChallengeServiceApi>().getChallengeHoleShotTakenAction(challenge->id, holeIndex, shotIndex);
    pause = callLater(this, Seconds(vipShotStartDelay), [this, asked, now = hole] {
        asked.then(this, [this, now](const Map<std::string, std::shared_ptr<StrokePlayUserShotTakenAction>>& shots) {
            // The pause and the request both take time; the hole may have been reset or completed
            // meanwhile.
            if (now != hole || isComplete) return;
            show(shots.valueOr(id));
        });
    });
}

// If there is no record of this shot, the featured player waits for the player's next one. If the player has no more
// shots, the featured player has finished, too.
void FeaturedPlayer::show(const std::shared_ptr<StrokePlayUserShotTakenAction>& shot) {
    auto* ghosts = RemoteShotManager::instance();
    const bool isSeen = shot && ghosts && ghosts->node().isActive() && player;
    if (isSeen) ghosts->launchBall({id, shot->shotSetupData, shot->shotReplayData}, RemoteShotManager::Avatar::Shown);
    const auto* seen = isSeen ? ghosts->getRemotePlayer(id) : nullptr;
    // Also covers a launch that has produced no remote player. No ball will stop in this case, so
    // isReady has to be set here or no further shot could start.
    if (!seen) {
        isReady = true;
        if (isPlayerFinished) completeHole();
        return;
    }
    ghost = seen->golfer;
    if (auto* line = BallTrailEffect::of(*ghost->ball)) line->isAlwaysShown = true;
    ghost->clubBag = player->clubBag;
    ghost->ball->holePosition = player->ball->holePosition;
}

void FeaturedPlayer::handleOnBallStopped(Ball& ball) {
    // The event reports other balls as well, the player's among them.
    if (!ghost || ghost->ball.get() != &ball || isComplete) return;
    isReady = true;
    // shotIndex counts from 0: with 4 strokes, the shot of index 3 gives 4 >= 4 and ends the hole
    // even if the ball is not in the cup.
    if (ball.shotResultsData->isBallInCup || shotIndex + 1 >= strokes()) {
        // Comes before the callback, so that hasFinished already finds the hole complete.
        completeHole();
        hasFinished(ball, strokes());
    } else if (isPlayerFinished || shotIndex < targetShotIndex) {
        incrementAndPlayVipShot();
    }
}

static const ComponentClass<TournamentWaitForGameCompleteState> waitStateClass("TournamentWaitForGameCompleteState");

void TournamentWaitForGameCompleteState::load() {
    // Null in another game mode; isWaitComplete then leaves the featured player out.
    tournamentGameModeController = dynamic_cast<TournamentGameModeController*>(objectData.get());
    WaitForGameCompleteState::load();
    Button* skip = getWatchModeUI() ? getWatchModeUI()->getMainButton() : nullptr;
    if (skip) skip->onClick.subscribe(this, [this] { stopWait(); });
}

void TournamentWaitForGameCompleteState::onEnterState() {
    constexpr Seconds skipComesWithin{4};
    WaitForGameCompleteState::onEnterState();
    Button* skip = getWatchModeUI() ? getWatchModeUI()->getMainButton() : nullptr;
    if (!skip) return;
    skip->node().setActive(true);
    getWatchModeUI()->getMainButtonText()->setText(translate("game", "watch.skip"));
    auto& group = skip->node().getOrAdd<CanvasGroup>();
    // The button is active from the start but invisible, and fades in over four seconds.
    group.setAlpha(0);
    group.fadeTo(1, skipComesWithin);
}

bool TournamentWaitForGameCompleteState::isWaitComplete() const {
    const bool isVipComplete = !tournamentGameModeController || tournamentGameModeController->hasVipCompleteHole();
    // Both have to be done: the featured player's hole and whatever the base state waits for.
    return isVipComplete && WaitForGameCompleteState::isWaitComplete();
}

}
