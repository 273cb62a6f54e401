/*
 * Films a mini-golf shot in two parts: a camera that follows the ball, then a view from the top.
 * The follow part works in move(), which its virtual camera calls through onPlacing; there it
 * glides to a stationary camera or to a place behind the ball, and near the flag changes to
 * showBallAndHole(). The checkpoint and stationary camera set from outside take effect there. When
 * the result is known, a sunk ball ends the sequence, and otherwise the top view is shown.
 */
#include "camera/flight/MiniGolfFlightCameraSequence.h"

#include "camera/GolfCameraManager.h"
#include "physics/ground/GolfGameLayers.h"

namespace Game {

static const ComponentClass<MiniGameFollowCameraSequence> miniGameFollowCameraSequence("MiniGameFollowCameraSequence");
static const ComponentClass<MiniGolfFlightCameraSequence> miniGolfFlightCameraSequence("MiniGolfFlightCameraSequence");

// The share of a way that is made in this time, when it would be `rate` times itself in a second.
static float made(float rate, float delta) { return 1 - std::exp(-rate * delta); }

void MiniGameFollowCameraSequence::created() {
    ShotPartCameraSequence::created();
    lookTarget = Node::create("BallLineupTarget", node().parent());
    virtualCamera->onPlacing.subscribe(this, [this](float delta) { move(delta); });
}

void MiniGameFollowCameraSequence::Setup() {
    ShotPartCameraSequence::Setup();
    takeLastView();
    lookTarget->setPosition(ball->position() + up * MiniGolfView::lookAbove);
    virtualCamera->lookAt = lookTarget;
    finalCamera.reset();
    stoppedPlace.reset();
}

void MiniGameFollowCameraSequence::updateTargetCheckpoint(const Place& checkpoint) {
    nextCheckpoint = checkpoint.first;
    isLookingAtFlag = checkpoint.second;
}

void MiniGameFollowCameraSequence::updateCurrentStationaryCam(const std::optional<Place>& camera) {
    const Ref<Node> wanted = camera ? camera->first : nullptr;
    // Naming the same camera again does nothing, so only a change can make the picture jump.
    if (wanted == stationaryCamera) return;
    stationaryCamera = wanted;
    if (!wanted || !camera->second || !ball) return;
    virtualCamera->force(wanted->position(), lookRotation(ball->position() - wanted->position()));
}

bool MiniGameFollowCameraSequence::isOver() {
    constexpr float last = 0.05f;  // seconds
    const float whole = ball->shotResultsData->totalTime;
    // A totalTime of 0 must not count as the end. A shot of 4 seconds is over once more than 3.95
    // have been replayed.
    return whole > 0 && whole - ball->replayElapsed < last;
}

void MiniGameFollowCameraSequence::move(float delta) {
    constexpr float nearHole = 5, slowest = 1, fastest = 2;  // feet; of the way in a second
    if (!isFilming() || !ball || delta <= 0) return;
    const bool isNearHole = ball->distanceToHole() < nearHole || forceStoppedMovement;
    // Kept from the first moment near the hole, so that behindBall() works from a fixed place
    // while the ball rolls on.
    if (isNearHole && !stoppedPlace) stoppedPlace = ball->position();
    if (!isNearHole) stoppedPlace.reset();
    if (finalCamera || (isNearHole && isLookingAtFlag)) return showBallAndHole(delta);
    lookTarget->setPosition(ball->position() + up * MiniGolfView::lookAbove);
    const Vec3 eye = node().position(), goal = stationaryCamera ? stationaryCamera->position() : behindBall();
    node().setPosition(mix(eye, goal, made(glm::clamp(glm::distance(eye, goal), slowest, fastest), delta)));
}

// A place behind the ball, as seen from the next checkpoint, and in front of any wall that stands there.
Vec3 MiniGameFollowCameraSequence::behindBall() {
    constexpr float overHole = 2;  // feet
    const Vec3 place = stoppedPlace ? *stoppedPlace + up * overHole : ball->position();
    const Vec3 back = nextCheckpoint ? normalized(place - nextCheckpoint->position()) : Vec3(0);
    const Vec3 eye = place + Vec3(back.x, 0, back.z) * MiniGolfView::back + up * MiniGolfView::above;
    static const LayerMask walls =
        layerMask({GolfGameLayers::LAYER_PLAYABLE_AREA, GolfGameLayers::LAYER_NON_PLAYABLE_AREA});
    ColliderHit hit;
    const bool isBlocked =
        world().part<PhysicsScene>().rayCast(place, normalized(eye - place), MiniGolfView::back, walls, hit);
    return isBlocked ? hit.point + up * MiniGolfView::leastAboveGround : eye;
}

// Backs off along the line from where it stood; in a hurry when the ball drifts to the side of the picture.
void MiniGameFollowCameraSequence::showBallAndHole(float delta) {
    constexpr float leastDistance = 6, distancePerFoot = 3.5f, leastShare = 1.5f / 13;
    // Taken once and kept until Setup(), so the line to back off along stays fixed and move() does
    // not return to following.
    if (!finalCamera) finalCamera = stationaryCamera ? stationaryCamera->position() : node().position();
    const Vec3 place = ball->position(), way = ball->holePosition - place;
    const float farthest = glm::distance(*finalCamera, ball->holePosition);
    const Vec3 look = place + normalized(way) * std::min(glm::length(way) / 2, farthest * leastShare);
    // With the final camera 13 feet from the hole, a ball 4 feet away gives a look point 1.5 feet
    // along and a distance of 13; a ball 1 foot away gives 0.5 and 6.
    const float distance = std::min(std::max(glm::length(way) * distancePerFoot, leastDistance), farthest);
    const View view = Camera()->view();
    const float aside = std::abs(view.toScreen(place).x - float(view.width) / 2);
    // Up to 55 pixels aside hurry is 1; at 100 pixels it is 10, which raises the eye's rate from 4
    // to 22.
    const float hurry = std::max(aside * 0.2f - 10, 1.0f);
    const Vec3 eye = look + normalized(*finalCamera - look) * distance;
    node().setPosition(mix(node().position(), eye, made(2 * hurry + 2, delta)));
    lookTarget->setPosition(mix(lookTarget->position(), look, made(hurry + 2, delta)));
}

void MiniGolfFlightCameraSequence::created() {
    ShotPartsCameraSequence::created();
    follow = node().findBelow<MiniGameFollowCameraSequence>();
    top = node().findBelow<TopViewCameraSequence>();
}

ShotPartCameraSequence* MiniGolfFlightCameraSequence::partAfter(const ShotPartCameraSequence& part) {
    constexpr float radius = 2.5f;  // feet around the hole
    if (&part == top.get()) return nullptr;
    top->overrideMaxRadius = radius;
    top->overrideDirection = towardsHole();
    return top.get();
}

void MiniGolfFlightCameraSequence::resultIsKnown() {
    if (ball->shotResultsData->isBallInCup) {
        overrideShotResultRotation = towardsHole();
        endCamSequence();
    } else if (GolfCameraManager::instance()->CurrentSequence() != top.get()) {
        // partAfter() also sets the radius and direction of the top view, which has to happen
        // before it is shown.
        show(*partAfter(*follow));
    }
}

void MiniGolfFlightCameraSequence::setupTransparencyChecker() {
    if (transparencyChecker) return;
    transparencyChecker = Camera()->node().add<MiniGolfCameraTransparencyChecker>();
    transparencyChecker->ball = ball;
}

void MiniGolfFlightCameraSequence::Shutdown() {
    // The checker sits on the camera's node, not on this one, so it has to be removed here.
    if (transparencyChecker) transparencyChecker->destroy();
    ShotPartsCameraSequence::Shutdown();
}

}
