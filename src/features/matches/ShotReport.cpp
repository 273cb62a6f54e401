/*
 * Fills a shot report from the golfer's state after the shot. reportShot() first lets
 * reportFlight() write how the flight ended, then adds setup, replay and results, and for stroke
 * play also where the ball lies next. The ball's simulation, setup and recorder must all exist by
 * then.
 */
#include "features/matches/ShotReport.h"

#include "physics/finders/GolferBase.h"
#include "play/modes/GolfGameModeBaseDriver.h"

namespace Game {

void reportFlight(UserShotTakenAction& report, const BallSimulation& flight, const Vec3& holePosition) {
    report.ballInHole = flight.isSunk();
    report.ballShotTime = flight.elapsed;
    // A sunk ball counts as exactly 0 away, wherever the simulation left it.
    report.distToHole = report.ballInHole ? 0 : glm::distance(holePosition, flight.position());
    if (auto* settings = GolfGameSettings::instance()) report.par = settings->currentHolePar;
}

void reportShot(UserShotTakenAction& report, const Golfer& golfer) {
    const Ball& ball = *golfer.ball;
    reportFlight(report, *ball.ballSimulation, ball.holePosition);
    // A copy: the golfer aims the next shot with the same object, while this one may still wait for the network.
    report.shotSetupData = std::make_shared<ShotSetupDataModel>(*ball.shotSetupData);
    report.shotReplayData = ball.shotRecorder->replay;
    const ShotResultsDataModel& results = report.shotReplayData->results;
    report.shotDistance = results.totalDistance;
    report.statShotType = GolfGameModeBaseDriver::determineStatShotType(golfer);
    report.activePinIds = golfer.getEquippedPinIds().value_or(std::vector<std::string>());
    auto* stroke = dynamic_cast<StrokePlayUserShotTakenAction*>(&report);
    if (!stroke) return;
    const auto next = GolfGameModeBaseDriver::getBallPositionForNextShot(ball, results);
    // The relocation flag needs golfer.teeShot() as well; on other shots the new position alone
    // tells of the move.
    stroke->ballSetupData = {next.position, next.hadToRelocateBall && golfer.teeShot()};
}

}
