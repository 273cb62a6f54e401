#include "play/states/MiniGolfState.h"

#include "core/AnalyticsServiceApi.h"
#include "physics/shots/ShotDefault.h"
#include "play/ui/MiniGolfUI.h"

namespace Game {

static const ComponentClass<MiniGolfState> miniGolfStateClass("MiniGolfState");

void MiniGolfState::load() { miniGolfUI = makeUI<MiniGolfUI>("MiniGolfUI"); }

void MiniGolfState::onEnterState() {
    PulledBallState::onEnterState();
    AnalyticsUtils::flushAnalytics();
    ball->node().setActive(true);
    miniGolfPuttingCamera =
        cameraMgr ? cameraMgr->CreateSequence<MiniGolfPuttCameraSequence>("MiniGolfPuttingCamera") : nullptr;
    if (miniGolfPuttingCamera) {
        if (auto* hole = dynamic_cast<IMiniGolfCheckpoints*>(objectData.get()))
            miniGolfPuttingCamera->targetTransform = hole->getFirstCheckpoint();
        miniGolfPuttingCamera->transitionType = CamTransitionType::FADEIN;
        startCamera(miniGolfPuttingCamera.get(), [] {});
    }
    if (miniGolfUI) miniGolfUI->enterState(*this);
}

void MiniGolfState::manualRotate(float degrees) {
    if (miniGolfPuttingCamera)
        miniGolfPuttingCamera->rotateAroundPoint(degrees, ball->position(),
                                                 ball->position() + up * MiniGolfView::lookAbove);
}

void MiniGolfState::forceUpdateShotParameters(float power, const Vec3& direction) {
    auto& setup = *golfer->shotSetupData;
    setup.playerParameters.power = power;
    if (auto* shot = dynamic_cast<ShotDefault*>(setup.shot.get())) shot->updateDir(direction);
}

void MiniGolfState::launchBall(float, float, float) {
    golfer->shotSetupData->playerParameters.pushPull = 0;
    if (miniGolfPuttingCamera) miniGolfPuttingCamera->stopTransparencyChecker();
    raiseDoneEvent();  // last: the mode may leave this state at once
}

}
