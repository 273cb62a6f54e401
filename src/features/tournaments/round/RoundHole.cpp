/*
 * Takes a round from the choice of a hole to the moment the ball leaves: it lends gear, makes the
 * golfers, loads the hole and puts ball, gear and wind where the match says they are. startHole
 * takes the server's event and loads the hole unless it is already the loaded one; reset then
 * rebuilds the play and goes on to the flyby or to pre-aim. currentHoleIndex, holeAttempt and
 * shotNumber are shared by nearly all steps, and used gear, wind and the jitter seed are worked
 * out from them. They must therefore be right before those steps run.
 */
#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/equipment/GearChangeEvents.h"
#include "features/equipment/InventoryServiceApi.h"
#include "features/replay/GameModeEvents.h"
#include "features/tournaments/round/FeaturedPlayer.h"
#include "features/tournaments/round/RoundWind.h"
#include "features/tournaments/round/TournamentGameModeController.h"
#include "features/tournaments/round/TournamentModeEvents.h"
#include "models/GameDataServiceApi.h"
#include "models/User.h"
#include "physics/course/CourseManager.h"
#include "physics/shots/GolfGameSettings.h"
#include "play/modes/RemoteShotManager.h"
#include "play/states/GameModeLoadingState.h"
#include "play/states/IntroFlybyState.h"
#include "play/states/PreAimState.h"
#include "play/ui/DecrementController.h"
#include "play/ui/GameplayLayer.h"
#include "play/ui/GolfTextUtil.h"
#include "play/ui/WindIndicator.h"

// The hole of a round, and what comes before a shot.
namespace Game {

static constexpr Seconds filmTime = 4s, captionAfter = 0.4s;

// --- what he plays with

static void fillWithLentClubs(Inventory& inventory, const ClubBagItem& lent) {
    // Both the clubs and the selected ids are emptied first, or the player's own clubs would stay
    // in play beside the lent ones.
    inventory.clubs.clear(), inventory.selectedBag().selectedClubIds.clear();
    for (const ClubBagItem::ClubItem& item : lent.clubItems) {
        // The config belongs to the pair of club and level, so the lent level decides how the club
        // plays, whatever level the player has reached himself.
        const InventoryClub club{
            .clubId = item.clubId,
            .level = item.level,
            .upgradePoints = 0,
            .config = getService<InventoryServiceApi>().getClubProgressionItem(item.clubId, item.level)};
        // A club listed twice leaves a single entry, with the level of the later item.
        inventory.clubs[item.clubId] = std::make_shared<InventoryClub>(club);
        inventory.selectedBag().selectedClubIds.insert(item.clubId);
    }
}

// Some tournaments are played with the same bag by everybody. Without a ball in it, each plays his own, and his pins.
void TournamentGameModeController::lendBag() {
    const auto id = tournamentInfo->getLockedBagId();
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    // No locked bag, no cached game data or an unknown id all end in null, and the player then
    // keeps his own bag.
    const ClubBagItem* lent = id && gameData ? gameData->clubBags.get(*id) : nullptr;
    if (!lent) return;
    // Clubs without a ball go into lentClubs, a copy beside user->inventory, so the player's own
    // selection of ball and pins stays readable there. makeGolfers later builds the golfer from
    // that copy.
    if (lent->ballId.empty()) {
        if (lent->clubItems.empty()) return;
        lentClubs = *user->inventory;
        return fillWithLentClubs(*lentClubs, *lent);
    }
    Inventory& inventory = playWithCopy();
    const InventoryBall ball{.ballId = lent->ballId,
                             .quantity = 1,
                             .lastUsedIndex = {},
                             .config = getService<InventoryServiceApi>().getBallProgressionItem(lent->ballId)};
    // The lent ball becomes the single ball of this inventory and the selected one. Clubs are
    // replaced only if the bag has some; otherwise those in the inventory remain. lentClubs stays
    // unset on this path, so makeGolfers leaves the golfer to HoleGameMode.
    inventory.balls.clear();
    inventory.balls[lent->ballId] = std::make_shared<InventoryBall>(ball);
    inventory.selectedBag().selectedBallId = lent->ballId;
    if (!lent->clubItems.empty()) fillWithLentClubs(inventory, *lent);
}

// lendBag has to run first, since lentClubs decides which inventory the golfer gets. The golfer in
// turn must exist before the featured player, who is built with a reference to him.
void TournamentGameModeController::makeGolfers() {
    if (lentClubs)
        golfer = makeGolfer(*lentClubs, lentClubs->selectedBag(),
                            user->h2hUserData ? user->h2hUserData->getTotalMaxTrophies() : 0);
    else
        HoleGameMode::makeGolfers();
    const auto& challenge = tournamentInfo->connectedChallenge;
    if (!challenge || challenge->challengeTournament.featuredUserResults.empty()) return;
    // The featured player's results are raised through the same call as other shot results, with
    // the hole result worked out from his own strokes.
    featuredPlayer = std::make_unique<FeaturedPlayer>(challenge, *golfer, [this](Ball& ball, int strokes) {
        raiseShotResultsComplete(ball, determineHoleResult(strokes), nullptr, strokes);
    });
}

// Challenges and other tournaments keep their entries in different services. The result is empty
// both when there is no entry and when the entry has no match under way, so callers need just one
// check.
std::optional<TournamentUserData::ActiveMatchData> TournamentGameModeController::activeMatch() const {
    if (isChallengeTournament()) {
        const auto his = getService<ChallengeServiceApi>().getActiveUserChallengeEntry(tournamentInfo->id);
        return his ? his->activeMatch : std::nullopt;
    }
    const auto entry = tournamentService->getActiveUserTournamentEntry(tournamentInfo->id);
    return entry ? entry->activeMatch : std::nullopt;
}

// What the hole has used up stays in play, also after a break.
void TournamentGameModeController::settleGear() {
    const auto used = activeMatch();
    // Hole and attempt must both match: a ball used up on hole 3 in attempt 0 does not count as
    // used on hole 3 in attempt 1.
    const bool isBallUsed = used && used->consumedBallHoleIndex == currentHoleIndex &&
                            used->consumedBallAttempt == holeAttempt;
    // The attempt of the pins is optional. If it is missing, value_or puts in the present attempt,
    // the comparison holds, and the hole index alone decides.
    const bool arePinsUsed = used && used->consumedPinsHoleIndex == currentHoleIndex &&
                             used->consumedPracticePinAttempt.value_or(holeAttempt) == holeAttempt;
    gear().beginHole();
    if (!isBallUsed && !arePinsUsed) return;
    const InventoryBag& bag = user->inventory->selectedBag();
    // beginHole comes first, and the used gear is set on top of it. If just one of the two was
    // used, the other is published from the selected bag, so ball and pins are both set here.
    gear().setCorrectBallAndPublish(isBallUsed ? used->consumedBallId : bag.selectedBallId, true);
    gear().setCorrectPinAndPublish(arePinsUsed ? used->consumedPinIds : bag.selectedPinIds, true);
}

// --- to a hole

void TournamentGameModeController::chooseHole(int holeIndex) {
    const auto& hole = stage().holeInfo.at(std::size_t(holeIndex));
    const auto& holes = match().matchInfo->matchCourseInfo.holes;
    auto& settings = *GolfGameSettings::instance();
    // Without a config item the asset name of the hole before stays in the settings.
    if (hole.configItem) settings.currentCourseAssetName = hole.configItem->asset;
    settings.currentHoleNumber = hole.hole;
    settings.currentHolePar = hole.par;
    settings.startingTee = int(division().teeType);
    // The match may list fewer holes than the stage; pin 0 is taken for a hole beyond its list.
    settings.startingPin = std::size_t(holeIndex) < holes.size() ? holes[std::size_t(holeIndex)].pin : 0;
    // The index is noted as loaded as soon as the hole is chosen. Whether the hole is really there
    // is told by isHoleThere, which stays false until onHoleLoadedComplete.
    loadedHoleIndex = currentHoleIndex = holeIndex;
    isHoleThere = false;
}

// Copies the server's view of the hole into the controller before anything is published, so that
// listeners and the later reset see the new hole and attempt.
void TournamentGameModeController::startHole(const HoleStartedEvent& event) {
    const auto* own = event.playerStates.get(match().localUserId);
    currentHoleIndex = event.holeIndex;
    holeAttempt = event.holeAttempt;
    holeGIR = GIRData();
    if (own) holeGIR.tieBreakerScore = own->tiebreakerScore, holeGIR.gir = own->gir;
    // The event alone is not enough: the tournament must allow practice pins and the player must
    // have one left.
    isPractising = event.practice && canUsePracticeMode();
    isLeavingPractice = false;
    // The balls of others are hidden until reset turns them on again. showOthersShot checks this
    // and drops shots that arrive in between.
    if (auto* ghosts = RemoteShotManager::instance()) ghosts->node().setActive(false);
    awaited = Awaited::LoadedHole;
    const bool isComing = loadedHoleIndex == currentHoleIndex;  // or there, after a practice
    if (!isComing) chooseHole(currentHoleIndex);
    eventBus().Publish(PracticeToggleModeEvent(isPractising, holeAttempt));
    // Published after chooseHole, because startingPin is read from the settings that it fills.
    eventBus().Publish(TournamentLoadHole(currentHoleIndex, division().divisionType,
                                          GolfGameSettings::instance()->startingPin, match().stageIndex));
    if (isComing) return;
    if (isLoaded) gameStateMgr->setGameState(*holeLoadingState);
    loadHole();
}

// It counts once the server has opened its first shot, too.
void TournamentGameModeController::onHoleLoadedComplete(bool success) {
    isHoleThere = success;
    // Only a failure is handed on at once; a success is just noted in isHoleThere.
    if (!success) HoleGameMode::onHoleLoadedComplete(false);
}

// The order matters. shotNumber goes back to 0 before openShot, and whatever openShot leaves there
// is what the seed, the wind and the choice of the film go by.
void TournamentGameModeController::reset() {
    shotNumber = 0;
    shotGIR.reset();
    placeFlag();
    settleGear();
    placeBall();
    if (const auto& next = ownEvents().shotInputStartedEvent; next && isPresent(*next)) openShot(*next);
    // The seed comes from a text naming the shot: match m7, stage 1, hole 2, attempt 0 and shot 0
    // give m7-1-2-0-0. Coming back to the same shot builds the same text, while another attempt
    // gives another one.
    golfer->shotSetupData->windIndicatorParameters = {
        .angleJitter = stage().windAngleJitter,
        .magnitudeJitter = stage().windSpeedJitter,
        .jitterSeed = seedOf(match().matchInfo->id + "-" + std::to_string(match().stageIndex) + "-" +
                             std::to_string(currentHoleIndex) + "-" + std::to_string(holeAttempt) + "-" +
                             std::to_string(shotNumber))};
    if (auto* ghosts = RemoteShotManager::instance()) {
        ghosts->cleanup();
        ghosts->node().setActive(true);
    }
    if (featuredPlayer) featuredPlayer->resetVipPlayer(currentHoleIndex);
    wind = getWindForShot();
    tellStartOfHole();
    // The film belongs to the first attempt before its first stroke. Whoever returns to a hole
    // after a stroke, or plays it again, goes straight to the shot.
    const bool isAnew = shotNumber == 0 && holeAttempt <= 0;
    if (isAnew) prepareFilm(filmTime);
    if (isAnew && courseMgr->isFlyBySupported()) return showFilm();
    sayReady();
}

// Where the last shot ended, as the server remembers it: the process may have been killed since.
void TournamentGameModeController::placeBall() {
    const auto& hole = match().lastHoleStartedEvent;
    const auto* own = hole && isPresent(*hole) ? hole->playerStates.get(match().localUserId) : nullptr;
    // The ball is reset before it is placed. With no event, no state of his own, no last shot, or
    // one that is marked as a tee shot, it goes on the tee.
    golfer->ball->reset();
    if (own && own->lastShotInfo && !own->lastShotInfo->ballSetupData.teeShot)
        golfer->ball->placeBallAtPosition(own->lastShotInfo->ballSetupData.pos);
    else
        golfer->placeBallOnTee(startingTee(), true);
}

void TournamentGameModeController::showFilm() {
    const auto& settings = *GolfGameSettings::instance();
    const auto& course = stage().holeInfo.at(std::size_t(currentHoleIndex)).configItem;
    flybyState->imageUrl = tournamentInfo->config->imageUrl;
    flybyState->captionAfter = captionAfter;
    flybyState->detailsTitle = course ? course->getName() : "";
    flybyState->detailsSubTitle =
        translate("game", "hole-par-length",
                  {{"hole", std::to_string(settings.currentHoleNumber)},
                   {"par", std::to_string(settings.currentHolePar)},
                   {"length", GolfTextUtil::getFormattedDistance(lengthOfHole(), false)}});
    eventBus().Publish(FlyByStartedEvent(match().localUserId, shotNumber, currentHoleIndex, holeAttempt));
    GameplayLayer::setVisible(true);
    // The state is entered last, when its picture and texts are filled in.
    gameStateMgr->setGameState(*flybyState);
}

void TournamentGameModeController::sayReady() {
    // The exchange makes saysReady true for the first hole alone; determinePreAimStateMessage uses
    // it up.
    saysReady = std::exchange(isFirstHole, false);
    if (featuredPlayer) featuredPlayer->playVipShot(shotNumber);
    gotoPreAimState();
    eventBus().Publish(TournamentReadyGoEvent());
}

// --- to a shot

// The card on the screen and the one that the server completes are the same.
void TournamentGameModeController::updateShots(int shots) {
    shotNumber = shots;
    // Without a card, or without an entry for this hole, only shotNumber changes.
    if (const auto& card = match().matchScorecard)
        if (auto* score = card->find(match().localUserId, currentHoleIndex)) score->strokes = shots;
}

// A wind chosen in the debug settings wins over all else. If the match has no wind for the hole or
// shot, a default Wind is returned.
Wind TournamentGameModeController::getWindForShot() const {
    if (auto& chosen = GolfGameSettings::instance()->debugSettings.wind) return *chosen;
    const auto& holes = match().matchInfo->matchCourseInfo.holes;
    Wind blows;
    if (std::size_t(currentHoleIndex) >= holes.size()) return blows;
    const auto& hole = holes[std::size_t(currentHoleIndex)];
    auto told = roundWind(hole, shotNumber);
    if (!told) return blows;
    // Practice varies the told wind, and the index wraps around the hole's list: with three winds,
    // shot 4 takes index 1.
    if (isPractising)
        told = PracticeWind{match().matchInfo->id, holeAttempt, shotNumber % int(hole.wind.size())}.vary(*told, stage());
    // The angle is set against the north of the loaded hole, so CurrentHole must be there before a
    // told wind can be used.
    blows.setAngle(float(told->angle), courseMgr->CurrentHole->GetNorth());
    blows.setSpeed(told->speed);
    return blows;
}

void TournamentGameModeController::gotoPreAimState() {
    golfer->ball->node().setActive(true);
    // The wind is asked for again because it depends on shotNumber, which has moved on since the
    // last shot. The base call comes last, after ball, wind, lie, flag and message are set.
    wind = getWindForShot();
    setupShot(shotNumber > 0 ? Lie::checked : Lie::given);
    setFlagVisibility(golfer.get());
    determinePreAimStateMessage(shotNumber);
    GameplayLayer::setVisible(true);
    HoleGameMode::gotoPreAimState();
}

void TournamentGameModeController::determinePreAimStateMessage(int strokes) {
    if (strokes > 0) return HoleGameMode::determinePreAimStateMessage(strokes);
    using enum PreShotMessage::MessageType;
    // Reading saysReady also clears it, so a second pre-aim before the first stroke shows the
    // ordinary message for the start of a hole.
    preAimState->preShotMessage().messageType = std::exchange(saysReady, false) ? readySetGo : tournamentHoleStart;
}

float TournamentGameModeController::getArrowSpeedModifier() const {
    // needleSpeed is a percentage: 85 gives 0.85. Without a match session there is no division to
    // ask, and the result is 0.
    return matchSession ? float(division().needleSpeed) / 100 : 0;
}

void TournamentGameModeController::gotoBallFlightState() {
    // The decrement is shown only when gear() reports the gear as the player's own.
    if (decrementController && gear().isPlayersOwn()) decrementController->showDecrement();
    if (windIndicator) windIndicator->hide();
    GameplayLayer::setVisible(false);
    HoleGameMode::gotoBallFlightState();
}

}
