#pragma once
#include "engine/interface/Button.h"
#include "models/UserSummary.h"
#include "play/modes/ShotResults.h"
#include "play/states/GolfGameState.h"
#include "play/ui/BaseGameStateUI.h"
#include "play/ui/MessagePlate.h"
#include "play/ui/PreShotMessage.h"

namespace Game {

class WatchModeUI;

// The local player watches an opponent who is still playing: each of the opponent's shots is filmed, and its result
// shown. The state is done when the opponent's game is complete and all of it has been seen. `golfer` and `ball` are
// the local player's; the cameras follow the opponent.
class WaitForGameCompleteState : public GolfGameState {
public:
    static constexpr float HOLD_TIME = 3;  // seconds that a result stays

    void setWatchData(int holeIndex, std::string opponentUserId, Golfer* opponentGolfer,
                      int opponentGolferCurrentNumStrokes, int localUserCurrentNumStrokes);  // before an entry
    void stopWait();  // done, whatever the opponent is doing
    WatchModeUI* getWatchModeUI() const;

    void onEnterState() override;
    void update() override;

protected:
    void load() override;
    void shutDown(Leaving how) override;
    virtual bool isWaitComplete() const;  // here: true if no ball is on its way

    int currentHoleIndex = 0;
    std::string opponentUserId;
    Ref<Golfer> opponentGolfer;
    int numStrokesTakenByOpponent = 0, numStrokesTakenByUser = 0;

private:
    void film(GolfCameraSequence* sequence);
    void limitFilm();
    void cameraDone();
    void filmWhatComes();
    void filmFlight();
    void filmNextShot();
    void showFlag();
    void showProfile();
    void onShotResultsComplete(Ball& played, HoleResult holeResult, const ShotResultEvents::Data& data, int shotNumber);
    void showPostShotMessage(HoleResult holeResult, const ShotResultEvents::Data& data, int shotNumber);

    Ref<WatchModeUI> watchModeUI;
    std::optional<Promise<>> postShotPromise;  // while a result is shown
    bool isCameraDone = false;                 // the present camera has shown what it was made for
    float filmedStill = 0;                     // seconds for which the present camera films a ball that lies still
};

// Shown while the player watches another golfer: the golfer's name, and the result of each shot. Messages are copied,
// and all of them go when the state is left.
class WatchModeUI final : public BaseGameStateUI {
public:
    static constexpr Seconds HIDE_DURATION{0.2}, SHOW_HIDE_MESSAGE_LENGTH{0.3};

    void setWatchInfo(const SocialUserInfo& socialUserInfo);

    // Replaces the message before. `watchModePromise`, which is also returned, resolves when the message has gone. It
    // never resolves if the state is left before that, or if another message replaces this one.
    Promise<> showPostShotMessage(const Promise<>& watchModePromise, const PostShotMessage& shotMessage);
    void showPreShotMessage(const PreShotMessage& shotMessage);
    void forceRemoveMessage();  // removes both messages at once, but does nothing if only one is shown

    // For modes that let the player leave before the end. Hidden at first.
    Button* getMainButton() const { return mainButton.get(); }
    Label* getMainButtonText() const;

    void created() override;
    static void describe(Fields<WatchModeUI>& f);

protected:
    void onEnterState() override {}
    void onExitState() override { cleanUp(); }

private:
    void cleanUp();

    Ref<Label> watchModeMsg, bottomText, shotResultMessage, shotDistance;
    Ref<Button> mainButton;
    Sequence preShotSequence, postShotSequence;
};

}
