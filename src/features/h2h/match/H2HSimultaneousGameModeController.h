#pragma once
#include "engine/interface/Button.h"
#include "features/h2h/H2HEvents.h"
#include "features/h2h/match/ComputerOpponent.h"
#include "features/h2h/match/H2HChatModalConroller.h"
#include "features/h2h/match/MatchFacts.h"
#include "play/input/GolferEvents.h"
#include "play/modes/HoleGameMode.h"
#include "play/ui/PreShotMessage.h"

namespace Game {

class DecrementController;
class H2HLoadTieBreakerHoleState;
class H2HWaitForGameCompleteState;
class HoleCompleteState;
class MatchResultsState;
class PlayerHudElementController;
class TimesUpState;
class WaitForShotConfirmationState;

// A match of two on one hole, both at the same time: each plays his own shots on his own clock, and sees the other's ball
// fly as he plays. On a tie the nearer ball wins another hole.
//
// The server decides; what it says comes as events of the match. In each frame the mode looks what they allow and goes on
// from one ModeState to the next:
//
//     MatchPlay.cpp      from state to state, up to the results
//     MatchHole.cpp      the hole, the balls on it and what comes before a shot
//     MatchOpponent.cpp  what the other one does
//     MatchPanels.cpp    what stands around the hole, and the ways out
//     MatchReport.cpp    what analytics and the support are told
class H2HSimultaneousGameModeController final : public HoleGameMode,
                                                public IArrowSpeedModifier,
                                                public IWatchOpponentGolfer {
public:
    enum class ModeState {  // the numbers are told to analytics
        NONE,               // no hole has begun yet
        LOAD_REGULATION_HOLE,
        LOAD_TIEBREAKER_HOLE,
        SKIP_TO_MATCH_RESULTS,  // over already: the last message ends, then the results
        WAIT_FOR_INPUT_START,   // until the next shot may be played
        WAIT_FOR_TIMER_START,   // until its time begins
        PREAIM_WAIT,            // a message and the way of the camera
        PLAY_SHOT,              // up to the ball's rest
        TIMES_UP,               // without a shot
        MATCH_RESULTS,
        END_OF_SHOT,
        SHOW_TIE_RESULTS,
        WAIT_FOR_END,  // nothing more to play or to watch
        WAIT_FOR_SHOT_CONFIRMATION,
        WATCHING_OPPONENT,
        DONE,
        ERROR,  // the server left out what play needs
    };

    GameModeKind kind() const override { return GameModeKind::HeadToHead; }
    float getArrowSpeedModifier() const override;
    bool toggleWatchMode() override;
    std::string getDebuggingInfo() const override;
    ModeState modeState() const { return currentModeState; }
    bool isMatchComplete() const { return facts.isMatchComplete(); }
    bool isAnotherHoleStarted() const { return facts.isAnotherHoleStarted(); }
    std::vector<std::string> getLockedInPins() const;  // that the match has used up

    void onBack();  // asks whether to give up
    Promise<> onBackButton() override;
    void forfeitMatch();  // the match goes on until the server has ended it
    void onChatButton() { chat.open(); }
    void exitMode() override;  // a hole that cannot be had: gives up and leaves

    void gotoPreAimState() override;
    void gotoBallFlightState() override;
    void reset() override { isHoleThere = true; }  // the frame's work places everybody, once the server says where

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
    void determinePreAimStateMessage(int strokes) override;
    void leave() override;

private:
    static constexpr int MAX_HOLES = 5;  // the match's own and four tie-breakers
    using BallSetupData = StrokePlayUserShotTakenAction::BallSetupData;
    enum class Side { user, opponent };
    struct PlayerSide {
        Ref<Golfer> golfer;
        Ref<PlayerHudElementController> panel;
        std::array<int, MAX_HOLES> strokes{};  // by the hole's index, as the panel shows them
    };

    // --- MatchPlay.cpp
    void processModeState();
    void stepLoad(bool isEntry);
    void stepWaitForInput(bool isEntry);
    void stepWaitForTimer(Instant now);
    void stepPreAim(Instant now);
    void stepPlayShot(Instant now, bool isEntry);
    bool followShot();  // from its aim to its flight; whether it went on
    void stepTimesUp(bool isEntry);
    void stepEndOfShot(bool isEntry);
    void stepTieResults(bool isEntry);
    void stepWatching(bool isEntry);
    void stepError(bool isEntry);
    void goTo(ModeState state) { currentModeState = state; }
    void goToResultsBehindMessage();
    void enterHole(const HoleStartedEvent& event);
    bool goOnToTieBreaker();  // when one has begun
    bool shouldBeInWatchMode(const HoleStartedEvent& event) const;
    bool isLocalGolferOutOfShots() const;

    // --- MatchHole.cpp
    void chooseHole(int holeIndex);
    void resetAfterHoleLoad();
    void settleGear();
    void place(Golfer& player, const std::string& userId, const HoleStartedEvent& event);
    void placeFor(Golfer& player, const BallSetupData& setup);
    void resetFromShotRejection();
    Vec3 getTeePositionForGolfer(int playerIndex) const;
    Wind getWindForShot() const;
    void showMessageBefore(const ShotTimerStartedEvent& timer, Instant now);
    void hideHoledBalls();
    void handleGolfersBallSimCompleteEvent(const GolfersBallSimCompleteEvent& event);
    GreenInRegulationType getGIR(const Golfer& player) const;
    void sendClubChangedToServer();

    // --- MatchOpponent.cpp
    void followMatch();
    void handleGameUserMatchActionEvent(const GameUserMatchActionEvent& event);
    void processGameUserMatchActionEvents();
    void handleUserShotTakenAction(const StrokePlayUserShotTakenAction& action);
    void handleUserStateUpdatedAction(const UserStateUpdatedAction& action);
    void handleShotEvent(const ShotEvent& event);
    void handleGolferTookShotEvent(const GolferTookShotEvent& event);
    void selectClub(Golfer& player, ClubType type);
    void gotoWaitForGameCompleteState();

    // --- MatchPanels.cpp
    void displayHud(bool isShown);
    void updateStrokes();
    void watchClock();
    void closeChat();
    void leaveResults();
    void goToRematch(const std::string& matchId);
    void goToMenus();

    // --- MatchReport.cpp
    void tellStartOfHole();
    void tellEndOfShot();
    void tellTie();
    void tellRematch();
    void tellLeaving();
    void tellDiagnostics(const std::string& reason);
    void tellThought(const ComputerOpponent::Report& report);
    std::string matchResult() const;  // "win", "lose" or "forfeit"
    void logFailure(Promise<> sent, std::string what);

    const H2HMatchSession& session() const { return *facts.session; }
    PlayerSide& side(Side which) { return sides[std::size_t(which)]; }
    const PlayerSide& side(Side which) const { return sides[std::size_t(which)]; }
    Side sideOf(const Golfer& player) const { return &player == golfer.get() ? Side::user : Side::opponent; }
    int holeIndexOf(Side which) const { return which == Side::user ? facts.currentHoleIndex : opponentHoleIndex(); }
    int opponentHoleIndex() const { return computer ? computer->holeIndex() : facts.currentHoleIndex; }
    int strokesOf(Side which) const;

    H2HServiceApi* h2hService = nullptr;
    MatchFacts facts;
    ModeState currentModeState = ModeState::NONE, lastModeState = ModeState::NONE;
    std::array<PlayerSide, 2> sides;
    std::unique_ptr<ComputerOpponent> computer;  // none against a person
    std::vector<std::shared_ptr<const UserMatchActionEvent>> userMatchActionEvents;  // of this frame
    std::optional<BallSetupData> lastShotTaken;  // from where: a shot that does not count is played again from there
    std::optional<ClubType> lastSelectedClub;    // that the server knows
    std::optional<float> secondsToStart;         // that the next message stays
    Instant holeStartedEventTime{};              // from then on the winds follow each other
    int loadedHoleIndex = -1;
    bool isLoaded = false;     // the mode: frames count
    bool isHoleThere = false;  // and nobody has been placed on it yet
    bool hasBallFlown = false;  // since it was placed for a shot
    bool userDidNotTakeShot = false;
    bool wasShotRejected = false;  // the one that has just ended
    bool isInDebugOpponentWatchMode = false;
    bool hasLeftResults = false, hasQuit = false;

    Ref<PlayerHudElementController> userElement, opponentElement;
    Ref<Button> settingsButton, chatButton;
    Ref<DecrementController> decrementController;
    Ref<HoleCompleteState> holeCompleteState;
    Ref<MatchResultsState> matchResultsState;
    Ref<WaitForShotConfirmationState> waitForShotConfirmationState;
    Ref<H2HWaitForGameCompleteState> waitForGameCompleteState;
    Ref<H2HLoadTieBreakerHoleState> loadTieBreakerHoleState;
    Ref<TimesUpState> timesUpState;

    struct Start {  // to tell what the match has brought
        Instant time{};
        int trophies = 0, pins = 0;
    } start;
    std::string modeTimeline, modeTimelineInt;
    std::string lieStart, lieEnd;
    H2HChatOpener chat;
};

}
