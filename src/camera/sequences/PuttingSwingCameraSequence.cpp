/*
 * Derives a view from ball and hole, adjusts it to the cup and the drawn ball, and moves there;
 * the arrival raises the done event.
 */
#include "camera/sequences/PuttingSwingCameraSequence.h"

#include "camera/GolfCameraManager.h"
#include "camera/ViewOverBall.h"

namespace Game {

void PuttingSwingCameraSequence::Setup() {
    GolfCameraSequence::Setup();
    const Ball& played = *golfer->ball;
    CamProperties view = getCameraProperties(played.position(), played.holePosition);
    view.fov = GolfCameraManager::tuning().PuttingCameraFov();
    view = withDrawnBall(ViewOverBall{view, played.position(), aspect()}.toCup(played.holePosition), played);
    const bool staysWhereItIs = transitionType == CamTransitionType::NONE;
    // Without a transition the manager gets 0 in place of the field of view.
    GolfCameraManager::instance()->puttingCamFov = staysWhereItIs ? 0 : view.fov;
    forceFade = true;
    raiseDoneAfter(transitionTo(view, transitionTime(), transitionType));
}

}
