#include "camera/sequences/PuttingSwingCameraSequence.h"

#include "camera/GolfCameraManager.h"

namespace Game {

void PuttingSwingCameraSequence::Setup() {
    GolfCameraSequence::Setup();
    CamProperties view = getCameraProperties(golfer->ball->position(), golfer->ball->holePosition);
    view.fov = GolfCameraManager::tuning().PuttingCameraFov();
    const bool staysWhereItIs = transitionType == CamTransitionType::NONE;
    GolfCameraManager::instance()->puttingCamFov = staysWhereItIs ? 0 : view.fov;
    forceFade = true;
    raiseDoneAfter(transitionTo(view, transitionTime(), transitionType));
}

}
