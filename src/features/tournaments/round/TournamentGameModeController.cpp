#include "features/tournaments/round/TournamentGameModeController.h"

#include "core/CrashManager.h"
#include "core/services/ServiceLocator.h"
#include "features/replay/GameModeEvents.h"
#include "features/tournaments/round/FeaturedPlayer.h"
#include "features/tournaments/round/TournamentHoleCompleteState.h"
#include "features/tournaments/round/TournamentWaitForGameCompleteState.h"
#include "play/modes/RemoteShotManager.h"
#include "play/states/GameModeLoadingState.h"
#include "play/states/IntroFlybyState.h"
#include "play/states/MessageStates.h"
#include "play/ui/DecrementController.h"
#include "presentation/PlayParts.h"

namespace Game {

static const ComponentClass<TournamentGameModeController> tournamentModeClass("TournamentGameModeController");

TournamentGameModeController::TournamentGameModeController() = default;
TournamentGameModeController::~TournamentGameModeController() = default;

void TournamentGameModeController::describe(Fields<TournamentGameModeController>& f) {
    using Mode = TournamentGameModeController;
    f.inherit<HoleGameMode>();
    f("panels", &Mode::panels), f("holeNumField", &Mode::holeNumField), f("timeRemaining", &Mode::timeRemaining);
    f("practiceButtonContainer", &Mode::practiceButtonContainer);
    f("practicePinsCountLabel", &Mode::practicePinsCountLabel);
    f.optional("decrementController", &Mode::decrementController);
    f.optional("flagIcon", &Mode::flagIcon);
    f.method("onBack", &Mode::onBack), f.method("onPracticeButton", &Mode::onPracticeButton);
}

// The hole comes while the server is still asked where the round stands: as a rule it is the one that the card says.
void TournamentGameModeController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                             const ViewData& restoreState) {
    constexpr int mostGhosts = 5, ghostsStay = 0;
    tournamentService = &getService<TournamentServiceApi>();
    tournamentInfo = data.shared<TournamentInfo>();
    matchSession = tournamentService->getCurrentMatchSession();
    if (!tournamentInfo || !tournamentInfo->config) throw std::logic_error("A round belongs to a tournament");
    if (!matchSession || !matchSession->matchInfo || !matchSession->division)
        throw std::runtime_error("There is no round to play");
    if (auto* ghosts = RemoteShotManager::instance()) {
        ghosts->initialize(mostGhosts, ghostsStay);
        ghosts->node().setActive(false);
    }
    PlayParts::current().alwaysShowsArcs = isChallengeTournament();
    lendBag();
    const auto& card = match().matchInfo->scorecard;
    const int next = card ? card->getCurrentHoleIndex(match().localUserId) : 0;
    chooseHole(std::clamp(next, 0, std::max(0, stage().numHoles() - 1)));
    HoleGameMode::beginLoad(loadPromise, data, restoreState);
    followMatch();
    eventBus().Publish(GameModeStartedEvent(match().matchInfo->id));
}

void TournamentGameModeController::createGameStates() {
    HoleGameMode::createGameStates();
    holeCompleteState = gameStateMgr->createGameState<TournamentHoleCompleteState>(this);
    waitForGameCompleteState = gameStateMgr->createGameState<TournamentWaitForGameCompleteState>(this);
    waitForShotConfirmationState = gameStateMgr->createGameState<WaitForShotConfirmationState>(this);
    flybyState = gameStateMgr->createGameState<IntroFlybyState>(this);
    holeLoadingState = gameStateMgr->createGameState<GameModeLoadingState>(this);
}

// A round that was over when it was taken up again is left behind the loading screen, unless there is something to say.
void TournamentGameModeController::afterLoad() {
    HoleGameMode::afterLoad();
    isLoaded = true;
    reset();
    if (!isMatchOver() || isTimeUp()) raiseReadyToShow();
}

void TournamentGameModeController::leave() {
    isLoaded = false;
    hasEnded = true;
    matchEvents.clear();
    featuredPlayer = nullptr;
    PlayParts::current().alwaysShowsArcs = false;
    if (auto* ghosts = RemoteShotManager::instance()) {
        ghosts->cleanup();
        ghosts->node().setActive(true);  // for whoever shows some next
    }
    HoleGameMode::leave();
}

}
