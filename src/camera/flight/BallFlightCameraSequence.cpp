#include "camera/flight/BallFlightCameraSequence.h"

#include "camera/CameraFade.h"
#include "camera/GolfCameraManager.h"
#include "camera/flight/BallHoleLineupCameraSequence.h"
#include "camera/flight/DescentFollowCameraSequence.h"
#include "camera/flight/FairwayLocatorCameraSequence.h"
#include "camera/flight/OutOfBoundsCameraSequence.h"
#include "camera/flight/TeeFOVCameraSequence.h"
#include "camera/flight/TopViewCameraSequence.h"
#include "physics/ground/CurrentHole.h"
#include "presentation/PlayParts.h"
#include "ui/theme/UISounds.h"

namespace Game {

static const ComponentClass<BallFlightCameraSequence> ballFlightCameraSequence("BallFlightCameraSequence");

void BallFlightCameraSequence::created() {
    ShotVirtualCameraSequence::created();
    tee = node().findBelow<TeeFOVCameraSequence>();
    fairway = node().findBelow<FairwayLocatorCameraSequence>();
    descent = node().findBelow<DescentFollowCameraSequence>();
    lineup = node().findBelow<BallHoleLineupCameraSequence>();
    top = node().findBelow<TopViewCameraSequence>();
    outOfBounds = node().findBelow<OutOfBoundsCameraSequence>();
    for (auto& part : {tee, fairway, descent, lineup, top, outOfBounds}) part->partOf = this;
}

// Its parts come and go beside it: the manager must neither stop nor destroy it meanwhile.
void BallFlightCameraSequence::Setup() {
    ShotVirtualCameraSequence::Setup();
    phase = Phase::filming;
    allowShutdown = allowDestroy = false;
}

// Played a second time when it takes the view back from its last part.
void BallFlightCameraSequence::Play() {
    if (phase == Phase::over) return;
    show(firstPart());
    CameraFade::fadeFromBlack();
}

ShotPartCameraSequence& BallFlightCameraSequence::firstPart() const {
    if (!ball->isBallInMotion() || !isBallInDownwardFlight()) return *tee;
    if (canUseBallHoleLineupSequence()) return *lineup;
    return canUseFairwayLocator() ? *fairway : *descent;
}

ShotPartCameraSequence* BallFlightCameraSequence::partAfter(const ShotPartCameraSequence& part) const {
    if (tee == &part) return canUseFairwayLocator() ? fairway.get() : descent.get();
    const auto* tappable = dynamic_cast<const TappableCameraSequence*>(&part);
    if (tappable && tappable->wasTapped() && !canUseBallHoleLineupSequence())
        return fairway == &part ? descent.get() : fairway.get();
    if (fairway == &part && isFirstBounceOutOfBounds()) return outOfBounds.get();
    if (tappable) return lineup.get();
    return lineup == &part && PlayParts::isPlaying(GameModeKind::LuckyShot) ? top.get() : nullptr;
}

bool BallFlightCameraSequence::isFirstBounceOutOfBounds() const {
    const auto first = ball->shotRecorder ? ball->shotRecorder->replay->getFirstCollision() : nullptr;
    const auto& borders = world().part<CurrentHole>().boundaryManager;
    return first && borders &&
           (borders->IsOutOfCurrentHole(first->position) || borders->CheckPointInHazard(first->position) != -1);
}

void BallFlightCameraSequence::show(ShotPartCameraSequence& part) {
    current = part;
    part.golfer = golfer;
    part.ball = ball;
    part.doneEvent.unsubscribe(this);
    part.doneEvent.subscribe(this, [this] { partIsDone(); });
    GolfCameraManager::instance()->CutToSequence(part);
}

void BallFlightCameraSequence::partIsDone() {
    if (phase == Phase::over || !current) return;
    const auto* tappable = dynamic_cast<const TappableCameraSequence*>(current.get());
    ShotPartCameraSequence* next = partAfter(*current);
    if (tappable && tappable->wasTapped() && next && next != lineup.get()) UISounds::playSfx("sfx_ui_cameraSwitch");
    if (next)
        show(*next);
    else
        endCamSequence();
}

// A lost ball is not looked for.
void BallFlightCameraSequence::HandleOnShotResultsComplete(HoleResult result, const ResultData& data) {
    holeResult = result;
    resultData = data;
    if (phase == Phase::filming && ball->shotResultsData->isNonPlayable()) endCamSequence();
}

void BallFlightCameraSequence::endCamSequence() {
    constexpr float rest = 1;  // seconds in which the ball is still looked at
    phase = Phase::over;
    allowShutdown = allowDestroy = true;
    GolfCameraManager::instance()->CutToExistingSequence(*this);
    if (ball->shotResultsData->isBallInCup && !PlayParts::isPlaying(GameModeKind::LuckyShot))
        return raiseDoneAfter(playBallInCupAnimation(holeResult, resultData));
    farewell = callLater(this, Seconds(rest), [this] { RaiseDoneEvent(); });
}

void BallFlightCameraSequence::cancelSequence() {
    ShotVirtualCameraSequence::cancelSequence();
    farewell.kill();
    allowShutdown = allowDestroy = true;
    phase = Phase::over;
}

void BallFlightCameraSequence::Shutdown() {
    ShotVirtualCameraSequence::Shutdown();
    brain().node().setActive(false);
}

}
