#include "play/computer/CPUGolferTurn.h"

#include "core/time/TimeUtil.h"
#include "engine/random/Random.h"
#include "physics/finders/PowerFinders.h"
#include "play/input/GolferEvents.h"
#include "play/input/ShotSetupManager.h"

namespace Game {

Promise<> CPUGolferTurn::takeShotWhenReady(const ShotContext& context, Golfer& visibleGolfer) {
    stop();
    visible = &visibleGolfer;
    Promise<> isTaken;
    routines.start(takeShot(context, isTaken));
    return isTaken;
}

void CPUGolferTurn::stop() {
    routines.stopAll();
    if (golfer) golfer->cleanup();
    golfer = nullptr;
}

Routine CPUGolferTurn::takeShot(ShotContext context, Promise<> isTaken) {
    // Also true once the visible golfer is gone, so that the wait can end; the check after it then
    // leaves without resolving the promise.
    std::function<bool()> isAtRest = [this] { return !visible || !visible->ball->isBallInMotion(); };
    co_await until(isAtRest);
    if (!visible) co_return;
    const Instant thinkingStartTime = TimeUtil::now();
    golfer = &HiddenGolfer::standInFor(*visible);
    if (context.windForShotDelegate) {
        const Wind wind = context.windForShotDelegate();
        for (Golfer* each : {visible.get(), golfer.get()}) each->setEffectiveWind(wind);
    }
    co_await determineNextShot(context);
    if (wasCancelled) co_return;
    // Search time counts towards the delay: with a delay of 3 seconds and a search of 1.2, 1.8
    // remain. A longer search leaves a negative rest and no wait.
    const float delay = context.thinkingDelay - float(toSeconds(TimeUtil::now() - thinkingStartTime));
    if (delay > 0) co_await waitReal(Seconds(delay));
    isTaken.resolve();
    co_await attemptShot(context);
}

Routine CPUGolferTurn::determineNextShot(ShotContext context) {
    const Ball& ball = *golfer->ball;
    ShotSetupManager::instance()->setupInitialShot(*golfer, ball.position(), context.shotNumber > 0, false);
    const float reach =
        ShotSetupManager::getMaxClubDistanceForTerrainUnderBall(*golfer, ball.currentTerrainUnderBall());
    // Sinking is tried only if the cup is nearer than the longest club goes from this lie. Without
    // a find the arc search follows as fallback.
    if (glm::distance(ball.position(), ball.holePosition) < reach) {
        const Duration time = std::chrono::seconds(MAX_SINK_SHOT_TIME);
        co_await takeAnswer(SimulationManager::instance()->findShotToSink(*golfer->shotSetupData, *golfer, time));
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
    std::function<bool()> isOver = [this, arc, before = searches.cancellations()] {
        return !golfer || arc->isComplete() || SimulationManager::instance()->cancellations() != before;
    };
    co_await until(isOver);
    // Completion decides, not the count: an arc that is complete is used even if searches were
    // cancelled in the meantime.
    wasCancelled = !golfer || !arc->isComplete();
    if (wasCancelled) co_return;
    arc->setup->playerParameters.power = arc->resultPower;
    golfer->shotSetupData = arc->setup;
}

Routine CPUGolferTurn::attemptShot(ShotContext context) {
    const auto planned = golfer->shotSetupData;
    Ball& ball = *golfer->ball;
    for (int attempt = 1; attempt <= mostAttempts; ++attempt) {
        // Each attempt adjusts a fresh copy, so changes made for one attempt don't add up in the
        // next.
        golfer->shotSetupData = std::make_shared<ShotSetupDataModel>(*planned);
        const bool mustMiss =
            context.applyRuleAdjustments(golfer->shotSetupData->playerParameters, attempt,
                                         GolfGameSettings::instance()->currentHolePar, golfer->world().part<Random>());
        ball.lockInShot(golfer->shotSetupData, SimType::SimRecord);
        ball.ballSimConfig.ignoreFlag = golfer->playsWithoutFlag();
        ball.launchBallSim();
        std::function<bool()> isOver = [this, sim = ball.ballSimulation,
                                        before = SimulationManager::instance()->cancellations()] {
            return !golfer || sim->isSettled() || SimulationManager::instance()->cancellations() != before;
        };
        co_await until(isOver);
        // The golfer is tested first because `ball` refers to an object below its node. An
        // unsettled simulation was cancelled, and nothing is published.
        if (!golfer || !ball.ballSimulation->isSettled()) co_return;
        if (!mustMiss || !ball.ballSimulation->isSunk()) break;
    }
    publishShot(*golfer);
    if (golfer) golfer->cleanup();
}

void CPUGolferTurn::publishShot(Golfer& golfer) {
    const Ref<Golfer> player(golfer);
    GolferTookShotEvent taken;
    taken.golfer = &golfer;
    eventBus().Publish(taken);
    // A handler of the first event may have removed the golfer; then the second is not sent.
    if (!player) return;
    GolfersBallSimCompleteEvent complete;
    complete.golfer = &golfer;
    eventBus().Publish(complete);
}

}
