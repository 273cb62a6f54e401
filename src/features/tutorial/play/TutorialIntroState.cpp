#include "features/tutorial/play/TutorialIntroState.h"

#include "camera/sequences/AnimatorCameraSequence.h"
#include "features/tutorial/play/TutorialIntroStateUI.h"
#include "presentation/audio/GameSoundManager.h"

namespace Game {

static const ComponentClass<TutorialIntroState> tutorialIntroStateClass("TutorialIntroState");

static constexpr int stageWithNewFilm = 3;

void TutorialIntroState::load() { makeUI<TutorialIntroStateUI>("TutorialIntroStateUI"); }

int TutorialIntroState::boxCount() const {
    return stateUI ? static_cast<const TutorialIntroStateUI&>(*stateUI).boxCount() : 0;
}

void TutorialIntroState::onEnterState() {
    stage = 1;
    TappedState::onEnterState();
    film();
}

// A player who reads for longer than the film lasts looks from where it has ended.
void TutorialIntroState::film() {
    startCamera(cameraMgr->CreateSequence<AnimatorCameraSequence>("AnimatorCamera"), [] {});
}

void TutorialIntroState::onPress() {
    GameSoundManager::play(SoundClipTypes::click);
    if (++stage > boxCount()) return raiseDoneEvent();
    if (stage == stageWithNewFilm) {
        cancelCamera();
        film();
    }
    stateUI->enterState(*this);
}

}
