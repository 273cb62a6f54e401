/*
 * Runs the lucky shot mode on top of MiniGameModeDriver: it loads the hole of the current event
 * and leads the player from the flyby or the play screen to the aiming, the stroke and back.
 * beginLoad has to come first, because it fetches the service and the event that the other methods
 * read without a check. The event stays the one taken at the load, while shots and wind are read
 * from the user data whenever they are needed. strike notes how things stood before the shot, and
 * the analytics at its end compare this with the state afterwards.
 */
#include "features/minigames/play/LuckyShotGameModeController.h"

#include "account/UserServiceApi.h"
#include "analytics/AnalyticsUtils.h"
#include "core/CrashManager.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Guid.h"
#include "core/text/Translation.h"
#include "features/ads/BannerAdsChannel.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/minigames/MiniGamesUserData.h"
#include "features/minigames/play/LuckyShotRingsController.h"
#include "features/minigames/play/MiniGamePlayStates.h"
#include "features/minigames/service/RingRewards.h"
#include "models/GameDataServiceApi.h"
#include "models/User.h"
#include "physics/course/GolfTee.h"
#include "physics/course/LoadHoleManager.h"
#include "physics/ground/GolfPhysicsUtils.h"
#include "play/input/SwingEvents.h"
#include "play/states/MessageStates.h"
#include "play/states/TappedState.h"
#include "play/ui/ClubIndicator.h"
#include "play/ui/WindIndicator.h"
#include "ui/views/ViewExample.h"

namespace Game {

namespace {

const ComponentClass<LuckyShotGameModeController> luckyShotModeClass("LuckyShotGameModeController");
const ViewExample luckyShotExample(luckyShotGameMode);

constexpr float startMessageTime = 1.5f;  // seconds
// Rings are told by index, so one with index 4 or higher does not appear in the analytics.
constexpr int toldRings = 4;              // as many as analytics knows

}

LuckyShotGameModeController::LuckyShotGameModeController()
    : MiniGameModeDriver({.rings = "GolfAssets/Effects/LuckyShot/LuckyShotRings",
                          .exitQuestion = "alert.lucky-exit",
                          .missed = "message.luckyShot-postShot-fail",
                          .freeShot = "big-shot",
                          .paidShot = "crestal-shot",
                          .location = "lucky-shot"}) {
    musicClipType = SoundClipTypes::Golf_UI_Lucky_MusicLoop;
}

void LuckyShotGameModeController::describe(Fields<LuckyShotGameModeController>& f) {
    f.inherit<MiniGameModeDriver>();
    // May be missing, which is why the club listener in beginLoad tests it before use.
    f.optional("clubIndicator", &LuckyShotGameModeController::clubIndicator);
    f("shotLogo", &LuckyShotGameModeController::shotLogo);
}

// --- comes and goes

void LuckyShotGameModeController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                            const ViewData& restoreState) {
    luckyShotService = &getService<LuckyShotServiceApi>();
    luckyShotService->sendLuckyShotSessionState(true).ifPossible();
    event = luckyShotService->getCurrentLuckyShotEventData();
    // chooseHole and the rings need both the event and its linked course, so the load fails here
    // instead of going on with a null pointer.
    if (!event || !event->config.courseDefn.configItem) throw std::runtime_error("There is no lucky shot to play");
    const auto& gameData = *getService<GameDataServiceApi>().getCachedGlobalGameData();
    playWithLent(gameData.luckyShotClubProgressionConfig, gameData.luckyShotBallProgressionConfig);
    chooseHole();
    addToGUI(windIndicator.get(), {600, 0});  // units; beyond the edge of a tablet, too
    addToGUI(clubIndicator.get(), {317, 0});
    BannerAdsChannel::set("lucky_shot");
    MiniGameModeDriver::beginLoad(loadPromise, data, restoreState);
    // The parameter hides the member event inside this listener. Changes by another golfer are
    // ignored, and so are those that come before this mode has a golfer.
    hear<GolferActiveClubChangedEvent>(this, [this](const auto& event) {
        if (clubIndicator && golfer && event.golfer == golfer.get()) clubIndicator->setClubInfo(golfer->selectedClub);
    });
}

void LuckyShotGameModeController::chooseHole() {
    const auto& course = event->config.courseDefn;
    auto& settings = *GolfGameSettings::instance();
    // The qualifier is needed: without it the name would find this member function, which takes no
    // arguments.
    Game::chooseHole(course.configItem->asset, course.hole, course.manifestId);
    const auto* hole = course.configItem->getHoleInfo(course.hole);
    // A hole that the course has no information about is played as a par 3.
    settings.currentHolePar = hole ? hole->par : 3;
    settings.startingPin = int(event->config.pin);
}

void LuckyShotGameModeController::createGameStates() {
    MiniGameModeDriver::createGameStates();
    // handleGameStateDone recognises this state by its address, so the same object is used for the
    // whole mode.
    luckyShotPlayState = gameStateMgr->createGameState<LuckyShotPlayState>(this);
}

void LuckyShotGameModeController::leave() {
    // The service is still null if the mode is left before beginLoad has fetched it.
    if (luckyShotService) luckyShotService->sendLuckyShotSessionState(false).ifPossible();
    MiniGameModeDriver::leave();
}

// --- what the mode knows about the game

const MiniGameShots& LuckyShotGameModeController::shots() const { return *player().luckyShotUserData; }

std::optional<MiniGameReward> LuckyShotGameModeController::promisedReward(int ringIndex,
                                                                          MiniGameShotType shotType) const {
    // Kept in a variable for as long as row is in use, since row can point into it.
    const auto rows = luckyShotService->getRewards();
    const auto* row = rewardOfRing(rows, event->config, shotType, ringIndex);
    // A ring without a matching reward row promises nothing; this is not an error.
    return row ? std::optional<MiniGameReward>(*row) : std::nullopt;
}

Promise<std::optional<RewardedItem>> LuckyShotGameModeController::sendShot(std::optional<int> ringIndex,
                                                                           const ReplayShotData& shot) {
    return luckyShotService->sendTakeShot(ringIndex, shot);
}

Wind LuckyShotGameModeController::getWindForShot() const {
    // Read anew at each call, so a reset picks up the wind that the server told last.
    const MatchWindInfo told = player().luckyShotUserData->wind;
    return windFrom(float(told.angle), told.speed);
}

// --- a turn

void LuckyShotGameModeController::reset() {
    MiniGameModeDriver::reset();
    placeFlag();
    wind = getWindForShot();
    resetTargetRings();
    placeRings();
    gear().setCorrectBallAndPublish(golfer->ball->ballId, true);  // the ball is lent and cannot be changed
    shotNumber = 0;
    // There are three ways on. With a flyby the film runs first, and its end leads to the play
    // screen. Without one, a player with shots goes straight to the aiming: 0 free and 2 paid
    // shots make 2, which is enough. With 0 and 0 only the play screen is left.
    if (courseMgr->getCurrentHoleFlybyAnimationController()) {
        showFilm(luckyShotLogo(MiniGameShotType::free), translate("game", "message.luckyShot-flyBy-title"),
                 translate("game", "message.luckyShot-flyBy-subTitle"));
    } else if (shots().shotsRemaining() > 0) {
        gotoPreAimState();
    } else {
        gotoPlayShotScreen();  // without shots left, nobody can play
    }
}

// Both ways to a shot, the play screen and the aiming, come through here, so the ball is back at
// the event's starting point wherever the last shot ended.
void LuckyShotGameModeController::setupGolfer() {
    placeBall(event->config.ballPos);
    golfer->ball->node().setActive(true);
}

void LuckyShotGameModeController::gotoPlayShotScreen() {
    setupGolfer();
    // The state gets the cleared ring and the golfer before it becomes the current one, so that it
    // can use them from its start.
    luckyShotPlayState->setRingClearedLastShot(lastRingCleared());
    luckyShotPlayState->setGolfer(*golfer);
    gameStateMgr->setGameState(*luckyShotPlayState);
}

void LuckyShotGameModeController::gotoPreAimState() {
    showGUI(Gui::shown);
    setupGolfer();
    setupShot(Lie::given);
    PreShotMessage& message = preAimState->preShotMessage();
    message.messageType = PreShotMessage::MessageType::luckyShotStart;
    message.message = translate("game", "message.luckyShot-preShot");
    message.holdTime = startMessageTime;
    // Tells the kind of the coming shot for the time of aiming; strike decides it once more.
    isFreeShot = nextShotOf(shots()) == MiniGameShotType::free;
    shotLogo->setSprite(luckyShotLogo(nextShotOf(shots())));
    // This still described the last shot, whose closing analytics read it. From here on it belongs
    // to the new one.
    boardCleared = false;
    // Comes last, when the ball, the message and the logo are ready for the aiming.
    MiniGameModeDriver::gotoPreAimState();
}

void LuckyShotGameModeController::strike() {
    // The start and end events of one shot carry the same id, so that they can be matched.
    shotGuid = newGuid();
    // A copy is needed, because the answer to this shot changes the set, and empties it when the
    // last ring was won.
    ringsWonBefore = shots().targetIndexesAchieved;
    // Settled before the shot is used up. Afterwards nextShotOf would speak of the following shot:
    // with 1 free and 3 paid shots left, this one is free and the next one is paid.
    isFreeShot = nextShotOf(shots()) == MiniGameShotType::free;
    sendAnalyticsStartEndData(true);
    noteShotTaken();
    gotoBallFlightState();
}

void LuckyShotGameModeController::handleGameStateChanged(GameState* from, GameState& to) {
    MiniGameModeDriver::handleGameStateChanged(from, to);
    if (&to == preAimState.get()) golfer->ball->clearPreviousShot();
}

void LuckyShotGameModeController::handleGameStateDone(GameState& state) {
    // The flyby ends at the play screen even if shots are left; the player goes on to the aiming
    // from there.
    if (&state == flybyState.get()) return gotoPlayShotScreen();
    // The play screen ends in one of two ways: the player wants to shoot, or leaves the mode.
    if (&state == luckyShotPlayState.get()) return luckyShotPlayState->IsPlay() ? gotoPreAimState() : exitMode();
    MiniGameModeDriver::handleGameStateDone(state);
}

// Each shot counts as the first stroke of a hole, so a ball in the cup is a hole-in-one.
void LuckyShotGameModeController::handleOnBallStopped(Golfer& player) {
    raiseShotResultsComplete(*player.ball, determineHoleResult(1), nullptr, 1);
}

// --- analytics

void LuckyShotGameModeController::tellEndOfShot() {
    MiniGameModeDriver::tellEndOfShot();
    // Sent after the base class has dealt with the end of the shot, so the ring states are those
    // that the shot led to.
    sendAnalyticsStartEndData(false);
}

// The try block spans the whole function, so a failure in the analytics is logged and goes no
// further. strike calls this before the ball flies, and an exception from here would otherwise
// stop the stroke.
void LuckyShotGameModeController::sendAnalyticsStartEndData(bool start) try {
    // In the order of the ring indexes, where 0 is the innermost.
    static constexpr const char* places[toldRings] = {"INNER", "SECOND", "THIRD", "OUTER"};
    const User& user = player();
    Json::Object p{{"LUCKY_SHOT_ID", shotGuid},
                   {"SESSION_ID", user.activeSessionId.empty() ? "none" : user.activeSessionId},
                   {"SHOT_TYPE", shotName()},
                   {"DIFFICULTY_NUM", config().difficultyLevel},
                   {"TROPHIES", user.h2hUserData->getTotalTrophies()},
                   {"PUZZLE_ID", config().id}};
    if (const auto division = divisionIdOf(user.leagueUserData)) p["DIVISION"] = *division;
    if (!start) {
        // A free shot that reached a ring reports just that ring. Otherwise the set of won rings
        // decides, but it is empty again once all are won, so boardCleared has to stand in for it.
        // If a paid shot adds ring 3 to {0, 1, 2} on a board of four, the set is empty afterwards,
        // and yet all four are reported as cleared.
        auto isCleared = [this](int ring) {
            if (isFreeShot && ringReached) return ring == *ringReached;
            return boardCleared || shots().targetIndexesAchieved.contains(ring);
        };
        // All four places are sent at the end of each shot, even if the event has fewer rings.
        for (int i = 0; i < toldRings; ++i) {
            p[std::string("RING_STATUS_START_") + places[i]] = ringsWonBefore.contains(i);
            p[std::string("RING_STATUS_END_") + places[i]] = isCleared(i);
        }
    }
    AnalyticsUtils::post(start ? "lucky-shot-start" : "lucky-shot-end", p);
    const auto& limits = getService<GameDataServiceApi>().getCachedGlobalGameData()->analyticsClientConfig;
    // Compares with at least, not exactly, so the event is not lost if the count jumps past the
    // threshold. With a threshold of 10, shots 10, 11 and later ones all ask for it, and the call
    // itself sees to it that it is sent once. Without limits in the game data nothing is sent.
    if (!start && limits && user.luckyShotUserData->shotsTaken >= limits->luckyShotUpdateAdjustThreshold)
        AnalyticsUtils::sendOneTimeEventIfNecessary("lucky-shot-update-adjust");
} catch (...) {
    CrashManager::logNonFatalHandledException(Failure::current());
}

}
