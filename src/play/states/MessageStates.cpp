/*
 * Shows messages and the loading screen around a shot, and prepares the camera before it. A
 * message state fills in its text and then hands itself to the interface, which reports back
 * through uiDone where the state supports that. States without uiDone stay until the mode leaves
 * them. The pre-aim state instead waits for two promises, one for the camera and one for the
 * message, and either can be settled at once when its half is skipped or cannot be made.
 */
#include "play/states/MessageStates.h"

#include "assets/AssetManager.h"
#include "camera/sequences/AimingCameraSequence.h"
#include "camera/sequences/SwingCameraSequence.h"
#include "core/Failures.h"
#include "core/text/Translation.h"
#include "engine/blueprint/States.h"
#include "play/ui/CourseLogo.h"
#include "play/ui/PreAimStateUI.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<PostShotState> postShotStateClass("PostShotState");
static const ComponentClass<TimesUpState> timesUpStateClass("TimesUpState");
static const ComponentClass<WaitForShotConfirmationState> waitForShotStateClass("WaitForShotConfirmationState");
static const ComponentClass<MatchCompleteState> matchCompleteStateClass("MatchCompleteState");
static const ComponentClass<PlaceGolferState> placeGolferStateClass("PlaceGolferState");
static const ComponentClass<GameModeLoadingState> gameModeLoadingStateClass("GameModeLoadingState");
static const ComponentClass<PreAimState> preAimStateClass("PreAimState");

void MessageState::load() { ui = makeUI<PreAimStateUI>("PreAimStateUI"); }
// Without an interface, callers write into a spare message that is not shown, so they need no
// check of their own.
PreShotMessage& MessageState::preShotMessage() { return ui ? ui->preShotMessage : unseen; }

void MessageState::onEnterState() {
    GolfGameState::onEnterState();
    // The text must be in place before the interface is entered. A state that does not override
    // writeMessage keeps what the mode has set.
    writeMessage(preShotMessage());
    if (ui)
        ui->enterState(*this);
    else if (auto* waiting = dynamic_cast<IStateUIDone*>(this))
        waiting->uiDone();
}
void TimesUpState::writeMessage(PreShotMessage& message) {
    message.messageType = PreShotMessage::MessageType::timesUp;
    message.message = isLastShot ? translate("common", "label-times-up") : translate("game", "message.times-up");
}
void WaitForShotConfirmationState::writeMessage(PreShotMessage& message) {
    message.messageType = PreShotMessage::MessageType::preDetermined;
    message.message = translate("game", "waiting-for-server");
    message.holdTime = 0;
}
void MatchCompleteState::writeMessage(PreShotMessage& message) {
    message.messageType = PreShotMessage::MessageType::preDetermined;
    message.message = "Match Complete";
}

const char* GameModeLoadingState::screenPath() const { return FlowManager::gameModeLoadingScreen; }

void GameModeLoadingState::onEnterState() {
    GolfGameState::onEnterState();
    auto* assets = AssetManager::instance();
    if (!UIManager::instance() || !assets) return;
    const std::string path = assets->constructAssetPath(false, screenPath(), ".blueprint");
    // Set before the loading begins, because that may settle at once and the flag would then stay
    // true.
    isLoadingScreen = true;
    openScreen(UIManager::instance()->loadViewIntoLayer(path, LayerType::Notification))
        .then([](const Ref<UIView>& view) {
            if (view) setState(view->node(), "hole");  // names it
        })
        .finally(this, [this] { isLoadingScreen = false; })
        .catchError(reportFailure);
}

// True from the request until the view is fully shown. It is false again if the loading fails,
// since no screen is stored then.
bool GameModeLoadingState::isComing() const { return isLoadingScreen || (screen && !screen->doneShowing); }

// --- before a shot

GolfCameraSequence* PreAimState::makeCamera() {
    // The putting camera takes no aiming information, so a stored camera position has no effect on
    // a putt.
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
    // Skips the entry of MessageState on purpose: that one would enter the interface, or call
    // uiDone, before the promises of this entry exist.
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
        // If no camera could be made, the callback runs at once and this half counts as finished.
        startCamera(camera, [done = cameraIsDone] { done.resolve(); });
    }
    if (ui && !skipUI)
        ui->enterState(*this);
    else
        uiIsDone.resolve();
    // Published before the wait is set up, because with both halves settled the wait may already
    // leave the state.
    eventBus().Publish(event);

    allOf<void>({cameraIsDone, uiIsDone}).then(this, [this, number = entry()] {
        if (isCurrentEntry(number)) raiseDoneEvent();
    });
}

void PreAimState::hurry() {
    // A skipped or finished message has settled its promise, so the interface is not bothered
    // again.
    if (ui && uiIsDone.isPending()) ui->hurry();
}

// The interface may report more than once, or after this half was skipped; a settled promise then
// stays as it is.
void PreAimState::uiDone() { uiIsDone.resolveIfPending(); }

}
