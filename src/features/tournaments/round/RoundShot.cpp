#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "features/replay/GameModeEvents.h"
#include "features/tournaments/round/ApproachScore.h"
#include "features/tournaments/round/TournamentGameModeController.h"
#include "models/User.h"
#include "physics/ground/GolfPhysicsUtils.h"
#include "physics/ground/TerrainUtils.h"

// What is told of a shot, and what it earns.
namespace Game {

// Only a shot that reaches the green or the cup.
std::optional<GIRData> TournamentGameModeController::scoreShot() const {
    const auto& points = tournamentInfo->config->tiebreakerPoints;
    const Ball& ball = *golfer->ball;
    if (!points || !ball.ballSimulation) return std::nullopt;
    const Vec3 rest = ball.ballSimulation->lastState.position;
    const bool isHoled = ball.ballSimulation->isSunk();
    const bool isApproach = TerrainUtils::isApproach(ball.currentTerrainUnderBall(),
                                                     GolfPhysicsUtils::GetTerrainBelowPosition(rest));
    if (!isHoled && !isApproach) return std::nullopt;
    Vec3 way = ball.holePosition - rest;
    way.y = 0;
    const Approach approach{.strokes = shotNumber, .par = GolfGameSettings::instance()->currentHolePar,
                            .isHoled = isHoled, .feetToInnerLip = glm::length(way) - Cup::innerLip};
    return approach.score(*points);
}

// The flight has been computed; what is seen follows it. The first approach decides a hole for good. While the server has
// not answered, the ball flies on for a moment, and then waits in the air.
void TournamentGameModeController::reportShot() {
    shotGIR = holeGIR.gir == GreenInRegulationType::NONE ? scoreShot() : std::nullopt;
    if (shotGIR) holeGIR = *shotGIR, tieBreakerScore = shotGIR->tieBreakerScore;
    Ball& ball = *golfer->ball;
    const auto player = getService<UserServiceApi>().getUser();
    eventBus().Publish(GameModeShotSetupEvent(
        match().localUserId, shotNumber - 1, currentHoleIndex, ball.shotRecorder->replay,
        std::make_shared<ShotSetupDataModel>(*ball.shotSetupData), wind, user->inventory,
        player && player->h2hUserData ? player->h2hUserData->getTotalMaxTrophies() : 0, 0, holeAttempt));
    const auto isReceived = std::make_shared<bool>(false);
    ball.ballFlightPredicate = [this, isReceived, flying = &ball] {  // which goes with this mode
        return *isReceived || flying->replayElapsed < shotAckGracePeriodSeconds || shotAckGracePeriodSeconds <= 0;
    };
    addDebugDumpItem(EventItem("SendShotTakenAction: Player=LOCAL HoleIndex=" + std::to_string(currentHoleIndex)));
    const GIRData told = shotGIR.value_or(GIRData());
    const Promise<> sent = tournamentService->sendShotTakenAction(*golfer, currentHoleIndex, holeAttempt,
                                                                  told.tieBreakerScore, told.gir);
    sent.then(this, [isReceived] { *isReceived = true; }).catchError([](const Failure&) {});
    logFailure(sent, "sendShotTakenAction");
    if (shotGIR)
        eventBus().Publish(
            GIRShotSetDataEvent(match().localUserId, shotNumber - 1, *shotGIR, currentHoleIndex, holeAttempt));
}

void TournamentGameModeController::handleOnBallStopped(Golfer& player) {
    if (&player != golfer.get() || hasEnded) return;
    const auto data = shotGIR ? std::make_shared<const GIRData>(*shotGIR) : nullptr;
    raiseShotResultsComplete(*golfer->ball, determineHoleResult(shotNumber), data, shotNumber);
}

}
