/*
 * Leads up to a shot by running a camera move and a message side by side, and raises the done
 * event once both have ended. A half that is skipped resolves its promise at once, so one wait
 * serves every combination. The interface reports its end through uiDone, the camera through a
 * callback.
 */
#include "play/states/PreAimState.h"

#include "camera/sequences/AimingCameraSequence.h"
#include "camera/sequences/PuttingSwingCameraSequence.h"
#include "play/ui/CourseLogo.h"
#include "play/ui/PreAimStateUI.h"

namespace Game {

static const ComponentClass<PreAimState> preAimStateClass("PreAimState");

GolfCameraSequence* PreAimState::makeCamera() {
    if (golfer->isPutting()) return cameraMgr->CreateSequence<PuttingSwingCameraSequence>("PrePuttingSwingCamera");
    auto* camera = cameraMgr->CreateSequence<AimingCameraSequence>("PreAimingCamera");
    if (!camera) return nullptr;
    camera->restoreAimingCameraInfo = restoreAimingCameraInfo;
    camera->aimingCameraInfo = aimingCameraInfo;
    return camera;
}

// Camera and interface each settle a promise of this entry. The state may be left as soon as both have, so waiting
// for them comes last.
void PreAimState::onEnterState() {
    GolfGameState::onEnterState();
    cameraIsDone = Promise<>("pre-aim camera");
    uiIsDone = Promise<>("pre-aim message");
    const PreShotMessageEvent event(preShotMessage());

    if (ui) ui->updateLogo(courseLogoUrl());
    if (skipCameraInit) {
        cameraIsDone.resolve();
    } else {
        GolfCameraSequence* camera = makeCamera();
        if (camera) {
            camera->transitionType = CamTransitionType::FADEIN;
            camera->enableQuickTransition = enableQuickTransition;
        }
        // The callback holds this entry's promise instead of reading the member, so a late call
        // cannot settle the promise of a later entry.
        startCamera(camera, [done = cameraIsDone] { done.resolve(); });
    }
    if (ui && !skipUI)
        ui->enterState(*this);
    else
        uiIsDone.resolve();
    eventBus().Publish(event);

    allOf<void>({cameraIsDone, uiIsDone}).then(this, [this, number = entry()] {
        // Both halves may finish after the state was left and entered again; the entry number
        // keeps an old wait from ending the new entry.
        if (isCurrentEntry(number)) raiseDoneEvent();
    });
}

void PreAimState::hurry() {
    if (ui && uiIsDone.isPending()) ui->hurry();
}

// Tolerates a report after the promise is settled, as when the message was skipped.
void PreAimState::uiDone() { uiIsDone.resolveIfPending(); }

}
