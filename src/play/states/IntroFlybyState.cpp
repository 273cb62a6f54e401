/*
 * Films the hole before play and raises done when the film ends or a touch skips it.
 */
#include "play/states/IntroFlybyState.h"

#include "camera/sequences/AnimatorCameraSequence.h"
#include "play/modes/GameModeManager.h"
#include "play/ui/IntroFlyByStateUI.h"
#include "presentation/audio/GameSoundManager.h"

namespace Game {

static const ComponentClass<IntroFlybyState> introFlybyStateClass("IntroFlybyState");

void IntroFlybyState::load() {
    makeUI<IntroFlyByStateUI>("IntroFlyByStateUI");
    // Decided once, at load, and kept for later entries.
    canTrackInput = !GameModeManager::isReplayGameMode();
}

// If the film is missing, it is over at once, so it is started last.
void IntroFlybyState::onEnterState() {
    TappedState::onEnterState();
    startCamera(cameraMgr->CreateSequence<AnimatorCameraSequence>("AnimatorCamera"), [this] {
        cameraSequence = nullptr;
        raiseDoneEvent();
    });
}

void IntroFlybyState::onTouch() {
    if (!canTrackInput) return;
    GameSoundManager::play(SoundClipTypes::Golf_UI_TapToSkip);
    // This also drops the film's listener, so its callback will not raise done and the next line
    // must.
    cancelCamera();
    raiseDoneEvent();
}

}
