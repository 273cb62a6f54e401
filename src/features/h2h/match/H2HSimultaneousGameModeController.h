#pragma once
#include "engine/interface/Button.h"
#include "features/h2h/H2HServiceApi.h"
#include "features/h2h/match/H2HChatModalConroller.h"
#include "features/h2h/match/MatchReport.h"
#include "features/h2h/match/MatchSides.h"
#include "features/h2h/match/OpponentActions.h"
#include "features/matches/MatchMode.h"

namespace Game {

class ClubIndicator;
class H2HLoadTieBreakerHoleState;
class H2HWaitForGameCompleteState;
class HoleCompleteState;
class MatchResultsState;
class PlayerHudElementController;
class TimesUpState;

// A match of two on one hole, both at the same time: the players have a clock each, play their own shots, and see each
// other's balls fly. On a tie, they play another hole, which the nearer ball wins.
//
// The server alone decides who plays, when a player's time begins and ends, and whether a shot counts. In each frame
// the mode looks at what the server has told, and goes on from one ModeState to the next (MatchPlay.cpp).
class H2HSimultaneousGameModeController final : public MatchMode {
public:
    enum class ModeState {  // the numbers are told to analytics
        NONE,               // no hole has begun yet
        LOAD_REGULATION_HOLE,
        LOAD_TIEBREAKER_HOLE,
        SKIP_TO_MATCH_RESULTS,  // over already: the last message ends, then the results
        WAIT_FOR_INPUT_START,   // until the next shot may be played
        WAIT_FOR_TIMER_START,   // until its time begins
        PREAIM_WAIT,            // a message is shown, and the camera moves to the ball
        PLAY_SHOT,              // until the ball has come to rest
        TIMES_UP,               // the time ran out without a shot
        MATCH_RESULTS,
        END_OF_SHOT,
        SHOW_TIE_RESULTS,
        WAIT_FOR_END,  // nothing more to play or to watch
        WAIT_FOR_SHOT_CONFIRMATION,
        WATCHING_OPPONENT,
        DONE,
        ERROR,  // the server has left out what play needs
    };

    GameModeKind kind() const override { return GameModeKind::HeadToHead; }
    std::string getFriendlyName() const override;
    std::string getDebuggingInfo() const override;
    ModeState modeState() const { return currentModeState; }
    std::vector<std::string> getLockedInPins() const;  // those that the match has used up

    void onBack() override;  // asks whether to give up
    void forfeitMatch();     // the match goes on until the server has ended it
    void onChatButton() { chat.open(); }
    void exitMode() override;  // when a hole cannot be loaded: gives up and leaves

    void gotoPreAimState() override;
    void reset() override;  // update() places both players, once the server says where

    void update() override;
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<H2HSimultaneousGameModeController>& f);

protected:
    void makeGolfers() override;
    void createGameStates() override;
    void handleGameStateDone(GameState& state) override;
    void handleGameStateChanged(GameState* from, GameState& to) override;
    void handleAimSwingSubStateChange(AimSwingSubState subState) override;
    void handleOnBallStopped(Golfer& player) override;
    void handleNewBall(const SelectedGamePlayBallEvent& event) override;
    void handleNewPins(const SelectedGamePlayPinEvent& event) override;
    void handleShotComputed() override;
    std::shared_ptr<const ReplayGameModeData> getReplayGameModeData() const override;
    void handleOthersAction(const std::shared_ptr<const UserMatchAction>& action) override;
    void determinePreAimStateMessage(int strokes) override;
    void watchOpponent() override;
    MatchHoleInfo holeAt(int holeIndex) const override;
    Vec3 teeOf(const Golfer& player) const override;
    std::optional<MatchWindInfo> nextWind() const override;
    int recordedHoleIndex() const override { return 0; }  // recorders see a match of two as one hole
    void leave() override;

private:
    using BallSetupData = StrokePlayUserShotTakenAction::BallSetupData;

    // --- MatchPlay.cpp: from state to state
    void processModeState();
    void stepModeState(bool isEntry, Instant now);
    bool isHeldUpAfterQuitting() const;
    void stepLoad(bool isEntry);
    void stepWaitForInput(bool isEntry);
    void stepWaitForTimer(Instant now);
    void stepPreAim(Instant now);
    void hurry();
    void stepPlayShot(Instant now, bool isEntry);
    bool followShot();     // from the aim to the flight; returns whether it went on
    bool hasShot() const;  // and waits for the ball, or for the server
    void playAgain(const BallReturnedEvent& returned);
    void stepTimesUp(Instant now, bool isEntry);
    void showClock(const ShotTimerStartedEvent* timer);
    bool isTimeOver(const ShotTimerStartedEvent& timer, Instant now) const;
    void stepEndOfShot(bool isEntry);
    void stepTieResults(bool isEntry);
    void stepWatching(bool isEntry);
    void stepResults(bool isEntry);
    void stepError(bool isEntry);
    void goTo(ModeState state) { currentModeState = state; }
    void goToResultsBehindMessage();
    void enterHole(const HoleStartedEvent& event);
    bool goOnToTieBreaker();  // when one has begun

    // --- what the server has told of the hole
    ShotEvents shot(int index) const { return match().log.ofShot(match().localUserId, currentHoleIndex, index); }
    ShotEvents presentShot() const { return shot(currentShotIndex); }
    auto presentHole() const { return match().log.last<HoleStartedEvent>(currentHoleIndex); }
    bool areBothInHole(const HoleStartedEvent& hole) const;
    bool shouldBeInWatchMode(const HoleStartedEvent& hole) const;
    bool isLocalGolferOutOfShots() const;

    // --- the hole
    void resetAfterHoleLoad();
    void settleGear();
    bool hasHoledOut(const MatchSides::Side& side, const HoleStartedEvent& hole) const;
    void placeBall(const MatchSides::Side& side, const HoleStartedEvent& hole);
    void resetFromShotRejection();
    void hideHoledBalls();
    void followOpponent();
    void countStroke(const Golfer* player);
    GreenInRegulationType getGIR() const;
    void sendState(UserStateUpdatedAction::UpdatedState state, const char* what);
    void sendClub();
    void watchClock();
    void closeChat();

    const H2HMatchSession& session() const { return *h2hSession; }

    H2HMatchSessionPointer h2hSession;
    ModeState currentModeState = ModeState::NONE, lastModeState = ModeState::NONE;
    int currentShotIndex = 0;  // the player's next or present one on the hole, as the server counts
    MatchSides sides;
    std::unique_ptr<OpponentActions> opponent;
    std::unique_ptr<ComputerOpponent> computer;  // none against a person
    MatchReport report;
    std::optional<BallSetupData> lastShotTaken;  // its beginning: a shot that does not count is played again from there
    std::optional<ClubType> lastSelectedClub;    // the last one that was sent to the server
    std::optional<float> secondsToStart;         // for which the next message stays
    double opensAt = 0;               // in the world's real time: then the shot may be played, whatever clocks say
    std::optional<Instant> shownEnd;  // the end of the player's time, as the panel shows it
    Instant lastFrameAt{}, wokenAt{};
    Instant holeStartedEventTime{};  // the winds change by the time that has passed since then
    bool isLoaded = false;           // the mode is: before that, frames do nothing
    bool isHoleThere = false;        // loaded, so that players can be placed on it
    bool hasBallFlown = false;       // since it was placed for a shot
    bool userDidNotTakeShot = true;  // the last one; also before there was any, since the game was started
    bool wasShotRejected = false;    // the one that has just ended
    bool hasQuit = false;

    Ref<PlayerHudElementController> userElement, opponentElement;
    Ref<ClubIndicator> opponentClub;
    Ref<Button> settingsButton, chatButton;
    Ref<HoleCompleteState> holeCompleteState;
    Ref<MatchResultsState> matchResultsState;
    Ref<H2HWaitForGameCompleteState> waitForGameCompleteState;
    Ref<H2HLoadTieBreakerHoleState> loadTieBreakerHoleState;
    Ref<TimesUpState> timesUpState;
    H2HChatOpener chat;
};

}
