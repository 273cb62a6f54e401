#pragma once
#include "play/modes/HoleGameMode.h"
#include "play/modes/ShotAnalytics.h"

namespace Game {

class TutorialBox;
class TutorialEndState;
class TutorialIntroState;

// The first two minutes of a new player: a tee shot that cannot fail, then a short putt, from the same place again
// until it drops. The player has a beginner's bag, whatever is in their own. Each mistake is answered while the ball
// still rolls. Nobody leaves by accident: the back key does nothing.
class TutorialGameModeController final : public HoleGameMode, public IArrowSpeedModifier {
public:
    static constexpr Vec3 ballPosWhenPutting{-229.1f, 29.1f, 296};  // feet, on the tutorial's hole

    GameModeKind kind() const override { return GameModeKind::Tutorial; }
    float getArrowSpeedModifier() const override { return 0; }

    void gotoPreAimState() override;
    void gotoAimSwingOrPuttingState() override;
    // Always swings, because the aim is right.
    void gotoAimSwingState(AimSwingSubState defaultState) override;
    void reset() override;  // back to the first words

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<TutorialGameModeController>& f);

protected:
    void createGameStates() override;
    void handleGameStateDone(GameState& state) override;
    void handleGameStateChanged(GameState* from, GameState& to) override;
    void handleOnBallStopped(Golfer& player) override;
    void strike() override;

private:
    void initAimer();
    void adviseOnPutt();
    void endShot();
    void endHole();
    void exitTutorial();

    Ref<TutorialIntroState> tutorialIntroState;
    Ref<TutorialEndState> tutorialEndState;
    // Say what would have been better, until the next shot: one below the ball that flies, one above the ball that
    // rolls.
    Ref<TutorialBox> swingAdvice, puttAdvice;
    ShotLies lies;
};

}
