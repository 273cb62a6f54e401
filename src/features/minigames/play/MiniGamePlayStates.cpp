#include "features/minigames/play/MiniGamePlayStates.h"

#include "account/UserServiceApi.h"
#include "assets/BlueprintPaths.h"
#include "camera/sequences/MatchResultsCameraSequence.h"
#include "core/Failures.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/minigames/LuckyShotUserData.h"
#include "features/minigames/play/PreLuckyShotPlayText.h"
#include "models/User.h"
#include "play/modes/GameModeBaseDriver.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<LuckyShotPlayState> luckyShotPlayStateClass("LuckyShotPlayState");
static const ComponentClass<MiniGolfPlayState> miniGolfPlayStateClass("MiniGolfPlayState");

static constexpr Seconds preTextTime = 3s, pauseAfterPreText = 0.5s;

// A view may have been replaced or left meanwhile; then it is not ours to close.
static void close(Ref<UIView>& view) {
    const Ref<UIView> closed = std::exchange(view, nullptr);
    if (closed && closed->layer && !isLeaving(*closed)) closed->layer->unloadAndHideView(closed.get()).ifPossible();
}

void MiniGamePlayState::onEnterState() {
    isPlay = false;
    GolfGameState::onEnterState();
    film();
}

void MiniGamePlayState::film() {
    if (auto* results = cameraMgr->CreateSequence<MatchResultsCameraSequence>("MatchResultsCamera"))
        startCamera(results, [] {});
}

void MiniGamePlayState::loadPlayScreen() {
    const auto number = entry();
    UIManager::instance()
        ->loadViewIntoLayer(BlueprintPaths::MiniGamePlayScreen, LayerType::Screen, MiniGamePlayData{forScreen()})
        .then(this,
              [this, number](const Ref<UIView>& loaded) {
                  screen = loaded;
                  if (!isCurrentEntry(number)) close(screen);
              })
        .catchError(this, [this, number](const Failure& failure) {
            reportFailure(failure);
            if (isCurrentEntry(number)) choose(false);
        });
}

void MiniGamePlayState::choose(bool playsOn) {
    isPlay = playsOn;
    raiseDoneEvent();
}

void MiniGamePlayState::closeScreen() { close(screen); }

void MiniGamePlayState::onExitState() {
    closeScreen();
    leaveCamera();
    GolfGameState::onExitState();
}
void MiniGamePlayState::onCancelState() {
    stopReporting();
    closeScreen();
    cancelCamera();
    GolfGameState::onCancelState();
}

// --- lucky shot

void LuckyShotPlayState::onEnterState() {
    MiniGamePlayState::onEnterState();
    entryRoutine = startRoutine(entrySequence());
}

Routine LuckyShotPlayState::entrySequence() {
    const auto player = getService<UserServiceApi>().getUser();
    const bool hasShots = !player || !player->luckyShotUserData || player->luckyShotUserData->shotsRemaining() > 0;
    if (!hasShots) {
        const ViewPromise told = openPreText();
        co_await told;
        if (preText) co_await waitReal(preTextTime);
        close(preText);
        co_await waitReal(pauseAfterPreText);
    }
    loadPlayScreen();
}

// Resolves also when it cannot be shown.
ViewPromise LuckyShotPlayState::openPreText() {
    auto data = std::make_shared<PreLuckyShotPlayTextLoadData>();
    data->message = translate("luckyShot", "play-pretext");
    return UIManager::instance()
        ->loadViewIntoLayer(BlueprintPaths::PreLuckyShotPlayTextModal, LayerType::Popups, data)
        .catchError([](const Failure&) { return Ref<UIView>(); })
        .then(this, [this, number = entry()](const Ref<UIView>& view) {
            preText = view;
            if (!isCurrentEntry(number)) close(preText);
            return view;
        });
}

// The routine would open its screen over whatever comes next.
void LuckyShotPlayState::endEntry() {
    stopRoutine(entryRoutine);
    close(preText);
}

void LuckyShotPlayState::onExitState() {
    endEntry();
    MiniGamePlayState::onExitState();
}
void LuckyShotPlayState::onCancelState() {
    endEntry();
    MiniGamePlayState::onCancelState();
}

// --- mini golf

void MiniGolfPlayState::onEnterState() {
    miniGolf = dynamic_cast<IMiniGolfTurn*>(GameModeManager::getCurrentGameMode());
    MiniGamePlayState::onEnterState();
    loadPlayScreen();
}

void MiniGolfPlayState::film() {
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
