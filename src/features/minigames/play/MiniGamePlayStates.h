#pragma once
#include "features/minigames/play/MiniGamePlay.h"
#include "play/states/GolfGameState.h"

namespace Game {

// The state between two shots of a small game: the play screen is open, and the camera circles the hole. Done
// when the player has chosen to play on or to leave. One state serves the whole visit, so that it remembers
// whether shots were bought.
class MiniGamePlayState : public GolfGameState {
public:
    bool IsPlay() const { return isPlay; }  // the player plays on
    // -1 stands for none.
    void setRingClearedLastShot(int ring) { lastRingCleared = ring; }

    void onEnterState() override;

protected:
    void load() override {}
    virtual void film();
    virtual IMiniGamePlay& forScreen() = 0;  // this state, as the screen sees it
    void loadPlayScreen();                   // if it fails, the game is left, because there would be no other way out
    void choose(bool playsOn);

    int lastRingCleared = -1;
    bool purchasedItem = false;

private:
    bool isPlay = false;
};

// The functions for the screen that are the same in both games.
template <class Interface>
class MiniGamePlayStateFor : public MiniGamePlayState, public Interface {
public:
    void play() override { choose(true); }
    void exit() override { choose(false); }
    void purchaseHasOccurred() override { purchasedItem = true; }
    bool didAPurchaseOccur() const override { return purchasedItem; }
    int getRingClearedLastShot() const override { return lastRingCleared; }

protected:
    IMiniGamePlay& forScreen() override { return *this; }
};

// A player without any shots left is told so first.
class LuckyShotPlayState final : public MiniGamePlayStateFor<ILuckyShotPlay> {
public:
    void onEnterState() override;

protected:
    void shutDown(Leaving how) override;

private:
    Routine entrySequence();
    ViewPromise openPreText();
    RoutineId entryRoutine = 0;
};

// What this state asks of the mode of mini golf.
class IMiniGolfTurn {
public:
    virtual ~IMiniGolfTurn() = default;
    virtual MiniGameShotType getShotType() const = 0;
    virtual int getMiniGolfHoleIndex() const = 0;          // from 0
    virtual float getPlayStateRotateDistance() const = 0;  // feet between the camera and the hole
};

class MiniGolfPlayState final : public MiniGamePlayStateFor<IMiniGolfPlay> {
public:
    MiniGameShotType getShotType() const override;
    int getCurrentMiniGolfHole() const override;

    void onEnterState() override;

protected:
    void film() override;

private:
    Ref<IMiniGolfTurn> miniGolf;  // the running mode, or none
};

}
