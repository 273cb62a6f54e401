#pragma once
#include "features/matches/MatchMode.h"
#include "features/tournaments/TournamentServiceApi.h"
#include "features/tournaments/round/RoundReport.h"

namespace Game {

class FeaturedPlayer;
class GameModeLoadingState;
class RoundPanels;
class TournamentHoleCompleteState;
class TournamentWaitForGameCompleteState;

// A round of a tournament: one hole after the other. Each player plays alone, at their own time. Others who are on the
// same hole are seen as ghosts. A round of a challenge is played beside a featured player instead.
//
// The server leads the round: it begins each hole, opens each shot, counts it, completes the hole and ends the match. A
// shot is reported as soon as its flight has been computed, and counts from then on. What the server tells is looked at
// once a frame (RoundFlow.cpp); as long as the mode has nothing to wait for, it is the player's turn.
class TournamentGameModeController final : public MatchMode {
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
    std::string getDebuggingInfo() const override;
    std::string getFriendlyName() const override;

    int getStrokes() const { return shotNumber; }  // on the present hole
    bool isTournamentOver() const { return hasEnded; }
    bool hasVipCompleteHole() const;

    // --- a practice pin lets the player try a hole before it counts. The server takes the pin when the practice ends,
    // and then begins the hole anew.
    bool mayChangeClubs() const override;
    bool canStartPractice() const override;
    bool isPractice() const override { return practice != Practice::None; }
    Promise<> switchPractice(bool isOn) override;
    bool isGearFreeBeforeEachShot() const override { return isPractice(); }
    const Inventory* clubs() const override { return lentClubs ? &*lentClubs : MatchMode::clubs(); }
    void onPracticeButton();

    // --- the ways out
    void onBack() override;  // the pause menu
    void exitMode() override { goBackToTournamentInfo(); }
    void goBackToTournamentInfo();

    void gotoPreAimState() override;
    void gotoBallFlightState() override;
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
    void strike() override;
    void handleShotComputed() override;
    void playAgain(int shotIndex) override;
    std::shared_ptr<const ReplayGameModeData> getReplayGameModeData() const override;
    void handleOthersAction(const std::shared_ptr<const UserMatchAction>& action) override;
    void determinePreAimStateMessage(int strokes) override;
    void onHoleLoadedComplete(bool success) override;
    void watchOpponent() override;
    std::optional<Wait> waitsFor() const override;
    void endWait() override;
    MatchHoleInfo holeAt(int holeIndex) const override;
    std::optional<MatchWindInfo> nextWind() const override;
    void leave() override;

private:
    using DivisionConfig = TournamentConfigItem::DivisionConfig;
    using StageConfig = TournamentConfigItem::DivisionStageConfig;

    // --- RoundFlow.cpp: from one state to the next, with what the server says
    void takeMatchEvents();
    bool takeMatchEvent(const MatchEvent& event);  // false: not now
    void goOnWithServer();
    void startHole(const HoleStartedEvent& event);
    void openShot(const ShotInputStartedEvent& shot);
    void endShot();
    void judgeShot();
    void completeHole(const HoleCompleteEvent& event);
    void endPractice(const HoleCompleteEvent& event);
    void restartHole(const HoleCompleteEvent& event);
    template <class E>
    std::shared_ptr<const E> presentShot(std::shared_ptr<const E> latest, int shotIndex) const;
    bool isTimeUp() const;
    void endWithNotice();
    void endRound();

    // --- RoundMenus.cpp: practice, and what stands around the hole
    bool canUsePracticeMode() const;
    void showPractice(bool isOn);
    void updatePanels();
    void writePanels();
    std::optional<Duration> timeLeft() const;

    // --- the hole
    void gotoHoleCompleteState();
    void gotoWaitForGameCompleteState();  // to watch the featured player
    bool isWatched() const;               // by others
    void placeBall();
    void settleGear();
    void showFilm();
    void sayReady();
    void updateShots(int shots);
    std::optional<GIRData> scoreShot() const;

    bool isChallengeTournament() const { return tournamentInfo && tournamentInfo->connectedChallenge; }
    bool isVipTournament() const { return featuredPlayer != nullptr; }
    const DivisionConfig& division() const { return *round->division; }
    const StageConfig& stage() const { return division().stages.at(std::size_t(round->stageIndex)); }

    TournamentInfoPointer tournamentInfo;
    TournamentMatchSessionPointer round;
    std::size_t nextEvent = 0;                   // of the match, that waits for its moment
    std::optional<std::array<int, 3>> readyFor;  // hole, attempt and shot
    RoundReport report;

    Awaited awaited = Awaited::Hole;
    bool isUnheard = false;    // the first hole was there before anything was known of the round
    bool isFirstHole = true;   // of this visit
    bool isLastHoled = false;  // the round's last hole: its time cannot run out any more
    bool hasEnded = false;     // and is on the way out
    enum class Practice {
        None,
        Playing,
        Leaving,  // the hole begins anew soon
    } practice = Practice::None;
    bool saysReady = false;              // with the next message
    std::optional<Inventory> lentClubs;  // with the player's own balls and pins
    // Of a challenge, if it has one.
    std::unique_ptr<FeaturedPlayer> featuredPlayer;
    GIRData holeGIR;                 // what the hole has brought so far
    std::optional<GIRData> shotGIR;  // of the last shot, if it decided that
    // How long a ball flies on before the server knows of the shot.
    static constexpr float usualGracePeriod = 2;  // seconds
    float shotAckGracePeriodSeconds = usualGracePeriod;

    Ref<TournamentHoleCompleteState> holeCompleteState;
    Ref<TournamentWaitForGameCompleteState> waitForGameCompleteState;
    Ref<GameModeLoadingState> holeLoadingState;
    Ref<RoundPanels> panels;
    Ref<Node> flagIcon, pauseButton;  // also while the ball flies
};

}
