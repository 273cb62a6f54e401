/*
 * Builds the interface for the tutorial's closing state; a press plays a click and raises the done
 * event, on which the game mode leaves the tutorial.
 */
#include "features/tutorial/play/TutorialEndState.h"

#include "features/tutorial/play/TutorialEndStateUI.h"
#include "presentation/audio/GameSoundManager.h"

namespace Game {

static const ComponentClass<TutorialEndState> tutorialEndStateClass("TutorialEndState");

void TutorialEndState::load() { makeUI<TutorialEndStateUI>("TutorialEndStateUI"); }

void TutorialEndState::onPress() {
    GameSoundManager::play(SoundClipTypes::click);
    raiseDoneEvent();
}

}
