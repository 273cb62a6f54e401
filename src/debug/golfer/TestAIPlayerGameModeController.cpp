/*
 * Plays a list of golfer tests one after another and shows the results. beginLoad takes the tests
 * and chooses the first hole, and afterLoad starts the routine playTests. For each play, playTest
 * brings the hole, sets up ball and wind, asks the computer golfer, waits for its shots, judges
 * and shows them, and adds a row to the results. The routine and the golfer's callbacks work
 * together through members: `current` is the test, `order` its task, `shots` the answer and `row`
 * the result so far. The run finishes in `end`, after the last test or when the player goes back.
 */
#include "debug/golfer/TestAIPlayerGameModeController.h"

#include "core/services/ServiceLocator.h"
#include "engine/log/Log.h"
#include "engine/math/ContentHash.h"
#include "engine/random/Random.h"
#include "engine/text/PlainText.h"
#include "models/GameDataServiceApi.h"
#include "physics/course/CourseManager.h"
#include "physics/course/GolfTee.h"
#include "physics/course/LoadHoleManager.h"
#include "play/computer/CPUGolferController.h"
#include "play/input/ShotSetupManager.h"
#include "play/modes/GearInPlay.h"
#include "ui/views/ViewExample.h"

namespace Game {

namespace {

const ComponentClass<TestAIPlayerGameModeController> golferTestModeClass("TestAIPlayerGameModeController");

const ViewExample golferTestExample(testAIPlayerGameMode,
                                    [] { return ViewData(GolferTests{GameTestCreator::createHoleTests("heron 3")}); });

constexpr Seconds betweenShots = 1s;  // time to see where the ball lies
constexpr float atOnce = 1000;        // playback speed that goes straight to the end
constexpr int linesShown = 3;

// Takes the asset that the test names, else the one in the game data. If the data or the course
// are not there, the course id itself serves as the asset name.
std::string assetOf(const CourseTestInfo& info) {
    if (!info.asset.empty()) return info.asset;
    const auto data = getService<GameDataServiceApi>().getCachedGlobalGameData();
    const auto* course = data ? data->courseConfig.get(info.course) : nullptr;
    return course ? (*course)->asset : info.course;
}

std::string joined(std::span<const std::string> texts, std::string_view between) {
    std::string text;
    for (const auto& each : texts) text.append(text.empty() ? "" : between).append(each);
    return text;
}

}

void TestAIPlayerGameModeController::describe(Fields<TestAIPlayerGameModeController>& f) {
    f.inherit<HoleGameMode>();
    f("progress", &TestAIPlayerGameModeController::progress);
    f("lines", &TestAIPlayerGameModeController::lines);
    f("summary", &TestAIPlayerGameModeController::summary);
    f("columns", &TestAIPlayerGameModeController::columns);
    f("running", &TestAIPlayerGameModeController::running);
    f("ended", &TestAIPlayerGameModeController::ended);
    f.method("onBack", &TestAIPlayerGameModeController::onBack);
}

// --- loading and leaving

void TestAIPlayerGameModeController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                               const ViewData& restoreState) {
    if (const auto* given = data.as<GolferTests>()) tests = given->tests, seed = given->seed;
    // Checked before tests.front() below, which needs at least one test.
    if (tests.empty()) throw std::runtime_error("There is no test to play");
    // A seed of 0 means that none was given. The 1 keeps the new seed from being 0 as well. It is
    // shown at the end, so that the same run can be started again.
    if (!seed) seed = 1 + std::uint64_t(toSeconds(world().clock().utc().time_since_epoch()));
    // The test and its hole are chosen before the base class begins to load, because the first
    // hole is loaded together with the mode.
    current = tests.front();
    chooseItsHole();
    AITestGameModeController::beginLoad(loadPromise, data, restoreState);
}

void TestAIPlayerGameModeController::createGameStates() {
    AITestGameModeController::createGameStates();
    aimState = gameStateMgr->createGameState<AIGolferAimState>(this);
    flightState = gameStateMgr->createGameState<AIGolferBallFlightState>(this);
}

void TestAIPlayerGameModeController::afterLoad() {
    AITestGameModeController::afterLoad();
    run = startRoutine(playTests());
    raiseReadyToShow();
}

void TestAIPlayerGameModeController::leave() {
    // The routine works with the golfer and the hole, so it is stopped before the base class
    // leaves them.
    stopRoutine(run);
    AITestGameModeController::leave();
}

// Going back during the run ends the tests and shows the results so far; going back again leaves
// the mode. A test that is stopped before playTest adds its row does not appear in the results.
void TestAIPlayerGameModeController::onBack() {
    if (hasEnded) return exitMode();
    stopRoutine(run);
    cpuGolfer->stopPlayingHole();
    end();
}

// --- the hole

bool TestAIPlayerGameModeController::chooseItsHole() {
    const CourseTestInfo& info = current->courseTestInfo;
    auto& settings = *GolfGameSettings::instance();
    const std::string asset = assetOf(info);
    // Set even if the hole stays, because two tests of the same hole may give a different par.
    settings.currentHolePar = info.par;
    // Gives false if the right hole is there already. A hole that failed to load is not `isThere`,
    // so the next test that needs it tries again.
    if (hole == HoleState::isThere && settings.currentCourseAssetName == asset &&
        settings.currentHoleNumber == info.hole)
        return false;
    chooseHole(asset, info.hole);
    return true;
}

// A hole that does not load counts as an error in the results, even if it is the first hole.
void TestAIPlayerGameModeController::onHoleLoadedComplete(bool success) {
    hole = success ? HoleState::isThere : HoleState::isMissing;
    // The promise is resolved even after a failure, so that the mode opens and can report it. The
    // exchange empties it, so later loads only change `hole`, for which bringItsHole waits.
    if (const auto first = std::exchange(holeLoadingPromise, std::nullopt)) first->resolve();
}

Routine TestAIPlayerGameModeController::bringItsHole() {
    const bool isFirst = results.rows().empty();  // this hole was loaded with the mode
    // chooseItsHole comes first in the condition, because it also sets the par for the first test.
    // If the first hole is missing, it is not loaded a second time here, and playTest notes the
    // error.
    if (!chooseItsHole() || isFirst) co_return;
    // Set before loadHole, so that an answer that comes during the call is not overwritten and
    // then waited for without end.
    hole = HoleState::isComing;
    loadHole();
    std::function<bool()> hasCome = [this] { return hole != HoleState::isComing; };
    co_await until(hasCome);
}

// --- one test after the other

Routine TestAIPlayerGameModeController::playTests() {
    for (place = 0; place < tests.size(); ++place) {
        current = tests[place];
        auto policy = current->playUntilCondition;
        // A test without a policy is played once.
        if (!policy) policy = std::make_shared<PlayOnce>(false);
        while (policy->shouldContinuePlaying() && policy->shouldRepeatTest()) {
            co_await playTest();
            // `row` still holds the result of the test that has just been played, because the
            // report gets a copy.
            policy->handleTestComplete(row.result == GameTestReport::Result::Passed,
                                       row.result == GameTestReport::Result::Error);
        }
    }
    end();
}

Routine TestAIPlayerGameModeController::playTest() {
    const CourseTestInfo& info = current->courseTestInfo;
    row = {.hole = info.course + " " + std::to_string(info.hole), .tee = info.teeType(), .pin = info.pinType()};
    // An answer left from the last test would end the wait below at once.
    shots.reset();
    co_await bringItsHole();
    if (hole == HoleState::isMissing) fail("the hole does not load");
    isBusy = true;
    if (hole == HoleState::isThere && begin()) {
        showProgress();
        // The golfer may think until this moment in real time. After that the test counts as an
        // error and the run goes on.
        const double patience = world().time.real + mostThought.count();
        std::function<bool()> isThought = [this, patience] { return shots || world().time.real > patience; };
        co_await until(isThought);
        if (shots) {
            judge();
            co_await showShots();
        } else {
            // The search has to end here: its callback writes to `shots`, which will soon belong
            // to the next test.
            cpuGolfer->stopPlayingHole();
            fail("the golfer gives no answer");
        }
        current->handleComplete();
    }
    isBusy = false;
    results.add(row, current->ToString());
    showProgress();
    // Lets a frame pass even if the test failed at once. Otherwise a test that is repeated for
    // ever and fails in `begin` would never give control back.
    co_await nextFrame();
}

// Each hole has random numbers of its own, whatever was played before, so that it can be repeated alone.
bool TestAIPlayerGameModeController::begin() {
    // The text is made of hole, number of earlier plays and seed: with seed 7, the first play of
    // "heron 4" uses "heron 4 0 7" and the second "heron 4 1 7". Repeats therefore differ from
    // each other, but come out the same in another run with that seed.
    const std::string luck = row.hole + " " + std::to_string(played[row.hole]++) + " " + std::to_string(seed);
    world().part<Random>() = Random(ContentHash().add(luck).value());
    try {
        // Comes after the new random numbers, so that whatever is drawn during the set-up follows
        // the seed too. What is thrown in this block becomes the error of this one test, and the
        // run goes on.
        reset();
        current->handleStart();
        ask();
        return true;
    } catch (const std::exception& error) {
        fail(error.what());
        return false;
    }
}

// Removes everything that the last test has left: ball, set-up and wind are as in the first test.
void TestAIPlayerGameModeController::reset() {
    AITestGameModeController::reset();
    const CourseTestInfo& info = current->courseTestInfo;
    auto& settings = *GolfGameSettings::instance();
    // Taken again although playTest has filled them, because only now are the random numbers those
    // of this test.
    row.tee = info.teeType(), row.pin = info.pinType();
    settings.startingTee = int(row.tee), settings.startingPin = int(row.pin);
    golfer->shotSetupData = std::make_shared<ShotSetupDataModel>();
    golfer->selectedClub = nullptr;
    golfer->ball->shotResultsData = std::make_shared<ShotResultsDataModel>();
    golfer->ball->clearPreviousShot();
    shotNumber = 0;
    gear().beginHole();
    placeFlag();
    const Vec3 tee = startingTee();
    // Compared after placeFlag and startingTee have run: if the settings no longer hold what was
    // asked for, the test would be played from another place than its row says.
    if (settings.startingPin != int(row.pin) || settings.startingTee != int(row.tee))
        throw std::runtime_error("the hole has no such tee or pin");
    if (const auto* test = dynamic_cast<const SingleShotLocationTest*>(current.get())) {
        if (golfer->tee) golfer->tee->node().setActive(false);
        golfer->ball->placeBallAtPosition(test->getLocation());
    } else {
        golfer->placeBallOnTee(tee, true);
    }
    // Needs the ball in its place, since the shot is set up from the ball's position.
    ShotSetupManager::instance()->setupInitialShot(*golfer, golfer->ball->position(), false, false);
    // A test without wind gets an empty Wind, so that the wind of the last test does not stay.
    wind = info.windParameters ? info.windParameters->getWind() : Wind();
    applyWind();
    gear().lockIn();
    gameStateMgr->setGameState(*aimState);
}

// --- what the golfer has to do

void TestAIPlayerGameModeController::ask() {
    using Rules = ShotContext::AiRules;
    const CourseTestInfo& info = current->courseTestInfo;
    const ShotContext::CourseParams course{info.course, info.hole, info.par, int(row.tee), int(row.pin)};
    // Depends on `reset`, which has put the ball where the shot starts; the distances of the order
    // are measured from there.
    order = GolferOrder::of(*current, golfer->ball->position(), golfer->ball->holePosition);
    row.asked = order.text();
    row.isWholeHole = order.strokes > 0;
    if (order.strokes) {
        auto answer = [this](const Shots& played) { shots = played; };
        cpuGolfer->simulateToScore(std::make_shared<ShotContext>(Rules::DESIRED_STROKES, course, 0, 0.0f, nullptr,
                                                                 order.strokes, -1.0f, -1.0f),
                                   answer, answer);
        return;
    }
    auto answer = [this](const std::optional<BallSimulationShotData>& shot) {
        // `shots` is filled even if there is no shot. The empty list ends the wait in playTest,
        // and `judge` then reports that nothing was found.
        shots.emplace();
        if (shot) shots->push_back(*shot);
    };
    const Vec3 cup = std::exchange(golfer->ball->holePosition, order.target);  // the golfer plays at this point
    cpuGolfer->simulateToDistance(
        ShotContext(Rules::DESIRED_DISTANCE, course, 0, 0.0f, nullptr, -1, order.least, order.most), answer, answer);
    // The real cup is put back right after the call, because `judge` and the playback work with
    // holePosition.
    golfer->ball->holePosition = cup;
}

// --- what the golfer does

void TestAIPlayerGameModeController::judge() {
    // GolferOrder::judge looks at the last shot, so an empty list must not get that far.
    if (shots->empty()) return fail("the golfer finds no shot");
    for (const auto& shot : *shots)
        if (shot.ballSimulation->encounteredSimIssue()) return fail("a ball never rests");
    order.judge(*shots, golfer->ball->holePosition, row);
}

// May come after `judge`, and then turns a passed or missed test into an error. Other members of
// the row stay as they are.
void TestAIPlayerGameModeController::fail(const std::string& error) {
    row.result = GameTestReport::Result::Error;
    row.error = error;
}

void TestAIPlayerGameModeController::show(const BallSimulationShotData& shot) {
    golfer->ball->setPlaybackSpeed(isWatched ? 1 : atOnce);
    golfer->ball->launchFromReplayData(shot.shotSetupData, shot.shotRecorder->replay);
    ++shotNumber;
    if (isWatched) gameStateMgr->setGameState(*flightState);
}

Routine TestAIPlayerGameModeController::showShots() {
    for (std::size_t i = 0; i < shots->size(); ++i) {
        show((*shots)[i]);
        // Each shot has a time limit of its own. A ball that still moves after it makes the test
        // an error, but the remaining shots are shown all the same.
        const double patience = world().time.real + mostFlight.count();
        std::function<bool()> isOver = [this, patience] {
            return !golfer->ball->isBallInMotion() || world().time.real > patience;
        };
        co_await until(isOver);
        if (golfer->ball->isBallInMotion()) fail("a ball never rests");
        if (isWatched) co_await wait(betweenShots);
    }
}

// --- ball and pins only change between two tests

bool TestAIPlayerGameModeController::handleSelectedGamePlayBallEvent(const SelectedGamePlayBallEvent& event) {
    // False while a test is being played, so ball and pins stay the same from the set-up to the
    // result.
    if (isBusy) return false;
    giveBall(*golfer, event.inventoryBall);
    return true;
}
bool TestAIPlayerGameModeController::handleSelectedGamePlayPinEvent(const SelectedGamePlayPinEvent& event) {
    if (isBusy) return false;
    if (event.selectedInventoryPins) givePins(*golfer, *event.selectedInventoryPins);
    return true;
}

// --- what the screen shows

void TestAIPlayerGameModeController::showProgress() {
    progress->setText(formatted("%d of %d: ", int(place + 1), int(tests.size())) + row.hole);
    const auto& all = results.lines();
    // Never more than there are, as last(count) requires. Before the first result the current test
    // is shown instead.
    const std::size_t count = std::min<std::size_t>(linesShown, all.size());
    lines->setText(count ? joined(std::span(all).last(count), "\n\n") : current->ToString());
}

void TestAIPlayerGameModeController::end() {
    // From now on onBack leaves the mode.
    hasEnded = true;
    auto told = results.faults();
    told.insert(told.begin(), results.summary() + ", seed " + std::to_string(seed));
    logInfo(results.table() + joined(told, "\n"));
    summary->setText(joined(told, "\n"));
    // `columns` must not have more entries than GameTestReport::columns, because table(i) does not
    // check its number.
    for (std::size_t i = 0; i < columns.size(); ++i) columns[i]->setText(joined(results.table(int(i)), "\n"));
    running->setActive(false);
    ended->setActive(true);
}

}
