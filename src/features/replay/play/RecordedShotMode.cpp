/*
 * Leads the states of a hole through a shot as its record tells it. A mode calls show to set the
 * scene, then play or follow to hand the steps to the playback, and then playOn once a frame. The
 * steps come back through showMessage, goToAim, goToSwing and takeShot, which enter a game state
 * and set a waiting state here; playOn holds the playback until that game state is ready. After
 * the stroke, the flight comes from the record too.
 */
#include "features/replay/play/RecordedShotMode.h"

#include "core/services/ServiceLocator.h"
#include "features/equipment/PlayersGear.h"
#include "features/replay/ReplayShotData.h"
#include "models/GameDataServiceApi.h"
#include "models/User.h"
#include "play/states/MessageStates.h"
#include "play/states/PuttingState.h"
#include "play/ui/WindIndicator.h"
#include "presentation/audio/GameSoundManager.h"
#include "presentation/effects/Flag.h"

namespace Game {

// Gives 0 while no shot is shown, and for a record without data of its game mode.
float RecordedShotMode::getArrowSpeedModifier() const {
    return shot && shot->gameModeData ? shot->gameModeData->needleSpeed : 0;
}

// --- in the player's place

void RecordedShotMode::own(const ReplayShotData& record) {
    // Call this before makeGolfers, which reads maxTrophies and the inventory set here. If there
    // is a golfer already, its clubs are replaced at the end.
    maxTrophies = record.maxTrophyCount;
    maxDivision = record.maxDivisionReached > 0 ? std::optional(record.maxDivisionReached) : std::nullopt;
    // The user is replaced by a copy, and the inventory by a clone, so that the changes to the bag
    // below reach neither the former user object nor the record.
    user = std::make_shared<User>(*user);
    user->inventory = record.inventory->clone();
    if (const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData())
        updateInventoryReferences(*user->inventory, *gameData);
    InventoryBag& bag = user->inventory->selectedBag();
    // If the recorded inventory lacks the starting ball, the bag keeps the ball that was selected
    // in it.
    if (user->inventory->balls.contains(record.startingBallId)) bag.selectedBallId = record.startingBallId;
    bag.selectedPinIds = record.startingPinIds;
    if (!golfer || !golfer->clubBag) return;
    // The new bag serves only to bring the clubs over. It must live until they are assigned, and
    // is then given back to the factory.
    ClubBag& filled = ClubFactory::createClubBag(*user->inventory, *golfer);
    golfer->clubBag->clubs = filled.clubs;
    ClubFactory::destroyClubBag(&filled);
}

// The playback is made at the first load and kept at later ones. play, follow, endShot and
// playedActions use it unchecked, so none of them may be called earlier.
void RecordedShotMode::beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) {
    if (!playback) playback.emplace(static_cast<PlaybackMode&>(*this), node());
    HoleGameMode::beginLoad(loadPromise, data, restoreState);
}

void RecordedShotMode::makeGolfers() {
    golfer = makeGolfer(*user->inventory, user->inventory->selectedBag(), maxTrophies);
}

void RecordedShotMode::createGameStates() {
    // `flight` and `ballFlightState` are the same state: the first keeps the type that lets show
    // hand it the record.
    aimSwingState = gameStateMgr->createGameState<ReplayAimSwingState>(this);
    puttingState = gameStateMgr->createGameState<PuttingState>(this);
    flight = gameStateMgr->createGameState<ReplayBallFlightState>(this);
    ballFlightState = flight;
    preAimState = gameStateMgr->createGameState<PreAimState>(this);
}

// --- a shot

// The record has the wind that the golfer felt, which lacks what the ball resisted. This gives the whole wind.
Wind RecordedShotMode::recordedWind() const {
    // With a resistance of 20, the golfer felt 80 percent: a recorded speed of 8 becomes 8 * 100 /
    // 80 = 10. At a resistance of 100 or more nothing can be derived, and the recorded speed
    // stays. The ball is that of the shot's setup, which need not be the starting ball.
    Wind blows = shot->shotSetupData->wind.value_or(Wind());
    const auto ball = gear().ownedBall(shot->shotSetupData->ballParameters.ballId);
    const int felt = 100 - golfer->getBallStatInt(BallStatType::WindResistance, ball.get());
    if (felt > 0) blows.setSpeed(blows.speed * 100 / float(felt));
    return blows;
}

void RecordedShotMode::show(std::shared_ptr<const ReplayShotData> newShot, const Vec3& from) {
    shot = std::move(newShot);
    // The flight state shares the record, so flight data that arrive while the shot is followed
    // are there when launch enters it.
    flight->shot = shot;
    placeFlag();
    const bool areSettled = shot->shotIndex > 0;
    gear().setCorrectBallAndPublish(shot->startingBallId, areSettled);
    gear().setCorrectPinAndPublish(shot->startingPinIds, areSettled);
    golfer->shotSetupData->windIndicatorParameters = shot->shotSetupData->windIndicatorParameters;
    // This needs the golfer, whose stats tell how much wind the ball resisted. The flag gets the
    // result, not the recorded wind.
    wind = recordedWind();
    if (auto* flag = Flag::current()) flag->setWind(*wind);
    shotNumber = shot->shotIndex;
    // showMessage takes existing camera info as a sign that this shot had its aim. Left over from
    // the last shot, it would turn the first message without text into a return to the aim.
    aimSwingState->aimingCameraInfo.reset();
    aimSwingState->useFadeIn = dynamic_cast<const BattleReplayGameModeData*>(shot->gameModeData.get());  // as then

    golfer->setAvatarInfo(shot->userId, false);
    golfer->ball->reset();
    golfer->ball->node().setActive(true);
    golfer->shotSetupData->IsTeeShot = shot->shotSetupData->IsTeeShot;
    if (shot->shotSetupData->IsTeeShot)
        golfer->placeBallOnTee(from, true);
    else
        golfer->ball->placeBallAtPosition(from);
}

void RecordedShotMode::play(ActionPlayback::Steps steps) {
    // The playback must have its steps before the state changes, since playOn asks it for a step
    // in the next frame.
    playback->start(shot, std::move(steps));
    goTo(ReplayModeState::PLAYING_ACTIONS);
}
void RecordedShotMode::follow() {
    playback->follow(shot);
    goTo(ReplayModeState::PLAYING_ACTIONS);
}
void RecordedShotMode::endShot() { playback->stop(); }

bool RecordedShotMode::playOn() {
    using enum ReplayModeState;
    // The playback advances in PLAYING_ACTIONS alone. In the waiting states the frame just checks
    // whether the camera or the state has arrived, and true is returned. False comes from two
    // places: the playback has nothing left, or the flight is complete.
    const auto subState = aimSwingState ? aimSwingState->getAimSwingSubState() : AimSwingSubState::NONE;
    switch (currentModeState) {
        case PREAIM_WAIT:
            if (!preAimState->isComplete()) break;
            // The camera's way may have taken longer here than it did for the player, so the next
            // step is made due now.
            playback->catchUp();
            goTo(PLAYING_ACTIONS);
            break;
        case AIM_WAIT:
            if (subState != AimSwingSubState::AIM) break;
            // Entering the aim sets it up anew, so it is moved back to where the steps had left it
            // before they go on.
            playback->aimAgain();
            goTo(PLAYING_ACTIONS);
            break;
        case SWING_WAIT:
            if (subState == AimSwingSubState::SWING) goTo(PLAYING_ACTIONS);
            break;
        case PLAYING_ACTIONS: return playback->play();
        case FLIGHT_WAIT:
            // The record may still be growing: this looks in every frame whether the flight has
            // come in.
            if (shot->shotReplayData) launch();
            break;
        case PLAYING_SHOT: return !ballFlightState->isComplete();
        default: break;
    }
    return true;
}

// --- what the steps lead to

// A message without text, once there was an aim, means that the player went back to it. Any other begins the shot anew.
// The camera moves as it did then: faster where a clock ran.
void RecordedShotMode::showMessage(const PreShotMessage& message) {
    const bool isBack = message.messageType == PreShotMessage::MessageType::none && aimSwingState->aimingCameraInfo;
    const bool hadTime = dynamic_cast<const TournamentReplayGameModeData*>(shot->gameModeData.get());
    preAimState->enableQuickTransition = isBack && !hadTime;
    if (isBack) {
        goBackToAim();
    } else {
        setupShot(Lie::given);
        setFlagVisibility(golfer.get());
        // The hook runs after the setup and before the state is entered, so a mode can still fill
        // in what preAimState will show.
        beforeMessage(message);
        gotoPreAimState();
    }
    goTo(ReplayModeState::PREAIM_WAIT);
}

void RecordedShotMode::goToAim() {
    // If the aim is already there, the mode state stays as it is, and the playback goes on without
    // a wait.
    if (gameStateMgr->getCurrentState() == aimSwingState.get() &&
        aimSwingState->getAimSwingSubState() == AimSwingSubState::AIM)
        return;
    gotoAimSwingState(AimSwingSubState::AIM);
    goTo(ReplayModeState::AIM_WAIT);
}

void RecordedShotMode::goToSwing() {
    const bool isIn = gameStateMgr->getCurrentState() == aimSwingState.get();
    const auto subState = aimSwingState->getAimSwingSubState();
    if (isIn && subState == AimSwingSubState::SWING) return;
    GameSoundManager::play(SoundClipTypes::GP_ZoomToBall);
    // From the aim, the state itself leads over to the swing. From anywhere else, for example when
    // the steps begin in the middle of a shot, the swing is entered directly.
    if (isIn && subState == AimSwingSubState::AIM)
        aimSwingState->takeShot();
    else
        gotoAimSwingState(AimSwingSubState::SWING);
    goTo(ReplayModeState::SWING_WAIT);
}

// No waiting state is set here, so the steps of the putt follow from the next frame on.
void RecordedShotMode::goToPutting() { gotoPuttingState(); }

void RecordedShotMode::takeShot() {
    ++shotNumber;
    if (windIndicator) windIndicator->hide();
    // When a shot is followed, the stroke can be known before its flight. FLIGHT_WAIT then bridges
    // the time until playOn can launch.
    if (shot->shotReplayData)
        launch();
    else
        goTo(ReplayModeState::FLIGHT_WAIT);
}

void RecordedShotMode::launch() {
    gotoBallFlightState();
    goTo(ReplayModeState::PLAYING_SHOT);
}

// Selecting the ball that the golfer already has would only begin the aim anew.
void RecordedShotMode::selectBall(const std::string& ballId) {
    // A change of ball during a flight would disturb the ball that is under way, so it is dropped,
    // not put off. A ball that the recorded inventory lacks leaves the present one in place.
    if (currentModeState == ReplayModeState::PLAYING_SHOT || golfer->ball->isBallInMotion()) return;
    if (golfer->inventoryBall && golfer->inventoryBall->ballId == ballId) return;
    if (gear().ownedBall(ballId)) gear().setCorrectBallAndPublish(ballId, false);
}
void RecordedShotMode::selectPins(const std::vector<std::string>& pinIds) {
    // Equal lists count as no change only if the pins also stand in the same order.
    if (golfer->ball->isBallInMotion() || golfer->getEquippedPinIds() == pinIds) return;
    gear().setCorrectPinAndPublish(pinIds, false);
}

}
