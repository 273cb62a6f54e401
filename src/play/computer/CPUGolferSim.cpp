#include "play/computer/CPUGolferSim.h"

#include "physics/shots/ShotDefault.h"
#include "play/input/ShotSetupManager.h"

namespace Game {

Routine CPUGolferSim::takeAnswer(SimulationManager::FoundShot search) {
    simToUse = nullptr;
    wasFound = false;
    search.catchError(this, [](const Failure&) { return std::shared_ptr<BallSimulation>(); });  // it is read below
    auto isSilenced = [searches = Ref<SimulationManager>(SimulationManager::instance()),
                       before = SimulationManager::instance()->cancellations()] {
        return !searches || searches->cancellations() != before;
    };
    std::function<bool()> isOver = [search, isSilenced] { return !search.isPending() || isSilenced(); };
    co_await until(isOver);
    wasCancelled = !golfer || search.isPending();
    if (wasCancelled) co_return;
    wasFound = search.isResolved();
    if (wasFound)
        simToUse = search.value();
    else if (auto* failure = search.failure().as<NoShotFoundException>())
        simToUse = failure->bestSimulation;
    if (simToUse) golfer->shotSetupData = simToUse->shotSetupData;
}

void CPUGolferSim::simulateAsSetUp() {
    const Ball& ball = *golfer->ball;
    ShotSetupDataModel& setup = *golfer->shotSetupData;
    setup.shot = std::make_shared<ShotDefault>(ball.position(), setup.aimPosition);
    setup.playerParameters.power = golfer->isPutting()
                                       ? ShotSetupManager::getInitialPutterPower(ball.position(), setup.aimPosition)
                                       : ShotSetupManager::computePowerNow(setup, ball.position());
    simulate();
}

void CPUGolferSim::simulate() {
    const Ball& ball = *golfer->ball;
    BallSimConfig config = ball.setupBallSimConfig(*golfer->shotSetupData, SimType::SimRecord);
    config.recordInternally = true;
    config.ignoreFlag = golfer->playsWithoutFlag();
    simToUse = SimulationManager::instance()->simulateImmediately("Computer golfer", config, golfer->shotSetupData,
                                                                  ball.position(), ball.holePosition);
    simToUse->complete();
}

BallSimulationShotData CPUGolferSim::playShot(std::shared_ptr<ShotContext> context) {
    Ball& ball = *golfer->ball;
    const bool isTeeShot = golfer->teeShot();
    ball.lockInShot(golfer->shotSetupData, SimType::SimRecord);
    ball.applyBallSim(simToUse);
    auto shot = BallSimulationShotData::create(std::move(context), ball, isTeeShot);
    // This ball never plays the shot back, so its own results would stay as they were at the start.
    shot.shotResultsData = std::make_shared<ShotResultsDataModel>(shot.shotRecorder->replay->results);
    return shot;
}

void CPUGolferSim::letBallRest(const BallSimulationShotData& shot) {
    // The next shot changes the set-up in place, so the record keeps the old one and the golfer gets a copy.
    golfer->shotSetupData = std::make_shared<ShotSetupDataModel>(*golfer->shotSetupData);
    golfer->ball->placeBallAtPosition(shot.shotRecorder->replay->lastSnapshot().position);
    golfer->ball->shotResultsData = std::make_shared<ShotResultsDataModel>(*shot.shotResultsData);
}

}
