/*
 * Runs the pause between two shots of a small game: the camera films, the play screen opens, and
 * the player's choice ends the state. The screen answers through the interface that the state
 * implements, choose() keeps the answer and raises the done event, and the running mode then reads
 * IsPlay(). The lucky shot reaches its screen through a routine, which may show a text first,
 * while mini golf opens its screen at once.
 */
#include "features/minigames/play/MiniGamePlayStates.h"

#include "account/UserServiceApi.h"
#include "camera/sequences/ClosingCameraSequences.h"
#include "core/Failures.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/minigames/MiniGamesUserData.h"
#include "features/minigames/play/MiniGamePlay.h"
#include "models/User.h"
#include "play/modes/GameModeBaseDriver.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<LuckyShotPlayState> luckyShotPlayStateClass("LuckyShotPlayState");
static const ComponentClass<MiniGolfPlayState> miniGolfPlayStateClass("MiniGolfPlayState");

static constexpr Seconds preTextTime = 3s, pauseAfterPreText = 0.5s;

void MiniGamePlayState::onEnterState() {
    // One state object serves many turns, so the last answer is cleared before anything can read
    // it.
    isPlay = false;
    GolfGameState::onEnterState();
    film();
}

void MiniGamePlayState::film() {
    if (auto* results = cameraMgr->CreateSequence<MatchResultsCameraSequence>("MatchResultsCamera"))
        startCamera(results, [] {});
}

void MiniGamePlayState::loadPlayScreen() {
    openScreen(loadWindow(miniGamePlayScreen, {forScreen()}))
        .catchError(this, [this, number = entry()](const Failure& failure) {
            // A failure is reported in any case, but it ends the state only if the entry that
            // started the load is still the current one. A late failure from an earlier turn must
            // not answer for this one.
            reportFailure(failure);
            if (isCurrentEntry(number)) choose(false);
        });
}

void MiniGamePlayState::choose(bool playsOn) {
    // Stored before the event, because the mode reads IsPlay() when it handles the end of this
    // state.
    isPlay = playsOn;
    raiseDoneEvent();
}

// --- lucky shot

void LuckyShotPlayState::onEnterState() {
    MiniGamePlayState::onEnterState();
    entryRoutine = startRoutine(entrySequence());
}

Routine LuckyShotPlayState::entrySequence() {
    const bool hasShots = player().luckyShotUserData->shotsRemaining() > 0;
    if (!hasShots) {
        const ViewPromise told = openPreText();
        co_await told;
        // The 3 s of reading time count only if there is a screen. The pause of 0.5 s follows
        // either way, so a text that failed to open delays the play screen only briefly.
        if (screen) co_await waitReal(preTextTime);
        closeScreen();
        co_await waitReal(pauseAfterPreText);
    }
    loadPlayScreen();
}

// Resolves even if it cannot be shown.
ViewPromise LuckyShotPlayState::openPreText() {
    return openScreen(loadWindow(preLuckyShotPlayTextModal, {.message = translate("luckyShot", "play-pretext")}))
        .catchError([](const Failure&) { return Ref<UIView>(); });
}

// The routine is stopped, or it would open its screen over whatever comes next.
void LuckyShotPlayState::shutDown(Leaving how) {
    stopRoutine(entryRoutine);
    MiniGamePlayState::shutDown(how);
}

// --- mini golf

void MiniGolfPlayState::onEnterState() {
    // Looked up before the base method runs, because that calls film(), which asks miniGolf for
    // the distance. If the mode is no IMiniGolfTurn, the cast gives null, and the getters below
    // answer with a free shot and hole 0.
    miniGolf = dynamic_cast<IMiniGolfTurn*>(GameModeManager::getCurrentGameMode());
    MiniGamePlayState::onEnterState();
    loadPlayScreen();
}

void MiniGolfPlayState::film() {
    // A results camera that is already running goes on undisturbed.
    if (dynamic_cast<MatchResultsCameraSequence*>(cameraMgr->CurrentSequence())) return;
    auto* results = cameraMgr->CreateSequence<MatchResultsCameraSequence>("MatchResultsCamera");
    if (!results) return;
    if (miniGolf) results->overrideDistanceFromHole = miniGolf->getPlayStateRotateDistance();
    startCamera(results, [] {});
}

MiniGameShotType MiniGolfPlayState::getShotType() const {
    return miniGolf ? miniGolf->getShotType() : MiniGameShotType::free;
}
int MiniGolfPlayState::getCurrentMiniGolfHole() const { return miniGolf ? miniGolf->getMiniGolfHoleIndex() : 0; }

}
