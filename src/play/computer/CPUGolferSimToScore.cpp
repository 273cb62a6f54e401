/*
 * Plays a hole stroke by stroke on a hidden ball, so that it drops with the planned one. playHole
 * loops: determineNextShotToTake leaves a simulation in simToUse, playShot records it, and
 * letBallRest puts the ball where the next stroke starts. The strokes share the list of shots, the
 * plan and one time budget that execute starts. The run ends with a single answer, when the ball
 * drops, the strokes run out, or a stroke is cancelled or goes wrong.
 */
#include "play/computer/CPUGolferSimToScore.h"

#include "core/time/TimeUtil.h"
#include "engine/random/Random.h"
#include "physics/ground/GolfPhysicsUtils.h"
#include "physics/ground/TerrainUtils.h"
#include "play/input/ShotSetupManager.h"

namespace Game {

namespace {

constexpr int mostDraws = 20, mostSearches = 3;

bool isGreenBelow(const Vec3& place) { return TerrainUtils::isGreen(GolfPhysicsUtils::GetTerrainBelowPosition(place)); }
Random& luck() { return World::current().part<Random>(); }
float distanceToAim(const Golfer& golfer) {
    return glm::distance(golfer.ball->position(), golfer.shotSetupData->aimPosition);
}
// Depends on the ground under the ball, so it has to be asked again after each stroke.
float longestCarry(const Golfer& golfer) {
    return ShotSetupManager::getMaxClubDistanceForTerrainUnderBall(golfer, golfer.ball->currentTerrainUnderBall());
}

}

void CPUGolferSimToScore::execute(std::shared_ptr<ShotContext> shotContext, Golfer& newGolfer, Answer callback,
                                  Answer failCB) {
    routines.stopAll();
    golfer = &newGolfer;
    // The plan stays shared with the caller, who therefore sees it when raiseDesiredStrokes adds a
    // stroke.
    plan = std::move(shotContext);
    succeeded = std::move(callback);
    failed = std::move(failCB);
    shots.clear();
    startTime = TimeUtil::now();
    routines.start(playHole());
}

void CPUGolferSimToScore::stopSimulations() {
    routines.stopAll();
    golfer = nullptr;
}

Routine CPUGolferSimToScore::playHole() {
    for (;;) {
        auto context = std::make_shared<ShotContext>(*plan);
        context->shotNumber = int(shots.size());
        co_await determineNextShotToTake(context);
        if (wasCancelled) break;
        // The reference points into the list, so it must not be used once answer has moved the
        // shots away.
        const BallSimulationShotData& shot = shots.emplace_back(playShot(context));
        // The shot that went wrong is already in the list and goes out with the failure.
        if (shot.ballSimulation->shouldStopBasedOnError()) break;
        const bool isAsPlanned = int(shots.size()) == plan->origDesiredStrokes;
        const bool isOver = shot.ballSimulation->isSunk() || int(shots.size()) >= MAX_STROKES_ALLOWED;
        if (!shot.ballSimulation->isSunk()) {
            letBallRest(shot);
            if (int(shots.size()) == plan->desiredStrokes) raiseDesiredStrokes();
        }
        if (!isOver) continue;
        answer(isAsPlanned);
        co_return;
    }
    answer(false);
}

void CPUGolferSimToScore::raiseDesiredStrokes() {
    ++plan->desiredStrokes;
    // The records made so far are changed too, so that all shots of a hole name the same number of
    // strokes.
    for (auto& shot : shots) shot.shotContext->desiredStrokes = plan->desiredStrokes;
}

void CPUGolferSimToScore::answer(bool isSuccess) {
    golfer = nullptr;
    const Answer callback = isSuccess ? succeeded : failed;
    // Moved out first, since the callback may start another hole, and execute clears the list.
    const Shots played = std::move(shots);
    if (callback) callback(played);
}

Routine CPUGolferSimToScore::determineNextShotToTake(std::shared_ptr<ShotContext> context) {
    const Ball& ball = *golfer->ball;
    ShotSetupManager::instance()->setupInitialShot(*golfer, ball.position(), context->shotNumber > 0, true);
    const float distance = glm::distance(ball.position(), ball.holePosition);
    // When the time is used up, there is no search for the cup and no new putting aim; the stroke
    // goes on with the aim that setupInitialShot left.
    if (secsRemainingUntilOutOfTime() > 0) {
        if (context->shotNumber >= context->desiredStrokes - 1 && distance < longestCarry(*golfer)) {
            co_await takeAnswer(SimulationManager::instance()->findShotToSink(*context, *golfer, *golfer->ball,
                                                                              durationAllowedForShot()));
            if (simToUse || wasCancelled) co_return;
        } else if (golfer->isPutting()) {
            constexpr float nearest = 3, farthest = 25, share = 0.8f;  // feet from the cup
            const float most = std::min(share * distance, farthest);
            golfer->shotSetupData->aimPosition =
                getRandomAimPosition(true, nearest, most < nearest ? most + nearest : most);
        }
    }
    co_await findTargetShot(context);
}

Routine CPUGolferSimToScore::findTargetShot(std::shared_ptr<ShotContext> context) {
    constexpr float atCup = 0.5f, leastRadius = 4, radiusShare = 0.05f;
    for (int i = 0; i < mostSearches; ++i) {
        if (glm::distance(golfer->shotSetupData->aimPosition, golfer->ball->holePosition) < atCup)
            golfer->shotSetupData->aimPosition = getWastedPuttTarget();
        co_await takeAnswer(findShot(*context, std::max(radiusShare * distanceToAim(*golfer), leastRadius)));
        if (simToUse || wasCancelled) co_return;
    }
    // Reached when three searches brought not even a best try. playShot needs a simulation, so the
    // shot is then played as it is set up.
    simulateAsSetUp();
}

SimulationManager::FoundShot CPUGolferSimToScore::findShot(const ShotContext& context, float finalClusterRadius) {
    constexpr float nearlyAll = 40, mostOfCarry = 0.9f;
    auto& searches = *SimulationManager::instance();
    const int strokes = context.desiredStrokes, left = strokes - context.shotNumber;
    const bool isPutting = golfer->isPutting(), isOverPar = strokes > context.courseParams.par;
    // This replaces the aim before the distance is measured, so the choice of a search below goes
    // by the new target.
    if (isPutting && left > 1) golfer->shotSetupData->aimPosition = getWastedPuttTarget();
    const float distance = distanceToAim(*golfer), carry = longestCarry(*golfer);
    const Duration time = durationAllowedForShot();

    if (isOverPar && !isPutting && left > 2)
        return searches.findMediumDistanceShot(context, *golfer, time, finalClusterRadius);
    if (isOverPar) return searches.findFullPowerShot(context, *golfer, time, finalClusterRadius);
    // Even with strokes to spare, the ball is not hit past a green that is near.
    const bool isFar = distance > carry / 2;
    // With a carry of 250 feet, a full shot beyond 210 gets here in any case, and one beyond 125
    // if at least three strokes are left.
    if (!isPutting && ((left >= 3 && isFar) || carry - nearlyAll < distance))
        return searches.findFullPowerShotWithSpin(context, *golfer, time, finalClusterRadius);
    if (distance > mostOfCarry * carry) return searches.findFullPowerShot(context, *golfer, time, finalClusterRadius);
    return searches.findDistanceShot(context, *golfer, time, finalClusterRadius);
}

// A point beyond the cup, turned aside by a little more than the cup is wide.
Vec3 CPUGolferSimToScore::getWastedPuttTarget() const {
    const Vec3 ball = golfer->ball->position(), way = golfer->ball->holePosition - ball, ahead = normalized(way);
    const Vec3 aside = glm::cross(ahead, engine::up);
    const float distance = glm::length(way);
    const float mostAside = std::clamp(distance / 3 * Cup::lidRadius * 2, Cup::lidRadius, 3 * Cup::lidRadius);
    // Both angles are seen from the ball: the inner one just passes the edge of the lid, the outer
    // one goes up to three radii aside.
    const float inner = angleBetween(way, way + Cup::lidRadius * aside),
                outer = angleBetween(way, way + mostAside * aside);
    // From 20 feet the draw is 11.25 to 18.75 feet past the cup, cut to 15 at most. From 2 feet it
    // stays below 2 and is raised to that.
    constexpr float leastBeyond = 2, mostBeyond = 15, share = 0.75f, spread = 0.25f;
    // Drawn even when it is not needed. Moving it behind the loop would shift the random numbers
    // of the later draws, and with them the shots of a given seed.
    const Vec3 otherwise = getRandomAimPosition(true, 1, 5);
    for (int i = 0; i < mostDraws; ++i) {
        const float beyond = luck().between(share * distance * (1 - spread), share * distance * (1 + spread));
        const float turn = luck().between(inner, outer) * (luck().between(-1.0f, 1.0f) < 0 ? -1.0f : 1.0f);
        const Vec3 place =
            ball + rotation(turn, engine::up) * ahead * (distance + std::clamp(beyond, leastBeyond, mostBeyond));
        if (isGreenBelow(place)) return place;
    }
    return otherwise;
}

Vec3 CPUGolferSimToScore::getRandomPositionFromHole(float min, float max) const {
    const Vec3 cup = golfer->ball->holePosition;
    const float distance = luck().between(min, max),
                turn = luck().between(-MAX_DEVIATION_FROM_DIR, MAX_DEVIATION_FROM_DIR);
    // The direction runs from the cup to the ball, so the point lies on the near side, at 25 feet
    // about 2 feet off the line at most.
    return cup + rotation(turn, engine::up) * normalized(golfer->ball->position() - cup) * distance;
}

// Returns the aim of the set-up if no random point lies on the green.
Vec3 CPUGolferSimToScore::getRandomAimPosition(bool onGreenOnly, float min, float max) const {
    for (int i = 0; i < mostDraws; ++i) {
        const Vec3 place = golfer->ball->getValidBallPosition(getRandomPositionFromHole(min, max));
        if (!onGreenOnly || isGreenBelow(place)) return computePositionOnGround(place);
    }
    return golfer->shotSetupData->aimPosition;
}

float CPUGolferSimToScore::secsRemainingUntilOutOfTime() const {
    // Stops at zero, so that a hole that takes longer does not hand a negative time to the
    // searches.
    return std::max(0.0f, MAX_OVERALL_THINK_TIME - float(toSeconds(TimeUtil::now() - startTime)));
}

Duration CPUGolferSimToScore::durationAllowedForShot() const {
    // Two seconds as long as the budget allows, then what is left of it: after 39.5 seconds a
    // search gets 500 milliseconds, and after 40 none.
    return std::chrono::milliseconds(int(1000 * std::min(secsRemainingUntilOutOfTime(), MAX_SHOT_THINKING_TIME)));
}

}
