#pragma once
#include "engine/interface/Label.h"
#include "menu/HolesToPlay.h"
#include "play/modes/HoleGameMode.h"
#include "play/states/GolfGameState.h"

namespace Game {

class GameModeLoadingState;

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

// The result, with a button for each choice.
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

// The practice mode: the player plays one hole after the other, alone, in a light wind. The server is told nothing.
// Once the ball has dropped the hole counts as played. While its result is shown, the next hole loads behind it. The
// first hole must be set in GolfGameSettings before the mode opens.
class TestSinglePlayerGameModeController final : public HoleGameMode, public IArrowSpeedModifier {
public:
    GameModeKind kind() const override { return GameModeKind::SinglePlayer; }
    float getArrowSpeedModifier() const override { return 0; }
    bool isGearFreeBeforeEachShot() const override { return true; }

    void onBack() override;  // asks first if strokes would be lost
    void debug_simulateRemoteShots();

    void gotoPreAimState() override;
    void gotoBallFlightState() override;
    void reset() override;  // back to the tee

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<TestSinglePlayerGameModeController>& f);

protected:
    void handleGameStateDone(GameState& state) override;
    void createGameStates() override;
    void onHoleLoadedComplete(bool success) override;
    void leave() override;

private:
    void showFilm();
    void showResult();
    void goOn();
    void bring(const HoleToPlay& hole);
    bool isResultShown() const;

    Ref<Node> exitButton;
    Ref<PracticeResultState> resultState;
    Ref<GameModeLoadingState> holeLoadingState;
    HoleToPlay played, next;
    enum class NextHole { isMissing, isComing, isReady } nextHole = NextHole::isMissing;  // loads behind the result
};

}
