/*
 * Takes a golf mode from loading a hole through the local golfer's shots to leaving. beginLoad
 * makes the golfers and starts a routine that waits for the hole and its picture;
 * onHoleLoadedComplete then settles the mode's load the first time and calls reset() for further
 * holes. setupShot prepares gear, wind and aim, strike counts the stroke and starts the flight,
 * and the stopped ball comes back through a Ball event. holeLoad numbers the loads, so that late
 * results of a replaced load or a left mode are dropped, and hasLeft lets the clean-up run once.
 */
#include "play/modes/HoleGameMode.h"

#include "app/FatalMessageManager.h"
#include "assets/GameAssetManager.h"
#include "camera/CameraFilm.h"
#include "core/CrashManager.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "engine/animation/ClipPlayer.h"
#include "features/equipment/PlayersGear.h"
#include "models/GameDataServiceApi.h"
#include "models/User.h"
#include "physics/course/GolfTee.h"
#include "physics/course/LoadHoleManager.h"
#include "physics/finders/ShotFinder.h"
#include "physics/ground/GolfPhysicsUtils.h"
#include "physics/ground/Wind.h"
#include "play/input/AimMarks.h"
#include "play/input/ShotSetupManager.h"
#include "play/modes/AimAdvisor.h"
#include "play/states/AimSwingState.h"
#include "play/states/MessageStates.h"
#include "play/states/PuttingState.h"
#include "play/states/TappedState.h"
#include "play/ui/BaseGameStateUI.h"
#include "play/ui/GolfTextUtil.h"
#include "play/ui/WindIndicator.h"
#include "presentation/course/HoleScenery.h"
#include "presentation/effects/Flag.h"
#include "ui/modals/GenericModalData.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"

namespace Game {

void HoleGameMode::describe(Fields<HoleGameMode>& f) {
    f.inherit<UIScreen>();
    f.optional("windIndicator", &HoleGameMode::windIndicator);
}

// --- comes and goes

void HoleGameMode::beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) {
    makeGolfers();
    Ball::events().onBallStopped.subscribe(this, [this](Ball& ball) {
        for (std::size_t i = 0; i < golfers.size(); ++i)  // previews and hidden golfers have balls as well
            if (golfers[i] && golfers[i]->ball == &ball) return handleOnBallStopped(*golfers[i]);
    });
    // Has to be set before loadHole(): onHoleLoadedComplete tells the first hole from a further
    // one by whether this promise is there.
    holeLoadingPromise = Promise<>("the hole of " + text());
    addLoadDependency(*holeLoadingPromise);
    loadHole();
    followGear();
    GolfGameModeBaseDriver::beginLoad(loadPromise, data, restoreState);
}

static void requireInventory(const std::shared_ptr<User>& user) {
    if (!user) throw std::logic_error("Nobody plays without clubs and balls");
}

// Has to come before makeGolfers, which takes ball, pins and clubs from `user->inventory`. Golfers
// made earlier would keep the things of the inventory that is replaced here.
Inventory& HoleGameMode::playWithCopy() {
    requireInventory(user);
    user = std::make_shared<User>(*user);
    user->inventory = user->inventory->clone();
    if (auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData())
        updateInventoryReferences(*user->inventory, *gameData);
    return *user->inventory;
}

void HoleGameMode::makeGolfers() {
    requireInventory(user);
    golfer = makeGolfer(*user->inventory, user->inventory->selectedBag(), user->h2hUserData->getTotalMaxTrophies());
}

Golfer& HoleGameMode::makeGolfer(const Inventory& inventory, const InventoryBag& bag, int totalMaxTrophies) {
    auto& made = Node::create("golfer").add<Golfer>();
    // Read before the golfer joins the list, so the index is its place there: 0 for the first, 1
    // for the next.
    made.playerIndex = int(golfers.size());
    // In the list before anything below can throw, so leave() also cleans up a golfer that was
    // left half made.
    golfers.push_back(made);
    made.totalMaxTrophies = totalMaxTrophies;
    made.ball = Ball::createBall(bag.selectedBallId, true);
    if (!made.ball) throw std::runtime_error("There is no ball to play with");
    made.ball->node().setParent(&made.node());
    if (auto owned = inventory.balls.find(bag.selectedBallId); owned != inventory.balls.end())
        giveBall(made, owned->second);
    made.setPins(bag.selectedPinIds, {inventory.pins.begin(), inventory.pins.end()});
    // Read back from the golfer, not from the bag, and therefore after setPins.
    made.shotSetupData->pinParameters.pinIds = made.getEquippedPinIds();
    Inventory held = inventory;  // shares the things in it
    // The clubs must come from `bag`, whichever one the player has selected. With a single bag
    // left, the old index, say 2, would point past the end, so it becomes 0.
    held.bags = {bag};
    held.selectedBagIndex = 0;
    made.clubBag = ClubFactory::createClubBag(held, made);
    made.clubBag->node().setParent(&made.node());
    made.tee = Golfer::createDefaultTee();
    if (made.tee) made.tee->node().setParent(&made.node());
    return made;
}

// Balls, bags and golfers are removed before the states and cameras that refer to them.
void HoleGameMode::leave() {
    // Makes the number of each load under way outdated: waiting routines stop, and a hole that
    // still arrives is ignored.
    ++holeLoad;
    Ball::events().onBallStopped.unsubscribe(this);
    // The list is emptied first, so whatever a clean-up sets off finds no golfers here.
    for (auto& each : std::exchange(golfers, {}))
        if (each) each->cleanup();
    golfer = nullptr;
    GameplayLayer::setVisible(true);
    if (courseMgr) courseMgr->cleanup();
    if (cameraMgr) cameraMgr->reset();
    if (gameStateMgr) gameStateMgr->reset();
}

void HoleGameMode::beginUnload(const ViewPromise& unloadPromise) {
    if (gameStateMgr) gameStateMgr->cancelCurrentGameState();  // a finger may still hold the ball
    // The flag is set before leave() runs, so destroyed() does not repeat it after an ordinary
    // unload.
    if (!std::exchange(hasLeft, true)) leave();
    GolfGameModeBaseDriver::beginUnload(unloadPromise);
}

void HoleGameMode::destroyed() {
    // Does the clean-up for a mode that was never asked to unload, and does it before the base
    // class takes its own things down.
    if (!std::exchange(hasLeft, true)) leave();
    GolfGameModeBaseDriver::destroyed();
}

Promise<> HoleGameMode::onBackButton() {
    if (!isAsking()) onBack();
    return Promise<>::resolved();
}

void HoleGameMode::exitMode() {
    if (auto* flow = FlowManager::instance())  // it tells the player if there is no way back
        flow->loadFrontEndScreen(mainMenuScreen).orTold();
}

void HoleGameMode::askToLeave(const std::string& question) {
    auto modal = std::make_shared<GenericModalData>(translate("common", "alert"), question, true,
                                                    SoundClipTypes::popupEnterNegative);
    modal->addButton("CANCEL", translate("tournaments", "keep-playing"));
    modal->addButton("QUIT", translate("common", "quit"));
    // Only QUIT leaves. CANCEL, and the missing answer of a window that could not open, both
    // compare unequal to it, so play goes on.
    ask(modal).then(this, [this](const std::optional<std::string>& answer) {
        if (answer == "QUIT") exitMode();
    });
}

// The window and the caller share one promise: the window gets it with the question and answers
// through it. If the window fails to load, it is resolved without a value, so the caller does not
// wait forever.
Promise<std::optional<std::string>> HoleGameMode::ask(const std::shared_ptr<GenericModalData>& question) {
    const UIManager::Answer answer;
    question->alertPromise = answer;
    auto* interface = UIManager::instance();
    loadWindow(genericModal.on(windowLayer()), question).catchError(interface, [answer](const Failure&) {
        answer.resolveIfPending();
    });
    return answer;
}

bool HoleGameMode::isAsking() const {
    return UIManager::viewOn(LayerType::Popups) || UIManager::viewOn(LayerType::FatalMessage);
}

// --- the hole

void HoleGameMode::loadHole() { startRoutine(bringHole(++holeLoad)); }

// The hole before goes as soon as this one loads, so the loading screen has to cover it first.
Routine HoleGameMode::bringHole(int load) {
    // True while a loading screen is still on its way in. In any other state the cast gives null,
    // and there is nothing to wait for.
    auto isCoverComing = [this] {
        const auto* state =
            dynamic_cast<GameModeLoadingState*>(gameStateMgr ? gameStateMgr->getCurrentState() : nullptr);
        return state && state->isComing();
    };
    while (load == holeLoad && (courseMgr->isLoadingHole() || isCoverComing())) co_await nextFrame();
    // The loop also ends when a newer load has replaced this one. Then the newer routine brings
    // the hole.
    if (load != holeLoad) co_return;
    // The course manager runs this routine, so it can finish after the mode has gone or has asked
    // for another hole. Hence the check of `self` first, and of the number after it.
    courseMgr->startRoutine(courseMgr->loadHole([self = Ref<HoleGameMode>(this), load](bool success) {
        if (!self || load != self->holeLoad) return;
        if (success)
            self->startRoutine(self->showHole(load));
        else
            self->onHoleLoadedComplete(false);
    }));
}

// The hole's picture is ready a little later than the hole itself.
Routine HoleGameMode::showHole(int load) {
    const Ref<HoleScenery> scenery = courseMgr->CurrentHole->node().findBelow<HoleScenery>();
    // Without scenery or a graphics device no picture will come, so the wait is skipped and the
    // hole counts as loaded.
    const bool isSeen = scenery && world().part<Graphics>().hasDevice();
    auto isComing = [&] { return scenery && !scenery->picture() && !scenery->hasFailed(); };
    while (load == holeLoad && isSeen && isComing()) co_await nextFrame();
    // Where a picture was expected, its failure, or scenery that vanished during the wait, counts
    // as a failed load.
    if (load == holeLoad) onHoleLoadedComplete(!isSeen || (scenery && scenery->picture()));
}

// The content on the device may be damaged. The next start of the game loads it again, and a message says so.
static void fetchContentAnew() {
    auto* assets = GameAssetManager::instance();
    const auto& settings = *GolfGameSettings::instance();
    const std::string hole =
        LoadHoleManager::constructHolePath(false, settings.currentCourseAssetName, settings.currentHoleNumber);
    // Deleting the bundles would not help a hole that does not come from them.
    if (!assets || !assets->shouldPullFromBundles(hole)) return;
    assets->deleteAssetBundles();
    FatalMessageManager::instance()->showFatalDLCMessage(std::runtime_error("The hole does not load"));
}

void HoleGameMode::onHoleLoadedComplete(bool success) {
    // Taking the promise out makes sure that it is settled once. Calls for further holes find
    // none, and go to reset() or exitMode() instead.
    const auto first = std::exchange(holeLoadingPromise, std::nullopt);
    if (success) return first ? first->resolve() : reset();
    CrashManager::leaveBreadcrumb("Failed to load hole " + GolfGameSettings::getCurrentCourseHoleInfoString());
    fetchContentAnew();
    if (first)
        first->reject(std::runtime_error("The hole does not load"));
    else
        exitMode();
}

// With 3 entries, 5 becomes 2 and -1 becomes 0. With none, the upper limit is held at 0, since
// std::clamp needs limits in order.
static int nearestNumber(int number, std::size_t count) { return std::clamp(number, 0, std::max(0, int(count) - 1)); }

void HoleGameMode::placeFlag() {
    Hole& hole = *courseMgr->CurrentHole;
    // A reference, so the corrected number goes back into the settings and later readers see the
    // pin that is really used.
    int& pin = GolfGameSettings::instance()->startingPin;
    pin = nearestNumber(pin, hole.Pins.size());
    for (auto& each : golfers) each->ball->holePosition = hole.Pins.at(std::size_t(pin))->position();
    hole.PlaceFlagAtPin(pin, courseMgr->flag.get());
}

// Although const, it writes the corrected tee number back to the settings. The hole must be
// loaded.
Vec3 HoleGameMode::startingTee() const {
    const Hole& hole = *courseMgr->CurrentHole;
    int& tee = GolfGameSettings::instance()->startingTee;
    tee = nearestNumber(tee, hole.Tees.size());
    return hole.Tees.at(std::size_t(tee))->position();
}

// The points of the route from the pin back to the tee.
static std::vector<Vec3> wayBack(const Hole& hole, const Vec3& pin, const Vec3& tee) {
    std::vector<Vec3> way{pin};
    // Leaves out points that are no nearer to the pin than the tee is: with the tee 400 away, one
    // at 150 stays and one at 450 goes. Nothing is sorted, so the route is only right if the hole
    // lists its points from the pin towards the tee.
    for (const Vec3& place : hole.getAimerLocatorPoints())
        if (glm::distance(place, pin) < glm::distance(tee, pin)) way.push_back(place);
    way.push_back(tee);
    return way;
}

// Adds up the legs of the route: a bend 150 from the pin and 250 from the tee gives 400, even if
// the straight line is 350. Call placeFlag() first, since the pin is read from the ball's
// `holePosition`.
float HoleGameMode::lengthOfHole() const {
    const Hole& hole = *courseMgr->CurrentHole;
    const auto way = wayBack(hole, golfer->ball->holePosition, startingTee());
    float length = 0;
    for (std::size_t i = 1; i < way.size(); ++i) length += glm::distance(way[i - 1], way[i]);
    return length;
}

void HoleGameMode::prepareFilm(Seconds length) {
    Hole& hole = *courseMgr->CurrentHole;
    // The player is kept on the hole, so a second call does not make another film and only sets
    // the speed again.
    if (!hole.flyByAnimator) {
        Node* own = courseMgr->getCurrentHoleFlybyAnimationController();
        hole.flyByAnimator = own ? own->get<ClipPlayer>() : nullptr;
    }
    if (!hole.flyByAnimator) {
        const Vec3 pin = golfer->ball->holePosition;
        hole.flyByAnimator = makeHoleFilm(hole.node(), wayBack(hole, pin, startingTee()));
    }
    // Speed is the clip's own length over the wanted one: 20 seconds shown in 5 run at 4. `length`
    // must be above zero. A player without a clip keeps its speed.
    if (auto* film = dynamic_cast<ClipPlayer*>(hole.flyByAnimator.get()); film && film->clip())
        film->speed = film->clip()->length / float(length.count());
}

void HoleGameMode::showFilm(const std::string& imageUrl, const std::string& title, const std::string& subtitle) {
    flybyState->imageUrl = imageUrl;
    flybyState->detailsTitle = title;
    flybyState->detailsSubTitle = subtitle;
    gameStateMgr->setGameState(*flybyState);
}

void HoleGameMode::showFilmOfHole(const std::string& imageUrl, const std::string& course) {
    const auto& settings = *GolfGameSettings::instance();
    // Set before showFilm, which enters the state.
    flybyState->captionAfter = 0.4s;
    showFilm(imageUrl, course,
             translate("game", "hole-par-length",
                       {{"hole", std::to_string(settings.currentHoleNumber)},
                        {"par", std::to_string(settings.currentHolePar)},
                        {"length", GolfTextUtil::getFormattedDistance(lengthOfHole(), false)}}));
}

// --- a shot

void HoleGameMode::placeBall(const Vec3& place) {
    golfer->shotSetupData->IsTeeShot = false;
    golfer->ball->placeBallAtPosition(place);
    // Comes after the ordinary placement, so that on a tee the peg has the last word on where the
    // ball lies.
    if (GolfPhysicsUtils::GetTerrainBelowPosition(place) == TerrainType::Tee) golfer->placeBallOnTee(place, true);
}

void HoleGameMode::handleGameStateDone(GameState& state) {
    if (&state == preAimState.get()) return gotoAimSwingOrPuttingState();
    // The swing state can end in two ways, and this one has to be tested first: otherwise going
    // back to the aim would count as a stroke and launch the ball.
    if (&state == aimSwingState.get() && aimSwingState->goBackToAimRequested) return goBackToAim();
    if (&state == aimSwingState.get() || &state == puttingState.get()) strike();
}
void HoleGameMode::strike() {
    // Counted before the flight, so that handleOnBallStopped reports the number of this very shot:
    // 1 for the first.
    ++shotNumber;
    gotoBallFlightState();
}

// Needs `wind` to be set and the ball to lie in its place. The order matters: the setup computes
// the aim position that aimAtSetup reads, and the advice comes once wind and aim are there.
void HoleGameMode::setupShot(Lie lie) {
    gear().beginShot();
    ShotSetupManager::instance()->setupInitialShot(*golfer, golfer->ball->position(), lie == Lie::checked, false);
    if (windIndicator) windIndicator->node().setActive(true);
    applyWind();
    aimAtSetup();
    // Clears the message of the shot before. A mode that wants one for this shot has to write it
    // after setupShot.
    preAimState->preShotMessage().reset();
    preAimState->restoreAimingCameraInfo = false;
    if (aimSwingState) AimAdvisor::of(node()).advise(*golfer, *aimSwingState);
}

Wind HoleGameMode::windFrom(float angle, float speed) const {
    if (auto& chosen = GolfGameSettings::instance()->debugSettings.wind) return *chosen;
    Wind blows;
    blows.setAngle(angle, courseMgr->CurrentHole->GetNorth());
    blows.setSpeed(speed);
    return blows;
}
void HoleGameMode::applyWind() {
    // Goes first, because the indicator below shows the wind from the golfer's shot setup, as the
    // ball feels it. Scene and flag get the wind itself.
    golfer->setEffectiveWind(*wind);
    if (auto* winds = WindManager::instance()) winds->setWind(wind);
    if (windIndicator)
        windIndicator->setWind(*golfer->shotSetupData->wind, golfer->shotSetupData->windIndicatorParameters, false);
    if (auto* flag = Flag::current()) flag->setWind(*wind);
}

void HoleGameMode::aimAtSetup() {
    const Vec3 target = computePositionOnGround(golfer->shotSetupData->aimPosition);
    if (auto* aimer = TargetAimer::current()) aimer->setPosition(target);
    if (auto* cursor = FDCAimer::current()) cursor->setPosition(target);
}

void HoleGameMode::goBackToAim() {
    preAimState->preShotMessage().reset();
    preAimState->restoreAimingCameraInfo = true;
    // The camera returns to where the player had it before the swing, instead of being aimed
    // afresh.
    preAimState->aimingCameraInfo = aimSwingState->aimingCameraInfo;
    // Names the base class, so that a mode's override does not run and the shot is not set up
    // again.
    GolfGameModeBaseDriver::gotoPreAimState();
}

void HoleGameMode::handleOnBallStopped(Golfer& player) {
    // The balls of other golfers report nothing here; shotNumber counts the local golfer's strokes
    // only.
    if (&player == golfer.get())
        raiseShotResultsComplete(*player.ball, determineHoleResult(shotNumber), nullptr, shotNumber);
}

// --- ball and pins

// A shot keeps the wind with which it began.
void HoleGameMode::followGear() {
    auto refreshWind = [this] {
        // `wind` is empty until the first hole has begun, and gear events may come before that.
        if (golfer && wind && !golfer->ball->isBallInMotion()) applyWind();
    };
    gear().onBall.subscribe(this, [this, refreshWind](const SelectedGamePlayBallEvent& event) {
        // Comes before the handler, so that a mode's handleNewBall already finds the wind as the
        // new ball feels it.
        refreshWind();
        handleNewBall(event);
    });
    gear().onPins.subscribe(this, [this, refreshWind](const SelectedGamePlayPinEvent& event) {
        refreshWind();
        handleNewPins(event);
    });
}

void HoleGameMode::previewBall(const std::string& ballId) {
    if (!golfer || !windIndicator || !wind) return;
    Wind felt = *golfer->shotSetupData->wind;
    if (!ballId.empty()) {
        const auto ball = gear().ownedBall(ballId);
        if (!ball) return;
        const int resistance = golfer->getBallStatInt(BallStatType::WindResistance, ball.get());
        // Starts from the shot's wind, since the felt one already contains the present ball's
        // resistance. A wind of 10 and a resistance of 20 give 8. Only the indicator gets the
        // result; the shot itself stays as it is.
        felt.setSpeed(wind->speed * float(100 - resistance) / 100);
    }
    windIndicator->setWind(felt, golfer->shotSetupData->windIndicatorParameters, false);
}

}
