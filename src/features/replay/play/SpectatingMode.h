#pragma once
#include "engine/interface/Label.h"
#include "features/replay/play/ActionPlayback.h"
#include "features/replay/play/RecordedShotMode.h"
#include "features/replay/play/WatchedRound.h"

namespace Game {

class DecrementController;
class GameModeLoadingState;
class ProfilePicController;

// The base of the modes in which a round is watched while somebody plays it, some seconds behind the player. This class
// asks for the stream and puts the round together, shows one shot after the other, and holds the way out. The mode says
// whose round it is, and shows what happens between the shots:
//
//     subscribe          asks for the player's stream
//     presentPlace       the action with which the present hole or stage began; none as long as that is not known.
//                        Until then the mode loads, for 20 seconds at most
//     choosePlace        sets GolfGameSettings to the hole of that action
//     actions            shows what happened between the shots, each action at its time, in order, and only while no
//                        hole is loading
//     watches            whether a shot belongs to what is seen now
//
// A watcher who has fallen behind, such as after a lost connection, goes on with the newest shot.
class SpectatingMode : public RecordedShotMode {
public:
    void onReplayUIExit() { askToStop().orTold(); }  // the button: asks, then home
    Promise<> onBackButton() override;               // does nothing: a round is left by its button
    void exitMode() override;

    void update() override;
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    void reset() override;
    static void describe(Fields<SpectatingMode>& f);

protected:
    virtual Promise<std::string> subscribe() = 0;
    virtual std::optional<std::size_t> presentPlace() const = 0;
    virtual void choosePlace(const ReplayGameAction& begin) = 0;
    // Whether the action ends a hole or stage whose last ball may still be seen. It waits for that ball, for some
    // seconds.
    virtual bool waitsForBall(const ReplayGameAction&) const { return false; }
    virtual bool watches(const ReplayShotData& shot) const = 0;
    virtual void shotBegins(const ReplayShotData&) {}
    virtual Ref<GameModeLoadingState> makeLoadingState();  // over everything while a hole comes

    const std::shared_ptr<ReplayGameData>& round() const { return watched.data(); }
    const std::string& matchId() const { return watched.matchId(); }
    const std::vector<WatchedRound::Shot>& shots() const { return watched.shots(); }
    template <class Action>
    std::optional<std::size_t> lastPlaceOf() const {  // in the round's actions
        const auto& all = round()->gameActions;
        for (std::size_t i = all.size(); i-- > 0;)
            if (dynamic_cast<const Action*>(all[i].get())) return i;
        return std::nullopt;
    }
    template <class Data>
    std::shared_ptr<Data> toldOfShot() const {  // to the player, about the one that is shown; or none
        std::shared_ptr<Data> last;
        for (auto& action : presentShot()->userActions)
            if (const auto* told = dynamic_cast<const Data*>(action.get())) last = std::make_shared<Data>(*told);
        return last;
    }
    ReplayShotData ownPresent();  // takes over what the player has now; returns the shot that says so
    void bringHole();             // the next one, as GolfGameSettings names it
    void stopShots();             // until the next hole: a card is shown, or the like
    bool isShowingShot() const { return isShotOn; }
    bool isHoleInPlay() const { return holeState == HoleState::InPlay; }
    bool isIn(const GameState& state) const { return gameStateMgr->getCurrentState() == &state; }
    bool isBetweenShots() const { return isIn(*betweenShots); }
    bool isBeforeStroke() const;  // the player aims or putts
    float secondsLate(const ReplayGameAction& action) const { return clock.read(world().time.real) - action.time; }
    void thankAndLeave(Seconds after);
    // Nothing more comes: the watcher is told so, and is led home.
    void giveUp();
    double silence() const { return world().time.real - lastPacketAt; }  // seconds
    bool isGoing() const { return isLeaving; }

    void createGameStates() override;
    void handleOnBallStopped(Golfer& player) override;
    void beforeMessage(const PreShotMessage& message) override;
    void performOwn(const ReplayUserAction& action) override;
    void handleNewBall(const SelectedGamePlayBallEvent& event) override;
    void handleNewPins(const SelectedGamePlayPinEvent& event) override;
    void leave() override;

    static constexpr float tooLateToRead = 2;  // seconds after which a message is left out
    static constexpr float longPast = 10;      // seconds: it happened before the watcher came
    ActionTable<ReplayGameAction> actions;
    Ref<Label> userName;

private:
    Routine awaitRound(ViewPromise loadPromise, ViewData data, ViewData restoreState);
    Promise<bool> askToStop();  // whether the watcher does
    void handleReset();
    bool isPresentKnown() const;
    void tellNothing();
    void playRound();
    void playShots();
    void begin(const WatchedRound::Shot& shot);
    void showPlayer();

    WatchedRound watched;
    FollowingClock clock;
    std::size_t nextAction = 0, heardActions = 0;
    bool isBehind = false;  // another round has begun, and its beginning is long past
    std::string streamId;
    double lastPacketAt = 0;
    std::size_t nextShot = 0;  // in the order of the stream
    enum class HoleState { Coming, InPlay, Over };
    HoleState holeState = HoleState::Coming;
    bool isShotOn = false;
    bool isLeaving = false, isAsked = false;  // the watcher is led home, or asked whether to stop
    Ref<Node> flagIcon;
    Ref<ReplayPlaybackState> betweenShots;
    Ref<GameModeLoadingState> holeLoading;
    Ref<DecrementController> decrementController;
    Ref<ProfilePicController> userProfile;
};

}
