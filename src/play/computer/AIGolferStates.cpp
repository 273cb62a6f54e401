/*
 * Gives a computer golfer's turn its message and its camera. Entering a state runs the common
 * entry first, then starts the camera, then shows the message; the two concrete states differ only
 * in the camera they make.
 */
#include "play/computer/AIGolferStates.h"

#include "camera/flight/BallFlightCameraSequence.h"
#include "camera/sequences/AimingCameraSequence.h"
#include "play/ui/PreAimStateUI.h"

namespace Game {

static const ComponentClass<AIGolferAimState> aimState("AIGolferAimState");
static const ComponentClass<AIGolferBallFlightState> ballFlightState("AIGolferBallFlightState");

void AIGolferState::load() { makeUI<PreAimStateUI>("PreAimStateUI"); }

void AIGolferState::onEnterState() {
    GolfGameState::onEnterState();
    loadCameras();
    if (stateUI) stateUI->enterState(*this);
}

void AIGolferState::loadCameras() {
    // With the ball in the cup no camera is started.
    if (ball->shotResultsData->isBallInCup) return;
    startCamera(cameraSequence ? cameraSequence.get() : makeCamera(), [] {});
}

GolfCameraSequence* AIGolferAimState::makeCamera() {
    auto* camera = cameraMgr->CreateSequence<AimingCameraSequence>("AimingCamera");
    // The sequence may be null, so the fade is set only on one that was made.
    if (camera) camera->transitionType = CamTransitionType::FADEIN;
    return camera;
}

GolfCameraSequence* AIGolferBallFlightState::makeCamera() {
    return cameraMgr->CreateSequence<BallFlightCameraSequence>("BallFlightCamera");
}

}
