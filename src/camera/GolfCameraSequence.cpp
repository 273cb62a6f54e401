/*
 * Holds what camera sequences share: working out a standard view behind the ball, getting there by
 * a fade or a move, and reporting the end. getCameraProperties gives a place and a point to look
 * at; transitionTo starts from the last view of the manager if there is one, and else fades in on
 * the new view. Moves run in cameraAnimations and come back through show(). Cancelling marks the
 * sequence before it stops its moves, so that raiseDoneAfter stays silent.
 */
#include "camera/GolfCameraSequence.h"

#include "camera/CameraGround.h"
#include "camera/GolfCameraManager.h"

namespace Game {

static constexpr float aboveBall = 16.787f;              // degrees, of the standard view
static constexpr float lowest = 0.3f, liftedTo = 0.94f;  // feet above the ground: a lower view is lifted

// The ball keeps its height in the picture.
static void liftAboveGround(CamProperties& view, const Vec3& ball) {
    const auto ground = CameraGround::below(view.position, 100);
    if (!ground || view.position.y - ground->y >= lowest) return;
    const Vec3 look = normalized(view.lookAtPosition - view.position), toBall = normalized(ball - view.position);
    // Tells on which side of the ball the view points. The angle gets its sign from that: a view 3
    // degrees above the ball from the old place is again 3 degrees above it from the lifted one.
    const bool isAboveBall = glm::dot(glm::cross(look, toBall), glm::cross(up, toBall)) >= 0;
    const float angle = isAboveBall ? angleBetween(look, toBall) : -angleBetween(look, toBall);
    view.position = *ground + up * liftedTo;
    view.lookAtPosition = view.position + raised(normalized(ball - view.position), angle);
}

void GolfCameraSequence::RaiseDoneEvent() {
    // Before the event, so that its listeners find the flag cleared.
    forceFade = false;
    doneEvent();
}

void GolfCameraSequence::cancelSequence() {
    sequenceCancelled = true;
    killTransitions();
}

void GolfCameraSequence::setFov(float fov) {
    if (ownCamera) ownCamera->field = fov;
}

float GolfCameraSequence::aspect() const {
    // Without a camera an upright picture of 9 to 16 is assumed.
    if (!Camera()) return 9.0f / 16;
    const View view = Camera()->view();
    return float(view.width) / float(view.height);
}

void GolfCameraSequence::show(const CameraPose& pose) {
    node().setPosition(pose.position);
    node().setRotation(pose.rotation);
    setFov(pose.field);
}

bool GolfCameraSequence::takeLastView() {
    const auto& last = GolfCameraManager::instance()->previousCamera;
    // A field of 0 marks that no earlier view is stored.
    if (last.field == 0) return false;
    show({last.position, last.rotation, last.field, {}});
    return true;
}

void GolfCameraSequence::raiseDoneAfter(const Promise<>& move) {
    move.then(this,
              [this] {
                  if (!sequenceCancelled) RaiseDoneEvent();
              })
        .orTold();
}

float GolfCameraSequence::transitionTime() const {
    return enableQuickTransition ? GolfCameraManager::TRANSITIONS_QUICK_DURATION
                                 : GolfCameraManager::TRANSITIONS_DURATION;
}

CamProperties GolfCameraSequence::getCameraProperties(const Vec3& ballPosition, const Vec3& tgtPosition) const {
    // The target is taken at the height of the ball, so a slope between them does not tilt the
    // view. Placed 20 feet back, the eye is about 5.8 feet above the ball and 19.1 behind it.
    const Vec3 ahead = normalized(Vec3(tgtPosition.x, ballPosition.y, tgtPosition.z) - ballPosition);
    const auto [back, front] = getCamAndLookAtDistancesFromBall();
    CamProperties view{ballPosition + raised(-ahead, aboveBall) * back, ballPosition + ahead * front};
    liftAboveGround(view, ballPosition);
    return view;
}

Promise<> GolfCameraSequence::transitionTo(const CamProperties& to, float duration, CamTransitionType type) {
    using Type = CamTransitionType;
    // takeLastView() also shows the view it finds. For FADEIN it is not called, so the old view
    // does not appear.
    if (type == Type::FADEIN || !takeLastView()) {
        show({to.position, lookRotation(to.lookAtPosition - to.position), to.fov, {}});
        return CameraFade::fadeFromBlack(forceFade ? CameraFade::From::black : CameraFade::From::asItIs);
    }
    // The camera stays at the last view; `to` is used just when there was none.
    if (type == Type::NONE) return Promise<>::resolved();
    // Runs beside the move: the promise returned is that of the move, not of the fade.
    if (type == Type::FADEOUT) CameraFade::fadeToBlack();
    return moveTo(to, duration);
}

Promise<> GolfCameraSequence::moveTo(const CamProperties& to, float duration) {
    CameraPose from = pose();
    const CameraPose end{to.position, lookRotation(to.lookAtPosition - to.position), to.fov, {}};
    // Without a ball the bow goes around the point that is looked at in the end.
    const Vec3 around = ball ? ball->position() : to.lookAtPosition;
    return cameraAnimations.lead(from, end, around, aspect(), duration, [this](CameraPose view) {
        // `end` has no aim, so the last view passes uncorrected and is shown just as asked.
        if (view.aim) CameraGround::keepAbove(view, aspect());  // on its way; its end stands
        show(view);
    });
}

float GolfCameraSequence::getDistanceToPullBack(const std::vector<Vec3>& boundingPositions, const View& camera) {
    float farthest = 0;
    for (const Vec3& point : boundingPositions)
        for (std::size_t side = 0; side < 4; ++side) {
            const Vec3 inwards(camera.borders[side]);
            // How many feet a point gains towards the inside of this border for each foot that the
            // camera goes back.
            const float rate = glm::dot(inwards, camera.ahead);
            if (rate <= 0) continue;  // going back never brings it in
            // The bracket is the distance from the border, negative outside: a point 10 feet
            // outside at a rate of 0.5 asks for 20 feet. Points inside give a negative number, so
            // the result stays 0 when none sticks out.
            farthest = std::max(farthest, -(glm::dot(inwards, point) + camera.borders[side].w) / rate);
        }
    return farthest;
}

}
