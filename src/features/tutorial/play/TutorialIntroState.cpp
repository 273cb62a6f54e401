/*
 * Plays the tutorial's opening texts over a camera film. The state counts stages from 1 and a tap
 * raises the count; the UI reads that count through gameState whenever it is entered and swaps the
 * visible box for the one that belongs to it. Once the count passes the number of boxes, the state
 * raises its done event. The UI reads the same count on leaving, to tell a finished intro from one
 * that was broken off.
 */
#include "features/tutorial/play/TutorialIntroState.h"

#include "camera/sequences/AnimatorCameraSequence.h"
#include "core/AnalyticsServiceApi.h"
#include "presentation/audio/GameSoundManager.h"

namespace Game {

static const ComponentClass<TutorialIntroState> tutorialIntroStateClass("TutorialIntroState");

static constexpr int stageWithNewFilm = 3;

void TutorialIntroState::load() { makeUI<TutorialIntroStateUI>("TutorialIntroStateUI"); }

int TutorialIntroState::boxCount() const {
    return stateUI ? static_cast<const TutorialIntroStateUI&>(*stateUI).boxCount() : 0;
}

void TutorialIntroState::onEnterState() {
    // The UI shows the box at stage - 1, so the stage has to be set before anything can enter the
    // UI.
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
    // With 4 boxes the fourth tap makes the stage 5 and ends the state. Without a UI boxCount() is
    // 0, so the first tap ends it.
    if (++stage > boxCount()) return raiseDoneEvent();
    if (stage == stageWithNewFilm) {
        cancelCamera();
        film();
    }
    stateUI->enterState(*this);
}

static const ComponentClass<TutorialIntroStateUI> tutorialIntroStateUIClass("TutorialIntroStateUI");

static void report(const std::string& step) {
    AnalyticsUtils::post("ftue-step-complete", {{"WHAT", step}, {"MODE", "ftue"}});
}

void TutorialIntroStateUI::describe(Fields<TutorialIntroStateUI>& f) {
    f.inherit<BaseGameStateUI>();
    f("tutorialBoxes", &TutorialIntroStateUI::tutorialBoxes);
}

void TutorialIntroStateUI::onEnterState() {
    const int index = static_cast<TutorialIntroState&>(*gameState).currentStage() - 1;
    if (index >= boxCount()) return;
    report("introScreen" + std::to_string(index));
    const Promise<> isClear = currentTutorialBox ? currentTutorialBox->hide() : Promise<>::resolved();
    isClear.then(this, [this, index, number = ++step] {
        // Another entry or an exit while the old box was hiding has raised the step, and this box
        // is then out of date.
        if (number != step) return;
        currentTutorialBox = tutorialBoxes[std::size_t(index)];
        currentTutorialBox->show();
    });
}

void TutorialIntroStateUI::onExitState() {
    ++step;
    if (currentTutorialBox) currentTutorialBox->hide();
    currentTutorialBox = nullptr;
    const bool hasSeenAll = static_cast<TutorialIntroState&>(*gameState).currentStage() > boxCount();
    if (hasSeenAll) report("introScreenComplete");
}

}
