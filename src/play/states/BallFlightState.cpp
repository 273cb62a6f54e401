/*
 * Plays one shot from launch to rest and raises done once its two halves, camera and interface,
 * have both settled their promises. Entering the state subscribes to ball and camera events,
 * starts the camera, launches the ball and then waits. While that goes on, update can cut it short
 * through endNow, for a touch after the result or because the time is up. The wait compares the
 * number of its entry, so one left over from an earlier entry does nothing. Leaving the state
 * drops the listeners for pauses, results and camera cuts and stops the clock.
 */
#include "play/states/BallFlightState.h"

#include "camera/InputPanZoomRotate.h"
#include "camera/flight/BallFlightCameraSequence.h"
#include "camera/flight/PuttingRollCameraSequence.h"
#include "camera/flight/TappableCameraSequence.h"
#include "core/AnalyticsServiceApi.h"
#include "core/time/TimeUtil.h"
#include "engine/text/PlainText.h"
#include "physics/ground/GolfPhysicsUtils.h"
#include "play/input/SwingEvents.h"
#include "play/modes/GolfGameModeBaseDriver.h"
#include "play/ui/BallFlightStateUI.h"
#include "presentation/effects/EffectsController.h"

namespace Game {

static const ComponentClass<BallFlightState> ballFlightStateClass("BallFlightState");

void BallFlightState::load() { ui = makeUI<BallFlightStateUI>("BallFlightStateUI"); }
SwingShotType BallFlightState::shotQuality() const { return ui ? ui->shotQuality : SwingShotType::NORMAL; }

GolfCameraSequence* BallFlightState::makeCamera() {
    // Loom physics win over putting, so a putt in mini golf gets the mini golf camera. The
    // checkpoint may have been set before this camera existed, so it is handed over here.
    if (ballLoomPhysics) {
        auto* flight = cameraMgr->CreateSequence<MiniGolfFlightCameraSequence>("MiniGolfFlightCamera");
        if (flight) flight->updateTargetCheckpoint(latestCheckpoint);
        return flight;
    }
    if (golfer->isPutting()) return cameraMgr->CreateSequence<PuttingRollCameraSequence>("PuttingRollCamera");
    return cameraMgr->CreateSequence<BallFlightCameraSequence>("BallFlightCamera");
}

// A camera may finish while it is being started, and the state is left as soon as camera and interface are done. So the
// promises are made first, and the code that waits for them comes last.
void BallFlightState::onEnterState() {
    GolfGameState::onEnterState();
    cameraDone = Promise<>("flight camera");
    uiCanExit = Promise<>("flight interface");
    // Without an interface nobody would settle this half, and the camera alone decides when the
    // state is done.
    if (!ui) uiCanExit.resolve();
    filmedFor = 0;
    isFlightPaused = hasStopped = false;
    ShotResultEvents::current().onShotResultsComplete.subscribe(
        this, [this](Ball& which, HoleResult, const ShotResultEvents::Data&, int) { hasStopped |= ball == &which; });
    auto& paused = Ball::events().onBallTogglePaused;
    paused.subscribe(this, [this](Ball& which, bool isPaused) { handleBallPaused(which, isPaused); });
    cameraCuts = eventBus().Subscribe<CameraCutToSequenceEvent>(this, [this](const CameraCutToSequenceEvent& cut) {
        auto* tappable = dynamic_cast<TappableCameraSequence*>(cut.cutCameraSequence);
        if (ui) ui->setCameraTip(tappable && tappable->canTrackInputs());
    });
    // The callback holds its own copy of the promise, so it can only settle the entry that it was
    // made for. The promise may be settled by then, because endNow settles it too.
    startCamera(makeCamera(), [done = cameraDone] { done.resolveIfPending(); });
    launchBall();
    if (ui) {
        ui->uiCanExitPromise = uiCanExit;
        ui->enterState(*this);
    }
    allOf<void>({cameraDone, uiCanExit}).then(this, [this, number = entry()] {
        if (!isCurrentEntry(number)) return;
        // An entry can end while the ball still rolls, after a timeout for example. The ball is
        // then moved to the end of its recorded path before anyone hears that the state is done.
        if (ball && ball->isBallInMotion()) ball->forceBallToEndOfReplayData();
        if (isCurrentEntry(number)) raiseDoneEvent();  // those who heard of the result may have gone on
    });
}

void BallFlightState::launchBall() {
    eventBus().Publish(GolferTookShotEvent(golfer.get()));
    ball->lockInShot(golfer->shotSetupData, SimType::SimRecord);
    if (ballLoomPhysics) ball->setBallLoomPhysics(*ballLoomPhysics);
    ball->launchBallSim();
    ball->launch();
    if (auto* mode = GolfGameModeBaseDriver::running(); mode && golfer->isLocal()) mode->gear().lockIn();
    // The golfer is captured with the handler, so the event names the one who took this shot even
    // if the state has been given another golfer by then. The handler removes itself when it first
    // runs.
    if (auto simulation = ball->ballSimulation)
        simulation->onFinalized.subscribe(this, [this, shooter = golfer](BallSimulation& finished) {
            finished.onFinalized.unsubscribe(this);
            eventBus().Publish(GolfersBallSimCompleteEvent(shooter.get()));
        });
}

MiniGolfFlightCameraSequence* BallFlightState::miniGolfCamera() const {
    return dynamic_cast<MiniGolfFlightCameraSequence*>(cameraSequence.get());
}
void BallFlightState::updateTargetCheckpoint(const Place& checkpoint) {
    // Kept even while another camera films, because makeCamera passes it to the next mini golf
    // camera.
    latestCheckpoint = checkpoint;
    if (auto* flight = miniGolfCamera()) flight->updateTargetCheckpoint(checkpoint);
}
void BallFlightState::updateCurrentStationaryCam(const std::optional<Place>& camera) {
    if (auto* flight = miniGolfCamera()) flight->updateCurrentStationaryCam(camera);
}
void BallFlightState::setupTransparencyChecker() {
    if (auto* flight = miniGolfCamera()) flight->setupTransparencyChecker();
}

// Either promise may be settled already.
void BallFlightState::endNow() {
    // Cancelling drops the state's listener first, so the camera's end no longer settles
    // cameraDone and that has to be done by hand below.
    cancelCamera();
    // Settling one promise can finish the wait, and a listener may then enter this state again
    // with new promises. The copies make sure that the second call still reaches the old ones.
    const Promise<> camera = cameraDone, interface = uiCanExit;
    camera.resolveIfPending();
    interface.resolveIfPending();
}

void BallFlightState::update() {
    if (cancelled || !ball) return;
    // A player who taps once the ball lies still has seen enough.
    if (hasStopped && isCourseTouched(world())) return endNow();
    if (ui && ui->showsInfo())
        ui->setInfoText(numberText(ball->shotResultsData->totalDistance / GolfPhysicsUtils::YARDS_TO_FEET) + " yds\n");
    // This asks whether the clock is running, not whether it is above zero: a fresh entry holds 0
    // and still counts.
    if (!cameraSequence || !filmedFor) return;
    // A frame of 5 seconds counts as 1. With such frames the 35th brings the clock to exactly 35,
    // which is not yet over the limit, and the 36th ends the flight.
    constexpr float longestFrame = 1;  // second; in a longer one, the window was minimised or the machine slept
    *filmedFor += std::min(world().time.realDelta, longestFrame);
    if (*filmedFor > MAX_BALLFLIGHT_TIME_SECONDS) timeOut();
}

// The report is posted before endNow, because ending the state can run shutDown, which empties
// filmedFor.
void BallFlightState::timeOut() {
    auto place = [](const Vec3& v) { return Json::list({v.x, v.y, v.z}); };
    const auto& settings = *GolfGameSettings::instance();
    AnalyticsUtils::post("ballflight-timeout",
                         {{"COURSE", settings.currentCourseAssetName},
                          {"HOLE", settings.currentHoleNumber},
                          {"BALL_POSITION", place(ball->position())},
                          {"BALL_VELOCITY", place(ball->velocity)},
                          {"WAIT_TIME", TimeUtilFormatter::timeRemainingFormat(
                                            std::chrono::duration_cast<Duration>(Seconds(*filmedFor)))}});
    endNow();
}

void BallFlightState::handleBallPaused(const Ball& which, bool isPaused) {
    // The order of the tests matters. Another ball's pause leaves the flag alone, while our own is
    // stored even without an interface. A repeated report changes nothing: after false, a first
    // true shows the text and a second true returns here.
    if (ball != &which || std::exchange(isFlightPaused, isPaused) == isPaused || !ui) return;
    if (isPaused)
        ui->showWaitingForServerText();
    else
        ui->hideWaitingForServerText(0s);
}

void BallFlightState::shutDown(Leaving) {
    GolfGameState::shutDown(Leaving::Cancelled);  // nobody needs its camera any more
    if (auto* effects = EffectsController::current()) effects->clearAnyStaticBallTrailPS(ball.get());
    filmedFor.reset();
    Ball::events().onBallTogglePaused.unsubscribe(this);
    ShotResultEvents::current().onShotResultsComplete.unsubscribe(this);
    eventBus().Unsubscribe(std::exchange(cameraCuts, {}));
}

}
