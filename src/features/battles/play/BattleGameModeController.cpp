/*
 * Prepares, scores and reports the local player's shots in a battle, stage by stage. Loading takes
 * the running battle and its stage, and beginStage then restores the shot count and the used gear
 * before the first ball is placed. Each shot goes one way: setupPlayersShot picks flag and place
 * by shotNumber, gotoBallFlightState measures the swing, handleShotComputed scores and sends the
 * shot, and handleOnBallStopped raises its result. These steps share currentHoleIndex, shotNumber
 * and shotScore, so their order matters. Once hasEnded is set, stopped balls and the actions of
 * others are ignored.
 */
#include "features/battles/play/BattleGameModeController.h"

#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "engine/describe/Fields.h"
#include "features/ads/BannerAdsChannel.h"
#include "features/battles/BattleHud.h"
#include "features/battles/BattleScreens.h"
#include "features/battles/play/BattleStageResultsState.h"
#include "features/matches/GhostBalls.h"
#include "features/replay/GameModeEvents.h"
#include "features/replay/ReplayServiceApi.h"
#include "features/replay/ReplayShotData.h"
#include "models/User.h"
#include "net/services/ConnectionServiceApi.h"
#include "physics/course/CourseManager.h"
#include "play/states/AimSwingState.h"
#include "play/states/BallFlightState.h"
#include "play/states/MessageStates.h"
#include "play/ui/BaseGameStateUI.h"
#include "play/ui/DecrementController.h"
#include "play/ui/PlacementMeter.h"
#include "play/ui/WindIndicator.h"
#include "presentation/audio/RadioManager.h"
#include "presentation/effects/EffectsController.h"
#include "ui/modals/GenericModalData.h"
#include "ui/views/FlowManager.h"

// A stage's hole, its shots, and what stands around it.
namespace Game {

static const ComponentClass<BattleGameModeController> battleModeClass("BattleGameModeController");

// Only flagIcon is optional: a scene may come without it, which is why showHud tests it but uses
// panels without a test.
void BattleGameModeController::describe(Fields<BattleGameModeController>& f) {
    using Mode = BattleGameModeController;
    f.inherit<MatchMode>();
    f("battleTimer", &Mode::battleTimer), f("battlePoints", &Mode::battlePoints);
    f("placementMeter", &Mode::placementMeter), f("panels", &Mode::panels);
    f.optional("flagIcon", &Mode::flagIcon);
}

// --- opening and leaving

// A player who comes back finds the running stage. While nothing is known of any, the first one is about to begin.
void BattleGameModeController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                         const ViewData& restoreState) {
    battle = getService<BattleServiceApi>().getCurrentMatchSession();
    enter(battle);
    // The code below, config() included, reads the division without a test, so loading has to stop
    // here if there is none.
    if (!battle->division) throw std::runtime_error("There is no battle to play");
    report = BattleReport{.battle = battle, .mode = getFriendlyName()};
    // The place works on the same battle and display parts as this mode, and needs them before
    // beginStage first calls it.
    place.battle = battle, place.meter = placementMeter, place.points = battlePoints;
    needleSpeed = battle->division->needleSpeed;
    GhostBalls::begin(GhostBalls::goSoon);
    const auto stage = battle->getLastBattleStageEvent<BattleStageStartedEvent>();
    // If the last stage known to have started has index 2, play goes on at index 2, which
    // roundTitle shows as 3.
    currentHoleIndex = stage ? stage->stageIndex : 0;
    chooseHole(currentHoleIndex);
    BannerAdsChannel::set("battle");
    MatchMode::beginLoad(loadPromise, data, restoreState);
    auto& replays = getService<ReplayServiceApi>();
    replays.startRecording(match().localUserId);
    // Recording has begun for the local player in either case; the stream is added only if the id
    // is listed in featuredUserIds.
    if (std::ranges::count(config().featuredUserIds, match().localUserId))
        replays.streamRound(
            {user->inventory, golfer->totalMaxTrophies, battle->division->divisionType, currentHoleIndex});
    eventBus().Publish(GameModeStartedEvent(match().matchInfo->id));
    showHud(false);
}

void BattleGameModeController::createGameStates() {
    // The base call comes first because aimSwingState, which is changed right below, must exist by
    // then.
    MatchMode::createGameStates();
    aimSwingState->useFadeIn = true;  // a stage has no seconds to spare for the camera's flight
    stageLoadingState = gameStateMgr->createGameState<BattleStageLoadingState>(this);
    stageIntroState = gameStateMgr->createGameState<BattleStageIntroState>(this);
    timesUpState = gameStateMgr->createGameState<BattleTimesUpState>(this);
    stageResultsState = gameStateMgr->createGameState<BattleStageResultsState>(this);
}

void BattleGameModeController::afterLoad() {
    MatchMode::afterLoad();
    // A player who comes from the battles' home has no radio playing: it is silent there.
    if (auto* radio = RadioManager::instance(); radio && !radio->isMicHot()) radio->startRadio();
}

void BattleGameModeController::leave() {
    // Set before anything is taken down, so that a ball stopping meanwhile raises no result and a
    // later exitMode loads no screen.
    hasEnded = true;
    // Without `matchInfo` the battle could not be loaded. A game that closes may have let go of its services already.
    if (auto* services = ServiceLocator::instance(); services && battle && battle->matchInfo)
        services->getService<BattleServiceApi>().exitMatch(battle->matchInfo->id);
    GhostBalls::end();
    MatchMode::leave();
}

void BattleGameModeController::exitMode() {
    // The exchange sets the flag and hands back its former value, so a second call does nothing.
    // The same holds if leave() has already run.
    if (std::exchange(hasEnded, true)) return;
    FlowManager::instance()->loadFrontEndScreen(battleHomeScreen, battleStageLoadingScreen).orTold();
}

static std::string arcsText(bool areShown) {
    return translate("settings", areShown ? "button.shot-arc-on" : "button.shot-arc-off");
}

// Only QUIT and TOGGLEARC have an effect; CANCEL, or a dialog closed without an answer, matches
// neither and play goes on. The toggle flips the value in the settings object first, so the new
// one is saved and posted: going from true to false posts shot_arcs_off.
void BattleGameModeController::onBack() {
    const auto settings = user->clientSettings;
    auto modal = std::make_shared<GenericModalData>(translate("common", "alert"), translate("battle", "leave-question"),
                                                    true, SoundClipTypes::popupEnterNegative);
    modal->addButton("CANCEL", translate("tournaments", "keep-playing"));
    modal->addButton("TOGGLEARC", arcsText(settings->showShotArcs));
    modal->addButton("QUIT", translate("common", "quit"));
    ask(modal).then(this, [this, settings](const std::optional<std::string>& answer) {
        if (answer == "QUIT") {
            addDebugDumpItem(EventItem("SendForfeitMatch"));
            exitMode();
        } else if (answer == "TOGGLEARC") {
            settings->showShotArcs = !settings->showShotArcs;
            getService<UserServiceApi>().updateClientSettings(settings).ifPossible();
            AnalyticsUtils::post(
                "change-settings",
                {{"SETTING", "shot_arc"}, {"ACTION", settings->showShotArcs ? "shot_arcs_on" : "shot_arcs_off"}});
        }
    });
}

std::shared_ptr<const ReplayGameModeData> BattleGameModeController::getReplayGameModeData() const {
    auto data = std::make_shared<BattleReplayGameModeData>();
    data->needleSpeed = getArrowSpeedModifier();
    data->battleId = match().matchInfo->id, data->battleDisplayName = config().name;
    data->divisionType = battle->division->divisionType;
    return data;
}

// --- the hole

std::string BattleGameModeController::roundTitle() const {
    // The last stage has a title without a number. The others count from one, so index 0 is shown
    // as 1.
    if (isLastBattleStage()) return translate("battle", "intro-title-final-round");
    return translate("battle", "intro-title-normal-round", {{"number", std::to_string(currentHoleIndex + 1)}});
}

// The shot count must be known before writeShots shows it and before setupPlayersShot picks a
// place by it. The gear is settled earlier too, so the first shot is prepared with the right ball
// and pins.
void BattleGameModeController::beginStage() {
    const auto stage = told<BattleStageStartedEvent>();
    // The server's row carries the count over a break: with a shotCount of 3 the player goes on at
    // shot index 3. Without an event or a row, the stage starts at 0.
    shotNumber = stage && stage->userLeaderboardRow ? stage->userLeaderboardRow->shotCount : 0;
    settleGear();
    place.beginStage(currentHoleIndex);
    panels->beginStage(translate("leagues", enumText(battle->division->divisionType)), roundTitle());
    writeShots();
    GhostBalls::holeIsThere();
    setupPlayersShot();
}

// What the stage has used up stays in play, also when the player comes back after a break.
void BattleGameModeController::settleGear() {
    const auto entry = getService<BattleServiceApi>().getActiveUserBattleEntry(config().id);
    const auto used = entry ? entry->activeMatch : std::nullopt;
    // Gear counts as used only if it was consumed in this very stage; what was consumed in an
    // earlier stage does not carry over.
    const bool isBallUsed = used && used->consumedBallStageIndex == currentHoleIndex;
    const bool arePinsUsed = used && used->consumedPinsStageIndex == currentHoleIndex;
    gear().beginHole();
    if (!isBallUsed && !arePinsUsed) return;
    const InventoryBag& bag = user->inventory->selectedBag();
    // Ball and pins are set together once either is used, and the unused one comes from the
    // selected bag. For example, at stage 2 with the ball consumed in stage 2 and the pins in
    // stage 1, the ball is consumedBallId and the pins are the bag's.
    gear().setCorrectBallAndPublish(isBallUsed ? used->consumedBallId : bag.selectedBallId, true);
    gear().setCorrectPinAndPublish(arePinsUsed ? used->consumedPinIds : bag.selectedPinIds, true);
}

// --- a shot

BattleConfig::ShotDefn BattleGameModeController::nextPlace() const {
    // The places repeat when there are more shots than places: with 3 places, shot index 4 takes
    // place 4 % 3 = 1. The test for an empty list also keeps the remainder from dividing by zero;
    // such a stage is played from the starting tee with pin index 0.
    const auto& places = battle->getStageConfig(currentHoleIndex).shotDefns;
    if (places.empty()) return {startingTee(), 0};
    return places[std::size_t(shotNumber) % places.size()];
}

// Runs for the first shot of a stage through beginStage, and again through gotoPreAimState. The
// place depends only on the stage and shotNumber, so repeating it with the same number gives the
// same flag and ball position.
void BattleGameModeController::setupPlayersShot() {
    const auto from = nextPlace();
    // The pin index is stored before the flag is placed, and the ball is reset before it gets its
    // new position.
    GolfGameSettings::instance()->startingPin = from.pinIndex;
    placeFlag();
    golfer->ball->reset();
    placeBall(from.ballPos);
    record<ShotStartedEvent>(shotNumber);  // what follows belongs to it
    prepareShot();
    GameplayLayer::setVisible(true);
}

void BattleGameModeController::gotoPreAimState() {
    setupPlayersShot();
    MatchMode::gotoPreAimState();
}

void BattleGameModeController::gotoBallFlightState() {
    // Taken before the flight state begins, so the time of the flight is not part of it.
    // handleShotComputed sends it along with the score.
    aimSwingTime = float(toSeconds(TimeUtil::now() - aimSwingStartTime));
    MatchMode::gotoBallFlightState();
}

// By now shotNumber must already count this shot, since it is reported under shotNumber - 1: the
// first shot goes out as index 0. shotScore and wasTopShot are set first because worthOfShot, used
// for the event, is built from them.
void BattleGameModeController::handleShotComputed() {
    const Ball& ball = *golfer->ball;
    const auto& points = battle->division->tiebreakerPoints;
    const BallSimulation& flight = *ball.ballSimulation;
    shotScore = BattleScore::of(points.value_or(BattleConfig::TiebreakerPoints()), config().scoreMultiplier,
                                reachesGreen(), flight.isSunk(), flight.distanceToInnerLip());
    // Equalling the score to beat is enough: 120 points against 120 make a top shot. A shot
    // without points never does, even if the score to beat is 0, and neither does any shot when
    // topScoreCount is 0.
    wasTopShot = config().topScoreCount > 0 && shotScore.points > 0 && shotScore.points >= place.toBeat();
    eventBus().Publish(
        ApproachShotSetDataEvent(match().localUserId, shotNumber - 1, worthOfShot(), currentHoleIndex, 0));
    auto shot = std::make_shared<BattleUserShotTakenAction>(match().localUserId, match().matchInfo->id,
                                                            currentHoleIndex, shotNumber - 1, ball.ballId);
    shot->score = shotScore.points, shot->aimSwingTime = aimSwingTime;
    shot->pinIds = golfer->getEquippedPinIds().value_or(std::vector<std::string>());
    // The action is moved away here, so the log line below takes the points from shotScore
    // instead.
    sendShot(shotNumber - 1, std::move(shot));
    addDebugDumpItem(EventItem("sendShotTakenAction: LOCAL HoleIndex=" + std::to_string(currentHoleIndex) +
                               " score=" + std::to_string(shotScore.points)));
}

// Built anew from the last computed shot, both for the event in handleShotComputed and for the
// result once the ball stops. A topX of 0 means that it was no top shot.
ApproachShotData BattleGameModeController::worthOfShot() const {
    ApproachShotData worth;
    worth.score = shotScore.points;
    worth.topX = wasTopShot ? config().topScoreCount : 0;
    return worth;
}

void BattleGameModeController::handleOnBallStopped(Golfer& player) {
    // Only the local golfer's ball leads to a result; a ball of any other golfer that stops is
    // passed over.
    if (&player != golfer.get() || hasEnded) return;
    raiseShotResultsComplete(*golfer->ball, determineHoleResult(1), std::make_shared<ApproachShotData>(worthOfShot()),
                             1);
}

void BattleGameModeController::handleOthersAction(const std::shared_ptr<const UserMatchAction>& action) {
    using enum ModeState;
    // Actions of others that arrive in any other state are dropped here, not kept for later.
    if (!hasEnded && (currentModeState == STAGE_ACTIVE || currentModeState == PREAIM_WAIT))
        MatchMode::handleOthersAction(action);
}

// --- what stands around it

void BattleGameModeController::writeShots() {
    panels->writeShots(shotNumber, config().topScoreCount, place.shownToBeat());
}

void BattleGameModeController::showHud(bool isWanted) {
    panels->show(isWanted);
    if (windIndicator) windIndicator->node().setActive(isWanted);
    if (flagIcon) flagIcon->setActive(isWanted);
}

// --- for the support

static std::string detailsOf(const MatchEvent& event) {
    if (dynamic_cast<const MatchStartedEvent*>(&event) || dynamic_cast<const MatchCompleteEvent*>(&event))
        return "MatchId=" + event.matchId;
    // Stage events share this base, so the index is read once for all of them. For other events
    // the text stays empty, and they end at the unhandled line below.
    const auto* stage = dynamic_cast<const BattleStageEvent*>(&event);
    const std::string which = stage ? "stageIndex=" + std::to_string(stage->stageIndex) : "";
    if (auto* begun = dynamic_cast<const BattleStageStartedEvent*>(&event)) {
        const auto& row = begun->userLeaderboardRow;
        // A player without a row or a rank leaves nothing after "userRow=".
        return which + " inputReadyTime=" + toText(begun->inputReadyTime) +
               " userRow=" + (row && row->rank ? std::to_string(*row->rank) : "");
    }
    if (auto* input = dynamic_cast<const BattleStageInputStartedEvent*>(&event))
        return which + " startTime=" + toText(input->inputStartTime) + " endTime=" + toText(input->inputEndTime);
    if (dynamic_cast<const BattleStageCompleteEvent*>(&event) || dynamic_cast<const BattleStageResultsEvent*>(&event))
        return which;
    return "Unhandled event type [" + subtypeName(event) + "]";
}

std::string BattleGameModeController::getDebuggingInfo() const {
    // Before beginLoad has found a battle there is nothing to tell, and the lines below would read
    // through an empty pointer.
    if (!battle) return {};
    const auto lineOf = [](const MatchEvent& event) {
        return toText(event.timestamp) + ": receivedMatchEvents: " + subtypeName(event) + ": " + detailsOf(event);
    };
    const GameServerProxy* server = getService<ConnectionServiceApi>().serverProxy();
    return text() + " serverId: " + (server ? server->serverId() : "<null>") +
           "\ncurrentModeState: " + std::string(enumText(currentModeState)) +
           "\ncurrentHoleStageIndex: " + std::to_string(currentHoleIndex) + "\n" +
           eventLog(lineOf, [](const EventItem& item) { return item.text(); });
}

}
