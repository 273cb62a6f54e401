/*
 * Leads a player through mini golf on one lane: film, play screen, putt and flight, then round
 * again. beginLoad() has to come first, because the lane, the rings and the rewards are all looked
 * up through the event that it stores. From then on handleGameStateDone() picks the next state
 * whenever one ends, and leaves what it does not know to the base class. During the flight, the
 * checkpoints that the ball passes move its target along the lane and may switch the camera.
 */
#include "features/minigames/play/MiniGolfGameModeController.h"

#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/ads/BannerAdsChannel.h"
#include "features/minigames/MiniGamesUserData.h"
#include "features/minigames/play/LuckyShotRingsController.h"
#include "features/minigames/service/RingRewards.h"
#include "models/GameDataServiceApi.h"
#include "models/User.h"
#include "physics/course/CourseManager.h"
#include "physics/course/GolfTee.h"
#include "physics/course/LoadHoleManager.h"
#include "play/input/ShotSetupManager.h"
#include "play/input/SwingEvents.h"
#include "play/states/MessageStates.h"
#include "play/states/TappedState.h"
#include "presentation/effects/Flag.h"
#include "ui/views/ViewExample.h"

namespace Game {

namespace {

const ComponentClass<MiniGolfGameModeController> miniGolfModeClass("MiniGolfGameModeController");
const ViewExample miniGolfExample(miniGolfGameMode);

constexpr float seenBallRadius = 0.07f;  // feet
constexpr float ringEdgeWidth = 0.1f, ringBloom = 0.6f;
constexpr float windAngle = 200, windSpeed = 0.1f;  // degrees from the lane's direction; this wind only moves the flag
constexpr float flagScale = 0.38f;                  // of a flag that can be seen over a whole hole
constexpr float flagRisesFrom = 1.5f;               // times the largest ring

}

MiniGolfGameModeController::MiniGolfGameModeController()
    : MiniGameModeDriver({.rings = "GolfAssets/Effects/MiniGolf/MiniGolfRings",
                          .exitQuestion = "alert.miniGolf-exit",
                          .missed = "message.miniGolf-postShot-fail",
                          .freeShot = "big-putt",
                          .paidShot = "crestal-putt",
                          .location = "mini-golf"}) {}

void MiniGolfGameModeController::describe(Fields<MiniGolfGameModeController>& f) {
    f.inherit<MiniGameModeDriver>();
    f("topHudLogo", &MiniGolfGameModeController::topHudLogo);
    f("ballPhysicsMaterial", &MiniGolfGameModeController::ballPhysicsMaterial);
}

// --- comes and goes

void MiniGolfGameModeController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                           const ViewData& restoreState) {
    miniGamesService = &getService<MiniGamesServiceApi>();
    // leave() sends the matching false.
    miniGamesService->sendMiniGolfSessionState(true).ifPossible();
    event = miniGamesService->getCurrentMiniGamesEventData();
    // Thrown before a hole is chosen or the base class begins to load, since both need the course
    // of the event.
    if (!event || !event->config.courseDefn.configItem) throw std::runtime_error("There is no mini golf to play");
    auto& settings = *GolfGameSettings::instance();
    const auto& course = event->config.courseDefn;
    chooseHole(course.configItem->asset, course.hole, course.manifestId);
    settings.currentHolePar = 1;
    const auto& gameData = *getService<GameDataServiceApi>().getCachedGlobalGameData();
    playWithLent(gameData.miniGolfClubProgressionConfig, gameData.miniGolfBallProgressionConfig);
    BannerAdsChannel::set("mini_golf");
    MiniGameModeDriver::beginLoad(loadPromise, data, restoreState);
    hear<GolfersBallSimCompleteEvent>(this, [this](const auto&) {
        // The check covers an event that is heard while there is no flight state.
        if (ballFlightState) ballFlightState->setupTransparencyChecker();
    });
}

// On felt there is no tee. The ball does not sink in as it does in grass, so its radius is that of the visible ball.
void MiniGolfGameModeController::makeGolfers() {
    MiniGameModeDriver::makeGolfers();
    if (golfer->tee) golfer->tee->node().destroy();
    // Cleared together with the node, so that later code finds no tee instead of a destroyed one.
    golfer->tee = nullptr;
    golfer->shotSetupData->IsTeeShot = false;
    golfer->ball->node().get<SphereCollider>()->radius = seenBallRadius;
    // Kept as a member, because gotoBallFlightState() hands it to the flight state for every putt.
    ballLoomPhysics = golfer->ball->node().add<BallLoomPhysics>();
    ballLoomPhysics->setup(*golfer->ball, ballPhysicsMaterial, this);
}

void MiniGolfGameModeController::createGameStates() {
    MiniGameModeDriver::createGameStates();
    miniGolfPlayState = gameStateMgr->createGameState<MiniGolfPlayState>(this);
    miniGolfState = gameStateMgr->createGameState<MiniGolfState>(this);
}

// If the hole has no lane with the number that the server sent, it counts as not loaded.
void MiniGolfGameModeController::onHoleLoadedComplete(bool success) {
    miniGameHoleManager = world().part<CurrentMiniGame>().holeManager;
    const int index = getMiniGolfHoleIndex();
    // The order of the checks matters: lane() looks the hole up with at(), which throws for a
    // wrong index, so it may be called only after the index has passed. The event counts holes
    // from 1. On a course with three holes, number 1 gives index 0 and is fine, while 0 gives -1
    // and 4 gives 3, and both are turned down. The checks for tees and pins let assigned() rely on
    // at least one of each.
    const bool hasLane = success && miniGameHoleManager && index >= 0 &&
                         index < int(miniGameHoleManager->holes.size()) && !lane().tees.empty() && !lane().pins.empty();
    MiniGameModeDriver::onHoleLoadedComplete(hasLane);
}

void MiniGolfGameModeController::leave() {
    // The service is null if the mode is left before beginLoad() has fetched it.
    if (miniGamesService) miniGamesService->sendMiniGolfSessionState(false).ifPossible();
    MiniGameModeDriver::leave();
}

// --- what the mode knows about the game

const MiniGamesUserData::MiniGolfState& MiniGolfGameModeController::state() const {
    // Stands in for a player who has no mini golf data yet. It is static because the method
    // returns a reference, which must outlive the call.
    static const MiniGamesUserData::MiniGolfState none;
    const User& user = player();
    return user.miniGamesUserData->miniGolf ? *user.miniGamesUserData->miniGolf : none;
}

MiniGameHoleManager::Hole& MiniGolfGameModeController::lane() const {
    return miniGameHoleManager->holes.at(std::size_t(getMiniGolfHoleIndex()));
}

std::optional<MiniGameReward> MiniGolfGameModeController::promisedReward(int ringIndex,
                                                                         MiniGameShotType shotType) const {
    const auto rows = miniGamesService->getRewards();
    const auto* row = rewardOfRing(rows, event->config, shotType, ringIndex);
    // The row is copied into the result, so that the caller does not depend on `rows`, which ends
    // with this method.
    return row ? std::optional<MiniGameReward>(*row) : std::nullopt;
}

Promise<std::optional<RewardedItem>> MiniGolfGameModeController::sendShot(std::optional<int> ringIndex,
                                                                          const ReplayShotData& shot) {
    // Sends the type that was fixed when the play screen was opened, instead of working it out
    // again from counts that may have changed since.
    return miniGamesService->sendTakeShot(MiniGames::MINI_GOLF, ringIndex, shot, shotTypeForSet);
}

// --- a turn

// The event lists tees and pins of the lane. The player gets one of each, and `index` says which.
static Node& assigned(const std::vector<Ref<Node>>& places, const std::vector<int>& choice, int index) {
    // Both lookups are clamped, so odd numbers still give a real place. With the choice {2, 0} and
    // index 1, the place is 0. Index 5 is clamped to 1 and gives the same, and a negative index
    // takes the first entry, here place 2. An empty choice means place 0. `places` itself must not
    // be empty, or the upper limit would be -1.
    const int place = choice.empty() ? 0 : choice[std::size_t(std::clamp(index, 0, int(choice.size()) - 1))];
    return *places[std::size_t(std::clamp(place, 0, int(places.size()) - 1))];
}

void MiniGolfGameModeController::reset() {
    setUpLane();
    gotoPlayShotScreen();
}

// Puts everything back to the moment before the first putt. It runs on reset() and again whenever
// the player chooses to play on, and reads the assigned tee and pin anew each time, since they may
// have changed in between.
void MiniGolfGameModeController::setUpLane() {
    shotNumber = 0;
    currentStationaryCam = nullptr;
    // Has to be empty before updateTargetCheckpoint() is called below, so that the ball is led to
    // the first checkpoint again and not onward from the last one of the previous putt.
    currentCheckpointId.clear();
    gear().beginHole();
    ShotSetupManager::instance()->handleClubChange(*golfer, ClubType::Putter);

    Hole& hole = *courseMgr->CurrentHole;
    Node& pin = assigned(lane().pins, event->config.pins, state().assignedPin);
    golfer->ball->placeBallAtPosition(assigned(lane().tees, event->config.tees, state().assignedTee).position());
    golfer->ball->holePosition = pin.position();
    // The hole takes over the lane's pins and tees before the flag is placed, so that the index
    // given to PlaceFlagAtPin() counts in the same list.
    hole.Pins = lane().pins;
    hole.Tees = lane().tees;
    for (std::size_t i = 0; i < lane().cupLids.size() && i < lane().pins.size(); ++i) {
        // Pins are compared by node, not by number. Of three cups with the second one assigned,
        // lids 0 and 2 are shown, and lid 1 is hidden and gets the flag. The loop stops at the
        // shorter list, so a pin without a lid is passed over.
        const bool isOpen = lane().pins[i].get() == &pin;
        if (isOpen) hole.PlaceFlagAtPin(&pin, lane().cupLids[i].get(), courseMgr->flag.get(), int(i));
        lane().cupLids[i]->setActive(!isOpen);
    }
    ballFlightState->updateTargetCheckpoint(getCheckpointData());

    wind = windFrom(windAngle, windSpeed);
    applyWind();
    if (auto* flag = Flag::current()) {
        const auto& radii = config().ringRadii;
        flag->node().setLocalScale(Vec3(flagScale));
        // Rings of 2, 4 and 8 feet would give 8 * 1.5 = 12 feet. The empty list is handled apart,
        // because std::ranges::max needs at least one element.
        flag->setOverrideVisibilityDistanceInFeet(radii.empty() ? 0 : std::ranges::max(radii) * flagRisesFrom);
        flag->resetBallToMonitor(golfer->ball.get());
        flag->setIsVisible(true);
    }
    resetTargetRings(ringEdgeWidth, ringBloom);
    placeRings();
    boardCleared = false;
}

void MiniGolfGameModeController::gotoPlayShotScreen() {
    courseMgr->CurrentHole->flyByAnimator = lane().flyByAnimator;
    // The exchange tests the old value and sets the new one in a single step, so the film is
    // considered only on the first call. That call uses up the chance even if the course supports
    // no film.
    if (std::exchange(isFilmSeen, true) || !courseMgr->isFlyBySupported()) return gotoMiniGolfPlayState();
    showFilm(miniGolfLogo(nextShotOf(shots())), translate("game", "message.miniGolf-flyBy-title"),
             translate("game", "message.miniGolf-flyBy-subTitle"));
}

void MiniGolfGameModeController::gotoMiniGolfPlayState() {
    if (auto* flag = Flag::current()) flag->resetBallToMonitor(nullptr);  // back into the cup
    // Fixed here for the whole turn and before the state is entered, because the state passes
    // getShotType() on to its screen, and sendShot() uses the same value later.
    shotTypeForSet = nextShotOf(shots());
    miniGolfPlayState->setRingClearedLastShot(lastRingCleared());
    miniGolfPlayState->setGolfer(*golfer);
    gameStateMgr->setGameState(*miniGolfPlayState);
    showGUI(Gui::hidden);
}

void MiniGolfGameModeController::gotoMiniGolfState() {
    golfer->ball->node().setActive(true);
    topHudLogo->setSprite(miniGolfLogo(nextShotOf(shots())));
    showGUI(Gui::shown);
    // setUpLane() leaves the shot number at 0, so the first putt takes the lie as given. With a
    // higher number the lie is checked.
    setupShot(shotNumber > 0 ? Lie::checked : Lie::given);
    ShotSetupManager::instance()->handleClubChange(*golfer, ClubType::Putter);
    ShotSetupManager::instance()->handleSwingTypeChange(*golfer, SwingType::Putt);
    miniGolfState->setGolfer(*golfer);
    gameStateMgr->setGameState(*miniGolfState);
}

void MiniGolfGameModeController::gotoBallFlightState() {
    // Handed over before the base class starts the flight, so that the state has the physics of
    // this ball when it is entered.
    ballFlightState->setLoomPhysics(*ballLoomPhysics);
    MiniGameModeDriver::gotoBallFlightState();
}

// Finished states are told apart by address. After the play screen, a no leaves the mode, and a
// yes sets the lane up again before the putt. The shot is noted before the flight begins.
void MiniGolfGameModeController::handleGameStateDone(GameState& done) {
    if (&done == flybyState.get()) return gotoMiniGolfPlayState();
    if (&done == miniGolfPlayState.get()) {
        if (!miniGolfPlayState->IsPlay()) return exitMode();
        setUpLane();
        return gotoMiniGolfState();
    }
    if (&done == preAimState.get()) return gotoMiniGolfState();
    if (&done == miniGolfState.get()) {
        noteShotTaken();
        return gotoBallFlightState();
    }
    MiniGameModeDriver::handleGameStateDone(done);
}

// --- checkpoints

MiniGolfGameModeController::Place MiniGolfGameModeController::getCheckpointData() const {
    const auto& checkpoints = lane().checkpoints;
    const Place flag{courseMgr->flag, true};
    if (checkpoints.empty()) return flag;
    if (currentCheckpointId.empty()) return {&checkpoints.front()->node(), false};
    const auto& all = lane().checkpointsMap;
    const auto reached = all.find(currentCheckpointId);
    const auto next = reached == all.end() ? all.end() : all.find(reached->second->nextCheckpointId);
    return next == all.end() ? flag : Place{&next->second->node(), false};
}

void MiniGolfGameModeController::onCheckpointReached(const std::string& checkpointId) {
    // Stored first, because both calls below work from this id.
    currentCheckpointId = checkpointId;
    updateStationaryCam();
    ballFlightState->updateTargetCheckpoint(getCheckpointData());
}

void MiniGolfGameModeController::updateStationaryCam() {
    const auto reached = lane().checkpointsMap.find(currentCheckpointId);
    // An unknown id leaves the camera as it is. A known checkpoint without a setting is different:
    // it gives a null camera, and the flight state is then told that there is none.
    if (reached == lane().checkpointsMap.end()) return;
    const auto setting = reached->second->getCameraSetting();
    Node* camera = setting ? &setting->camera : nullptr;
    // Checkpoints in a row may share a camera. It is then not handed over again, which would
    // repeat the switch.
    if (camera == currentStationaryCam.get()) return;
    currentStationaryCam = camera;
    ballFlightState->updateCurrentStationaryCam(setting ? std::optional(Place{camera, setting->instantCut})
                                                        : std::nullopt);
}

}
