/*
 * Handles what a player can do or read between shots: switching practice on and off, the panels
 * with hole and time, the pause menu, and a text dump of the match. A practice switch is sent to
 * the server first and takes effect when its promise resolves; the wind and panels are then worked
 * out anew. The panels follow the current game state, and hasEnded shuts off the switch, the pause
 * button and the actions of others.
 */
#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "engine/describe/Fields.h"
#include "features/equipment/GearChangeEvents.h"
#include "features/equipment/PinWindows.h"
#include "features/tournaments/RoundPanels.h"
#include "features/tournaments/TournamentHoleCompleteState.h"
#include "features/tournaments/TournamentWindows.h"
#include "features/tournaments/round/FeaturedPlayer.h"
#include "features/tournaments/round/TournamentGameModeController.h"
#include "features/tournaments/standings/ChallengeStandings.h"
#include "models/User.h"
#include "play/states/AimSwingState.h"
#include "play/states/BallFlightState.h"
#include "play/states/MessageStates.h"
#include "play/states/PuttingState.h"
#include "ui/views/UIManager.h"

// What a round offers beside the shots: practice, the panels around the hole, and the pause menu.
namespace Game {

// --- practice

static int practicePins() {
    // A player without an entry for this pin counts as having none.
    const int* owned = player().inventory->specialPins.get(SpecialPin::PRACTICE_PIN);
    return owned ? *owned : 0;
}

// The count is checked along with the tournament's setting, so using up the last pin also ends the
// offer. startHole asks the same question before it begins a hole in practice.
bool TournamentGameModeController::canUsePracticeMode() const {
    return tournamentInfo && tournamentInfo->config->practicePinsEnabled && practicePins() > 0;
}
bool TournamentGameModeController::canStartPractice() const { return canUsePracticeMode() && shotNumber == 0; }

void TournamentGameModeController::onPracticeButton() {
    openSpecialPinWindow(SpecialPin::PRACTICE_PIN, practicePins());
}

// Before the first stroke, the hole simply goes on in the other mode. Leaving practice after a stroke ends the hole,
// and it begins anew.
Promise<> TournamentGameModeController::switchPractice(bool isOn) {
    return getService<TournamentServiceApi>().sendPracticePinAction(isOn).then(this, [this, isOn] {
        // Time passes before the promise resolves. By then the round may be over or the mode
        // already as wanted, and in both cases nothing is changed or published.
        if (hasEnded || isPractice() == isOn) return;
        // Leaving after, say, two strokes cannot simply go on, as those strokes belong to
        // practice. The controller waits for the end of the hole instead; with no strokes,
        // showPractice changes the mode in place.
        if (!isOn && shotNumber > 0) {
            practice = Practice::Leaving;
            awaited = Awaited::HoleEnd;
            gameStateMgr->setGameState(*waitForShotConfirmationState);
        } else {
            showPractice(isOn);
        }
        eventBus().Publish(PracticeToggleModeEvent(isOn, holeAttempt));
    });
}

void TournamentGameModeController::showPractice(bool isOn) {
    // The mode is set before the rest, since the wind is varied in practice and the panels show
    // which mode is on.
    practice = isOn ? Practice::Playing : Practice::None;
    wind = getWindForShot();
    applyWind();
    writePanels();
    if (isOn) aimSwingState->showAimSwingStateStatusMessage(translate("pins", "practice.start-message"));
}

// --- what stands around the hole

void TournamentGameModeController::updatePanels() {
    const GameState* state = gameStateMgr->getCurrentState();
    // The waiting state counts as wanted, so the panels do not vanish between a shot and its
    // confirmation. There may be no current state at all, hence the checks for null.
    const bool isWaiting = state && state == waitForShotConfirmationState.get();
    const bool isWanted = state && (state == aimSwingState.get() || state == puttingState.get() || isWaiting);
    // The flag icon also stays during the ball's flight, when the panels are away, but is hidden
    // for a putt.
    if (flagIcon) flagIcon->setActive((isWanted && !golfer->isPutting()) || (state && state == ballFlightState.get()));
    pauseButton->setActive(!hasEnded && state && state != holeCompleteState.get());
    if (isWanted) panels->writeTime(timeLeft());
    // The time is written on each call while the panels are wanted; the rest is written only when
    // show returns true.
    if (panels->show(isWanted) && isWanted) writePanels();
}

void TournamentGameModeController::writePanels() {
    panels->write({.index = currentHoleIndex,
                   .count = stage().numHoles(),
                   .isPractice = isPractice(),
                   .offersPractice = canStartPractice(),
                   .practicePins = practicePins()});
}

// The time of a challenge does not count until it is about to close.
std::optional<Duration> TournamentGameModeController::timeLeft() const {
    // An empty result means that no time is to be shown, not that time has run out.
    const auto& challenge = tournamentInfo->connectedChallenge;
    if (challenge && !challenge->isWithinCloseDuration()) return std::nullopt;
    const Instant end = challenge ? *challenge->closeTime : tournamentInfo->config->getStageEndTime(round->stageIndex);
    // Measured on the game's clock. Nothing holds it at zero, so it turns negative once the end
    // has passed.
    return end - TimeUtil::gameTimeNow();
}

void TournamentGameModeController::handleOthersAction(const std::shared_ptr<const UserMatchAction>& action) {
    const bool isFeatured = featuredPlayer && action->userId == featuredPlayer->userId();  // whose record is shown
    if (!hasEnded && !isFeatured) MatchMode::handleOthersAction(action);
}

// --- the pause menu

void TournamentGameModeController::onBack() {
    addDebugDumpItem(EventItem("onBack"));
    const auto& cards = match().log.scorecard;
    // The match may have no scorecard yet, or none for this player; the menu then gets an empty
    // one.
    const auto* card = cards ? cards->playerScorecards.get(match().localUserId) : nullptr;
    PauseLoadData menu;
    // Once a restart goes through, the round counts as ended here, and later actions of others are
    // dropped.
    menu.restartPromise.then(this, [this] { hasEnded = true; });
    menu.hasBegun = !match().log.events().empty();
    menu.tournamentInfo = tournamentInfo;
    menu.currentHoleIndex = currentHoleIndex;
    // On hole index 4 the card is opened at 3. On the first hole this gives -1, as no hole is
    // complete yet.
    menu.scorecardViewLoadData = {.currentHoleIndex = currentHoleIndex - 1,  // the last complete one
                                  .userId = match().localUserId,
                                  .scorecard = card ? *card : MatchScorecard::PlayerScorecard(),
                                  .divisionConfig = round->division,
                                  .stageIndex = round->stageIndex,
                                  .tournamentConfig = tournamentInfo->config,
                                  .tournamentId = tournamentInfo->id};
    // A challenge adds its standings, worked out with the present hole counted as played.
    if (isChallengeTournament())
        menu.forced = standingsOfChallenge(*tournamentInfo, currentHoleIndex, PresentHole::IsPlayed, cards);
    openWindow(pauseModal.on(windowLayer()), menu);
}

// --- for the support

std::string TournamentGameModeController::getFriendlyName() const {
    return isVipTournament() ? "vip-tournament" : MatchMode::getFriendlyName();
}

// An event can match several of these casts, and their order matters. A hole event replaces the
// match id by its hole index, and the later ones add to that, as in holeIndex=2 shotIndex=1.
static std::string lineOf(const std::string& prefix, const std::string& kind, const MatchEvent& event) {
    std::string details = "matchId=" + event.matchId;
    if (auto* hole = dynamic_cast<const HoleEvent*>(&event)) details = "holeIndex=" + std::to_string(hole->holeIndex);
    if (auto* shot = dynamic_cast<const ShotEvent*>(&event)) details += " shotIndex=" + std::to_string(shot->shotIndex);
    if (auto* begun = dynamic_cast<const ShotInputStartedEvent*>(&event))
        details += " startTime=" + toText(begun->timerStartTime);
    if (auto* counted = dynamic_cast<const ShotInputCompleteEvent*>(&event))
        details += std::string(" received=") + (counted->receivedShot ? "True" : "False");
    return prefix + " " + toText(event.timestamp) + ": " + kind + " " + details;
}

// The match's events that still wait, then the past ones and what the mode made of them.
std::string TournamentGameModeController::getDebuggingInfo() const {
    // There is nothing to tell before a round exists.
    if (!round) return {};
    std::string dump = "Mode = " + text() + " Time = " + toText(TimeUtil::now()) + "\nAwaits " +
                       std::string(enumText(awaited)) + "\nQueued Match Events -------\n";
    const auto& events = match().log.events();
    // nextEvent is the first event not yet handled, so those before it are left out of the queue.
    // Shot events are left out of it too.
    for (std::size_t i = nextEvent; i < events.size(); ++i)
        if (!dynamic_cast<const ShotEvent*>(events[i].get()))
            dump += lineOf("queuedMatchEvent", subtypeName(*events[i]), *events[i]) + "\n";
    return dump + "Event Log -------\n" +
           eventLog([](const MatchEvent& event) { return lineOf("matchEvent", subtypeName(event), event); },
                    [](const EventItem& item) { return "modeEvent " + item.text(); });
}

}
