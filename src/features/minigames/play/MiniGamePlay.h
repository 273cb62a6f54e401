#pragma once
#include "engine/object/Object.h"
#include "models/GameDataRecords.h"

namespace Game {

// What the screen between two shots of a small game asks of the game state that has opened it.
class IMiniGamePlay {
public:
    virtual ~IMiniGamePlay() = default;
    virtual void exit() = 0;                 // leaves the game
    virtual void play() = 0;                 // on to the next shot
    virtual void purchaseHasOccurred() = 0;  // paid shots are in play in this visit
    virtual bool didAPurchaseOccur() const = 0;
    virtual int getRingClearedLastShot() const = 0;  // -1 for none
};

class ILuckyShotPlay : public IMiniGamePlay {};

class IMiniGolfPlay : public IMiniGamePlay {
public:
    virtual MiniGameShotType getShotType() const = 0;  // that the next shot will be, whatever is left
    virtual int getCurrentMiniGolfHole() const = 0;    // from 0
};

struct MiniGamePlayData {  // that the screen is opened with
    Ref<IMiniGamePlay> playState;
};

}
