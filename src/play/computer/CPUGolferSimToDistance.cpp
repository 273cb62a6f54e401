/*
 * Looks for one shot whose ball rests within a range of distances from the cup, and hands its
 * record to one of two callbacks. execute starts findShot as a routine, which waits in the
 * inherited takeAnswer and then reads simToUse, wasFound and wasCancelled.
 */
#include "play/computer/CPUGolferSimToDistance.h"

#include "play/input/ShotSetupManager.h"

namespace Game {

void CPUGolferSimToDistance::execute(const ShotContext& shotContext, Golfer& newGolfer, Answer successCB,
                                     Answer failCB) {
    routines.stopAll();
    golfer = &newGolfer;
    succeeded = std::move(successCB);
    failed = std::move(failCB);
    // The routine works on a copy of the context, so the caller's object may change or go away
    // during the search.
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
    // Must come before simulateAsSetUp, which fills simToUse even though the search had nothing to
    // offer.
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
