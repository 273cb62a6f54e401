#pragma once
#include "features/h2h/match/MatchReport.h"
#include "features/matches/MatchMode.h"

namespace Game {

class H2HLoadTieBreakerHoleState;
class H2HWaitForGameCompleteState;
class HoleCompleteState;
class MatchResultsState;
class MatchScreenState;
class TimesUpState;

// Leads a player through a match of two: over the hole, from shot to shot, over further holes as long as there is a tie,
// and to the results. The server alone decides who plays, when a player's time begins and ends, and whether a shot
// counts. Each frame looks at what it has told, and goes on from one ModeState to the next.
//
// The mode that derives from this class says who stands on the hole, and what is shown around it.
class MatchPlay : public MatchMode {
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
    ModeState modeState() const { return state; }

    void update() override;
    void reset() override;
    void exitMode() override;

protected:
    void enter(H2HMatchSessionPointer session);  // first of all, with both panels in place
    const H2HMatchSession& session() const { return *h2hSession; }
    virtual void placePlayers(const HoleStartedEvent& hole) = 0;  // the hole is there

    bool isOnHole() const;                                 // with both players
    int shotIndex() const { return currentShotIndex; }     // of the next or present one, as the server counts
    double secondsToStart() const;                         // of its time
    bool wasTooLate() const;                               // the last one: its ball is back where it was hit
    bool wasTimeUp() const;                                // before the last one: the ball lies where it did
    bool wasMissedAway() const;                            // the same, before the game was started anew
    bool hasHoledOut(const MatchSides::Side& side) const;  // before the player came to the hole
    std::shared_ptr<const HoleStartedEvent> presentHole() const;

    void createGameStates() override;
    void handleGameStateDone(GameState& done) override;
    void handleShotComputed() override;
    void playAgain(int shotIndex) override;
    void beginPanelAnew();
    void watchOpponent() override;
    std::optional<Wait> waitsFor() const override;

    H2HMatchSessionPointer h2hSession;  // none before the mode has entered
    MatchSides sides;
    MatchReport report;

private:
    void step(Instant now);
    void goTo(ModeState next);
    bool leaveHole(ModeState whenMatchIsOver = ModeState::MATCH_RESULTS);  // as soon as the server has ended it
    bool isGivenUp() const;
    bool hasSeen(const GameState& shown) const;

    void enterHole(const HoleStartedEvent& hole);
    void bringHole();
    void awaitShot();
    void awaitClock(Instant now);
    void hurry();
    void takeTurn(Instant now);
    void stepShot(Instant now);
    void stepTimesUp(Instant now);
    bool isLastChance() const;
    void endShot();
    void goOnAfterShot();
    std::string howOpponentHasWon() const;  // empty when there is nothing to tell
    void showResults(MatchScreenState& results);
    void leaveResults();

    ShotEvents shot(int index) const { return match().log.ofShot(match().localUserId, currentHoleIndex, index); }
    ShotEvents presentShot() const { return shot(currentShotIndex); }
    bool isOutOfShots() const;
    bool hasFinishedHole() const { return hasHoledOut(sides.user) || isOutOfShots(); }

    ModeState state = ModeState::NONE;
    int currentShotIndex = 0;
    struct {
        int index = -1;
        StrokePlayUserShotTakenAction::BallSetupData from;
    } lastPlayed;                   // on the present hole, since the game was started
    std::optional<int> firstIndex;  // of the shots for which the player was there, in the same way
    double opensAt = 0;             // in the world's real time: then the shot may be played, whatever clocks say
    Instant lastFrameAt{}, wokenAt{};
    std::string opponentName;  // empty until it is known

    Ref<HoleCompleteState> holeCompleteState;
    Ref<MatchResultsState> matchResultsState;
    Ref<H2HWaitForGameCompleteState> waitForGameCompleteState;
    Ref<H2HLoadTieBreakerHoleState> loadTieBreakerHoleState;
    Ref<TimesUpState> timesUpState;
};

}
