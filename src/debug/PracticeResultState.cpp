#include "debug/PracticeResultState.h"

#include "play/ui/GolfTextUtil.h"

namespace Game {

static const ComponentClass<PracticeResultState> practiceResultStateClass("PracticeResultState");
static const ComponentClass<PracticeResultStateUI> practiceResultStateUIClass("PracticeResultStateUI");

void PracticeResultState::load() {
    ui = makeStateUI<PracticeResultStateUI>("PracticeResultStateUI", ownerNode());
}

void PracticeResultState::onEnterState() {
    GolfGameState::onEnterState();
    if (ui) ui->enterState(*this);
}

void PracticeResultState::choose(Choice choice) {
    if (isComplete()) return;  // a second tap while the first one takes effect
    chosen = choice;
    raiseDoneEvent();
}

void PracticeResultState::onExitState() {
    stopReporting();
    if (ui) ui->exitState();
    GolfGameState::onExitState();
}
void PracticeResultState::onCancelState() {
    stopReporting();
    if (ui) ui->exitState();
    GolfGameState::onCancelState();
}
void PracticeResultState::unload() {
    if (ui) ui->node().destroy();
}

void PracticeResultStateUI::describe(Fields<PracticeResultStateUI>& f) {
    f.inherit<BaseGameStateUI>();
    f("result", &PracticeResultStateUI::result);
    f("strokes", &PracticeResultStateUI::strokes);
    f.method("playNext", &PracticeResultStateUI::playNext);
    f.method("playAgain", &PracticeResultStateUI::playAgain);
    f.method("leave", &PracticeResultStateUI::leave);
}

void PracticeResultStateUI::choose(PracticeResultState::Choice choice) {
    if (auto* state = dynamic_cast<PracticeResultState*>(gameState.get())) state->choose(choice);
}

void PracticeResultStateUI::onEnterState() {
    const auto* state = dynamic_cast<PracticeResultState*>(gameState.get());
    if (!state) return;
    result->setText(GolfTextUtil::getScoreText(state->strokes, state->par));
    strokes->setText(GolfTextUtil::getStrokesText(state->strokes, state->par));
}

void PracticeResultStateUI::show(const ViewPromise& showPromise, bool) {
    constexpr Seconds fadeTime = 0.24s;
    beginShow();
    setAlpha(0);
    if (!canvasGroup) return showPromise.resolve(this);
    canvasGroup->fadeTo(1, fadeTime).onComplete([this, showPromise] { showPromise.resolve(this); });
}

void PracticeResultStateUI::hide(const ViewPromise& hidePromise, bool) {
    constexpr Seconds fadeTime = 0.24s;
    beginHide();
    if (!canvasGroup) return hidePromise.resolve(this);
    canvasGroup->fadeTo(0, fadeTime).onComplete([this, hidePromise] { hidePromise.resolve(this); });
}

}
