#include "camera/sequences/SwingCameraSequence.h"

#include "camera/GolfCameraManager.h"

namespace Game {

void SwingCameraSequence::Setup() {
    GolfCameraSequence::Setup();
    forceFade = true;
    CamProperties view = getCameraProperties(golfer->ball->position(), golfer->shotSetupData->aimPosition);
    view.fov = GolfCameraManager::tuning().SwingCameraFov();
    const Promise<> arrival = transitionTo(view, transitionTime(), transitionType);
    if (!enableQuickTransition) return raiseDoneAfter(arrival);
    arrival.catchError(this, [](const Failure&) {});
    RaiseDoneEvent();
}

}
