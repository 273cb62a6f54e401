#pragma once
#include "features/replay/GameModeEvents.h"
#include "features/replay/ReplayShotData.h"
#include "play/states/AimState.h"
#include "play/states/AimSwingState.h"
#include "play/states/BallFlightState.h"

// The states of a shot that nobody touches: what was recorded leads through them.
namespace Game {

class ReplayAimState final : public AimState {
public:
    // Moves the ring, and the grip that a finger holds. The club that fits comes by itself, as it did then.
    void setTarget(const Vec3& ring, const Vec3& grip);
    void hold() { DraggedAim::hold(); }
    void letGo() { aim.rest(); }
    // For older records, which only know the finger: its place in pixels of this screen, and the way from the grip to
    // there.
    void dragTo(const Vec2& finger, const Vec3& offset);
};

class ReplayAimSwingState final : public AimSwingState {
public:
    ReplayAimState* aiming() const;  // none during the swing

protected:
    void createGameStates(AimSwingSubStateLoadData& data) override;
};

// The ball flies as it was recorded; nothing is computed anew.
class ReplayBallFlightState final : public BallFlightState {
public:
    std::shared_ptr<const ReplayShotData> shot;  // set by the mode before an entry

protected:
    void launchBall() override;
};

// Cameras circle the hole, until the mode goes on.
class ReplayPlaybackState : public GolfGameState {
public:
    void onEnterState() override;

protected:
    void load() override {}
};

// The end of somebody's battle: shows how the player has done, over the hole. Done when that was read, or cannot be
// shown.
class ReplayCompleteState final : public ReplayPlaybackState {
public:
    // Set before an entry.
    void setData(std::string userId, const RoundStatsUpdateEvent& figures);
    void onEnterState() override;

private:
    std::string userId;
    RoundStatsUpdateEvent roundResultStatsUpdate;
};

}
