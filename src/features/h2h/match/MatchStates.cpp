#include "features/h2h/match/MatchStates.h"

#include "assets/BlueprintPaths.h"
#include "camera/sequences/FadeOutCameraSequence.h"
#include "camera/sequences/MatchResultsCameraSequence.h"
#include "core/CrashManager.h"
#include "features/h2h/match/H2HSimultaneousGameModeController.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<H2HLoadTieBreakerHoleState> loadTieBreakerStateClass("H2HLoadTieBreakerHoleState");
static const ComponentClass<H2HWaitForGameCompleteState> h2hWaitStateClass("H2HWaitForGameCompleteState");
static const ComponentClass<HoleCompleteState> holeCompleteStateClass("HoleCompleteState");
static const ComponentClass<MatchResultsState> matchResultsStateClass("MatchResultsState");

// --- to a tie-breaker

// The cameras leave the old hole as soon as the screen covers it.
void H2HLoadTieBreakerHoleState::onEnterState() {
    constexpr Seconds covers{1}, rest{1};
    GameModeLoadingState::onEnterState();
    pause = callLater(this, covers, [this] {
        cameraMgr->reset();
        pause = callLater(this, rest, [this] { raiseDoneEvent(); });
        pause.onRealTime();
    });
    pause.onRealTime();
}
void H2HLoadTieBreakerHoleState::onExitState() {
    pause.kill();
    GameModeLoadingState::onExitState();
}
void H2HLoadTieBreakerHoleState::onCancelState() {
    pause.kill();
    GameModeLoadingState::onCancelState();
}

// --- watching

void H2HWaitForGameCompleteState::load() {
    mode = dynamic_cast<H2HSimultaneousGameModeController*>(objectData.get());
    WaitForGameCompleteState::load();
}
bool H2HWaitForGameCompleteState::isWaitComplete() const {
    if (!mode) return WaitForGameCompleteState::isWaitComplete();
    return (WaitForGameCompleteState::isWaitComplete() && mode->isMatchComplete()) || mode->isAnotherHoleStarted();
}

// --- results

static void close(const Ref<UIView>& view) {
    if (view && view->layer) view->layer->unloadAndHideView(view.get());
}

void MatchScreenState::onEnterState() {
    GolfGameState::onEnterState();
    startCamera(cameraMgr->CreateSequence<FadeOutCameraSequence>(std::string(sequenceName()) + "-FadeOutCamera"),
                [this, number = entry()] {
                    if (isCurrentEntry(number)) show();
                });
}

void MatchScreenState::show() {
    if (auto* mode = dynamic_cast<GolfGameModeBaseDriver*>(objectData.get())) mode->setFlagVisibility(nullptr);
    startCamera(
        cameraMgr->CreateSequence<MatchResultsCameraSequence>(std::string(sequenceName()) + "-MatchResultsCamera"),
        [] {});
    auto* interface = UIManager::instance();
    interface->loadViewIntoLayer(screenPath(), LayerType::Screen, screenData())
        .then(interface,
              [self = Ref<MatchScreenState>(this), number = entry()](const Ref<UIView>& view) {
                  if (self && self->isCurrentEntry(number)) self->screen = view;
                  else close(view);
              })
        .catchError([](const Failure& failure) { CrashManager::logNonFatalHandledException(failure); });
    screenShown();
}

// By then another screen may have taken its place.
void MatchScreenState::closeScreen() { close(std::exchange(screen, nullptr)); }

void MatchScreenState::onExitState() {
    stopReporting();
    closeScreen();
    leaveCamera();
    GolfGameState::onExitState();
}
void MatchScreenState::onCancelState() {
    stopReporting();
    closeScreen();
    cancelCamera();
    GolfGameState::onCancelState();
}
void MatchScreenState::unload() {
    closeScreen();
    leaveCamera();
}

const char* HoleCompleteState::screenPath() const { return BlueprintPaths::HoleResultsScreen; }
void HoleCompleteState::screenShown() {
    constexpr Seconds readingTime{8};
    reading = callLater(this, readingTime, [this] { raiseDoneEvent(); });
}
void HoleCompleteState::onExitState() {
    reading.kill();
    MatchScreenState::onExitState();
}
void HoleCompleteState::onCancelState() {
    reading.kill();
    MatchScreenState::onCancelState();
}

const char* MatchResultsState::screenPath() const { return BlueprintPaths::MatchResultsScreen; }
void MatchResultsState::exit() {
    rematchMatchId.reset();
    raiseDoneEvent();
}
void MatchResultsState::rematch(const std::string& matchId) {
    rematchMatchId = matchId;
    raiseDoneEvent();
}

}
