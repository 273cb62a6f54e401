/*
 * Plans shots for a computer golfer on a hidden copy of the visible one, so that the ball players
 * see stays where it is. A planner sets the aim, starts a search and waits in takeAnswer, which
 * leaves the outcome in simToUse, wasFound and wasCancelled. playShot turns simToUse into a
 * record, and letBallRest moves the hidden ball on for the next stroke. These members are shared
 * between the steps, so the order matters. One planner looks for a single shot at a distance, the
 * other repeats the steps until the hole is over.
 */
#include "play/computer/CPUGolferSim.h"

#include "core/time/TimeUtil.h"
#include "engine/random/Random.h"
#include "physics/ground/GolfPhysicsUtils.h"
#include "physics/ground/TerrainUtils.h"
#include "physics/shots/ShotDefault.h"
#include "play/input/ShotSetupManager.h"

namespace Game {

// The set-up gets an object of its own, because planning rewrites aim and power in it; with a
// shared one, the visible golfer's aim would change too. The visible golfer must already have a
// ball and a set-up, since both are read without a test.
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

// Tells whether all searches were silenced since this call, as they are when another hole is loaded.
static auto silencedFromNow() {
    // Remembers the manager's count of cancellations. If it was 4 at the call and is 5 later, the
    // searches were silenced in between. A manager that is gone counts as silenced too.
    return [searches = Ref<SimulationManager>(SimulationManager::instance()),
            before = SimulationManager::instance()->cancellations()] {
        return !searches || searches->cancellations() != before;
    };
}

Routine CPUGolferSim::takeAnswer(SimulationManager::FoundShot search) {
    // Cleared first, so that the simulation of an earlier stroke is not taken for the answer to
    // this search.
    simToUse = nullptr;
    wasFound = false;
    search.catchError(this, [](const Failure&) { return std::shared_ptr<BallSimulation>(); });  // it is read below
    const auto isSilenced = silencedFromNow();
    // A silenced search stays pending, so waiting for its result alone would not end.
    std::function<bool()> isOver = [search, isSilenced] { return !search.isPending() || isSilenced(); };
    co_await until(isOver);
    // The wait ends with a pending search only if that search was silenced. The golfer may also
    // have been removed meanwhile, and then nothing below may touch it.
    wasCancelled = !golfer || search.isPending();
    if (wasCancelled) co_return;
    wasFound = search.isResolved();
    if (wasFound)
        simToUse = search.value();
    else if (auto* failure = search.failure().as<NoShotFoundException>())
        simToUse = failure->bestSimulation;
    // From here on the golfer and the simulation share one set-up, so playShot locks in the very
    // values that the simulation was made with.
    if (simToUse) golfer->shotSetupData = simToUse->shotSetupData;
}

// The way out when no search helps: it runs within the call and always leaves a simulation in
// simToUse. It does not touch wasFound.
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
    simToUse = SimulationManager::instance()->simulateImmediately("Computer golfer", config, golfer->shotSetupData,
                                                                  ball.position(), ball.holePosition);
    // Callers read where the ball ended as soon as this returns, so the simulation is brought to
    // its end here and not over the next frames.
    simToUse->complete();
}

// Needs a simulation in simToUse, from takeAnswer or simulateAsSetUp, and does not test for it.
BallSimulationShotData CPUGolferSim::playShot(std::shared_ptr<ShotContext> context) {
    Ball& ball = *golfer->ball;
    // Asked before the shot is applied, so the answer cannot depend on what the shot changes.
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
    // A copy again, so that the next stroke does not write into the results of the recorded one.
    golfer->ball->shotResultsData = std::make_shared<ShotResultsDataModel>(*shot.shotResultsData);
}

void CPUGolferSimToDistance::execute(const ShotContext& shotContext, Golfer& newGolfer, Answer successCB,
                                     Answer failCB) {
    // The old routine has to end before the members change, or it would go on with the new golfer
    // and answer through the new callbacks.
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
    // The calls below get only the golfer, so the target has to be in its set-up before they
    // choose a club and a swing.
    golfer->shotSetupData->aimPosition = ball.holePosition;
    setups.handleSwingTypeChange(*golfer, SwingType::Full);
    setups.handleClubChange(*golfer, ClubType::Driver);
    setups.autoSelectClubAndSwingType(*golfer, false, false);
    const Duration time = std::chrono::seconds(MAX_SHOT_THINKING_TIME);
    co_await takeAnswer(SimulationManager::instance()->findDonutShot(
        *context, *golfer, time, context->desiredDistanceMin, context->desiredDistanceMax));
    std::optional<BallSimulationShotData> shot;
    // Decided before simulateAsSetUp can fill simToUse; afterwards, a mere fallback shot would
    // pass as a success.
    const bool isSuccess = isUsable();
    // After a cancellation the golfer may be gone, so nothing is played, and the failure callback
    // gets an empty record.
    if (!wasCancelled) {
        if (!simToUse) simulateAsSetUp();
        shot = playShot(context);
        letBallRest(*shot);
    }
    const Answer answer = isSuccess ? succeeded : failed;
    if (answer) answer(shot);
}

// A ball that drops has no distance to the cup and does not count. The best try of a search
// without a find does count, and the error test is applied only to a real find.
bool CPUGolferSimToDistance::isUsable() const {
    return simToUse && !simToUse->isSunk() && !(wasFound && simToUse->shouldStopBasedOnError());
}

// --- a whole hole

namespace {

constexpr int mostDraws = 20, mostSearches = 3;

bool isGreenBelow(const Vec3& place) { return TerrainUtils::isGreen(GolfPhysicsUtils::GetTerrainBelowPosition(place)); }
// Draws come from the world's generator, so that the same seed gives the same plan. An added,
// dropped or moved draw changes the shots that follow.
Random& luck() { return World::current().part<Random>(); }
float distanceToAim(const Golfer& golfer) {
    return glm::distance(golfer.ball->position(), golfer.shotSetupData->aimPosition);
}
float longestCarry(const Golfer& golfer) {
    return ShotSetupManager::getMaxClubDistanceForTerrainUnderBall(golfer, golfer.ball->currentTerrainUnderBall());
}

// Whoever needs many strokes needs them on the way, and not one putt after the other beside the cup. `left`: strokes,
// with this one. False: there is none to spare.
bool aimForSpareStrokes(Golfer& golfer, int left) {
    constexpr int putts = 2;
    constexpr float least = 0.4f, most = 0.6f;                        // of what the golfer could reach
    constexpr float nearGreen = 0.85f, pastIt = 1.1f, farAside = 12;  // degrees; where the way leads over water
    const Vec3 ball = golfer.ball->position(), way = golfer.ball->holePosition - ball, ahead = normalized(way);
    // The lower bound of 1 keeps the division below from a carry of zero.
    const float distance = glm::length(way), carry = std::max(longestCarry(golfer), 1.0f);
    // Two strokes are kept for putting, and the others must outnumber the full shots needed. For
    // 900 feet and a carry of 250, four shots are needed: with 7 strokes left, 5 remain and there
    // is one to spare; with 6 left, 4 remain and there is none.
    if (left - putts <= int(std::ceil(distance / carry))) return false;
    std::optional<Vec3> chosen;  // where there is nothing but the green, as far from the cup as possible
    const auto feetFromCup = [&](const Vec3& place) { return glm::distance(place, golfer.ball->holePosition); };
    for (int i = 0; i < mostDraws; ++i) {
        // The first ten draws lie on the straight line at 40 to 60 percent of the reach, the other
        // ten farther out and turned aside. With a carry of 250 feet and the cup 400 away, that is
        // 100 to 150 feet, then 212.5 to 275.
        const bool isOnWay = i < mostDraws / 2;
        const float share = isOnWay ? luck().between(least, most) : luck().between(nearGreen, pastIt),
                    turn = isOnWay ? 0 : luck().between(-farAside, farAside);
        const Vec3 place = ball + rotation(turn, engine::up) * ahead * std::min(distance, carry) * share;
        if (!ShotFinder::isValidTargetPosition(place)) continue;
        const bool isGreen = isGreenBelow(place);
        // A place off the green is taken at once and ends the search. One on the green is only
        // kept until a better one comes, which is one farther from the cup.
        if (!isGreen || !chosen || feetFromCup(place) > feetFromCup(*chosen)) chosen = place;
        if (!isGreen) break;
    }
    if (chosen) golfer.shotSetupData->aimPosition = computePositionOnGround(*chosen);
    return chosen.has_value();
}

}

void CPUGolferSimToScore::execute(std::shared_ptr<ShotContext> shotContext, Golfer& newGolfer, Answer callback,
                                  Answer failCB) {
    routines.stopAll();
    golfer = &newGolfer;
    plan = std::move(shotContext);
    succeeded = std::move(callback);
    failed = std::move(failCB);
    // A run that was stopped leaves its shots behind, and shotNumber is counted from this list.
    shots.clear();
    // All strokes of the hole draw on one time budget, which begins here.
    startTime = TimeUtil::now();
    routines.start(playHole());
}

void CPUGolferSimToScore::stopSimulations() {
    routines.stopAll();
    golfer = nullptr;
}

Routine CPUGolferSimToScore::playHole() {
    for (;;) {
        // Each stroke gets its own copy of the plan, as its record keeps the number of that
        // stroke, counted from 0.
        auto context = std::make_shared<ShotContext>(*plan);
        context->shotNumber = int(shots.size());
        co_await determineNextShotToTake(context);
        if (wasCancelled) break;
        const BallSimulationShotData& shot = shots.emplace_back(playShot(context));
        if (shot.ballSimulation->shouldStopBasedOnError()) break;
        // Compared with the strokes first asked for, since desiredStrokes may have grown. If 4
        // were planned and the ball drops with the fifth, desiredStrokes is 5 by then, but the
        // plan has failed.
        const bool isAsPlanned = int(shots.size()) == plan->origDesiredStrokes;
        const bool isOver = shot.ballSimulation->isSunk() || int(shots.size()) >= MAX_STROKES_ALLOWED;
        if (!shot.ballSimulation->isSunk()) {
            letBallRest(shot);
            // The planned last stroke missed, so one more is allowed. With 4 raised to 5, the next
            // stroke has shotNumber 4 and is again one that tries to sink the ball.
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
    for (auto& shot : shots) shot.shotContext->desiredStrokes = plan->desiredStrokes;
}

void CPUGolferSimToScore::answer(bool isSuccess) {
    // Everything is taken out of the members before the callback runs, because it may call execute
    // for the next hole. Clearing the golfer or moving the shots afterwards would wipe out that
    // new run.
    golfer = nullptr;
    const Answer callback = isSuccess ? succeeded : failed;
    const Shots played = std::move(shots);
    if (callback) callback(played);
}

Routine CPUGolferSimToScore::determineNextShotToTake(std::shared_ptr<ShotContext> context) {
    const Ball& ball = *golfer->ball;
    ShotSetupManager::instance()->setupInitialShot(*golfer, ball.position(), context->shotNumber > 0, true);
    const float distance = glm::distance(ball.position(), ball.holePosition);
    // shotNumber starts at 0, so in a plan of 4 the last stroke is number 3. It goes for the cup
    // only if one shot can reach it; otherwise, or if the search comes back with nothing,
    // findTargetShot brings the ball nearer.
    if (context->shotNumber >= context->desiredStrokes - 1 && distance < longestCarry(*golfer)) {
        co_await takeAnswer(
            SimulationManager::instance()->findShotToSink(*context, *golfer, *golfer->ball, durationAllowedForShot()));
        if (simToUse || wasCancelled) co_return;
    } else if (golfer->isPutting()) {
        constexpr float nearest = 3, farthest = 25, share = 0.8f;  // feet from the cup
        // From 20 feet the aim lies 3 to 16 feet from the cup. From 3 feet the share is only 2.4,
        // less than the nearest, so the range becomes 3 to 5.4.
        const float most = std::min(share * distance, farthest);
        golfer->shotSetupData->aimPosition =
            getRandomAimPosition(true, nearest, most < nearest ? most + nearest : most);
    }
    co_await findTargetShot(context);
}

Routine CPUGolferSimToScore::findTargetShot(std::shared_ptr<ShotContext> context) {
    constexpr float atCup = 0.5f, leastRadius = 4, radiusShare = 0.05f;
    const int left = context->desiredStrokes - context->shotNumber;
    const bool mayWaste = context->desiredStrokes > context->courseParams.par && !golfer->isPutting();
    // Without a search, which knows no place but fairway and green, and so would go on to the cup.
    for (int i = 0; i < mostSearches && mayWaste && aimForSpareStrokes(*golfer, left); ++i) {
        ShotSetupManager::instance()->autoSelectClubAndSwingType(*golfer, false, false);
        simulateAsSetUp();
        if (isCredibleMiss()) co_return;
        // No search is running here, but another hole may be loaded during the frame that is
        // waited for, so the check of takeAnswer is repeated by hand. playHole reads wasCancelled.
        const auto isSilenced = silencedFromNow();
        co_await nextFrame();
        wasCancelled = !golfer || isSilenced();
        if (wasCancelled) co_return;
    }
    for (int i = 0; i < mostSearches; ++i) {
        // An aim at the cup itself could sink the ball a stroke too early.
        if (glm::distance(golfer->shotSetupData->aimPosition, golfer->ball->holePosition) < atCup)
            golfer->shotSetupData->aimPosition = getWastedPuttTarget(false);
        // The radius is a twentieth of the way to the aim, but at least 4: 10 for 200 feet, and 4
        // instead of 3 for 60.
        co_await takeAnswer(findShot(*context, std::max(radiusShare * distanceToAim(*golfer), leastRadius)));
        if (simToUse || wasCancelled) co_return;
    }
    simulateAsSetUp();
}

// On the way, where it can be played on; not thrown back by a tree, and not beside the cup.
bool CPUGolferSimToScore::isCredibleMiss() const {
    constexpr float besideCup = 15;  // feet
    const Vec3 rest = simToUse->position();
    const float toCup = glm::distance(rest, golfer->ball->holePosition);
    // The hidden ball has not been moved yet, so distanceToHole is still measured from the start
    // of the stroke, and the ball must end nearer than that.
    return toCup > besideCup && toCup < golfer->ball->distanceToHole() && ShotFinder::isValidTargetPosition(rest) &&
           !simToUse->encounteredSimIssue();
}

SimulationManager::FoundShot CPUGolferSimToScore::findShot(const ShotContext& context, float finalClusterRadius) {
    constexpr float nearlyAll = 40, mostOfCarry = 0.9f;
    auto& searches = *SimulationManager::instance();
    const int strokes = context.desiredStrokes, left = strokes - context.shotNumber;
    const bool isPutting = golfer->isPutting(), isOverPar = strokes > context.courseParams.par;
    // With 3 strokes left, the next putt is to miss as well and this one may run farther past;
    // with 2 left, the next one should drop.
    if (isPutting && left > 1) golfer->shotSetupData->aimPosition = getWastedPuttTarget(left > 2);
    const float distance = distanceToAim(*golfer), carry = longestCarry(*golfer);
    const Duration time = durationAllowedForShot();

    if (isOverPar && !isPutting && left > 2)
        return searches.findMediumDistanceShot(context, *golfer, time, finalClusterRadius);
    if (isOverPar) return searches.findFullPowerShot(context, *golfer, time, finalClusterRadius);
    // Even with strokes to spare, the ball is not hit past a green that is near.
    const bool isFar = distance > carry / 2;
    if (!isPutting && ((left >= 3 && isFar) || carry - nearlyAll < distance))
        return searches.findFullPowerShotWithSpin(context, *golfer, time, finalClusterRadius);
    // With a carry of 250 this limit is 225, but full shots beyond 210 were caught above, so only
    // putts get here. With a carry of 500, a full shot of 455 feet with two strokes left passes
    // between 460 and 450.
    if (distance > mostOfCarry * carry) return searches.findFullPowerShot(context, *golfer, time, finalClusterRadius);
    return searches.findDistanceShot(context, *golfer, time, finalClusterRadius);
}

// A point a little beyond the cup, turned aside by a little more than the cup is wide: so people miss.
Vec3 CPUGolferSimToScore::getWastedPuttTarget(bool isNextWasted) const {
    const Vec3 ball = golfer->ball->position(), way = golfer->ball->holePosition - ball, ahead = normalized(way);
    const Vec3 aside = glm::cross(ahead, engine::up);
    const float distance = glm::length(way);
    // Grows by two thirds of a lid radius per foot: one radius up to 1.5 feet, two at 3 feet, and
    // three from 4.5 feet on.
    const float mostAside = std::clamp(distance / 3 * Cup::lidRadius * 2, Cup::lidRadius, 3 * Cup::lidRadius);
    const float inner = angleBetween(way, way + Cup::lidRadius * aside),
                outer = angleBetween(way, way + mostAside * aside);
    const float leastBeyond = isNextWasted ? 5 : 1, mostBeyond = isNextWasted ? 8 : 5;
    constexpr float share = 0.2f, spread = 0.5f;
    const Vec3 otherwise = getRandomAimPosition(true, 1, 5);
    for (int i = 0; i < mostDraws; ++i) {
        // From 20 feet this draws 2 to 6 feet, which the clamp below turns into 5 to 6 if the next
        // putt is wasted too, and into 2 to 5 if not.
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
    // Measured from the cup back towards the ball, so the point is on the near side and the putt
    // stays short.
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

Duration CPUGolferSimToScore::durationAllowedForShot() const {
    // Once 40 seconds are used up, each search still gets a quarter of a second, so late strokes
    // are not left without one.
    const bool isInTime = toSeconds(TimeUtil::now() - startTime) < MAX_OVERALL_THINK_TIME;
    return seconds(isInTime ? MAX_SHOT_THINKING_TIME : leastThinkingTime);
}

}
