/*
 * Lifts the view from the last camera's place to one that takes in both the ball and the
 * surroundings of the hole. Setup adopts the last view, Play cuts to it and starts the move, and
 * hasArrived turns true when the move ends.
 */
#include "camera/flight/TopViewCameraSequence.h"

#include "camera/CameraGround.h"

namespace Game {

static const ComponentClass<TopViewCameraSequence> topViewCameraSequence("TopViewCameraSequence");

void TopViewCameraSequence::Setup() {
    ShotPartCameraSequence::Setup();
    takeLastView();
    virtualCamera->lookAt = nullptr;
    hasArrived = false;
}

void TopViewCameraSequence::Play() {
    constexpr float usualRadius = 15, down = 20, duration = 1.5f;  // feet, degrees, seconds
    goLive(Start::cut);
    virtualCamera->force(node().position(), node().rotation());

    const Vec3 hole = ball->holePosition, place = ball->position();
    // A ball in the cup lies at the hole and gives no direction, so the shot's start is used
    // instead.
    const Vec3 from = ball->shotResultsData->isBallInCup ? ball->shotResultsData->startPosition : place;
    const Vec3 ahead = projectOnPlane(overrideDirection ? normalized(*overrideDirection) : normalized(hole - from), up);
    const Vec3 aside = rotation(90, up) * ahead, look = normalized(raised(ahead, -down)),
               middle = (place + hole) / 2.0f;
    const float radius = overrideMaxRadius.value_or(usualRadius);
    const View picture = Camera()->view();
    const View frame = View::perspective(middle, lookRotation(look), Camera()->field, picture.width, picture.height);
    // Pulls back until four points fit the frame. With a radius of 15 they lie 5 feet behind the
    // ball, and 15 feet beyond the hole and to either side of it.
    const Vec3 eye = middle - look * getDistanceToPullBack({place - ahead * (radius / 3), hole + ahead * radius,
                                                            hole + aside * radius, hole - aside * radius},
                                                           frame);
    moveTo({eye, eye + look, Camera()->field}, duration).finally(this, [this] { hasArrived = true; }).orTold();
}

}
