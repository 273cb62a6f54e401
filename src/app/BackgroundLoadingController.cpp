#include "app/BackgroundLoadingController.h"

#include "ui/views/FlowManager.h"

namespace Game {

static const ComponentClass<BackgroundLoadingController> backgroundLoadingClass("BackgroundLoadingController");

void BackgroundLoadingController::didShow() {
    UIScreen::didShow();
    removeSplash();
}
void BackgroundLoadingController::destroyed() {
    removeSplash();
    UIScreen::destroyed();
}
void BackgroundLoadingController::removeSplash() {
    if (auto* flow = FlowManager::instance()) flow->removeSplash();
}

}
