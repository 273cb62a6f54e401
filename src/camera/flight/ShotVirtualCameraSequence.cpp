/*
 * Connects a shot camera to the output camera it shares with others, and gives the parts of a shot
 * their life cycle. Setup readies the output, goLive enables the node's own virtual camera, and
 * Shutdown disables it again. A part films from Setup until complete or Shutdown clears films.
 */
#include "camera/flight/ShotVirtualCameraSequence.h"

#include "camera/GolfCameraManager.h"
#include "physics/course/CourseManager.h"
#include "presentation/PlayParts.h"

namespace Game {

void ShotVirtualCameraSequence::created() {
    ShotCameraSequence::created();
    virtualCamera = node().get<VirtualCamera>();
    virtualCamera->setEnabled(false);
}

CameraBrain& ShotVirtualCameraSequence::brain() { return *GolfCameraManager::instance()->CMBrain(); }
engine::Camera* ShotVirtualCameraSequence::Camera() const { return GolfCameraManager::instance()->CMMainCamera(); }

void ShotVirtualCameraSequence::Setup() {
    ShotCameraSequence::Setup();
    Node& output = brain().node();
    // Only an output that is switched off is moved to the node; one in use keeps its view, so that
    // an ease can begin there.
    if (output.isActive()) return;
    output.setPosition(node().position());
    output.setRotation(node().rotation());
    Camera()->field = GolfCameraManager::instance()->previousCamera.field;
    output.setActive(true);
}

void ShotVirtualCameraSequence::Shutdown() { virtualCamera->setEnabled(false); }

bool ShotVirtualCameraSequence::canUseFairwayLocator() const {
    constexpr int leastPar = 4;
    const Hole* hole = CourseManager::instance() ? CourseManager::instance()->CurrentHole.get() : nullptr;
    return hole && !hole->FairwayCamLocators.empty() && golfer && golfer->teeShot() &&
           GolfGameSettings::instance()->currentHolePar >= leastPar && !PlayParts::isPlayingBattle();
}

int ShotVirtualCameraSequence::bounces() const {
    constexpr float leaving = 0.3f;                               // seconds
    if (!ball->shotRecorder || ball->replayStart == 0) return 0;  // the ball has not left yet
    return int(std::ranges::count_if(ball->shotRecorder->replay->collisions, [this](const auto& collision) {
        // The lower bound drops the touch of grass at the stroke, the upper one whatever the
        // replay has yet to reach: at 4 seconds, collisions at 0.2, 3 and 5 give 1.
        return collision->time > leaving && collision->time < ball->replayElapsed;
    }));
}

void ShotVirtualCameraSequence::goLive(Start start, float seconds) {
    brain().blendStyle = start == Start::cut ? CameraBrain::Style::cut : CameraBrain::Style::ease;
    brain().blendTime = seconds;
    virtualCamera->setEnabled(true);
}

void ShotVirtualCameraSequence::filmFromHere() {
    ShotCameraSequence::filmFromHere();
    // The target goes first, so that it cannot turn the camera away from the view that is forced
    // below.
    virtualCamera->lookAt = nullptr;
    goLive(Start::cut);
    virtualCamera->force(node().position(), node().rotation());
}

void ShotPartCameraSequence::Setup() {
    ShotVirtualCameraSequence::Setup();
    // A part may be needed again later in the same shot, so the manager must not destroy it when
    // it cuts away.
    allowDestroy = false;
    films = true;
}

void ShotPartCameraSequence::Shutdown() {
    ShotVirtualCameraSequence::Shutdown();
    films = false;
}

void ShotPartCameraSequence::fixedUpdate() {
    if (films && ball && isOver()) complete();
}

void ShotPartCameraSequence::complete() {
    // Swapping the flag and testing its old value makes further calls harmless until the next
    // Setup.
    if (std::exchange(films, false)) RaiseDoneEvent();
}

}
