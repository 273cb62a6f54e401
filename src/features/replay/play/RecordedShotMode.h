#pragma once
#include "features/replay/play/ActionPlayback.h"
#include "play/modes/GameModeApis.h"
#include "play/modes/HoleGameMode.h"

namespace Game {

struct ReplayGameModeData;

// The base of every mode that shows what somebody has played. It leads through the states of a shot as the record says,
// in the player's place and with the player's clubs, ball and pins. Nobody touches anything meanwhile. The mode says
// which shot that is, and shows what is around it:
//
//     show(shot, from);                      // places the ball
//     play(ActionPlayback::stepsOf(*shot));  // or follow(), while the shot is still being played
//     bool isOver = !playOn();               // once a frame
class RecordedShotMode : public HoleGameMode,
                         public IArrowSpeedModifier,
                         public IPlaysForAnother,
                         protected PlaybackMode {
public:
    enum class ReplayModeState {
        LOADING,
        INTRO,  // before a shot: what the mode itself shows
        WATCH,
        PREAIM_WAIT,  // the camera is on its way to the ball
        AIM_WAIT,     // likewise to the aim,
        SWING_WAIT,   // and to the swing
        PLAYING_ACTIONS,
        FLIGHT_WAIT,   // the ball was hit, and its flight is not known yet
        PLAYING_SHOT,  // it flies
        SHARE_SCREEN,  // the end of a film
    };
    ReplayModeState modeState() const { return currentModeState; }
    const std::vector<std::string>& playedActions() const { return playback->log; }  // of this shot or the last one
    float getArrowSpeedModifier() const override;
    std::optional<int> maxDivisionReached() const override { return maxDivision; }

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<RecordedShotMode>& f) { f.inherit<HoleGameMode>(); }

protected:
    // --- for the mode
    void own(const ReplayShotData& shot);  // takes over what the player owned then: the windows before the shot show it
    void show(std::shared_ptr<const ReplayShotData> shot, const Vec3& from);
    void play(ActionPlayback::Steps steps);
    void follow();  // while it is being played
    bool playOn();  // one frame; false when the ball has come to rest, or nothing is left to do
    void endShot();
    void goTo(ReplayModeState state) { currentModeState = state; }
    const ReplayShotData* presentShot() const { return shot.get(); }

    void createGameStates() override;
    void makeGolfers() override;
    void handleGameStateDone(GameState&) override {}  // the record leads on

    // --- what the steps lead to. A mode adds what else is to be seen.
    void showMessage(const PreShotMessage& message) override;
    void goToAim() override;
    void goToSwing() override;
    void goToPutting() override;
    void takeShot() override;
    void selectBall(const std::string& ballId) override;
    void selectPins(const std::vector<std::string>& pinIds) override;
    virtual void beforeMessage(const PreShotMessage&) {}  // the shot is set up, and its state comes next

    std::optional<ActionPlayback> playback;

private:
    Wind recordedWind() const;
    void launch();

    std::shared_ptr<const ReplayShotData> shot;
    ReplayModeState currentModeState = ReplayModeState::LOADING;
    int maxTrophies = 0;
    std::optional<int> maxDivision;  // of a league
    Ref<ReplayBallFlightState> flight;
};

}
