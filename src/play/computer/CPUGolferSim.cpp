#include "play/computer/CPUGolferSim.h"

#include "physics/shots/ShotDefault.h"
#include "play/input/ShotSetupManager.h"

namespace Game {

HiddenGolfer& HiddenGolfer::standInFor(const Golfer& visible) {
    auto& golfer = Node::create("hidden golfer", &visible.node()).add<HiddenGolfer>();
    golfer.ingamePlayerType = InGamePlayerType::CPU_SIM;
    golfer.playerIndex = visible.playerIndex;
    golfer.totalMaxTrophies = visible.totalMaxTrophies;
    golfer.clubBag = visible.clubBag;
    golfer.allInventoryPins = visible.allInventoryPins;
    golfer.equippedPins = visible.equippedPins;
    golfer.shotSetupData = std::make_shared<ShotSetupDataModel>(*visible.shotSetupData);

    Ball& ball = *Ball::createDummyBall();
    ball.node().setParent(&golfer.node());
    golfer.ball = &ball;
    golfer.setBall(visible.inventoryBall, false);
    if (visible.inventoryBall && visible.inventoryBall->config)
        golfer.shotSetupData->ballParameters.updateBallConfig(visible.inventoryBall->ballId,
                                                              visible.inventoryBall->config->corMult);
    if (auto pins = golfer.getEquippedPinIds()) golfer.shotSetupData->pinParameters.updatePinConfig(std::move(*pins));
    ball.holePosition = visible.ball->holePosition;
    ball.placeBallAtPosition(visible.ball->position());
    *ball.shotResultsData = *visible.ball->shotResultsData;
    return golfer;
}

bool HiddenGolfer::playsWithoutFlag() const {
    constexpr float shortPutt = 15;  // feet
    return isPutting() && ball->distanceToHole() <= shortPutt;
}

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

void CPUGolferSimToDistance::execute(const ShotContext& shotContext, Golfer& newGolfer, Answer successCB,
                                     Answer failCB) {
    routines.stopAll();
    golfer = &newGolfer;
    succeeded = std::move(successCB);
    failed = std::move(failCB);
    routines.start(findShot(std::make_shared<ShotContext>(shotContext)));
}

void CPUGolferSimToDistance::stopSimulations() {
    routines.stopAll();
    golfer = nullptr;
}

Routine CPUGolferSimToDistance::findShot(std::shared_ptr<ShotContext> context) {
    auto& setups = *ShotSetupManager::instance();
    Ball& ball = *golfer->ball;
    ball.placeBallAtPosition(ball.position());
    golfer->shotSetupData->aimPosition = ball.holePosition;
    setups.handleSwingTypeChange(*golfer, SwingType::Full);
    setups.handleClubChange(*golfer, ClubType::Driver);
    setups.autoSelectClubAndSwingType(*golfer, false, false);
    const Duration time = std::chrono::seconds(MAX_SHOT_THINKING_TIME);
    co_await takeAnswer(SimulationManager::instance()->findDonutShot(
        *context, *golfer, time, context->desiredDistanceMin, context->desiredDistanceMax));
    std::optional<BallSimulationShotData> shot;
    const bool isSuccess = isUsable();
    if (!wasCancelled) {
        if (!simToUse) simulateAsSetUp();
        shot = playShot(context);
        letBallRest(*shot);
    }
    const Answer answer = isSuccess ? succeeded : failed;
    if (answer) answer(shot);
}

bool CPUGolferSimToDistance::isUsable() const {
    return simToUse && !simToUse->isSunk() && !(wasFound && simToUse->shouldStopBasedOnError());
}

}
