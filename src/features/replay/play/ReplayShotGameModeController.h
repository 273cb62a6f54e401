#pragma once
#include "features/replay/film/RecordingManager.h"
#include "features/replay/list/PlayedReplay.h"
#include "features/replay/play/ActionPlayback.h"
#include "play/modes/HoleGameMode.h"

namespace Game {

// One kept shot, seen again: the hole and its name, then what the player saw, from the aim to the ball's rest, and the
// beginning again. Nobody touches anything meanwhile; the back key ends it at any time.
class ReplayShotGameModeController final : public HoleGameMode,
                                           public IArrowSpeedModifier,
                                           public IRecordingComplete,
                                           public PlaybackMode {
public:
    enum class ReplayModeState {
        LOADING,
        INTRO,            // the start screen: watch, share or leave
        WATCH,            // its name, while the cameras still circle the hole
        PREAIM_WAIT,      // the camera is on its way to the ball
        AIM_WAIT,         // likewise to the aim,
        SWING_WAIT,       // and to the swing
        PLAYING_ACTIONS,
        PLAYING_SHOT,     // the ball flies
        SHARE_SCREEN,     // the end of a film
    };

    GameModeKind kind() const override { return GameModeKind::ReplayShot; }
    float getArrowSpeedModifier() const override;
    ReplayModeState modeState() const { return currentModeState; }
    const std::vector<std::string>& playedActions() const { return playback->log; }  // of this time or the last one

    // --- bound by the blueprint
    void onWatch();
    void onShare();
    void onExit();        // to the list
    void onExitReplay();  // back to the start screen; not while the ball drops into the cup
    Promise<> onBackButton() override;
    void exitMode() override { onExit(); }

    void recordingAvailable(const std::string& previewFileName) override;
    void recordingFailed(const std::string& errorMessage) override;

    void reset() override;
    void update() override;
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<ReplayShotGameModeController>& f);

protected:
    void makeGolfers() override;
    void createGameStates() override;
    void handleGameStateDone(GameState&) override {}  // the record leads on
    void leave() override;

private:
    // --- what the steps lead to
    void showMessage(const UserActions::PreAimMessage& message) override;
    void goToAim() override;
    void goToSwing() override;
    void goToPutting() override;
    void takeShot() override;
    void selectBall(const std::string& ballId) override;
    void selectPins(const std::vector<std::string>& pinIds) override;

    void goTo(ReplayModeState state) { currentModeState = state; }
    void placeBall();
    void watch(bool isFilmed);
    void endPlayback();
    void showStart(bool isShown);
    void writeTexts();
    void tell(const std::string& context) const;
    Wind recordedWind();

    std::shared_ptr<const ReplayShotData> shot;
    std::optional<ActionPlayback> playback;
    ReplayModeState currentModeState = ReplayModeState::LOADING;
    bool isSharing = false;
    Tween banner;

    Ref<ReplayPlaybackState> replayPlaybackState;
    Ref<CanvasGroup> start, introGolfUI, shareUI;
    Ref<Node> backButton;
    Ref<Label> courseNameLabel, holeLabel, introCourse, introShot;
};

}
