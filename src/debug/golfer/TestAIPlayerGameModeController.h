#pragma once
#include "debug/golfer/AITestGameModeController.h"
#include "debug/golfer/GameTestCreator.h"
#include "debug/golfer/GameTestReport.h"
#include "engine/interface/Label.h"
#include "play/states/GolfGameState.h"
#include "ui/views/Window.h"

namespace Game {

// The data that the mode is opened with.
struct GolferTests {
    GameTestCreator::Tests tests;
    std::uint64_t seed = 0;  // the same seed repeats a run; 0: a random one, which the report names
};
inline constexpr Window<GolferTests> testAIPlayerGameMode{"Blueprints/Screens/Gameplay/TestAIPlayerGameMode",
                                                          LayerType::Gameplay};

// Plays a list of tests one after the other and reports the result of each. The computer golfer first searches for its
// shots and then shows them. A button stops it, and at the end there is a table.
class TestAIPlayerGameModeController final : public AITestGameModeController {
public:
    static constexpr Seconds mostThought = 60s, mostFlight = 60s;  // anything longer is an error

    std::shared_ptr<GameTest> getCurrentTest() const override { return current; }
    const GameTestReport& report() const { return results; }
    bool isOver() const { return hasEnded; }
    bool isWatched = true;  // false: skips the flights to save time

    void onBack() override;  // stops the golfer; the second time it leaves
    void reset() override;
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<TestAIPlayerGameModeController>& f);

protected:
    bool handleSelectedGamePlayBallEvent(const SelectedGamePlayBallEvent& event) override;
    bool handleSelectedGamePlayPinEvent(const SelectedGamePlayPinEvent& event) override;
    void createGameStates() override;
    void handleGameStateDone(GameState&) override {}  // the tests decide what comes next
    void onHoleLoadedComplete(bool success) override;
    void leave() override;

private:
    using Shots = CPUGolferSimToScore::Shots;

    Routine playTests();
    Routine playTest();
    Routine bringItsHole();
    Routine showShots();
    bool chooseItsHole();  // false if the hole is already there
    bool begin();
    void ask();
    void show(const BallSimulationShotData& shot);
    void judge();
    void fail(const std::string& error);
    void showProgress();
    void end();

    Ref<Label> progress, lines, summary;
    std::vector<Ref<Label>> columns;
    Ref<Node> running, ended;

    GameTestCreator::Tests tests;
    std::uint64_t seed = 0;
    std::map<std::string, int> played;  // number of tests played on each hole
    std::shared_ptr<GameTest> current;
    std::size_t place = 0;  // index of the current test
    RoutineId run = 0;
    enum class HoleState { isComing, isThere, isMissing } hole = HoleState::isComing;
    bool isBusy = false;  // the golfer is searching, or shows its shots
    bool hasEnded = false;

    GolferOrder order;
    std::optional<Shots> shots;  // the shots that the golfer has found
    GameTestReport::Row row;
    GameTestReport results;
    Ref<GolfGameState> aimState, flightState;
};

}
