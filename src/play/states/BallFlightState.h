#pragma once
#include "camera/flight/MiniGolfFlightCameraSequence.h"
#include "physics/ball/BallLoomPhysics.h"
#include "play/input/SwingEvents.h"
#include "play/states/GolfGameState.h"

namespace Game {

class BallFlightStateUI;

// The shot itself: launches the ball as it was set up, films it and shows what came of it. Done when camera and
// interface both are, or the player taps once the result is known; at the latest after 35 seconds, so that no ball that is lost can hold up the game.
class BallFlightState : public GolfGameState {
public:
    static constexpr double MAX_BALLFLIGHT_TIME_SECONDS = 35;

    SwingShotType shotQuality() const;  // of the last swing

    // --- mini golf: what the mode knows about ball and lane. The first one before the shot.
    using Place = MiniGolfFlightCameraSequence::Place;
    void setLoomPhysics(BallLoomPhysics& physics) { ballLoomPhysics = physics; }
    void updateTargetCheckpoint(const Place& checkpoint);
    void updateCurrentStationaryCam(const std::optional<Place>& camera);
    void setupTransparencyChecker();

    void onEnterState() override;
    void update() override;
    void applicationFocused(bool hasFocus) override;  // time in the background does not count

protected:
    void load() override;
    void shutDown(Leaving how) override;
    virtual void launchBall();  // replays have launched theirs
    Ref<BallFlightStateUI> ui;

private:
    GolfCameraSequence* makeCamera();
    MiniGolfFlightCameraSequence* miniGolfCamera() const;  // none while another one films
    void handleBallPaused(const Ball& paused, bool isPaused);
    void timeOut(double seconds);
    void endNow();

    Promise<> cameraDone, uiCanExit;                  // of the present entry
    std::optional<double> ballFlightStartTime;        // seconds of real time; none when nothing flies
    bool isFlightPaused = false, hasStopped = false;  // hasStopped: and the result is known
    SubscriptionToken cameraCuts;
    Ref<BallLoomPhysics> ballLoomPhysics;
    Place latestCheckpoint;
};

}
