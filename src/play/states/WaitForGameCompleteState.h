#pragma once
#include "play/modes/ShotResults.h"
#include "play/states/GolfGameState.h"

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

}
