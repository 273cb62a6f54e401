/*
 * Swaps the intro's text boxes as the state's stage moves on, and reports each step to analytics.
 * An entry hides the old box and shows the new one only when that has finished; the step number
 * ties the waiting callback to the entry that made it.
 */
#include "features/tutorial/play/TutorialIntroStateUI.h"

#include "core/AnalyticsServiceApi.h"
#include "features/tutorial/play/TutorialIntroState.h"

namespace Game {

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
    // The first entry has no box to hide, so a resolved promise lets the new one follow at once.
    const Promise<> isClear = currentTutorialBox ? currentTutorialBox->hide() : Promise<>::resolved();
    isClear.then(this, [this, index, number = ++step] {
        if (number != step) return;
        currentTutorialBox = tutorialBoxes[std::size_t(index)];
        currentTutorialBox->show();
    });
}

void TutorialIntroStateUI::onExitState() {
    // Raised first, so that a box still waiting for its turn does not appear after the exit.
    ++step;
    if (currentTutorialBox) currentTutorialBox->hide();
    currentTutorialBox = nullptr;
    const bool hasSeenAll = static_cast<TutorialIntroState&>(*gameState).currentStage() > boxCount();
    if (hasSeenAll) report("introScreenComplete");
}

}
