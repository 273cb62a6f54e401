/*
 * Strings camera parts together into the film of a full shot and picks the next part when one is
 * over. A shot normally runs from the tee view to the fairway or descent view, then to the lineup
 * view, and in LuckyShot on to the top view. A tap swaps fairway and descent while the ball has
 * bounced less than twice. When the camera manager has a uaCamera, a trial part films the whole
 * shot instead. The parts are found in created(), which has to run before firstPart() or
 * partAfter().
 */
#include "camera/flight/BallFlightCameraSequence.h"

#include "camera/GolfCameraManager.h"
#include "camera/flight/BallAndHoleCameraSequences.h"
#include "camera/flight/TappableCameraSequence.h"
#include "camera/flight/TeeFOVCameraSequence.h"
#include "physics/ground/BoundaryManager.h"
#include "presentation/PlayParts.h"
#include "presentation/audio/GameSoundManager.h"

namespace Game {

// Watches a lost ball from where the last camera stood, until its result is known.
class OutOfBoundsCameraSequence final : public ShotPartCameraSequence {
public:
    void Setup() override {
        ShotPartCameraSequence::Setup();
        takeLastView();
        virtualCamera->lookAt = &ball->node();
    }
    void Play() override { goLiveHere(); }

private:
    bool isOver() override { return !ball->isBallInMotion(); }
    void HandleOnShotResultsComplete(HoleResult, const ResultData&) override { complete(); }
};

// The whole shot from beside the ball, for trying out: with the offset and damping that the camera manager is given.
// Over when the ball rests.
class UACameraSequence final : public ShotPartCameraSequence {
public:
    void Setup() override;
    void Play() override { goLive(Start::cut); }

private:
    bool isOver() override;
    float leftToDrift = 0;  // feet
    bool hasLeft = false;
};

void UACameraSequence::Setup() {
    ShotPartCameraSequence::Setup();
    const auto& wanted = *GolfCameraManager::instance()->uaCamera;
    auto& body = *node().get<FollowOffset>();
    body.offset = wanted.offset;
    body.damping = wanted.damp;
    leftToDrift = wanted.offsetMovementMax;
    hasLeft = false;
    node().setPosition(ball->position() + wanted.offset);
    virtualCamera->follow = virtualCamera->lookAt = &ball->node();
}

// The offset drifts the way that the ball goes.
bool UACameraSequence::isOver() {
    constexpr float slow = 0.1f;  // feet a second
    // Before the stroke the ball rests too, so rest counts as the end only after the ball has been
    // seen moving.
    hasLeft = hasLeft || ball->isBallInMotion();
    if (hasLeft && !ball->isBallInMotion()) return true;
    if (bounces() > 0 && glm::length(ball->velocity) <= slow) return true;
    const auto& wanted = GolfCameraManager::instance()->uaCamera;
    if (!wanted || leftToDrift <= 0 || wanted->offsetMovementDivider == 0) return false;
    // Each call shifts the offset by the level part of a unit vector over the divider: with a
    // divider of 50 a level flight gives 0.02 feet, so a leftToDrift of 1 lasts for about 50
    // calls.
    const Vec3 drift = projectOnPlane(normalized(ball->velocity), up) / wanted->offsetMovementDivider;
    node().get<FollowOffset>()->offset += drift;
    leftToDrift -= glm::length(drift);
    return false;
}

static const ComponentClass<OutOfBoundsCameraSequence> outOfBoundsCameraSequence("OutOfBoundsCameraSequence");
static const ComponentClass<UACameraSequence> uaCameraSequence("UACameraSequence");
static const ComponentClass<BallFlightCameraSequence> ballFlightCameraSequence("BallFlightCameraSequence");

// firstPart() dereferences its pick unchecked, so the parts it can choose must exist below this
// node.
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
    // The tee view comes first unless the ball is already on its way down; then more than one
    // bounce leads straight to the lineup.
    if (!ball->isBallInMotion() || !isBallInDownwardFlight()) return *tee;
    if (bounces() > 1) return *lineup;
    return canUseFairwayLocator() ? *fairway : *descent;
}

ShotPartCameraSequence* BallFlightCameraSequence::partAfter(const ShotPartCameraSequence& part) {
    if (tee == &part) return canUseFairwayLocator() ? fairway.get() : descent.get();
    const auto* tappable = dynamic_cast<const TappableCameraSequence*>(&part);
    // From the second bounce on a tap no longer swaps the views; the part then ends like an
    // untapped one.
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
    // Here -1 means that the point lies in no hazard. Without a recording, a collision or borders
    // the answer is no, and the lineup follows.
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
