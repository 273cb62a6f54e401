#include "camera/flight/BallFlightCameraSequence.h"

#include "camera/GolfCameraManager.h"
#include "camera/flight/BallHoleLineupCameraSequence.h"
#include "camera/flight/DescentFollowCameraSequence.h"
#include "camera/flight/FairwayLocatorCameraSequence.h"
#include "camera/flight/OutOfBoundsCameraSequence.h"
#include "camera/flight/TeeFOVCameraSequence.h"
#include "camera/flight/TopViewCameraSequence.h"
#include "camera/flight/UACameraSequence.h"
#include "physics/ground/CurrentHole.h"
#include "presentation/PlayParts.h"
#include "presentation/audio/GameSoundManager.h"

namespace Game {

static const ComponentClass<BallFlightCameraSequence> ballFlightCameraSequence("BallFlightCameraSequence");

void BallFlightCameraSequence::created() {
    ShotPartsCameraSequence::created();
    tee = node().findBelow<TeeFOVCameraSequence>();
    fairway = node().findBelow<FairwayLocatorCameraSequence>();
    descent = node().findBelow<DescentFollowCameraSequence>();
    lineup = node().findBelow<BallHoleLineupCameraSequence>();
    top = node().findBelow<TopViewCameraSequence>();
    outOfBounds = node().findBelow<OutOfBoundsCameraSequence>();
    trial = node().findBelow<UACameraSequence>();
}

ShotPartCameraSequence& BallFlightCameraSequence::firstPart() {
    if (GolfCameraManager::instance()->uaCamera) return *trial;
    if (!ball->isBallInMotion() || !isBallInDownwardFlight()) return *tee;
    if (bounces() > 1) return *lineup;
    return canUseFairwayLocator() ? *fairway : *descent;
}

ShotPartCameraSequence* BallFlightCameraSequence::partAfter(const ShotPartCameraSequence& part) {
    if (tee == &part) return canUseFairwayLocator() ? fairway.get() : descent.get();
    const auto* tappable = dynamic_cast<const TappableCameraSequence*>(&part);
    if (tappable && tappable->wasTapped() && bounces() < 2) {
        GameSoundManager::play(SoundClipTypes::sfx_ui_cameraSwitch);
        return fairway == &part ? descent.get() : fairway.get();
    }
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

// A lost ball is not looked for.
void BallFlightCameraSequence::resultIsKnown() {
    if (ball->shotResultsData->isNonPlayable()) endCamSequence();
}

bool BallFlightCameraSequence::celebrates() const {
    return ShotPartsCameraSequence::celebrates() && !PlayParts::isPlaying(GameModeKind::LuckyShot);
}
}
