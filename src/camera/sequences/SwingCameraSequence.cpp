/*
 * Works out where to stand behind the ball and moves the camera there, for full swings, putts and
 * mini golf. For swings and mini golf, Setup and the later refreshes all ask the virtual
 * viewOfSwing, so a subclass changes the view without touching the moves. update reacts to taps
 * and to the manager's flags for tuning and for a changed swing. The golfer needs its ball and
 * shot data before Setup.
 */
#include "camera/sequences/SwingCameraSequence.h"

#include "camera/CameraGround.h"
#include "camera/GolfCameraManager.h"
#include "camera/InputPanZoomRotate.h"
#include "camera/ViewOverBall.h"
#include "physics/ground/GolfPhysicsUtils.h"

namespace Game {

CamProperties SwingCameraSequence::viewOfSwing() const {
    const Ball& played = *golfer->ball;
    const Vec3 from = played.position(), aim = golfer->shotSetupData->aimPosition;
    CamProperties view = getCameraProperties(from, aim);
    view.fov = GolfCameraManager::tuning().SwingCameraFov();
    constexpr float tufts = 2.2f;  // feet, in deep rough
    // The ground under the ball decides: in deep rough the view reckons with grass 2.2 feet high,
    // elsewhere with none.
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
    // A quick transition reports done while the camera is still moving; otherwise the event waits
    // for the arrival.
    if (!enableQuickTransition) return raiseDoneAfter(arrival);
    arrival.orTold();
    RaiseDoneEvent();
}

// A running move arrives first, as play waits for its end. A tap meanwhile ends the move at once.
void SwingCameraSequence::update() {
    // A move of no duration replaces the running one, and its arrival raises the done event that
    // play waits for.
    if (!sequenceCancelled && cameraAnimations.isRunning() && isCourseTouched(world()))
        return raiseDoneAfter(moveTo(viewOfSwing(), 0));
    auto& cameras = *GolfCameraManager::instance();
    if (!cameras.allowCameraTuning && !cameras.triggerCameraUpdate) return;
    // Returns before the trigger is cleared, so a request made during a move is kept until the
    // move is over.
    if (cameras.CurrentSequence() != this || sequenceCancelled || cameraAnimations.isRunning()) return;
    cameras.triggerCameraUpdate = false;
    // A trigger leads to one short glide. With tuning allowed the view is set afresh each frame,
    // so changed values show at once.
    if (!cameras.allowCameraTuning) return HandleSwingTypeChanged();
    const CamProperties view = viewOfSwing();
    show({view.position, lookRotation(view.lookAtPosition - view.position), view.fov, {}});
}

void SwingCameraSequence::HandleSwingTypeChanged() {
    moveTo(viewOfSwing(), GolfCameraManager::TRANSITIONS_QUICK_DURATION).orTold();
}

// Starts half a foot below the present eye and stays there if that place is clear. If not, it
// halves the range from 0 to 10 feet ten times, to within a hundredth, and adds the half foot
// again as room. If the view clears at 2 feet, the eye ends 2.5 above the lowered place. The
// search presumes that 10 feet up is clear and that nothing blocks again above the first clear
// height.
void SwingCameraSequence::FindValidCameraPosition() {
    constexpr float room = 0.5f, highest = 10, precision = 0.01f;  // feet
    const Vec3 lowered = node().position() - up * room, place = golfer->ball->position();
    auto isBlocked = [&](float height) {
        const Vec3 eye = lowered + up * height;
        // Where no ground is found, the height counts as 0, which isn't below it.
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
    // The eye has moved, so the direction is found anew towards the usual point.
    node().setRotation(lookRotation(viewOfSwing().lookAtPosition - node().position()));
}

Vec3 SwingCameraSequence::GetSwingCameraTargetPosition(const Vec3& ballPosition, const Vec3& aimerPosition) const {
    const auto& tuning = GolfCameraManager::tuning();
    const Vec3 offset = golfer->isPutting() ? tuning.PuttingCameraOffsetVec() : tuning.SwingCameraOffsetVec();
    // The direction is levelled first, so a slope between ball and aimer doesn't alter the
    // distance. An offset with z = 10 and y = 5 puts the eye 10 feet from the ball, on the side
    // away from the aimer, and 5 up; its x isn't used.
    return ballPosition + normalized(projectOnPlane(ballPosition - aimerPosition, up)) * offset.z + up * offset.y;
}

Vec3 SwingCameraSequence::GetSwingCameraTargetLookAt(const Vec3& ballPosition) const {
    constexpr float abovePutt = 2, aboveSwing = 3;  // feet
    // The point lies over the ball, not at the target, so it stays put when the aimer moves.
    return ballPosition + up * (golfer->isPutting() ? abovePutt : aboveSwing);
}

void PuttingSwingCameraSequence::Setup() {
    GolfCameraSequence::Setup();
    const Ball& played = *golfer->ball;
    CamProperties view = getCameraProperties(played.position(), played.holePosition);
    view.fov = GolfCameraManager::tuning().PuttingCameraFov();
    // Adjusted for the cup first and for the drawn ball last, so the field of view must be set
    // before.
    view = withDrawnBall(ViewOverBall{view, played.position(), aspect()}.toCup(played.holePosition), played);
    const bool staysWhereItIs = transitionType == CamTransitionType::NONE;
    GolfCameraManager::instance()->puttingCamFov = staysWhereItIs ? 0 : view.fov;
    forceFade = true;
    raiseDoneAfter(transitionTo(view, transitionTime(), transitionType));
}

void MiniGolfPuttCameraSequence::Setup() {
    // This already asks for the view, and through the override gets the one for mini golf;
    // targetTransform must be set by then.
    SwingCameraSequence::Setup();
    // A checker that is already on the node is used again, so a second Setup doesn't add another.
    transparencyChecker = node().getOrAdd<MiniGolfCameraTransparencyChecker>();
    transparencyChecker->ball = ball;
}

void MiniGolfPuttCameraSequence::stopTransparencyChecker() {
    if (transparencyChecker) transparencyChecker->destroy();
}

CamProperties MiniGolfPuttCameraSequence::getCameraProperties(const Vec3&, const Vec3&) const {
    const Vec3 place = golfer->ball->position();
    // Without a checkpoint there is no direction, and the eye stands straight above the ball.
    const Vec3 ahead = targetTransform ? normalized(projectOnPlane(targetTransform->position() - place, up)) : Vec3(0);
    return {place - ahead * MiniGolfView::back + up * MiniGolfView::above, place + up * MiniGolfView::lookAbove};
}

// Looks low along the lane, whatever stands on it. Where a bend hides the cup, it looks from higher up, and from
// between ball and cup.
CamProperties MiniGolfPuttCameraSequence::viewOfSwing() const {
    CamProperties view = getCameraProperties(golfer->ball->position(), golfer->shotSetupData->aimPosition);
    view.fov = GolfCameraManager::tuning().SwingCameraFov();
    constexpr float ring = 3;           // feet of the rings around the cup that are in sight with it
    constexpr float besideBall = 0.3f;  // of half the picture's width: the needle's arc wants room there
    constexpr float steepest = 60;  // degrees: narrow pictures show a lane from above that wide ones show from behind
    const Vec3 place = golfer->ball->position(), cup = golfer->ball->holePosition;
    const Vec3 right = normalized(glm::cross(view.lookAtPosition - view.position, up));
    // With 0.3 the share is 0.7 / 1.7, about 0.41: for a cup 10 feet to the right the eye shifts
    // 4.1 feet. Ball and cup then lie 4.1 and 5.9 feet to either side, a ratio of 0.7 to 1, which
    // leaves the ball its room when the cup is at the edge.
    const float beside = glm::dot(cup - place, right), share = (1 - besideBall) / (2 - besideBall);
    // Takes the ring's outer side: for a cup to the left of the ball, the point 3 feet further
    // left. If that is in the picture, the cup is, too.
    const Vec3 edge = cup + right * std::copysign(ring, beside);
    const ViewOverBall over{.standard = view,
                            .ball = place,
                            .aspect = aspect(),
                            .aside = right * (beside * share),
                            .steepest = steepest,
                            .besideBall = besideBall};
    return withDrawnBall(over.toOneOf({edge}), *golfer->ball);
}

}
