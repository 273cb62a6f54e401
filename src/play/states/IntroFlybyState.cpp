#include "play/states/IntroFlybyState.h"

#include "camera/sequences/AnimatorCameraSequence.h"
#include "play/modes/GameModeManager.h"
#include "play/ui/IntroFlyByStateUI.h"
#include "presentation/audio/GameSoundManager.h"

namespace Game {

static const ComponentClass<IntroFlybyState> introFlybyStateClass("IntroFlybyState");

void IntroFlybyState::load() {
    ui = makeStateUI<IntroFlyByStateUI>("IntroFlyByStateUI", ownerNode());
    canTrackInput = !GameModeManager::isReplayGameMode();
}

// A film that is missing is over at once, so it begins last.
void IntroFlybyState::onEnterState() {
    GolfGameState::onEnterState();
    if (ui) ui->enterState(*this);
    inputDrag = node().add<InputDrag>();
    startCamera(cameraMgr->CreateSequence<AnimatorCameraSequence>("AnimatorCamera"), [this] {
        cameraSequence = nullptr;
        raiseDoneEvent();
    });
}

void IntroFlybyState::update() {
    if (!canTrackInput || !cameraSequence || !inputDrag || !inputDrag->isMouseDown()) return;
    GameSoundManager::play(SoundClipTypes::Golf_UI_TapToSkip);
    cancelCamera();
    raiseDoneEvent();
}

void IntroFlybyState::clearUp() {
    if (inputDrag) inputDrag->destroy();
    leaveCamera();
}

void IntroFlybyState::onExitState() {
    stopReporting();
    if (ui) ui->exitState();
    clearUp();
    GolfGameState::onExitState();
}
void IntroFlybyState::onCancelState() {
    stopReporting();
    if (ui) ui->exitState();
    cancelCamera();
    clearUp();
    GolfGameState::onCancelState();
}
void IntroFlybyState::unload() {
    clearUp();
    if (ui) ui->node().destroy();
}

}
