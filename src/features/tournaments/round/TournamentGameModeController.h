#pragma once
#include <deque>

#include "engine/interface/Button.h"
#include "engine/interface/Group.h"
#include "engine/interface/Label.h"
#include "features/h2h/H2HEvents.h"
#include "features/tournaments/TournamentServiceApi.h"
#include "play/modes/HoleGameMode.h"

namespace Game {

class DecrementController;
class FeaturedPlayer;
class GameModeLoadingState;
class IntroFlybyState;
class TournamentHoleCompleteState;
class TournamentWaitForGameCompleteState;
class WaitForShotConfirmationState;

// A round of a tournament: one hole after the other, each player alone, at his own time. Others who are on the same hole
// are seen as ghosts. A round of a challenge is played beside a featured player instead.
//
// The server leads the round: it begins each hole, opens each shot, counts it, completes the hole and ends the match. A
// shot is reported as soon as its flight has been computed, and counts from then on. What the server tells is looked at
// once a frame; as long as the mode has nothing to wait for, it is the player's turn.
//
//     RoundFlow.cpp      from one state to the next, with what the server says
//     RoundHole.cpp      the hole, who stands where, and what comes before a shot
//     RoundShot.cpp      what is told of a shot, and what it earns
//     RoundPractice.cpp  a hole may be tried first
//     RoundPanels.cpp    what stands around the hole, and the others' balls
//     RoundEnd.cpp       the ways out
//     RoundReport.cpp    what analytics and the support are told
class TournamentGameModeController final : public HoleGameMode,
                                            public IArrowSpeedModifier,
                                            public IWatchOpponentGolfer {
public:
    // What the server has to say before the round goes on.
    enum class Awaited {
        Nothing,
        Hole,        // begins the next one
        LoadedHole,  // the hole is on its way; then its first shot has to be open
        Shot,        // opens the next one
        Timer,       // knows that the player is ready
        Verdict,     // has counted the shot
        HoleEnd,     // completes the hole
    };

    TournamentGameModeController();
    ~TournamentGameModeController() override;
    GameModeKind kind() const override { return GameModeKind::Tournament; }
    float getArrowSpeedModifier() const override;
    std::string getDebuggingInfo() const override;
    std::string getFriendlyName() const override;

    int getStrokes() const { return shotNumber; }  // on the present hole
    int getCurrentHoleIndex() const { return currentHoleIndex; }
    Awaited awaits() const { return awaited; }
    bool isTournamentOver() const { return hasEnded; }

    // --- a challenge
    bool isChallengeTournament() const { return tournamentInfo && tournamentInfo->connectedChallenge; }
    bool isVipTournament() const { return featuredPlayer != nullptr; }
    bool hasVipCompleteHole() const;
    bool toggleWatchMode() override;  // for developers

    // --- practice
    bool canStartPractice() const override;
    bool isPractice() const override { return isPractising; }
    Promise<> switchPractice(bool isOn) override;
    bool isGearFreeBeforeEachShot() const override { return isPractising; }
    const Inventory* clubs() const override { return lentClubs ? &*lentClubs : HoleGameMode::clubs(); }
    void onPracticeButton();

    // --- the ways out
    void onBack();  // the pause menu
    Promise<> onBackButton() override;
    void exitMode() override { goBackToTournamentInfo(); }
    void goBackToTournamentInfo();

    void gotoPreAimState() override;
    void gotoBallFlightState() override;
    void gotoHoleCompleteState();
    void gotoWaitForGameCompleteState();  // to watch the featured player
    void reset() override;

    void update() override;
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<TournamentGameModeController>& f);

protected:
    void makeGolfers() override;
    void createGameStates() override;
    void handleGameStateDone(GameState& state) override;
    void handleGameStateChanged(GameState* from, GameState& to) override;
    void handleOnBallStopped(Golfer& player) override;
    void handleNewBall(const SelectedGamePlayBallEvent& event) override;
    void handleNewPins(const SelectedGamePlayPinEvent& event) override;
    void determinePreAimStateMessage(int strokes) override;
    void onHoleLoadedComplete(bool success) override;
    void leave() override;

private:
    using DivisionConfig = TournamentConfigItem::DivisionConfig;
    using StageConfig = TournamentConfigItem::DivisionStageConfig;

    // --- RoundFlow.cpp
    void followMatch();
    void takeMatchEvents();
    bool takeMatchEvent(const MatchEvent& event);  // false: not now
    void goOnWithServer();
    void openShot(const ShotInputStartedEvent& shot);
    void endShot();
    void judgeShot();
    void completeHole(const HoleCompleteEvent& event);
    void playRoundSounds();
    bool isPresent(const HoleEvent& event) const;
    template <class E>
    std::shared_ptr<const E> presentShot(std::shared_ptr<const E> latest, int shotIndex) const;
    const PlayerEvents& ownEvents() const;
    bool isMatchOver() const;

    // --- RoundHole.cpp
    void lendBag();
    void chooseHole(int holeIndex);
    void startHole(const HoleStartedEvent& event);
    void placeBall();
    void settleGear();
    void showFilm();
    void sayReady();
    void updateShots(int shots);
    Wind getWindForShot() const;
    std::optional<TournamentUserData::ActiveMatchData> activeMatch() const;

    // --- RoundShot.cpp
    void reportShot();
    std::optional<GIRData> scoreShot() const;

    // --- RoundPractice.cpp
    bool canUsePracticeMode() const;
    int practicePins() const;
    void showPractice(bool isOn);
    void endPractice(const HoleCompleteEvent& event);
    void restartHole(const HoleCompleteEvent& event);

    // --- RoundPanels.cpp
    void updatePanels();
    void writePanels();
    void updateClock();
    void showOthersShot(const GameUserMatchActionEvent& event);

    // --- RoundEnd.cpp
    bool isTimeUp() const;
    void endWithNotice();
    void endRound();

    // --- RoundReport.cpp
    void tellStartOfHole();
    void tellEndOfShot();
    void tellEnd(bool isTimedOut);
    void logFailure(Promise<> sent, std::string what);

    const TournamentMatchSession& match() const { return *matchSession; }
    const DivisionConfig& division() const { return *matchSession->division; }
    const StageConfig& stage() const { return division().stages.at(std::size_t(matchSession->stageIndex)); }

    TournamentServiceApi* tournamentService = nullptr;
    TournamentInfoPointer tournamentInfo;
    TournamentMatchSessionPointer matchSession;         // as the server has told it so far
    std::deque<MatchEventPointer> matchEvents;          // that wait for their moment
    std::vector<MatchEventPointer> receivedMatchEvents;  // all of them, for the support

    Awaited awaited = Awaited::Hole;
    int currentHoleIndex = 0, holeAttempt = -1;  // of the hole that is shown; -1 until the first one has begun
    int loadedHoleIndex = -1;
    bool isLoaded = false;          // the mode: the player sees it
    bool isHoleThere = false;       // the one of `loadedHoleIndex`
    bool isFirstHole = true;        // of this visit
    bool isLastHoled = false;       // the round's last hole: its time cannot run out any more
    bool hasEnded = false;          // and is on the way out
    bool isInDebugOpponentWatchMode = false;
    bool isPractising = false, isLeavingPractice = false;
    bool saysReady = false;         // with the next message
    std::optional<Inventory> lentClubs;  // with his own balls and pins
    std::unique_ptr<FeaturedPlayer> featuredPlayer;  // of a challenge, if it has one
    GIRData holeGIR;                // what the hole has brought so far
    std::optional<GIRData> shotGIR;  // of the last shot, if it decided that
    int tieBreakerScore = 0;
    float shotAckGracePeriodSeconds = 2;  // that a ball flies on before the server knows of the shot
    std::string lieStart = "tee";

    Ref<TournamentHoleCompleteState> holeCompleteState;
    Ref<TournamentWaitForGameCompleteState> waitForGameCompleteState;
    Ref<WaitForShotConfirmationState> waitForShotConfirmationState;
    Ref<IntroFlybyState> flybyState;
    Ref<GameModeLoadingState> holeLoadingState;

    Ref<CanvasGroup> panels;  // what is seen before a shot
    bool arePanelsShown = false;
    std::int64_t shownSecond = -1;  // of the time that is left
    Ref<Label> holeNumField, timeRemaining, practicePinsCountLabel;
    Ref<Node> practiceButtonContainer;
    Ref<DecrementController> decrementController;
    Ref<Node> flagIcon;  // also while the ball flies
};

}
