#include "camera/flight/ShotPartsCameraSequence.h"

#include "camera/CameraFade.h"
#include "camera/GolfCameraManager.h"

namespace Game {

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
    holeResult = result;
    resultData = data;
    if (phase == Phase::filming) resultIsKnown();
}

void ShotPartsCameraSequence::endCamSequence() {
    phase = Phase::over;
    allowShutdown = allowDestroy = true;
    GolfCameraManager::instance()->CutToExistingSequence(*this);
    if (celebrates()) return raiseDoneAfter(playBallInCupAnimation(holeResult, resultData));
    farewell = callLater(this, Seconds(lastLook()), [this] { RaiseDoneEvent(); });
}

void ShotPartsCameraSequence::cancelSequence() {
    ShotVirtualCameraSequence::cancelSequence();
    farewell.kill();
    allowShutdown = allowDestroy = true;
    phase = Phase::over;
}

void ShotPartsCameraSequence::Shutdown() {
    ShotVirtualCameraSequence::Shutdown();
    brain().node().setActive(false);
}

}
