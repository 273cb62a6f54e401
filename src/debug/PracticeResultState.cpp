/*
 * Shows the result of a practice hole and passes the player's choice back to the state. Entering
 * the state enters its UI, which reads strokes and par from it; a tap goes from the UI to the
 * state's choose, which ends the state.
 */
#include "debug/PracticeResultState.h"

#include "play/ui/GolfTextUtil.h"

namespace Game {

static const ComponentClass<PracticeResultState> practiceResultStateClass("PracticeResultState");
static const ComponentClass<PracticeResultStateUI> practiceResultStateUIClass("PracticeResultStateUI");

void PracticeResultState::load() { makeUI<PracticeResultStateUI>("PracticeResultStateUI"); }

void PracticeResultState::onEnterState() {
    GolfGameState::onEnterState();
    // The UI reads the figures now, so strokes and par must be set before the state is entered.
    if (stateUI) stateUI->enterState(*this);
}

void PracticeResultState::choose(Choice choice) {
    if (isComplete()) return;  // a second tap while the first one takes effect
    // Stored before the event, so that whoever hears it can already read the choice.
    chosen = choice;
    raiseDoneEvent();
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
    // Without a state of this kind a tap does nothing.
    if (auto* state = dynamic_cast<PracticeResultState*>(gameState.get())) state->choose(choice);
}

void PracticeResultStateUI::onEnterState() {
    const auto* state = dynamic_cast<PracticeResultState*>(gameState.get());
    if (!state) return;
    result->setText(GolfTextUtil::getScoreText(state->strokes, state->par));
    strokes->setText(GolfTextUtil::getStrokesText(state->strokes, state->par));
}

}
