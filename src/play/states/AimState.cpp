/*
 * Runs the aiming half of a shot: finger drags and gear changes move `aim`, and whatever moves it
 * asks shotLine for a new preview. That preview needs a power which is estimated beside the game,
 * so the line is drawn later, from lateUpdate. Fingers that do not hold the ring turn, zoom or pan
 * the camera, and these moves are published as events. Golfer and ball have to be set before
 * onEnterState, or the entry stops early. In a replay the player's fingers are left unconnected.
 */
#include "play/states/AimState.h"

#include "account/UserServiceApi.h"
#include "camera/sequences/AimingCameraSequence.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "engine/text/PlainText.h"
#include "physics/simulation/SimulationManager.h"
#include "play/input/AimMarks.h"
#include "play/input/DraggedAim.h"
#include "play/input/InputDrag.h"
#include "play/input/ShotPreviewLineController.h"
#include "play/input/ShotSetupManager.h"
#include "play/input/SwingEvents.h"
#include "play/modes/GameModeManager.h"
#include "play/modes/GearInPlay.h"
#include "play/states/AimSwingState.h"
#include "play/ui/AimingStateUI.h"
#include "play/ui/TutorialBox.h"

namespace Game {

static const ComponentClass<AimState> aimStateClass("AimState");

void AimState::created() {
    GolfGameState::created();
    aimingInput = node().add<AimingInput>();  // its own one: states of the last mode may still be on this node
    // Only enabled() turns it on, so the input goes on and off with this state.
    aimingInput->setEnabled(false);
    isReplay = GameModeManager::isReplayGameMode();
}

void AimState::internal_load() {
    GolfGameState::internal_load();
    // With other load data the cast gives null: owner stays empty, and takeShot and the ring hint
    // then do nothing.
    if (auto* data = dynamic_cast<AimSwingSubStateLoadData*>(objectData.get())) {
        owner = data->aimSwingState;
        uiContainer = data->uiContainer;
    }
    // A golfer that is known by now is handed on here; later ones come through setGolfer.
    if (golfer) aim.setGolfer(*golfer);
}

void AimState::load() {
    aimingStateUI = makeUI<AimingStateUI>("AimingStateUI", uiContainer.get());
    if (!isReplay) {
        InputDrag& drag = *aimingInput->drag;
        // takesHold is more than a test: it also hands mouse2Aimer over to be filled, and the
        // updates of the drag rely on that offset.
        drag.conditionsDelegate = [this] { return takesHold(); };
        drag.onDragBeginEvent.subscribe(this, [this] { onDragBegin(aimingInput->drag->getMousePosition()); });
        drag.onDragUpdatedEvent.subscribe(this, [this] { onDragUpdate(aimingInput->drag->getMousePosition()); });
        drag.onDragEndEvent.subscribe(this, [this] { onDragEnd(); });
    }
    followGear();
    EventHub::instance()->subscribe<AimArcUpdatedEvent>(this, [this](const AimArcUpdatedEvent& event) {
        if (getGolfer()) ShotSetupManager::instance()->handleAimingArcUpdated(*getGolfer(), *event.shotSetupData);
    });
    eventBus().Subscribe<RequestFindShotToSinkBallEvent>(
        this, [this](const RequestFindShotToSinkBallEvent&) { findShotToSinkBall(); });
}

void AimState::followGear() {
    auto& hub = *EventHub::instance();
    // Gear can change while this state is off. The aim is moved at once, but no line is drawn
    // then, so gearChanged makes the next entry place the aim again. An event without a ball only
    // sets the flag.
    hub.subscribe<SelectedGamePlayBallEvent>(this, [this](const SelectedGamePlayBallEvent& event) {
        if (event.inventoryBall) rePositionAim(event.inventoryBall.get());
        gearChanged = true;
    });
    const auto changed = [this](const auto&) {
        rePositionAim();
        gearChanged = true;
    };
    hub.subscribe<SelectedGamePlayPinEvent>(this, changed);
    hub.subscribe<SelectedGamePlayClubsEvent>(this, changed);
}

void AimState::destroyed() {
    shotLine.stopRenderStepper();
    if (aimingInput) aimingInput->destroy();
}

void AimState::setGolfer(Golfer& newGolfer) {
    GolfGameState::setGolfer(newGolfer);
    aim.setGolfer(newGolfer);
    // Without a ball the view keeps the origin it had before.
    if (ball) aimingInput->panZoomRotate->origin = ball->holePosition;
}

void AimState::enabled() { aimingInput->setEnabled(true); }
void AimState::disabled() {
    if (aimingInput) aimingInput->setEnabled(false);
}

void AimState::onEnterState() {
    GolfGameState::onEnterState();
    if (!golfer || !ball) return;
    ball->node().setActive(true);
    const auto* users = serviceIfAny<UserServiceApi>();
    if (users && !isReplay)  // a replay's mode knows whose shot it is
        golfer->setAvatarInfo(users->getUserId().value_or(""), false);
    golfer->displayAvatar(true);

    aim.show();
    if (cameraMgr) {
        // A sequence that is already set is used as it is. aimingCamera is then not set here, and
        // while it is null, zoom, rotation and pan do nothing.
        if (!cameraSequence) {
            aimingCamera = cameraMgr->CreateSequence<AimingCameraSequence>("AimingCamera");
            aimingCamera->transitionType = CamTransitionType::NONE;
            cameraSequence = aimingCamera;
        }
        cameraSequence->golfer = golfer;
        cameraSequence->ball = ball;
        // Cutting only when another sequence is running avoids starting the same one again.
        if (cameraMgr->CurrentSequence() != cameraSequence.get()) cameraMgr->CutToSequence(*cameraSequence);
        aimingInput->panZoomRotate->cameraContext = cameraMgr->CurrentCamera();
    }
    // Forgets the set-up that was shown last. Without this, coming back with an unchanged aim
    // would look like no change, and no line would be drawn.
    shotLine.reset();
    renderShotPreviewLine();
    if (aimingStateUI) aimingStateUI->enterState(*this);
    // The flag is cleared as it is read, so one change of gear moves the aim at one entry only.
    if (std::exchange(gearChanged, false)) rePositionAim();
    if (!isReplay) tellAboutTheRing();
}

// Repeats the hint until the player has dragged the ring once.
void AimState::tellAboutTheRing() {
    constexpr Seconds between{4};
    if (isLearned(Gesture::Aim)) return;
    // Each round plans the next: the hint comes after 4 seconds, then after 8, 12 and so on. A
    // round that falls into a drag or an open ball window stays silent but keeps the chain going.
    // The chain ends once the gesture is learned or shutDown kills the tween.
    ringHint = callLater(this, between, [this] {
                   if (owner && !isDragging() && !isBallAdjustWindowOpen)
                       owner->showAimSwingStateStatusMessage(translate("game", "message.drag-ring"));
                   tellAboutTheRing();
               }).onRealTime();
}

void AimState::shutDown(Leaving how) {
    // Has to come before stopRenderStepper: settlePower computes only if an estimate is still
    // running, and stopping clears that sign. A cancelled aim leads to no shot and needs no power.
    if (how == Leaving::Exited && golfer && ball) shotLine.settlePower(*golfer);
    shotLine.stopRenderStepper();
    ringHint.kill();
    aimingCamera = nullptr;
    GolfGameState::shutDown(Leaving::Cancelled);  // nobody needs its camera any more
    if (golfer) golfer->displayAvatar(false);
    aim.hide();
    const auto* settings = GolfGameSettings::instance();
    // Without settings the line is cleared too; only the debug setting keeps it.
    if (auto* preview = ShotPreviewLineController::current();
        preview && !(settings && settings->debugSettings.leaveShotPreviewLine))
        preview->reset();
}

void AimState::takeShot() {
    if (owner) owner->takeShot();
}

// The hold belongs to the class DraggedAim, not to this state's `aim`, so it is shared by all
// aims.
bool AimState::isDragging() const { return DraggedAim::isHeld(); }

std::optional<Pair<Vec3, Vec3>> AimState::getAimingCameraInfo() const {
    const Node* camera = cameraSequence ? cameraSequence->CameraTransform() : nullptr;
    if (!camera) return {};
    return Pair<Vec3, Vec3>{camera->position(), camera->forward()};
}

// --- the aim under the finger

bool AimState::takesHold() {
    // A second finger means a gesture for the view, so the ring is not taken while one is down.
    if (aimingInput->isNavigating() || world().part<Input>().pointers().size() > 1 || !cameraMgr) return false;
    const auto finger = aimingInput->drag->getMousePosition();
    return finger && GolfAimerPositionUtil::isMouseInsideCursor(*finger, cameraMgr->CurrentCamera(), mouse2Aimer);
}

void AimState::onDragBegin(const std::optional<Vec2>& position) {
    // Comes first, so that isDragging() is already true when subscribers hear of the start.
    DraggedAim::hold();
    const auto point = handleAimingCursorPositionUpdated(position);
    BallDragStartEvent event;
    // NaN stands for no position, since 0, 0 is a real pixel in the corner.
    event.position = point ? Vec3(*point, 0) : Vec3(NAN);
    eventBus().Publish(event);
}

void AimState::onDragUpdate(const std::optional<Vec2>& position) { handleAimingCursorPositionUpdated(position); }

// The result tells whether the position could be used, not whether the aim moved: it is the given
// position, or none if the finger, the golfer or the ball is missing.
std::optional<Vec2> AimState::handleAimingCursorPositionUpdated(const std::optional<Vec2>& position) {
    if (!position || !golfer || !ball) return {};
    if (aim.follow(*position, mouse2Aimer)) renderShotPreviewLine();
    return position;
}

void AimState::onDragEnd() {
    // Any finished drag counts as learned, even one that left the ring where it was; the next
    // round of the hint then stops.
    if (!isReplay) learn(Gesture::Aim);
    if (aim.letGo()) renderShotPreviewLine();
}

void AimState::rePositionAim(const InventoryBall* inventoryBall) {
    if (aim.rePositionAim(inventoryBall)) renderShotPreviewLine();
}

// --- the way that the ball would take

void AimState::renderShotPreviewLine() {
    // Calls that come while the state is off are dropped; onEnterState asks for the line again.
    if (isEnabled() && golfer && ball) shotLine.renderShotPreviewLine(*golfer);
}

void AimState::findShotToSinkBall() {
    auto* preview = ShotPreviewLineController::current();
    if (!golfer || !ball || !preview) return;
    // Works on a copy, so that taking the wind away does not change the set-up the player will
    // shoot with.
    auto setup = std::make_shared<ShotSetupDataModel>(*golfer->shotSetupData);
    setup->wind = Wind();
    preview->reset();
    SimulationManager::instance()
        ->findShotToSink(*setup, *golfer, 8s)
        .then(this,
              [this](const std::shared_ptr<BallSimulation>& shot) {
                  // The answer comes later, when the preview may be gone or the aim left, so both
                  // are looked up again here. No shot found ends it as well.
                  const auto recorder = shot ? shot->internalRecorder : nullptr;
                  auto* line = ShotPreviewLineController::current();
                  if (!recorder || !line || !isEnabled()) return;
                  // The aimers move only for a shot that goes in and touches something on its way;
                  // they are put where it first comes down. Any other shot with a recorder is
                  // still drawn.
                  if (recorder->replay->sunk && recorder->replay->getCollisionCount() > 0) {
                      const Vec3 place = recorder->replay->getFirstCollision()->position;
                      if (TargetAimer* target = TargetAimer::current()) target->setPosition(place);
                      if (FDCAimer* cursor = FDCAimer::current()) cursor->setPosition(place);
                  }
                  // Uses the scale on which the normal line has BallGuide / 100: a stat of 40
                  // gives 0.4 there, and 1 here is what a stat of 100 would give.
                  line->setAmountToRenderAfterFirstBounce(1);
                  line->renderShotPreviewLine(ball->position(), ball->holePosition, *shot->shotSetupData, recorder);
              })
        .ifPossible();
}

// --- each frame

// Runs after all fingers have been read.
void AimState::lateUpdate() {
    // While the ring is held or the ball window is open the view stands still, but the line below
    // is drawn all the same.
    if (!isReplay && !isDragging() && !isBallAdjustWindowOpen && cameraMgr && cameraMgr->CurrentCamera()) navigate();
    if (ball) shotLine.drawWaiting(*ball);
}

void AimState::navigate() {
    // Smaller values count as no gesture: a pinch of 0.000005 moves nothing and publishes nothing.
    // The three gestures are tested apart, so one frame can zoom, turn and pan together.
    constexpr float leastGesture = 1e-5f;
    if (const float pinch = aimingInput->getTwoFingerPinchDelta(); std::abs(pinch) > leastGesture)
        updateCameraZoom(pinch);
    if (const float turn = aimingInput->getRotationDelta(); std::abs(turn) > leastGesture) updateCameraRotation(turn);
    if (const auto place = aimingInput->getPanPosition()) updateCameraPan(*place);
}

void AimState::updateCameraZoom(float pinchDelta) {
    // Without the camera the event is left out too, so subscribers hear only of moves that were
    // passed to it.
    if (!aimingCamera) return;
    aimingCamera->combinedPinchZoom(pinchDelta);
    InputZoomEvent event;
    event.delta = pinchDelta;
    eventBus().Publish(event);
}
void AimState::updateCameraRotation(float rotationDelta) {
    if (!aimingCamera) return;
    aimingCamera->rotateDelta(rotationDelta);
    InputRotationEvent event;
    event.delta = rotationDelta;
    eventBus().Publish(event);
}
void AimState::updateCameraPan(const Vec3& panPosition) {
    if (!aimingCamera) return;
    aimingCamera->pan(panPosition);
    InputPanEvent event;
    event.delta = panPosition;
    eventBus().Publish(event);
}

// The figures for developers.
void AimState::update() {
    if (!aimingStateUI || !aimingStateUI->isInfoTextActive()) return;
    const TargetAimer* target = TargetAimer::current();
    if (!golfer || !ball || !target || !golfer->selectedClub) return;
    const Club& club = *golfer->selectedClub;
    const auto pan = aimingInput->getPanPosition().value_or(Vec3(0));
    aimingStateUI->setInfoText(
        formatted("Dist To Hole %.2f yds\nDist To Target %.2f yds\n", ball->distanceToOuterLip() / 3,
                  glm::distance(ball->position(), target->Position()) / 3) +
        "SwingType " + std::string(enumText(golfer->shotSetupData->shotParameters.swingType)) + " Club " +
        std::string(enumText(club.clubType)) + " clubid " + (club.config() ? club.config()->clubId : "") +
        formatted("\nPan: %.1f %.1f %.1f\nZoom: %.4f\nRotate %.4f\n", pan.x, pan.y, pan.z,
                  aimingInput->getTwoFingerPinchDelta(), aimingInput->getRotationDelta()));
}

}
