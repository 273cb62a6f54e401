#include "camera/sequences/SwingCameraSequence.h"

#include "camera/CameraGround.h"
#include "camera/CourseTouch.h"
#include "camera/GolfCameraManager.h"
#include "camera/ViewOverBall.h"
#include "physics/ground/GolfPhysicsUtils.h"

namespace Game {

CamProperties SwingCameraSequence::viewOfSwing() const {
    const Ball& played = *golfer->ball;
    const Vec3 from = played.position(), aim = golfer->shotSetupData->aimPosition;
    CamProperties view = getCameraProperties(from, aim);
    view.fov = GolfCameraManager::tuning().SwingCameraFov();
    constexpr float tufts = 2.2f;  // feet, in deep rough
    const bool isDeep = GolfPhysicsUtils::GetTerrainBelowPosition(from) == TerrainType::RoughDeep;
    const ViewOverBall over{.standard = view,
                            .ball = from,
                            .aspect = aspect(),
                            .grass = isDeep ? tufts : 0,
                            .lookout = ViewOverBall::Lookout{30, 22}};
    return withDrawnBall(over.toOneOf({aim, played.holePosition}), played);
}

void SwingCameraSequence::Setup() {
    GolfCameraSequence::Setup();
    forceFade = true;
    const Promise<> arrival = transitionTo(viewOfSwing(), transitionTime(), transitionType);
    if (!enableQuickTransition) return raiseDoneAfter(arrival);
    arrival.orTold();
    RaiseDoneEvent();
}

// A running move arrives first, as play waits for its end. A tap meanwhile ends the move at once.
void SwingCameraSequence::update() {
    if (!sequenceCancelled && cameraAnimations.isRunning() && isCourseTouched(world()))
        return raiseDoneAfter(moveTo(viewOfSwing(), 0));
    auto& cameras = *GolfCameraManager::instance();
    if (!cameras.allowCameraTuning && !cameras.triggerCameraUpdate) return;
    if (cameras.CurrentSequence() != this || sequenceCancelled || cameraAnimations.isRunning()) return;
    cameras.triggerCameraUpdate = false;
    if (!cameras.allowCameraTuning) return HandleSwingTypeChanged();
    const CamProperties view = viewOfSwing();
    show({view.position, lookRotation(view.lookAtPosition - view.position), view.fov, {}});
}

void SwingCameraSequence::HandleSwingTypeChanged() {
    moveTo(viewOfSwing(), GolfCameraManager::TRANSITIONS_QUICK_DURATION).orTold();
}

void SwingCameraSequence::FindValidCameraPosition() {
    constexpr float room = 0.5f, highest = 10, precision = 0.01f;  // feet
    const Vec3 lowered = node().position() - up * room, place = golfer->ball->position();
    auto isBlocked = [&](float height) {
        const Vec3 eye = lowered + up * height;
        return CameraGround::heightAbove(eye).value_or(0) < 0 || CameraGround::hides(eye, place);
    };
    float height = 0;
    if (isBlocked(0)) {
        float blocked = 0, clear = highest;
        while (clear - blocked > precision) {
            const float middle = (blocked + clear) / 2;
            (isBlocked(middle) ? blocked : clear) = middle;
        }
        height = clear + room;
    }
    node().setPosition(lowered + up * height);
    node().setRotation(lookRotation(viewOfSwing().lookAtPosition - node().position()));
}

Vec3 SwingCameraSequence::GetSwingCameraTargetPosition(const Vec3& ballPosition, const Vec3& aimerPosition) const {
    const auto& tuning = GolfCameraManager::tuning();
    const Vec3 offset = golfer->isPutting() ? tuning.PuttingCameraOffsetVec() : tuning.SwingCameraOffsetVec();
    return ballPosition + normalized(projectOnPlane(ballPosition - aimerPosition, up)) * offset.z + up * offset.y;
}

Vec3 SwingCameraSequence::GetSwingCameraTargetLookAt(const Vec3& ballPosition) const {
    constexpr float abovePutt = 2, aboveSwing = 3;  // feet
    return ballPosition + up * (golfer->isPutting() ? abovePutt : aboveSwing);
}

}
