/*
 * Runs practice as a cycle of states: film of the hole, aiming, ball flight, and the result once
 * the ball is in the cup. `handleGameStateDone` decides what follows a finished state, and `goOn`
 * what follows the result. Loading overlaps with the result: `showResult` starts it after a delay,
 * `onHoleLoadedComplete` notes how it ended in `nextHole`, and `goOn` uses that to begin at once,
 * wait or load again. `reset` is the common start of a hole.
 */
#include "debug/TestSinglePlayerGameModeController.h"

#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "debug/swing/DebugSwingState.h"
#include "engine/random/Random.h"
#include "features/ads/BannerAdsChannel.h"
#include "menu/ModeSelectScreenController.h"
#include "models/GameDataServiceApi.h"
#include "models/User.h"
#include "physics/shots/ShotDefault.h"
#include "physics/simulation/SimulationManager.h"
#include "play/modes/RemoteShotManager.h"
#include "play/states/BallFlightState.h"
#include "play/states/MessageStates.h"
#include "play/states/PuttingState.h"
#include "play/states/TappedState.h"
#include "play/ui/BaseGameStateUI.h"
#include "play/ui/GolfTextUtil.h"
#include "play/ui/WindIndicator.h"
#include "ui/views/ViewExample.h"

namespace Game {

// --- the result of a hole

static const ComponentClass<PracticeResultState> practiceResultStateClass("PracticeResultState");
static const ComponentClass<PracticeResultStateUI> practiceResultStateUIClass("PracticeResultStateUI");

void PracticeResultState::load() { makeUI<PracticeResultStateUI>("PracticeResultStateUI"); }

void PracticeResultState::onEnterState() {
    GolfGameState::onEnterState();
    if (stateUI) stateUI->enterState(*this);
}

void PracticeResultState::choose(Choice choice) {
    if (isComplete()) return;  // a second tap while the first one takes effect
    // Stored before the event is raised, because the mode's `goOn` reads it through `choice()`.
    chosen = choice;
    raiseDoneEvent();
}

void PracticeResultStateUI::describe(Fields<PracticeResultStateUI>& f) {
    f.inherit<BaseGameStateUI>();
    f("result", &PracticeResultStateUI::result);
    f("strokes", &PracticeResultStateUI::strokes);
    f.method("playNext", &PracticeResultStateUI::playNext);
    f.method("playAgain", &PracticeResultStateUI::playAgain);
    f.method("leave", &PracticeResultStateUI::leave);
}

void PracticeResultStateUI::choose(PracticeResultState::Choice choice) {
    // `gameState` is held under a more general type, so the cast finds the state that can take a
    // choice. With any other state, or none, the tap has no effect.
    if (auto* state = dynamic_cast<PracticeResultState*>(gameState.get())) state->choose(choice);
}

void PracticeResultStateUI::onEnterState() {
    const auto* state = dynamic_cast<PracticeResultState*>(gameState.get());
    if (!state) return;
    // Both numbers must be in the state by now; `showResult` writes them before it enters the
    // state.
    result->setText(GolfTextUtil::getScoreText(state->strokes, state->par));
    strokes->setText(GolfTextUtil::getStrokesText(state->strokes, state->par));
}

// --- the mode

namespace {

const ComponentClass<TestSinglePlayerGameModeController> testModeClass("TestSinglePlayerGameModeController");

constexpr float windAngle = 200;  // degrees from the hole's north
constexpr float windSpeed = 5;    // strong enough to show what a ball or a pin does against it
constexpr int mostGhosts = 3, ghostsStay = 0;
constexpr Seconds filmTime = 4s;
constexpr Seconds resultCovers = 0.5s;  // then the hole behind the result may be removed

// Used when a developer opens this mode alone.
const ViewExample testModeExample(testSinglePlayerGameMode, [] {
    auto& settings = *GolfGameSettings::instance();
    // A course that has been chosen already stays as it is; the sample hole fills in only when the
    // name is empty.
    if (settings.currentCourseAssetName.empty())
        settings.currentCourseAssetName = "heron", settings.currentHoleNumber = 3, settings.currentHolePar = 3;
    return ViewData();
});

// No player has such an id.
constexpr const char* nobodies[] = {"-1001", "-1002", "-1003", "-1004", "-1005"};
constexpr float harderEachTime = 0.005f;  // share of full power
constexpr float recordedWithin = 0.1f;    // feet

}

void TestSinglePlayerGameModeController::describe(Fields<TestSinglePlayerGameModeController>& f) {
    f.inherit<HoleGameMode>();
    f("exitButton", &TestSinglePlayerGameModeController::exitButton);
    f.method("onBack", &TestSinglePlayerGameModeController::onBack);
    f.method("debug_simulateRemoteShots", &TestSinglePlayerGameModeController::debug_simulateRemoteShots);
}

void TestSinglePlayerGameModeController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                                   const ViewData& restoreState) {
    flybyState = gameStateMgr->createGameState<IntroFlybyState>(this);
    resultState = gameStateMgr->createGameState<PracticeResultState>(this);
    holeLoadingState = gameStateMgr->createGameState<GameModeLoadingState>(this);
    BannerAdsChannel::set("single_player");
    HoleGameMode::beginLoad(loadPromise, data, restoreState);
    exitButton->setActive(!user->clientSettings->toggleExitUI);
}

// Testers may enter their swings as numbers.
void TestSinglePlayerGameModeController::createGameStates() {
    // With typed swings the base class is not called, so this branch has to create the aiming,
    // putting, flight and pre-aim states itself. Only the aiming state is of the debug kind.
    if (!world().part<DebugSwing>().isWanted) return HoleGameMode::createGameStates();
    aimSwingState = gameStateMgr->createGameState<DebugAimSwingState>(this);
    puttingState = gameStateMgr->createGameState<PuttingState>(this);
    ballFlightState = gameStateMgr->createGameState<BallFlightState>(this);
    preAimState = gameStateMgr->createGameState<PreAimState>(this);
}

void TestSinglePlayerGameModeController::leave() {
    if (auto* ghosts = RemoteShotManager::instance()) ghosts->cleanup();
    HoleGameMode::leave();
}

// Five golfers who do not exist shoot from the player's place, each a little harder than the one before. They appear as
// ghosts, once their flights have been computed.
void TestSinglePlayerGameModeController::debug_simulateRemoteShots() {
    // The ghosts are set up before any flight is started, since a finished flight launches its
    // ball through the same manager.
    if (auto* ghosts = RemoteShotManager::instance()) ghosts->initialize(mostGhosts, ghostsStay);
    const Ball& ball = *golfer->ball;
    Random& chance = world().part<Random>();
    for (int number = 1; number <= int(std::size(nobodies)); ++number) {
        // Each shot changes its own copy of the data. Otherwise the increases would add up from
        // shot to shot and stay in the player's setup.
        auto setup = std::make_shared<ShotSetupDataModel>(*golfer->shotSetupData);
        setup->shot = std::make_shared<ShotDefault>(ball.position(), setup->aimPosition);
        setup->playerParameters.power += float(number) * harderEachTime;
        const auto flight = SimulationManager::instance()->simulate("a simulated player's shot",
                                                                    ball.setupBallSimConfig(*setup, SimType::SimRecord),
                                                                    setup, ball.initPos, ball.holePosition);
        const auto recorder = std::make_shared<ShotRecorder>(recordedWithin);
        recorder->hookSim(*flight);
        const std::string who = nobodies[chance.between(0, int(std::size(nobodies)))];
        // The callback runs once the flight is complete, so it holds shared ownership of `setup`
        // and `recorder` until then. The manager is fetched again at that moment and may be gone,
        // in which case the shot is dropped.
        flight->onComplete.subscribe(this, [who, setup, recorder](BallSimulation&) {
            if (auto* ghosts = RemoteShotManager::instance())
                ghosts->launchBall({who, setup, recorder->replay}, RemoteShotManager::Avatar::Shown);
        });
    }
}

void TestSinglePlayerGameModeController::afterLoad() {
    HoleGameMode::afterLoad();
    // The hole is put in its starting state before the view reports that it can be shown.
    reset();
    raiseReadyToShow();
}

void TestSinglePlayerGameModeController::onBack() {
    // Before the first stroke, or with the hole finished, there is nothing to lose and the mode
    // closes without a question.
    if (shotNumber == 0 || isResultShown())
        exitMode();
    else
        askToLeave(translate("game", "alert.practice-exit"));
}

void TestSinglePlayerGameModeController::reset() {
    wind = windFrom(windAngle, windSpeed);
    gear().beginHole();
    // Must be zero before `showFilm`, which may go straight on to aiming, where the shot number
    // decides how the ball's lie is set.
    shotNumber = 0;
    placeFlag();
    golfer->placeBallOnTee(startingTee(), true);

    preAimState->preShotMessage().reset();
    GameplayLayer::setVisible(true);
    // A next hole that was ready has now become the current one. Left at `isReady`, the following
    // result would let `goOn` restart this hole instead of loading another.
    nextHole = NextHole::isMissing;
    showFilm();
}

void TestSinglePlayerGameModeController::showFilm() {
    prepareFilm(filmTime);
    // Without a film, aiming begins at once and `flybyState` is never entered for this hole.
    // Without cached game data the film still runs, with an empty course name.
    if (!courseMgr->isFlyBySupported()) return gotoPreAimState();
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    const std::string& course = GolfGameSettings::instance()->currentCourseAssetName;
    showFilmOfHole("", gameData ? HoleToPlay::nameOfCourse(*gameData, course) : "");
}

void TestSinglePlayerGameModeController::handleGameStateDone(GameState& state) {
    // Has to come first: a finished ball flight also counts as being between shots, so a holed
    // ball would otherwise lead back to aiming.
    if (&state == ballFlightState.get() && golfer->ball->shotResultsData->isBallInCup) return showResult();
    if (&state == resultState.get()) return goOn();
    const bool isBetweenShots =
        &state == ballFlightState.get() || &state == flybyState.get() || dynamic_cast<PlaceGolferState*>(&state);
    isBetweenShots ? gotoPreAimState() : HoleGameMode::handleGameStateDone(state);
}

bool TestSinglePlayerGameModeController::isResultShown() const {
    // `resultState` is empty until `beginLoad` has created it, hence the first test.
    return resultState && gameStateMgr->getCurrentState() == resultState.get();
}

void TestSinglePlayerGameModeController::showResult() {
    const auto& settings = *GolfGameSettings::instance();
    played = {settings.currentCourseAssetName, "", settings.currentHoleNumber, settings.currentHolePar};
    played.remember(world());
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    // Without game data, or when no next hole is found, the hole just played takes its place, so
    // `next` can be loaded in every case.
    next = (gameData ? HoleToPlay::next(world(), *gameData) : std::nullopt).value_or(played);
    resultState->strokes = shotNumber;
    resultState->par = played.par;
    GameplayLayer::setVisible(true);
    gameStateMgr->setGameState(*resultState);
    callLater(this, resultCovers, [this] {
        // The player may have chosen within the half second. After a tap at 0.3 seconds `goOn` has
        // already dealt with the choice, and loading here as well would start a second load.
        if (isResultShown() && !resultState->isComplete()) bring(next);
    }).onRealTime();
}

void TestSinglePlayerGameModeController::bring(const HoleToPlay& hole) {
    hole.choose();
    // Set before `loadHole`, so that a load that completes immediately does not have its outcome
    // overwritten by `isComing`.
    nextHole = NextHole::isComing;
    loadHole();
}

// While the result is shown, the next hole only loads and does not begin. If it cannot be loaded, it is tried once more
// when the player asks for it.
void TestSinglePlayerGameModeController::onHoleLoadedComplete(bool success) {
    // Once `goOn` has moved to the loading state, the result no longer counts as shown and the
    // base class handles the finished load. This is also how a hole that was still coming when the
    // player tapped gets to begin.
    if (!isResultShown()) return HoleGameMode::onHoleLoadedComplete(success);
    nextHole = success ? NextHole::isReady : NextHole::isMissing;
}

void TestSinglePlayerGameModeController::goOn() {
    using Choice = PracticeResultState::Choice;
    if (resultState->choice() == Choice::leave) return exitMode();
    const bool isNext = resultState->choice() == Choice::nextHole;
    if (isNext && nextHole == NextHole::isReady) return reset();
    // Entered before `bring`, so that the load's completion is not taken for one behind the
    // result. If the next hole is still coming, this wait is all that is needed. Playing the same
    // hole again always loads `played`, as the next hole may already have replaced it.
    gameStateMgr->setGameState(*holeLoadingState);
    if (!isNext || nextHole == NextHole::isMissing) bring(isNext ? next : played);
}

void TestSinglePlayerGameModeController::gotoPreAimState() {
    golfer->ball->node().setActive(true);
    // The first shot uses the given lie; from the second on, the lie is checked.
    setupShot(shotNumber > 0 ? Lie::checked : Lie::given);
    setFlagVisibility(golfer.get());
    GameplayLayer::setVisible(true);
    GolfGameModeBaseDriver::gotoPreAimState();
}

void TestSinglePlayerGameModeController::gotoBallFlightState() {
    if (windIndicator) windIndicator->hide();
    // Hidden for the flight only: `gotoPreAimState` and `showResult` both turn the layer on again.
    GameplayLayer::setVisible(false);
    GolfGameModeBaseDriver::gotoBallFlightState();
}

}
