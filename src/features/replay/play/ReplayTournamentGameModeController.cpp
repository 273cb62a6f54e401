/*
 * Follows a featured player through a tournament round: loads the hole, shows the shots, then the
 * card, and goes on to the next hole. The base class brings the stream of actions; the handlers
 * set in the constructor react to what happens between shots, and performOwn() to what the player
 * does during one. Stage, hole and division say where the player is, and firstAttempt which shots
 * there still count. These have to be set before a hole is brought or its panels are written.
 */
#include "features/replay/play/ReplayTournamentGameModeController.h"

#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "engine/blueprint/States.h"
#include "features/ads/BannerAdsChannel.h"
#include "features/equipment/GearChangeEvents.h"
#include "features/replay/SpectatorServiceApi.h"
#include "features/tournaments/RoundPanels.h"
#include "features/tournaments/TournamentHoleCompleteState.h"
#include "features/tournaments/TournamentServiceApi.h"
#include "models/User.h"
#include "physics/course/CourseManager.h"
#include "physics/course/LoadHoleManager.h"
#include "play/states/AimSwingState.h"
#include "play/states/BallFlightState.h"
#include "play/states/TappedState.h"

namespace Game {

static const ComponentClass<ReplayTournamentGameModeController> replayTournamentModeClass(
    "ReplayTournamentGameModeController");

static constexpr Seconds filmLength = 4s;  // as the player sees it

void ReplayTournamentGameModeController::describe(Fields<ReplayTournamentGameModeController>& f) {
    using Mode = ReplayTournamentGameModeController;
    f.inherit<SpectatingMode>();
    f("panels", &Mode::panels), f("wayOut", &Mode::wayOut);
}

// --- comes and goes

// Looks up the tournament again: the copy that the screen had may name a player who has long finished.
void ReplayTournamentGameModeController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                                   const ViewData& restoreState) {
    const auto* given = data.as<WatchedTournament>();
    // A missing tournament is a fault of the caller, but one without featured players can happen
    // in normal use, hence the milder exception below.
    if (!given || !given->tournamentInfo) throw std::logic_error("There is no tournament to watch");
    const auto scheduled =
        getService<TournamentServiceApi>().getTournamentFromUnfilteredSchedule(given->tournamentInfo->id);
    // If the schedule no longer knows the tournament, the copy that was handed over serves.
    tournamentInfo = scheduled ? scheduled : given->tournamentInfo;
    if (tournamentInfo->config->featuredUserIds.empty()) throw NonFatalException("Nobody can be watched");
    SpectatingMode::beginLoad(loadPromise, data, restoreState);
}

Promise<std::string> ReplayTournamentGameModeController::subscribe() {
    // Needs tournamentInfo, which beginLoad() sets before it hands over to the base class.
    return getService<SpectatorServiceApi>().subscribeTournamentStream(tournamentInfo->id, featuredUser());
}

void ReplayTournamentGameModeController::createGameStates() {
    SpectatingMode::createGameStates();
    holeCompleteState = gameStateMgr->createGameState<TournamentHoleCompleteState>(this);
    flybyState = gameStateMgr->createGameState<IntroFlybyState>(this);
}

void ReplayTournamentGameModeController::leave() {
    windows.close();
    SpectatingMode::leave();
}

// --- where the player is

std::optional<std::size_t> ReplayTournamentGameModeController::presentPlace() const {
    return lastPlaceOf<TournamentLoadHole>();
}

void ReplayTournamentGameModeController::choosePlace(const ReplayGameAction& begin) {
    // The cast throws for another type of action; presentPlace() looks for the last
    // TournamentLoadHole, so the two have to stay in step.
    chooseHole(dynamic_cast<const TournamentLoadHole&>(begin));
    BannerAdsChannel::set(ownPresent().hasBannerAds ? "tournament" : "");
}

const TournamentConfigItem::DivisionConfig& ReplayTournamentGameModeController::division(DivisionType type) const {
    const auto& all = tournamentInfo->config->divisions;
    const auto found = std::ranges::find(all, type, &TournamentConfigItem::DivisionConfig::divisionType);
    // An unknown division falls back to the first one, so the list must not be empty.
    return found == all.end() ? all.front() : *found;
}

void ReplayTournamentGameModeController::chooseHole(const TournamentLoadHole& hole) {
    const auto& its = division(hole.division);
    // Stage and hole count from 0, and at() throws if the stream names one that the plan does not
    // have.
    const auto& planned = its.stages.at(std::size_t(hole.stageIndex)).holeInfo.at(std::size_t(hole.holeIndex));
    auto& settings = *GolfGameSettings::instance();
    // The prefix is needed, because the member of the same name would hide the free function. A
    // hole without a course of its own stays on the current course.
    Game::chooseHole(planned.configItem ? planned.configItem->asset : settings.currentCourseAssetName, planned.hole,
                     round()->manifestId);
    settings.currentHolePar = planned.par;
    settings.startingTee = int(its.teeType), settings.startingPin = hole.startingPin;
    currentHoleIndex = hole.holeIndex, stageIndex = hole.stageIndex, divisionType = hole.division;
    // On a new hole the shots of attempt 0 and later count again; a restart raises this limit.
    firstAttempt = 0;
}

// --- between the shots

ReplayTournamentGameModeController::ReplayTournamentGameModeController() {
    actions.on<TournamentLoadHole>([this](auto& hole) { loadHoleOf(hole); });
    actions.on<TournamentHoleCompleteEvent>([this](auto& hole) { showCard(hole); });
    actions.on<TournamentHoleCompleteContinueEvent>([this](auto& standings) {
        // Continues only a card that is on screen, and only with both the leaderboard and the
        // player's entry, since both are dereferenced.
        if (isCardShown && standings.leaderboard && standings.entry)
            holeCompleteState->forceContinue({*standings.leaderboard, *standings.entry}, round()->userId);
    });
    // The event names the attempt that was given up: after attempt 0, shots count from attempt 1.
    actions.on<TournamentHoleRestartEvent>([this](auto& hole) { beginAnew(hole.holeAttempt + 1); });
    actions.on<TournamentPracticeCompleteEvent>([this](auto& practice) {
        // The notice is left out if the watcher is so far behind that it would be old news.
        if (secondsLate(practice) < longPast) windows.tellPracticeIsOver();
    });
    actions.on<GameModeEndedEvent>([this](auto&) { thankAndLeave(0s); });
}

// A hole that is played again is there already, and its first shot may have begun.
void ReplayTournamentGameModeController::loadHoleOf(const TournamentLoadHole& hole) {
    // Worked out before the next line clears isCardShown. After a card the hole is brought anew,
    // even if its numbers are the same.
    const bool isThere = hole.holeIndex == currentHoleIndex && hole.stageIndex == stageIndex && !isCardShown;
    if (std::exchange(isCardShown, false)) {
        playSoundsOfHole();
        showWayOut(false);
    }
    // With a shot on screen only the panels are written, as a reset would interrupt it.
    if (isThere) return isShowingShot() ? writePanels() : reset();
    chooseHole(hole);
    bringHole();
}

// The first shot of that attempt may have begun already.
void ReplayTournamentGameModeController::beginAnew(int attempt) {
    // Set before the test below and before later shots arrive, because watches() turns away those
    // of older attempts.
    firstAttempt = attempt;
    isPractising = false;
    windows.close();
    // If attempt 2 begins, a shot of attempt 2 on screen plays on, while one of attempt 1 is
    // stopped and the hole reset.
    if (isShowingShot() && presentShot()->holeAttempt >= firstAttempt) return;
    stopShots();
    reset();
}

void ReplayTournamentGameModeController::reset() {
    SpectatingMode::reset();
    writePanels();
}

bool ReplayTournamentGameModeController::waitsForBall(const ReplayGameAction& action) const {
    // These would cover or end a flight that is still to be seen, so they wait for the ball.
    // Loading a hole and continuing from the card are not held back here.
    return dynamic_cast<const TournamentHoleCompleteEvent*>(&action) ||
           dynamic_cast<const TournamentPracticeCompleteEvent*>(&action) ||
           dynamic_cast<const TournamentHoleRestartEvent*>(&action) || dynamic_cast<const GameModeEndedEvent*>(&action);
}

void ReplayTournamentGameModeController::showCard(const TournamentHoleCompleteEvent& hole) {
    // Shots and windows are ended first, so that nothing of the hole goes on behind the card.
    stopShots();
    windows.close();
    isCardShown = true;
    // The card gets its data before the state is entered. The player's own id stands as the local
    // user, so the card is told from the featured player's side, not the watcher's.
    holeCompleteState->completeStateData = {.stageIndex = stageIndex,
                                            .localUserId = round()->userId,
                                            .matchId = hole.matchId,
                                            .division = hole.division,
                                            .matchScorecard = hole.matchScorecard,
                                            .masteryPinTier = hole.masteryPinTier};
    holeCompleteState->showPinResults = false;
    holeCompleteState->tournamentInfo = tournamentInfo;
    holeCompleteState->currentHoleIndex = hole.holeIndex;
    holeCompleteState->setGolfer(*golfer);
    playSoundsOfCard();
    gameStateMgr->setGameState(*holeCompleteState);
    showWayOut(true);
}

// On the card, the way out is moved in front, because the card would cover it, and away from the card's heading.
void ReplayTournamentGameModeController::showWayOut(bool isOnCard) {
    // With five children, the way out gets index 4 on the card and 0 otherwise.
    wayOut->setSiblingIndex(isOnCard ? node().children().size() - 1 : 0);
    setState(*wayOut, isOnCard ? "onCard" : "");
}

// --- the shots

bool ReplayTournamentGameModeController::watches(const ReplayShotData& shot) const {
    // A shot of another hole, or of an attempt before the last restart, is passed over.
    return shot.eventHoleIndex == currentHoleIndex && shot.holeAttempt >= firstAttempt;
}

void ReplayTournamentGameModeController::shotBegins(const ReplayShotData&) {
    // A shot can begin while a window of the player is still open; it is closed so that it does
    // not hide the stroke.
    windows.close();
    writePanels();
}

void ReplayTournamentGameModeController::showFilmOfRound() {
    const auto& planned = division(divisionType).stages.at(std::size_t(stageIndex)).holeInfo;
    const auto& course = planned.at(std::size_t(currentHoleIndex)).configItem;
    prepareFilm(filmLength);
    // A hole without a course of its own gets an empty name.
    showFilmOfHole(tournamentInfo->config->imageUrl, course ? course->getName() : "");
}

void ReplayTournamentGameModeController::performOwn(const ReplayUserAction& action) {
    constexpr float tooLate = 1;  // seconds: the film would put the watcher even further behind
    if (dynamic_cast<const FlyByStartedEvent*>(&action)) {
        // At 0.9 seconds late the film is shown; from 1 second on it is skipped. Either way the
        // action ends here and does not reach the base class.
        if (playback->secondsLate() < tooLate) showFilmOfRound();
    } else if (const auto* practice = dynamic_cast<const PracticeToggleModeEvent*>(&action)) {
        // The exchange stores the new value and returns the old one, so a repeated message changes
        // nothing and does not show the status text again.
        if (std::exchange(isPractising, practice->showing) == practice->showing) return;
        writePanels();
        if (isPractising) aimSwingState->showAimSwingStateStatusMessage(translate("pins", "practice.start-message"));
    } else {
        // Other actions go to the windows and then to the base class as well, so both can react to
        // the same one.
        windows.perform(action, user->inventory, isPractising);
        SpectatingMode::performOwn(action);
    }
}

// --- what stands around the hole

void ReplayTournamentGameModeController::update() {
    constexpr double longestSilence = 300;  // seconds: a player may think for a while, or read the card
    SpectatingMode::update();
    // Before there is a golfer, and once the mode is leaving, there is nothing to write and
    // silence does not count.
    if (!golfer || isGoing()) return;
    if (silence() > longestSilence) return giveUp();
    // The panels stand while the player prepares and while the ball flies, and are hidden
    // otherwise, for instance on the card.
    panels->show(isBeforeStroke() || isIn(*ballFlightState));
    // The time left is computed anew on each pass from the stage's end, so it does not drift when
    // the watcher falls behind.
    panels->writeTime(tournamentInfo->config->getStageEndTime(stageIndex) - TimeUtil::gameTimeNow());
}

void ReplayTournamentGameModeController::writePanels() {
    // The inventory gives null if it has no entry for practice pins, which is written as 0. The
    // pins are the watched player's, and practice is not offered, because the watcher cannot start
    // it.
    const int* pins = user->inventory->specialPins.get(SpecialPin::PRACTICE_PIN);
    panels->write({.index = currentHoleIndex,
                   .count = division(divisionType).stages.at(std::size_t(stageIndex)).numHoles(),
                   .isPractice = isPractising,
                   .offersPractice = false,
                   .practicePins = pins ? *pins : 0});
}

}
