#pragma once
#include "play/modes/GolfGameModeBaseDriver.h"

namespace Game {

class GameModeLoadingState;
class IntroFlybyState;
class WindIndicator;

// Practice: one hole, alone, shot after shot in a light wind. Nothing is told to the server, and there is no end: once the
// ball has dropped, the hole begins anew. Whoever opens the mode says in GolfGameSettings which hole it is.
class TestSinglePlayerGameModeController final : public GolfGameModeBaseDriver, public IArrowSpeedModifier {
public:
    GameModeKind kind() const override { return GameModeKind::SinglePlayer; }
    float getArrowSpeedModifier() const override { return 0; }
    int getShotNumber() const { return shotNumber; }  // strokes taken on this hole

    void onBack();  // to the main menu
    Promise<> onBackButton() override;

    void gotoPreAimState() override;
    void gotoBallFlightState() override;
    void reset() override;  // back to the tee

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    void beginUnload(const ViewPromise& unloadPromise) override;
    void destroyed() override;
    static void describe(Fields<TestSinglePlayerGameModeController>& f);

protected:
    void handleGameStateDone(GameState& state) override;

private:
    void makeGolfer();
    void loadHole();
    Routine showHole();
    void onHoleLoadedComplete(bool success);
    void gotoHoleLoadingState();
    void goBackToAim();
    void handleOnBallStopped(Ball& ball);
    void followGear();
    void applyWind();
    void aimAtSetup();
    void leave();

    Ref<WindIndicator> windIndicator;
    Ref<Node> exitButton;
    Ref<IntroFlybyState> flybyState;
    Ref<GameModeLoadingState> holeLoadingState;
    std::optional<Wind> wind;
    int shotNumber = 0;
    bool hasLeft = false;
};

}
