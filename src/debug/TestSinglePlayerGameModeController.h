#pragma once
#include "play/modes/HoleGameMode.h"

namespace Game {

class GameModeLoadingState;
class IntroFlybyState;

// Practice: one hole, alone, shot after shot in a light wind. Nothing is told to the server, and there is no end: once the
// ball has dropped, the hole begins anew. Whoever opens the mode says in GolfGameSettings which hole it is.
class TestSinglePlayerGameModeController final : public HoleGameMode, public IArrowSpeedModifier {
public:
    GameModeKind kind() const override { return GameModeKind::SinglePlayer; }
    float getArrowSpeedModifier() const override { return 0; }

    void onBack() { exitMode(); }
    Promise<> onBackButton() override;

    void gotoPreAimState() override;
    void gotoBallFlightState() override;
    void reset() override;  // back to the tee

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<TestSinglePlayerGameModeController>& f);

protected:
    void handleGameStateDone(GameState& state) override;

private:
    void gotoHoleLoadingState();

    Ref<Node> exitButton;
    Ref<IntroFlybyState> flybyState;
    Ref<GameModeLoadingState> holeLoadingState;
};
}
