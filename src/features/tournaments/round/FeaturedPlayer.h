#pragma once
#include <functional>

#include "engine/tween/Tween.h"
#include "features/tournaments/ChallengeServiceApi.h"
#include "play/states/WaitForGameCompleteState.h"

namespace Game {

class Ball;
class Golfer;

// The golfer beside whom a challenge is played, from the recording of an earlier round. On each hole the golfer's ball
// follows the player's, shot for shot, some seconds after it is the player's turn. When the player finishes first, the
// remaining shots follow one after the other.
class FeaturedPlayer final : public Object {
public:
    // Plays the first featured player of the challenge, which must have one. `hasFinished` gets the golfer's ball when
    // it is in the cup, or after the last shot.
    FeaturedPlayer(std::shared_ptr<const Challenge> challenge, Golfer& player,
                   std::function<void(Ball& ball, int strokes)> hasFinished);
    ~FeaturedPlayer() override;

    void resetVipPlayer(int holeIndex);  // a hole begins; the last one's ghosts have gone
    void playVipShot(int shotIndex);     // the player's shot with this number is open
    void playToTheEnd();                 // the player has finished the hole
    void completeHole();                 // no more shots are shown on this hole

    bool isVipComplete() const { return isComplete; }
    Golfer* vipPlayer() const { return ghost.get(); }  // none before the first shot on this hole
    const std::string& userId() const { return id; }
    int strokes() const;  // of the recorded round, on this hole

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
    bool isReady = true;                      // no recorded shot is on its way
    bool isPlayerFinished = false, isComplete = false;
    int hole = 0;  // counts holes, so that answers for an earlier one are ignored
    Tween pause;
};

class TournamentGameModeController;

// The player has finished a hole of a challenge before the featured player, and may watch that golfer finish.
class TournamentWaitForGameCompleteState final : public WaitForGameCompleteState {
public:
    void onEnterState() override;

protected:
    void load() override;
    bool isWaitComplete() const override;

private:
    Ref<TournamentGameModeController> tournamentGameModeController;
};

}
