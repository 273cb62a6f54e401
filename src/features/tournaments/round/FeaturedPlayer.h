#pragma once
#include <functional>

#include "engine/tween/Tween.h"
#include "features/tournaments/ChallengeServiceApi.h"

namespace Game {

class Ball;
class Golfer;

// Beside whom a challenge is played: a golfer whose round was recorded. On each hole his ball follows the player's,
// shot for shot, some seconds after it is the player's turn. When the player has finished first, the rest comes without
// him.
class FeaturedPlayer final : public Object {
public:
    // The first one of the challenge, which has one. `hasFinished` is told his ball when it is in the cup, or when that
    // was his last shot.
    FeaturedPlayer(std::shared_ptr<const Challenge> challenge, Golfer& player,
                   std::function<void(Ball& ball, int strokes)> hasFinished);

    void resetVipPlayer(int holeIndex);  // a hole begins, whose ghosts have gone
    void playVipShot(int shotIndex);     // the player's shot with this number is open
    void playToTheEnd();                 // the player has finished the hole
    void completeHole();                 // nothing more of it is shown

    bool isVipComplete() const { return isComplete; }
    Golfer* vipPlayer() const { return ghost.get(); }  // none before his first shot on this hole
    const std::string& userId() const { return id; }
    int strokes() const;  // that he took on this hole

private:
    void incrementAndPlayVipShot();
    void show(const std::shared_ptr<StrokePlayUserShotTakenAction>& shot);
    void handleOnBallStopped(Ball& ball);

    const std::shared_ptr<const Challenge> challenge;
    const std::string id;
    const Ref<Golfer> player;
    const std::function<void(Ball&, int)> hasFinished;
    float vipShotStartDelay = 4;  // seconds

    Ref<Golfer> ghost;
    int holeIndex = 0;
    int shotIndex = -1, targetShotIndex = 0;  // the one that was asked for last, and the one to catch up with
    bool isReady = true;                      // no shot of his is on its way
    bool isPlayerFinished = false, isComplete = false;
    int hole = 0;  // counts them: what was asked for an earlier one comes too late
    Tween pause;
};

}
