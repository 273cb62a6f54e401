/*
 * Carries one turn from the simulated shot to the next play screen. The request to the server and
 * the ball's flight run side by side, and shotTakenCommandBusy joins them: whichever ends last
 * leads on to the message. After it comes the reward, if there is one, then the update of the
 * board, the analytics and the next turn. These late steps read ringReached, isFreeShot and
 * ownedBefore, which were noted when the shot was taken or simulated, so noteShotTaken has to run
 * before the shot is sent.
 */
#include "features/minigames/play/MiniGameModeDriver.h"

#include "account/UserServiceApi.h"
#include "assets/AssetManager.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/minigames/play/LuckyShotRingsController.h"
#include "features/minigames/play/MiniGamePlayStates.h"
#include "features/minigames/service/RingRewards.h"
#include "features/social/ProfilePicController.h"
#include "features/social/UserInfoManager.h"
#include "features/store/BagOpening.h"
#include "models/User.h"
#include "physics/finders/GolferBase.h"
#include "play/input/SwingEvents.h"
#include "play/states/BallFlightState.h"
#include "play/states/MessageStates.h"
#include "play/states/TappedState.h"
#include "play/ui/GolfTextUtil.h"
#include "presentation/audio/GameSoundManager.h"
#include "ui/modals/TellFailure.h"

namespace Game {

static constexpr int lentClubLevel = 99;
static constexpr float messageTime = 2;  // seconds that the result of a shot stays

void MiniGameModeDriver::describe(Fields<MiniGameModeDriver>& f) {
    f.inherit<HoleGameMode>();
    f("hudRect", &MiniGameModeDriver::hudRect), f("exitButton", &MiniGameModeDriver::exitButton);
    f.optional("userProfile", &MiniGameModeDriver::userProfile);
    f.method("onBack", &MiniGameModeDriver::onBack);
    f.method("onExit", &MiniGameModeDriver::exitMode);
}

// --- comes and goes

void MiniGameModeDriver::beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) {
    // Throws before the base class begins its load, so that the later methods can use the rings
    // without a check.
    Node* made = makeFromTemplate(world(), words.rings, nullptr);
    rings = made ? made->get<LuckyShotRingsController>() : nullptr;
    if (!rings) throw std::runtime_error("There are no rings to play at");
    addToGUI(hudRect.get(), {0, 400});
    // Starts with the panels slid out. A piece added later is not moved until the next call of
    // placeGUI.
    placeGUI(1);
    setUserImage();
    HoleGameMode::beginLoad(loadPromise, data, restoreState);
    // The event names the golfer whose ball was simulated; those of other golfers are ignored.
    hear<GolfersBallSimCompleteEvent>(this, [this](const auto& event) {
        if (golfer && event.golfer == golfer.get()) submitShot();
    });
}

void MiniGameModeDriver::createGameStates() {
    HoleGameMode::createGameStates();
    flybyState = gameStateMgr->createGameState<IntroFlybyState>(this);
    postShotState = gameStateMgr->createGameState<PostShotState>(this);
    waitForShotConfirmationState = gameStateMgr->createGameState<WaitForShotConfirmationState>(this);
}

void MiniGameModeDriver::afterLoad() {
    HoleGameMode::afterLoad();
    reset();
    raiseReadyToShow();
}

void MiniGameModeDriver::leave() {
    // The check covers a load that threw before there were rings.
    if (rings) rings->node().destroy();
    HoleGameMode::leave();
}

// The mode does not wait for the player's picture.
void MiniGameModeDriver::setUserImage() {
    auto* users = UserInfoManager::instance();
    if (!userProfile || !users || !user) return;
    users->getSocialUserInfoData(user->id)
        .then(this,
              [this](const SocialUserInfo& info) {
                  // Looked at again because the answer comes later, when the picture may be gone.
                  if (userProfile) userProfile->setUserAndImage(info).ifPossible();
              })
        .ifPossible();
}

// Fills the inventory that playWithCopy returns. The lent things go into a new bag at the end,
// which is then selected: after two existing bags, its index is 2.
void MiniGameModeDriver::playWithLent(const Map<std::string, GlobalGameData::ClubLevels>& clubs,
                                      const Map<std::string, std::shared_ptr<BallProgressionItem>>& balls) {
    Inventory& inventory = playWithCopy();
    InventoryBag bag;
    bag.selectedPinIds.resize(3);
    for (auto& [id, ball] : balls)
        inventory.balls[id] =
            std::make_shared<InventoryBall>(InventoryBall{.ballId = id, .quantity = 1, .config = ball});
    for (auto& [id, levels] : clubs) {
        // The level is the fixed one above, but the config is the first in the list. A club with
        // an empty list is still lent and put into the bag, with a null config.
        auto config = levels.empty() ? nullptr : levels.front();
        inventory.clubs[id] =
            std::make_shared<InventoryClub>(InventoryClub{.clubId = id, .level = lentClubLevel, .config = config});
        bag.selectedClubIds.insert(id);
    }
    // The first ball in the order of the map. Without balls, the bag keeps its default selection.
    if (!balls.empty()) bag.selectedBallId = balls.begin()->first;
    inventory.bags.push_back(std::move(bag));
    inventory.selectedBagIndex = int(inventory.bags.size()) - 1;
}

void MiniGameModeDriver::onBack() { askToLeave(translate("game", words.exitQuestion)); }

void MiniGameModeDriver::exitMode() {
    gameStateMgr->cancelCurrentGameState();
    HoleGameMode::exitMode();
}

// --- the panels

void MiniGameModeDriver::addToGUI(Component* piece, Vec2 away) {
    if (piece) gui.push_back({&Element::on(piece->node()), away});
}

// Takes a share of each piece's own way: at 0.25, a piece with {0, 400} is nudged by {0, 100}. The
// share is kept in guiAway, where the next slide begins.
void MiniGameModeDriver::placeGUI(float away) {
    guiAway = away;
    for (auto& piece : gui) piece.element->setNudge(piece.away * away);
}

void MiniGameModeDriver::showGUI(Gui wanted) {
    // Two slides at once would both set guiAway. As the new one starts from the present share,
    // turning round halfway causes no jump.
    guiSlide.kill();
    guiSlide = tween(this, guiAway, wanted == Gui::shown ? 0.0f : 1.0f, Seconds(animationLength), [this](float away) {
                   placeGUI(away);
               }).ease(Ease::outCubic);
}

// --- the board

void MiniGameModeDriver::resetTargetRings(std::optional<float> edgeWidth, std::optional<float> bloomIntensity) {
    std::vector<bool> isOnBoard;
    // One flag per ring, by index: with four rings and ring 1 won, they are true, false, true,
    // true.
    for (int i = 0; i < maxTargetRings(); ++i) isOnBoard.push_back(!shots().targetIndexesAchieved.contains(i));
    rings->reset();
    rings->init(maxTargetRings(), config().ringRadii, isOnBoard, edgeWidth, bloomIntensity);
}

void MiniGameModeDriver::placeRings() {
    rings->animateOn();
    rings->setPosition(golfer->ball->holePosition);
    rings->setBallTransform(&golfer->ball->node());
}

// If a ring was hit and the server now has no ring as won, all rings were won: the board is full again. After a free
// shot, the celebration takes the ring off the board.
void MiniGameModeDriver::ringDisplayCheck() {
    if (!ringReached) return;
    // Relies on the player's document being newer than the shot. While some rings are still won,
    // only the one just hit has to go; an empty set after a hit means a new round.
    if (!shots().targetIndexesAchieved.empty()) {
        if (!isFreeShot) rings->animateRingOff(*ringReached);
        return;
    }
    resetTargetRings();
    rings->animateOn();
    boardCleared = true;
}

// --- a turn

void MiniGameModeDriver::noteShotTaken() {
    ++shotNumber;
    // Has to be read before the shot is sent: afterwards the document describes the shot that
    // follows. The same holds for the list of owned clubs and balls, which could then already
    // contain the reward.
    isFreeShot = nextShotOf(shots()) == MiniGameShotType::free;
    ownedBefore = player().inventory->getExistingClubAndBallIds();
    // If the player plays on quickly, the last celebration may not have taken its ring off yet.
    for (int won : shots().targetIndexesAchieved) rings->animateRingOff(won);
}

void MiniGameModeDriver::gotoBallFlightState() {
    showGUI(Gui::hidden);
    HoleGameMode::gotoBallFlightState();
}

// Read from the record, so it is known while the ball is still seen flying, but not before the
// simulation is complete.
Vec3 MiniGameModeDriver::restingPlace() const { return golfer->ball->shotRecorder->replay->results.stopPosition; }

// Sends the shot as soon as it has been simulated, long before the ball lies still. The end of the record counts for
// the server as well.
void MiniGameModeDriver::submitShot() {
    // Tests and sets the flag in one step: a second event during a running request sends nothing.
    if (std::exchange(shotTakenCommandBusy, true)) return;
    lastShotRewardedItem.reset();
    ringReached = rings->getRingIndexAtPosition(restingPlace());
    ReplayShotData shot(user->id, shotNumber, -1);
    // A copy, so that preparing the next shot does not change the one being sent.
    shot.shotSetupData = std::make_shared<ShotSetupDataModel>(*golfer->shotSetupData);
    shot.shotReplayData = golfer->ball->shotRecorder->replay;
    sendShot(ringReached, shot)
        .then(this, [this](const std::optional<RewardedItem>& won) { handleAnswer(won); })
        .catchError(this, [this](const Failure& failure) {
            saveServerPromiseFailureToEventLog(failure.message(), true);
            tellFailure(failure);
            // A shot that the server did not take wins nothing, so its ring stays on the board.
            // The call below still has to follow, as it clears the busy flag and ends the waiting.
            ringReached.reset();
            handleAnswer(std::nullopt);
        });
}

void MiniGameModeDriver::handleAnswer(const std::optional<RewardedItem>& won) {
    lastShotRewardedItem = won;
    shotTakenCommandBusy = false;
    // If the ball is still flying, the answer is only stored, and handleGameStateDone goes on to
    // the message when the flight ends.
    if (gameStateMgr->getCurrentState() == waitForShotConfirmationState.get()) gotoPostShotState();
}

// The screen between two shots has a way out of its own, in the same place.
void MiniGameModeDriver::handleGameStateChanged(GameState* from, GameState& to) {
    HoleGameMode::handleGameStateChanged(from, to);
    exitButton->setActive(!dynamic_cast<MiniGamePlayState*>(&to));
}

void MiniGameModeDriver::handleGameStateDone(GameState& state) {
    if (&state == ballFlightState.get()) {
        if (shotTakenCommandBusy)
            gameStateMgr->setGameState(*waitForShotConfirmationState);
        else
            gotoPostShotState();
    } else if (&state == postShotState.get()) {
        // With a reward, postShotFlow waits until the bag has been closed.
        if (lastShotRewardedItem)
            showRewardedItem();
        else
            postShotFlow();
    } else {
        HoleGameMode::handleGameStateDone(state);
    }
}

// "4 in" or "12 ft": nobody would read decimals here.
static std::string roundDistance(float feet) {
    const bool isNear = feet < 1;
    // Half a foot gives 6 in, and 0.98 feet gives 12 in, since the unit is chosen before rounding.
    // The lower limit turns 0.02 feet, which would round to 0, into 1 in.
    const int number = std::max(int(std::lround(isNear ? feet * 12 : feet)), 1);
    const std::string unit = translate("game", isNear ? "distance.in" : "distance.ft");
    return GolfTextUtil::getNumberWithUnit(std::to_string(number), unit);
}

void MiniGameModeDriver::gotoPostShotState() {
    // The message is filled in before the state is entered.
    PreShotMessage& message = postShotState->preShotMessage();
    message.messageType = PreShotMessage::MessageType::preDetermined;
    message.holdTime = messageTime;
    message.message = ringReached ? translate("game", "label.winner")
                                  : translate("game", words.missed,
                                              {{"distance", roundDistance(rings->getDistanceToBoard(restingPlace()))}});
    if (ringReached) GameSoundManager::play(SoundClipTypes::Golf_UI_Lucky_TargetLockPrizeWon);
    gameStateMgr->setGameState(*postShotState);
}

void MiniGameModeDriver::showRewardedItem() {
    OpenMysteryRewardsLoadData bag;
    const auto shotType = isFreeShot ? MiniGameShotType::free : MiniGameShotType::paid;
    // The promise only decides how the bag looks; its content is what the server sent. Without a
    // ring or a club in the promise, the bag keeps its default type.
    const auto promised = ringReached ? promisedReward(*ringReached, shotType) : std::nullopt;
    if (promised && promised->rewardDefn.clubDefn) bag.mysteryBagType = promised->rewardDefn.clubDefn->bagType;
    bag.rewardedItems = {*lastShotRewardedItem};
    bag.previousUserClubAndBallIds = ownedBefore;
    bag.locationOpened = words.location;
    bag.rewardSource = isFreeShot ? "big-shot" : "crestal-shot";
    showClosedBag(std::move(bag)).then(this, [this] {
        // The player may leave while the bag is open, and then no new turn may begin.
        if (!isLeaving(*this)) postShotFlow();
    });
}

void MiniGameModeDriver::postShotFlow() {
    // The next turn comes last, because the board and the analytics still need the values of the
    // shot that has ended.
    ringDisplayCheck();
    tellEndOfShot();
    gotoPlayShotScreen();
}

void MiniGameModeDriver::tellEndOfShot() {
    static constexpr const char* bags[] = {"platinum", "gold", "silver", "bronze"};
    // Keeps the index within the four names. Ring 0 is reported as score 1 and "platinum", ring 3
    // as 4 and "bronze"; a miss or a fifth ring gives -1 and "none".
    const bool isKnown = ringReached && *ringReached < 4;
    Json::Object p = lies.endShot(*golfer->ball);
    p["MODE"] = shotName();
    p["SHOT_TYPE"] = shotName();
    p["SHOT_NUM"] = shotNumber;
    p["HOLE"] = GolfGameSettings::instance()->currentHoleNumber;
    p["DIFFICULTY_NUM"] = std::to_string(config().difficultyLevel);
    p["HOLE_SCORE"] = "undefined";
    p["LUCKY_SHOT_SCORE"] = isKnown ? *ringReached + 1 : -1;
    p["BAG_EARNED"] = isKnown ? bags[*ringReached] : "none";
    p["TROPHIES"] = user ? user->h2hUserData->getTotalTrophies() : 0;
    sendAnalyticsEndOfShotData("none", p, true);
}

}
