#pragma once
#include "camera/flight/MiniGolfFlightCameraSequence.h"
#include "physics/ball/BallLoomPhysics.h"
#include "play/input/SwingEvents.h"
#include "play/states/GolfGameState.h"

namespace Game {

class BallFlightStateUI;

// The shot itself: launches the ball as it was set up, films it and shows the result. The state is done when both
// camera and interface are done, or when the player taps once the result is known. It ends after 35 seconds at the
// latest, so that a camera or a lost ball cannot hold up the game. Whatever ends it, the ball then lies where it has come
// to rest.
class BallFlightState : public GolfGameState {
public:
    static constexpr double MAX_BALLFLIGHT_TIME_SECONDS = 35;

    SwingShotType shotQuality() const;  // of the last swing

    // --- mini golf: what the mode knows about ball and lane. Call the first one before the shot.
    using Place = MiniGolfFlightCameraSequence::Place;
    void setLoomPhysics(BallLoomPhysics& physics) { ballLoomPhysics = physics; }
    void updateTargetCheckpoint(const Place& checkpoint);
    void updateCurrentStationaryCam(const std::optional<Place>& camera);
    void setupTransparencyChecker();

    void onEnterState() override;
    void update() override;

protected:
    void load() override;
    void shutDown(Leaving how) override;
    virtual void launchBall();  // replays have launched their ball already
    Ref<BallFlightStateUI> ui;

private:
    GolfCameraSequence* makeCamera();
    MiniGolfFlightCameraSequence* miniGolfCamera() const;  // none while another one films
    void handleBallPaused(const Ball& paused, bool isPaused);
    void timeOut();
    void endNow();

    Promise<> cameraDone, uiCanExit;                  // of the present entry
    std::optional<double> filmedFor;                  // seconds; none if no ball flies
    bool isFlightPaused = false, hasStopped = false;  // hasStopped: the ball lies still, and its result is known
    SubscriptionToken cameraCuts;
    Ref<BallLoomPhysics> ballLoomPhysics;
    Place latestCheckpoint;
};

}
