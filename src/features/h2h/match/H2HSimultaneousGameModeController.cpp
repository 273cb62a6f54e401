#include "features/h2h/match/H2HSimultaneousGameModeController.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/time/TimeUtil.h"
#include "features/h2h/match/MatchStates.h"
#include "models/User.h"
#include "play/computer/CPUGolferController.h"
#include "play/states/MessageStates.h"
#include "play/ui/DecrementController.h"
#include "play/ui/PlayerHudElementController.h"

namespace Game {

static const ComponentClass<H2HSimultaneousGameModeController> h2hModeClass("H2HSimultaneousGameModeController");

void H2HSimultaneousGameModeController::describe(Fields<H2HSimultaneousGameModeController>& f) {
    using Mode = H2HSimultaneousGameModeController;
    f.inherit<HoleGameMode>();
    f("userElement", &Mode::userElement), f("opponentElement", &Mode::opponentElement);
    f("settingsButton", &Mode::settingsButton);
    f.optional("chatButton", &Mode::chatButton);
    f.optional("decrementController", &Mode::decrementController);
    f.method("onBack", &Mode::onBack), f.method("onChatButton", &Mode::onChatButton);
}

void H2HSimultaneousGameModeController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                                  const ViewData& restoreState) {
    h2hService = &getService<H2HServiceApi>();
    facts.session = h2hService->getCurrentMatchSession();
    if (!facts.session || !facts.session->matchInfo) throw std::runtime_error("There is no match to play");
    side(Side::user).panel = userElement;
    side(Side::opponent).panel = opponentElement;
    opponentElement->isOpponent = true;
    if (const auto player = getService<UserServiceApi>().getUser())
        start = {TimeUtil::gameTimeNow(), player->h2hUserData ? player->h2hUserData->getTotalTrophies() : 0,
                 player->numberOfPinsEarned};
    const auto begun = session().lastHoleStartedEvent();  // a match that goes on may be at a tie-breaker
    chooseHole(begun ? begun->holeIndex : 0);
    auto trophiesOf = [this](const std::string& userId) {
        const auto* player = session().matchInfo->getPlayer(userId);
        return player ? player->getTotalTrophies() : 0;
    };
    addLoadDependency(userElement->setUserInfo(session().localUserId, trophiesOf(session().localUserId)));
    addLoadDependency(opponentElement->setUserInfo(session().opponentUserId, trophiesOf(session().opponentUserId)));
    HoleGameMode::beginLoad(loadPromise, data, restoreState);
    if (computer) {
        computer->onBegin = [this] {};
        computer->onThought = [this](const ComputerOpponent::Report& report) { tellThought(report); };
        computer->onSendFailure = [this](const std::string& what) { saveServerPromiseFailureToEventLog(what, false); };
    }
    followMatch();
}

void H2HSimultaneousGameModeController::createGameStates() {
    HoleGameMode::createGameStates();
    holeCompleteState = gameStateMgr->createGameState<HoleCompleteState>(this);
    matchResultsState = gameStateMgr->createGameState<MatchResultsState>(this);
    waitForShotConfirmationState = gameStateMgr->createGameState<WaitForShotConfirmationState>(this);
    waitForGameCompleteState = gameStateMgr->createGameState<H2HWaitForGameCompleteState>(this);
    loadTieBreakerHoleState = gameStateMgr->createGameState<H2HLoadTieBreakerHoleState>(this);
    timesUpState = gameStateMgr->createGameState<TimesUpState>(this);
}

void H2HSimultaneousGameModeController::afterLoad() {
    HoleGameMode::afterLoad();
    isHoleThere = isLoaded = true;
}

void H2HSimultaneousGameModeController::leave() {
    isLoaded = false;
    computer.reset();
    if (facts.session) h2hService->leaveChat(session());
    HoleGameMode::leave();
}

void H2HSimultaneousGameModeController::handleGameStateDone(GameState& state) {
    addDebugDumpItem(EventItem("GameStateDone: " + state.text()));
}

}
