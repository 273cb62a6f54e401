/*
 * Films a shot as a relay of cameras that share one output camera. The parent shows its first
 * part; a part checks isOver in its fixed steps and raises its done event, upon which the parent
 * cuts to the next. When none is left, the parent cuts back to itself, then celebrates or lingers
 * before it reports that it is done. Its phase tells the two stages apart, so late events and the
 * second Play do not start the filming anew.
 */
#include "camera/flight/ShotPartsCameraSequence.h"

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
    // An active output already shows a view, from which the next camera may cut or ease. An
    // inactive one is placed at the last camera's view before it is switched on, so that no stale
    // picture appears.
    if (output.isActive()) return;
    output.setPosition(node().position());
    output.setRotation(node().rotation());
    Camera()->field = GolfCameraManager::instance()->previousCamera.field;
    output.setActive(true);
}

bool ShotVirtualCameraSequence::canUseFairwayLocator() const {
    constexpr int leastPar = 4;
    const Hole* hole = CourseManager::instance() ? CourseManager::instance()->CurrentHole.get() : nullptr;
    return hole && !hole->FairwayCamLocators.empty() && golfer && golfer->teeShot() &&
           GolfGameSettings::instance()->currentHolePar >= leastPar && !PlayParts::isPlayingBattle();
}

int ShotVirtualCameraSequence::bounces() const {
    constexpr float leaving = 0.3f;                               // seconds
    if (!ball->shotRecorder || ball->replayStart == 0) return 0;  // the ball has not left yet
    // Counts the collisions the replay has already passed, leaving out the first 0.3 seconds. With
    // collisions at 0.1, 2 and 3.5 seconds and 3 seconds elapsed, the result is 1.
    return int(std::ranges::count_if(ball->shotRecorder->replay->collisions, [this](const auto& collision) {
        return collision->time > leaving && collision->time < ball->replayElapsed;
    }));
}

void ShotVirtualCameraSequence::goLive(Start start, float seconds) {
    // The blend is chosen before the camera is enabled, since enabling it is what brings about the
    // change of view.
    brain().blendStyle = start == Start::cut ? CameraBrain::Style::cut : CameraBrain::Style::ease;
    brain().blendTime = seconds;
    virtualCamera->setEnabled(true);
}

void ShotVirtualCameraSequence::goLiveHere() {
    goLive(Start::cut);
    virtualCamera->force(node().position(), node().rotation());
}

void ShotVirtualCameraSequence::filmFromHere() {
    ShotCameraSequence::filmFromHere();
    // Without a target the virtual camera keeps the rotation forced on it, instead of turning back
    // to the ball.
    virtualCamera->lookAt = nullptr;
    goLiveHere();
}

void ShotPartCameraSequence::Setup() {
    ShotVirtualCameraSequence::Setup();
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
    // Films is cleared before the event goes out, so a part reports its end once per Setup, even
    // if a listener shuts it down or starts it again meanwhile.
    if (std::exchange(films, false)) RaiseDoneEvent();
}

void ShotPartsCameraSequence::created() {
    ShotVirtualCameraSequence::created();
    for (auto* part : node().findAllBelow<ShotPartCameraSequence>()) part->partOf = this;
}

// Its parts come and go beside it: the manager must neither stop nor destroy it meanwhile.
void ShotPartsCameraSequence::Setup() {
    ShotVirtualCameraSequence::Setup();
    phase = Phase::filming;
    allowShutdown = allowDestroy = false;
}

// Played a second time when it takes the view back from its last part.
void ShotPartsCameraSequence::Play() {
    if (phase == Phase::over) return;
    show(firstPart());
    CameraFade::fadeFromBlack();
}

void ShotPartsCameraSequence::show(ShotPartCameraSequence& part) {
    current = part;
    // The part gets its golfer and ball before the cut, because its own Setup and Play work with
    // them.
    part.golfer = golfer;
    part.ball = ball;
    part.doneEvent.unsubscribe(this);
    part.doneEvent.subscribe(this, [this] { partIsDone(); });
    GolfCameraManager::instance()->CutToSequence(part);
}

void ShotPartsCameraSequence::partIsDone() {
    if (phase == Phase::over || !current) return;
    if (auto* next = partAfter(*current))
        show(*next);
    else
        endCamSequence();
}

void ShotPartsCameraSequence::HandleOnShotResultsComplete(HoleResult result, const ResultData& data) {
    // Kept in any phase, since endCamSequence needs both for the celebration; the derived class is
    // told only while filming.
    holeResult = result;
    resultData = data;
    if (phase == Phase::filming) resultIsKnown();
}

void ShotPartsCameraSequence::endCamSequence() {
    // Must come before the cut back to this sequence: Play runs again then, and in the filming
    // phase it would show the first part once more.
    phase = Phase::over;
    allowShutdown = allowDestroy = true;
    GolfCameraManager::instance()->CutToExistingSequence(*this);
    if (celebrates()) return raiseDoneAfter(playBallInCupAnimation(holeResult, resultData));
    farewell = callLater(this, Seconds(lastLook()), [this] { RaiseDoneEvent(); });
}

void ShotPartsCameraSequence::cancelSequence() {
    ShotVirtualCameraSequence::cancelSequence();
    // A farewell still running would raise the done event after the cancellation.
    farewell.kill();
    allowShutdown = allowDestroy = true;
    phase = Phase::over;
}

void ShotPartsCameraSequence::Shutdown() {
    ShotVirtualCameraSequence::Shutdown();
    // With the output off, the next Setup places it afresh at the view of the camera before it.
    brain().node().setActive(false);
}

}
