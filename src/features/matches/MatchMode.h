#pragma once
#include <array>

#include "core/events/EventBus.h"
#include "features/matches/MatchServiceApi.h"
#include "play/modes/HoleGameMode.h"

namespace Game {

class DecrementController;
class KeepShotButton;
class WaitForShotConfirmationState;

// The base of every mode that plays a match which the server leads: alone, against one or against many, on one hole or
// on several. It loads the hole that the match names, tells the server, recorders and analytics of the player's shots,
// and holds the way out. The mode itself decides who plays when; it asks the log of the match how things stand.
//
//     void MyMode::beginLoad(...) {
//         enter(getService<MyServiceApi>().getCurrentMatchSession());
//         chooseHole(0);
//         MatchMode::beginLoad(...);
//     }
class MatchMode : public HoleGameMode, public IArrowSpeedModifier, public IWatchOpponentGolfer {
public:
    int getCurrentHoleIndex() const { return currentHoleIndex; }
    bool isMatchComplete() const { return matchSession && matchSession->log.matchCompleteEvent(); }
    bool isAnotherHoleStarted() const;  // after the present one
    float getArrowSpeedModifier() const override { return float(needleSpeed) / 100; }
    bool toggleWatchMode() override;  // for developers

    void gotoPreAimState() override;
    void gotoBallFlightState() override;
    void applicationFocused(bool hasFocus) override;
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<MatchMode>& f);

protected:
    // --- the match
    void enter(MatchSessionPointer session);  // first of all; throws without one
    const MatchSession& match() const { return *matchSession; }
    bool isPresent(const HoleEvent& event) const {
        return event.holeIndex == currentHoleIndex && event.holeAttempt == holeAttempt;
    }
    // Hears what somebody else has done in the match, as soon as it is known. Here, shots on the same hole are shown as
    // ghosts, in modes that let them.
    virtual void handleOthersAction(const std::shared_ptr<const UserMatchAction>& action);
    virtual void watchOpponent() {}              // when a developer wants to
    Promise<> tell(const std::string& message);  // resolves when the player has read it

    // --- while the server is silent
    // What play waits for, and how long that may take. If nothing has come by then, game and server disagree about the
    // match, and would wait for each other for good.
    struct Wait {
        std::array<int, 3> what;  // with another one, the time begins anew
        float atMost;             // seconds of a standing connection
    };
    static constexpr float answerTakes = 15;  // on a slow line; the server bears a game that hangs for twice as long
    virtual std::optional<Wait> waitsFor() const = 0;  // none while the player or the mode itself is to go on
    // Leads back to where the server has the match: here by a new start of the game. If two of them have not helped, the
    // player is told, and led out.
    virtual void endWait();

    // --- its holes
    virtual MatchHoleInfo holeAt(int holeIndex) const;
    void chooseHole(int holeIndex);  // the next one that is loaded
    virtual Vec3 teeOf(const Golfer& player) const { return (void)player, startingTee(); }
    // Puts the player's ball to where the next shot is played from: none for the tee.
    void place(Golfer& player, const StrokePlayUserShotTakenAction::BallSetupData* next);
    virtual std::optional<MatchWindInfo> nextWind() const;  // as the match tells it
    Wind getWindForShot() const;
    void prepareShot();  // ball, wind, aim and flag, for the local golfer
    void onHoleLoadedComplete(bool success) override;

    // --- the player's shots. A promise is settled when the server knows; failures are noted in the debugging text.
    Promise<> send(std::shared_ptr<UserMatchAction> action, const std::string& what);
    void logFailure(const Promise<>& sent, const std::string& what);
    void sendReady();  // the player's clock may begin
    // Called when the flight of the player's ball has been computed, before it is seen. From here on the shot counts.
    virtual void handleShotComputed() = 0;
    Promise<> sendShot(int shotIndex, const GIRData& result);
    // For a shot of another kind; the flight is added to it.
    Promise<> sendShot(int shotIndex, std::shared_ptr<UserShotTakenAction> shot);
    // The server did not expect the player's last shot, so it does not count. Its ball lies again where it was hit, and
    // the next message says why: the mode goes on to that shot.
    virtual void playAgain(int shotIndex) = 0;
    bool reachesGreen() const;  // or the cup, with the last shot

    // --- recorders
    virtual int recordedHoleIndex() const { return currentHoleIndex; }
    template <class E>
    void record(int shotIndex) const {
        eventBus().Publish(E(match().localUserId, shotIndex, recordedHoleIndex(), holeAttempt));
    }
    void shotIsOver(int shotIndex);  // its record is kept if the player wants that, or dropped

    // --- the support
    // All events of the match and what the mode made of them, in the order of their times.
    std::string eventLog(const std::function<std::string(const MatchEvent&)>& lineOf,
                         const std::function<std::string(const EventItem&)>& lineOfItem) const;

    void handleNewBall(const SelectedGamePlayBallEvent& event) override;
    void handleNewPins(const SelectedGamePlayPinEvent& event) override;
    void createGameStates() override;
    void handleGameStateChanged(GameState* from, GameState& to) override;
    void leave() override;

    bool isLoaded = false;                      // the player sees the mode
    int currentHoleIndex = 0, holeAttempt = 0;  // of the hole that is shown
    int loadedHoleIndex = -1;                   // of the one that was chosen last
    bool isHoleThere = false;                   // that one
    int needleSpeed = 0;                        // per cent, added to the ball's
    bool isInDebugOpponentWatchMode = false;
    Ref<WaitForShotConfirmationState> waitForShotConfirmationState;
    Ref<DecrementController> decrementController;  // or none, as the next one
    Ref<KeepShotButton> keepShot;

private:
    Routine awaitFirstEvent();
    Routine tellSilence();
    Routine limitWaits();
    Routine returnBalls();
    void returnBall(const BallReturnedEvent& event);

    MatchSessionPointer matchSession;
    bool isConnected = false;
    int unanswered = 0;           // of the player's actions
    bool isBallReturned = false;  // the next message says why the shot is played again
};

}
