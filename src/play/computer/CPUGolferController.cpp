#include "play/computer/CPUGolferController.h"

#include "core/time/TimeUtil.h"
#include "physics/ground/GolfPhysicsUtils.h"

namespace Game {

static const ComponentClass<CPUGolferController> cpuGolferController("CPUGolferController");

namespace {

// The hidden golfer is removed once the answer has been given, even if the callback has begun another search.
template <class Result>
std::function<void(const Result&)> answeredBy(Ref<HiddenGolfer> player, std::function<void(const Result&)> callback) {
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
    auto publish = [this](const auto&) { CPUGolferTurn::publishShot(*simGolfer); };
    if (shotContext.aiRules == Rules::DESIRED_DISTANCE && shotContext.desiredDistanceMin > 0) {
        simulateToDistance(shotContext, publish, nullptr);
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
    opponentContext.terrainUnderBall.reset();
    opponentContext.ballStopTime.reset();
}

void CPUGolferController::noteBallAtRest(const GolfersBallSimCompleteEvent& event) {
    if (event.golfer->playerIndex == golfer->playerIndex || !event.golfer->ball->ballSimulation) return;
    const BallSimulation& shot = *event.golfer->ball->ballSimulation;
    if (GolfPhysicsUtils::isInTheCup(shot.position())) {
        opponentContext.sunkBall = true;
        return;
    }
    opponentContext.terrainUnderBall = GolfPhysicsUtils::GetTerrainBelowPosition(shot.position());
    opponentContext.ballStopTime = TimeUtil::now() + std::chrono::milliseconds(int(shot.elapsed * 1000));
}

}
