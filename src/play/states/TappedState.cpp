#include "play/states/TappedState.h"

#include "camera/sequences/AnimatorCameraSequence.h"
#include "play/modes/GameModeManager.h"
#include "presentation/audio/GameSoundManager.h"

namespace Game {

static const ComponentClass<IntroFlybyState> introFlybyStateClass("IntroFlybyState");

void TappedState::onEnterState() {
    GolfGameState::onEnterState();
    if (stateUI) stateUI->enterState(*this);
    inputDrag = node().add<InputDrag>();
    inputDrag->blockingUI = false;
    // What lies over the mode, such as a question, keeps its touches.
    inputDrag->conditionsDelegate = [this] {
        return !inputDrag->isOverUI() || (ownerNode() && inputDrag->isOverSceneNode(*ownerNode()));
    };
    inputDrag->onDragBeginEvent.subscribe(this, [this] {
        if (!isComplete()) onTouch();
    });
    inputDrag->onDragEndEvent.subscribe(this, [this] {
        if (!isComplete() && !inputDrag->wasTakenAway()) onPress();
    });
}

void TappedState::shutDown(Leaving how) {
    GolfGameState::shutDown(how);
    if (inputDrag) inputDrag->destroy();
    inputDrag = nullptr;
}

void IntroFlybyState::load() {
    makeUI<BaseGameStateUI>("IntroFlyByStateUI");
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
    cancelCamera();
    raiseDoneEvent();
}

}
