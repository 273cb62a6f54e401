#include "camera/sequences/PuttingSwingCameraSequence.h"

#include "camera/GolfCameraManager.h"
#include "camera/ViewOverBall.h"

namespace Game {

void PuttingSwingCameraSequence::Setup() {
    GolfCameraSequence::Setup();
    CamProperties view = getCameraProperties(golfer->ball->position(), golfer->ball->holePosition);
    view.fov = GolfCameraManager::tuning().PuttingCameraFov();
    view = ViewOverBall{view, golfer->ball->position(), aspect()}.toCup(golfer->ball->holePosition);
    const bool staysWhereItIs = transitionType == CamTransitionType::NONE;
    GolfCameraManager::instance()->puttingCamFov = staysWhereItIs ? 0 : view.fov;
    forceFade = true;
    raiseDoneAfter(transitionTo(view, transitionTime(), transitionType));
}

}
