#include "camera/flight/BallAndHoleCameraSequences.h"

#include "camera/CameraGround.h"

namespace Game {

static const ComponentClass<BallHoleLineupCameraSequence> ballHoleLineupCameraSequence("BallHoleLineupCameraSequence");
static const ComponentClass<TopViewCameraSequence> topViewCameraSequence("TopViewCameraSequence");

static constexpr float eyeHeight = 1.75f, eyeDistance = 5;  // feet from the ball

void BallHoleLineupCameraSequence::created() {
    ShotPartCameraSequence::created();
    virtualCamera->onPlacing.subscribe(this, [this](float delta) { standBehindBall(delta); });
}

void BallHoleLineupCameraSequence::Setup() {
    constexpr float field = 44;
    ShotPartCameraSequence::Setup();
    virtualCamera->lookAt = &ball->node();
    virtualCamera->field = field;
    isStill = false;
    turning = 0;
}

// Goes around the ball and over the ground. From far away, or where a hill stands in the way, it is a cut.
void BallHoleLineupCameraSequence::Play() {
    constexpr float wayThere = 3;  // seconds
    const Vec3 seenFrom = normalized(projectOnPlane(Camera()->node().position() - ball->position(), up));
    side = seenFrom == Vec3(0) ? awayFromHole() : seenFrom;
    const bool isEase = canGoThere();
    if (!isEase) side = awayFromHole();
    standBehindBall(0);
    goLive(isEase ? Start::ease : Start::cut, wayThere);
}

bool BallHoleLineupCameraSequence::canGoThere() const {
    constexpr float farthest = 100, deepest = 1;  // feet: from the ball; below the ground
    const Vec3 from = Camera()->node().position(), to = ball->position() + side * eyeDistance + up * eyeHeight;
    if (glm::distance(from, ball->position()) > farthest) return false;
    for (float share : {0.2f, 0.4f, 0.6f, 0.8f}) {
        const Vec3 eye = between({from}, {to}, ball->position(), 1, share).position;
        if (CameraGround::heightAbove(eye).value_or(0) < -deepest) return false;
    }
    return true;
}

Vec3 BallHoleLineupCameraSequence::awayFromHole() const {
    const Vec3 away = normalized(projectOnPlane(ball->position() - ball->holePosition, up));
    return away == Vec3(0) ? -groundDirection() : away;
}

// A ball that rolls by the hole has it on its other side at once: the eye takes its time to go around.
void BallHoleLineupCameraSequence::standBehindBall(float delta) {
    constexpr float fastest = 60, agility = 120;  // degrees a second, and how fast that changes
    constexpr float nearHole = 5, nudge = 2;      // feet
    if (!ball || isStill) return;
    if (isBallGoingToBeInCup() && ball->distanceToHole() < nearHole) {
        isStill = true;
        turning = 0;
        const Vec3 eye = Camera()->node().position();
        node().setPosition(eye + normalized(projectOnPlane(ball->holePosition - eye, up)) * nudge);
        return;
    }
    const float left = signedAngle(side, awayFromHole(), up), most = agility * delta;
    turning += glm::clamp(glm::clamp(left * 2, -fastest, fastest) - turning, -most, most);
    side = rotation(turning * delta, up) * side;
    node().setPosition(ball->position() + side * eyeDistance + up * eyeHeight);
}

// A ball that has dropped is celebrated at once, from wherever the eye has come to.
bool BallHoleLineupCameraSequence::isOver() {
    constexpr float calm = 5;  // degrees a second
    if (ball->isBallInMotion()) return false;
    return isBallGoingToBeInCup() || (!brain().activeBlend() && std::abs(turning) < calm);
}

void TopViewCameraSequence::Setup() {
    ShotPartCameraSequence::Setup();
    takeLastView();
    virtualCamera->lookAt = nullptr;
    hasArrived = false;
}

void TopViewCameraSequence::Play() {
    constexpr float usualRadius = 15, down = 20, duration = 1.5f;  // feet, degrees, seconds
    goLiveHere();

    const Vec3 hole = ball->holePosition, place = ball->position();
    const Vec3 from = ball->shotResultsData->isBallInCup ? ball->shotResultsData->startPosition : place;
    const Vec3 ahead = projectOnPlane(overrideDirection ? normalized(*overrideDirection) : normalized(hole - from), up);
    const Vec3 aside = rotation(90, up) * ahead, look = normalized(raised(ahead, -down)),
               middle = (place + hole) / 2.0f;
    const float radius = overrideMaxRadius.value_or(usualRadius);
    const View picture = Camera()->view();
    const View frame = View::perspective(middle, lookRotation(look), Camera()->field, picture.width, picture.height);
    const Vec3 eye = middle - look * getDistanceToPullBack({place - ahead * (radius / 3), hole + ahead * radius,
                                                            hole + aside * radius, hole - aside * radius},
                                                           frame);
    moveTo({eye, eye + look, Camera()->field}, duration).finally(this, [this] { hasArrived = true; }).orTold();
}

}
