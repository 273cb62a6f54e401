#include "debug/PracticeResultState.h"

#include "core/text/Translation.h"
#include "models/GolfUtils.h"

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
    const std::string word = GolfUtils::getHoleResultText(state->result),  // far over par there is none
        overPar = std::to_string(state->strokes - state->par);
    result->setText(word.empty() ? translate("game", "hole.result.over", {{"value", overPar}}) : word);
    strokes->setText(translate("game", state->strokes == 1 ? "stroke-on-par" : "strokes-on-par",
                               {{"strokes", std::to_string(state->strokes)}, {"par", std::to_string(state->par)}}));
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
