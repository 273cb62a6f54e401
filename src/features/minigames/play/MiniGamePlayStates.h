#pragma once
#include "features/minigames/play/MiniGamePlay.h"
#include "play/states/GolfGameState.h"

namespace Game {

// Between two shots of a small game: the play screen, while the camera circles the hole. Done when the player has
// chosen to play on or to leave. Kept for the whole visit, so that it remembers whether shots were bought.
class MiniGamePlayState : public GolfGameState {
public:
    bool IsPlay() const { return isPlay; }                             // he plays on
    void setRingClearedLastShot(int ring) { lastRingCleared = ring; }  // -1 for none

    void onEnterState() override;

protected:
    void load() override {}
    virtual void film();
    virtual IMiniGamePlay& forScreen() = 0;  // as the screen knows this state
    void loadPlayScreen();                   // a game without one would have no way out, so it is left when that fails
    void choose(bool playsOn);

    int lastRingCleared = -1;
    bool purchasedItem = false;

private:
    bool isPlay = false;
};

// What the screen asks for, once for both games.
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

// Who has no shots left is told so first.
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

// What the play state asks the mode of mini golf.
class IMiniGolfTurn {
public:
    virtual ~IMiniGolfTurn() = default;
    virtual MiniGameShotType getShotType() const = 0;
    virtual int getMiniGolfHoleIndex() const = 0;          // from 0
    virtual float getPlayStateRotateDistance() const = 0;  // feet from the hole that the camera keeps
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
