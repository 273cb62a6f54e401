#pragma once
#include "engine/interface/Label.h"
#include "play/states/GolfGameState.h"

namespace Game {

// The state after the ball has dropped, which shows the result of the hole. It is done when the player has chosen how
// to go on, and stays visible until the mode enters another state.
class PracticeResultState final : public GolfGameState {
public:
    enum class Choice { leave, nextHole, sameHole };

    int strokes = 0, par = 0;  // set by the mode before it enters this state

    Choice choice() const { return chosen; }
    void choose(Choice choice);

    void onEnterState() override;

protected:
    void load() override;

private:
    Choice chosen = Choice::leave;
};

class PracticeResultStateUI final : public BaseGameStateUI {
public:
    PracticeResultStateUI() { fadeInTime = fadeOutTime = 0.24s; }
    void playNext() { choose(PracticeResultState::Choice::nextHole); }
    void playAgain() { choose(PracticeResultState::Choice::sameHole); }
    void leave() { choose(PracticeResultState::Choice::leave); }

    static void describe(Fields<PracticeResultStateUI>& f);

protected:
    void onEnterState() override;
    void onExitState() override {}

private:
    void choose(PracticeResultState::Choice choice);
    Ref<Label> result, strokes;
};

}
