/*
 * Plays shots for a computer golfer. A hidden golfer stands in for the visible one: searches and
 * trial shots run on it, and the chosen shot is announced through GolferTookShotEvent and
 * GolfersBallSimCompleteEvent. CPUGolferTurn does this as routines that wait for simulations
 * across frames, while CPUGolferController picks between such a turn and the searches for a score
 * or a distance. Each new thought stops the one before it. The controller also listens to the same
 * events to keep track of the opponent.
 */
#include "play/computer/CPUGolferController.h"

#include "camera/flight/BallFlightCameraSequence.h"
#include "camera/sequences/AimingCameraSequence.h"
#include "core/time/TimeUtil.h"
#include "engine/random/Random.h"
#include "physics/finders/PowerFinders.h"
#include "physics/ground/GolfPhysicsUtils.h"
#include "play/input/ShotSetupManager.h"
#include "play/input/SwingEvents.h"
#include "play/ui/PreAimStateUI.h"

namespace Game {

static const ComponentClass<CPUGolferController> cpuGolferController("CPUGolferController");
static const ComponentClass<AIGolferAimState> aimState("AIGolferAimState");
static const ComponentClass<AIGolferBallFlightState> ballFlightState("AIGolferBallFlightState");

Promise<> CPUGolferTurn::takeShotWhenReady(const ShotContext& context, Golfer& visibleGolfer) {
    // Ends an earlier turn and clears its hidden golfer before the new one begins.
    stop();
    visible = &visibleGolfer;
    Promise<> isTaken;
    routines.start(takeShot(context, isTaken));
    return isTaken;
}

void CPUGolferTurn::stop() {
    // The routines go first, so none of them resumes with a golfer that has been cleaned up.
    routines.stopAll();
    if (golfer) golfer->cleanup();
    golfer = nullptr;
}

// The context is taken by value, because the routine goes on after its caller has returned.
Routine CPUGolferTurn::takeShot(ShotContext context, Promise<> isTaken) {
    std::function<bool()> isAtRest = [this] { return !visible || !visible->ball->isBallInMotion(); };
    co_await until(isAtRest);
    // The wait also ends when the visible golfer is gone; then there is nobody to play for.
    if (!visible) co_return;
    const Instant thinkingStartTime = TimeUtil::now();
    golfer = &HiddenGolfer::standInFor(*visible);
    if (context.windForShotDelegate) {
        const Wind wind = context.windForShotDelegate();
        // The delegate is asked once and both golfers get the same wind, so the shot is planned in
        // the conditions that players see.
        for (Golfer* each : {visible.get(), golfer.get()}) each->setEffectiveWind(wind);
    }
    co_await determineNextShot(context);
    if (wasCancelled) co_return;
    // Time spent searching counts as thinking: with a delay of 3 s and a search of 1.2 s, 1.8 s
    // are left to wait. A longer search adds no wait.
    const float delay = context.thinkingDelay - float(toSeconds(TimeUtil::now() - thinkingStartTime));
    if (delay > 0) co_await waitReal(Seconds(delay));
    // Resolved before the attempts begin, so the caller hears that the golfer is ready, not that
    // the ball has stopped. A cancelled turn returns above without resolving it.
    isTaken.resolve();
    co_await attemptShot(context);
}

// Tries to hole the ball when the hole is within reach of the longest club for this terrain, and
// falls back to an arc towards the aim if that finds nothing.
Routine CPUGolferTurn::determineNextShot(ShotContext context) {
    const Ball& ball = *golfer->ball;
    ShotSetupManager::instance()->setupInitialShot(*golfer, ball.position(), context.shotNumber > 0, false);
    const float reach =
        ShotSetupManager::getMaxClubDistanceForTerrainUnderBall(*golfer, ball.currentTerrainUnderBall());
    if (glm::distance(ball.position(), ball.holePosition) < reach) {
        const Duration time = std::chrono::seconds(MAX_SINK_SHOT_TIME);
        co_await takeAnswer(SimulationManager::instance()->findShotToSink(*golfer->shotSetupData, *golfer, time));
        // A cancelled search must not lead on to the arc, which would start new work after the
        // cancellation.
        if (wasFound || wasCancelled) co_return;
    }
    co_await findArc();
}

// Searches for a launch towards the aim, as if the ground were flat.
Routine CPUGolferTurn::findArc() {
    const Ball& ball = *golfer->ball;
    auto& searches = *SimulationManager::instance();
    auto arc = searches.findArc(golfer->shotSetupData.get(), ball.getRadius(), ball.position(),
                                golfer->shotSetupData->aimPosition, ball.holePosition);
    // Notes the count of cancellations at the start. A cancelled arc is no longer stepped and
    // would never complete, so without the comparison this wait could go on for ever.
    std::function<bool()> isOver = [this, arc, before = searches.cancellations()] {
        return !golfer || arc->isComplete() || SimulationManager::instance()->cancellations() != before;
    };
    co_await until(isOver);
    wasCancelled = !golfer || !arc->isComplete();
    if (wasCancelled) co_return;
    // The search keeps the power it found apart from the setup, so it is written in before the
    // golfer takes the setup over.
    arc->setup->playerParameters.power = arc->resultPower;
    golfer->shotSetupData = arc->setup;
}

Routine CPUGolferTurn::attemptShot(ShotContext context) {
    const auto planned = golfer->shotSetupData;
    Ball& ball = *golfer->ball;
    for (int attempt = 1; attempt <= mostAttempts; ++attempt) {
        // Each attempt starts from a fresh copy of the plan, so the adjustments of one attempt do
        // not pile up on those of the last.
        golfer->shotSetupData = std::make_shared<ShotSetupDataModel>(*planned);
        const bool mustMiss =
            context.applyRuleAdjustments(golfer->shotSetupData->playerParameters, attempt,
                                         GolfGameSettings::instance()->currentHolePar, golfer->world().part<Random>());
        ball.lockInShot(golfer->shotSetupData, SimType::SimRecord);
        ball.launchBallSim();
        std::function<bool()> isOver = [this, sim = ball.ballSimulation,
                                        before = SimulationManager::instance()->cancellations()] {
            // `golfer` is tested first, since stop() clears it; the simulation is captured by
            // itself and stays valid for the test.
            return !golfer || sim->isSettled() || SimulationManager::instance()->cancellations() != before;
        };
        co_await until(isOver);
        if (!golfer || !ball.ballSimulation->isSettled()) co_return;
        // Another attempt is made only if the rules demand a miss and the ball went in. After the
        // last attempt the shot is published however it ended.
        if (!mustMiss || !ball.ballSimulation->isSunk()) break;
    }
    publishShot(*golfer);
    // Listeners may have stopped the turn while the shot was published, which clears `golfer`.
    if (golfer) golfer->cleanup();
}

void CPUGolferTurn::publishShot(Golfer& golfer) {
    // A listener to the first event may remove the golfer, so the second is sent only if the
    // reference still holds.
    const Ref<Golfer> player(golfer);
    eventBus().Publish(GolferTookShotEvent(&golfer));
    if (player) eventBus().Publish(GolfersBallSimCompleteEvent(&golfer));
}

// --- the whole hole, or a shot

namespace {

// The hidden golfer is removed once the answer has been given, even if the callback has begun another search.
template <class Result>
std::function<void(const Result&)> answeredBy(Ref<HiddenGolfer> player, std::function<void(const Result&)> callback) {
    // Captures this very hidden golfer and not the member simGolfer, which the callback may
    // already have pointed at another one.
    return [player, callback = std::move(callback)](const Result& result) {
        if (callback) callback(result);
        if (player) player->cleanup();
    };
}

}

void CPUGolferController::created() {
    golfer = node().get<Golfer>();
    golfer->ingamePlayerType = InGamePlayerType::CPU;
    eventBus().Subscribe<GolferTookShotEvent>(this, [this](const auto& event) { noteShot(event); });
    eventBus().Subscribe<GolfersBallSimCompleteEvent>(this, [this](const auto& event) { noteBallAtRest(event); });
}

HiddenGolfer& CPUGolferController::beginThought() {
    // Has to come first: it cleans up the golfer in simGolfer, which would otherwise be the new
    // one.
    stopPlayingHole();
    simGolfer = &HiddenGolfer::standInFor(*golfer);
    return *simGolfer;
}

void CPUGolferController::stopPlayingHole() {
    cpuSimToScore.stopSimulations();
    cpuSimToDistance.stopSimulations();
    turn.stop();
    if (simGolfer) simGolfer->cleanup();
}

void CPUGolferController::simulateToScore(std::shared_ptr<ShotContext> shotContext,
                                          CPUGolferSimToScore::Answer successCB, CPUGolferSimToScore::Answer failCB) {
    HiddenGolfer& player = beginThought();
    cpuSimToScore.execute(std::move(shotContext), player, answeredBy(simGolfer, std::move(successCB)),
                          answeredBy(simGolfer, std::move(failCB)));
}

void CPUGolferController::simulateToDistance(const ShotContext& shotContext, CPUGolferSimToDistance::Answer successCB,
                                             CPUGolferSimToDistance::Answer failCB) {
    HiddenGolfer& player = beginThought();
    cpuSimToDistance.execute(shotContext, player, answeredBy(simGolfer, std::move(successCB)),
                             answeredBy(simGolfer, std::move(failCB)));
}

Promise<> CPUGolferController::takeShotWhenReady(const ShotContext& shotContext) {
    using Rules = ShotContext::AiRules;
    // simGolfer is still there when this runs, because answeredBy() cleans up only after the
    // callback.
    auto publish = [this](const auto&) { CPUGolferTurn::publishShot(*simGolfer); };
    // A rule counts only with a positive target: DESIRED_DISTANCE with a minimum of 0 falls
    // through to an ordinary turn.
    if (shotContext.aiRules == Rules::DESIRED_DISTANCE && shotContext.desiredDistanceMin > 0) {
        simulateToDistance(shotContext, publish, nullptr);
        // Resolved at once, while the search may still be running; the shot itself arrives later
        // through the events. If the search fails, nothing is published.
        return Promise<>::resolved();
    }
    if (shotContext.aiRules == Rules::DESIRED_STROKES && shotContext.desiredStrokes > 0) {
        simulateToScore(std::make_shared<ShotContext>(shotContext), publish, nullptr);
        return Promise<>::resolved();
    }
    stopPlayingHole();
    return turn.takeShotWhenReady(shotContext, *golfer);
}

// A hidden golfer has the player index of the golfer it stands in for, so its shots are not the opponent's.
void CPUGolferController::noteShot(const GolferTookShotEvent& event) {
    if (event.golfer->playerIndex == golfer->playerIndex) return;
    ++opponentContext.shotNumber;
    // The opponent's ball is moving now, so where and when it stopped is unknown until
    // noteBallAtRest().
    opponentContext.terrainUnderBall.reset();
    opponentContext.ballStopTime.reset();
}

void CPUGolferController::noteBallAtRest(const GolfersBallSimCompleteEvent& event) {
    // Skips the golfer's own shots, and an opponent's ball that has no simulation to read a
    // resting place from.
    if (event.golfer->playerIndex == golfer->playerIndex || !event.golfer->ball->ballSimulation) return;
    const BallSimulation& shot = *event.golfer->ball->ballSimulation;
    if (GolfPhysicsUtils::isInTheCup(shot.position())) {
        opponentContext.sunkBall = true;
        return;
    }
    opponentContext.terrainUnderBall = GolfPhysicsUtils::GetTerrainBelowPosition(shot.position());
    // The simulation settles ahead of the flight that players watch, so its length is added to the
    // present: an elapsed time of 6.25 s puts the stop 6250 ms from now.
    opponentContext.ballStopTime = TimeUtil::now() + std::chrono::milliseconds(int(shot.elapsed * 1000));
}

// --- as players see it

void AIGolferState::load() { makeUI<PreAimStateUI>("PreAimStateUI"); }

// The camera is started before the message is shown, and a state without a UI still gets its
// camera.
void AIGolferState::onEnterState() {
    GolfGameState::onEnterState();
    loadCameras();
    if (stateUI) stateUI->enterState(*this);
}

void AIGolferState::loadCameras() {
    if (ball->shotResultsData->isBallInCup) return;
    // makeCamera() is called only while the state holds no sequence; after that the held one is
    // started again.
    startCamera(cameraSequence ? cameraSequence.get() : makeCamera(), [] {});
}

GolfCameraSequence* AIGolferAimState::makeCamera() {
    auto* camera = cameraMgr->CreateSequence<AimingCameraSequence>("AimingCamera");
    if (camera) camera->transitionType = CamTransitionType::FADEIN;
    return camera;
}

GolfCameraSequence* AIGolferBallFlightState::makeCamera() {
    return cameraMgr->CreateSequence<BallFlightCameraSequence>("BallFlightCamera");
}

}
