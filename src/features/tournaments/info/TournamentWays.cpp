/*
 * Leads the player between rounds, menus and the screens of tournaments and challenges. leaveRound
 * ends the event at the service, then picks goBackToChallenge or goBackToTournament by whether the
 * tournament has a connected challenge. Both load a front-end screen and, once it is open, rewrite
 * the history of the screen layer to hold the hub and that screen; if its blueprint is missing,
 * they load the main menu instead. openChallenge stays within the menus and touches only the last
 * entry of that history.
 */
#include "features/tournaments/info/TournamentWays.h"

#include "core/services/ServiceLocator.h"
#include "engine/blueprint/Blueprint.h"
#include "features/tournaments/TournamentServiceApi.h"
#include "features/tournaments/TournamentWindows.h"
#include "models/GameDataServiceApi.h"
#include "models/GlobalGameData.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"
#include "ui/views/ViewExample.h"

namespace Game {

Promise<> openChallenge(ChallengePointer challenge) {
    UIManager& interface = *UIManager::instance();
    interface.getUILayer(LayerType::Popups)->unloadAndHideAllViews().ifPossible();
    // When the player goes from one challenge to the next, the way back stays the same.
    UILayer* screens = interface.getUILayer(LayerType::Screen);
    // Challenges share one blueprint path, so comparing the path recognises a challenge screen
    // whichever challenge it shows.
    const std::string* last = screens->getLastViewInHistory();
    if (last && *last == tournamentInfoVipScreen) screens->removeLastViewFromHistory();
    return loadWindow(tournamentInfoVipScreen, {std::move(challenge)}).then([](const Ref<UIView>&) {});
}

// An example for looking at these views on their own: the first challenge of the game.
static ViewData exampleChallenge() {
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    // Needs cached game data that holds at least one challenge.
    return TournamentInfoVipLoadData{gameData->challenges.begin()->second};
}

static const ViewExample challengeExample(tournamentInfoVipScreen, exampleChallenge);
static const ViewExample challengeLeadersExample(challengeLeadersModal, exampleChallenge);

// Takes the tournament from the schedule: the round had a copy that lacks what only the schedule says.
void goBackToTournament(const std::string& tournamentId, RoundLeft round) {
    auto* flow = FlowManager::instance();
    if (!flow) return;
    const auto& service = getService<TournamentServiceApi>();
    const auto scheduled =
        service.doesTournamentExist(tournamentId) ? service.getTournamentFromUnfilteredSchedule(tournamentId) : nullptr;
    // Covers both an id that the schedule no longer has and a missing screen.
    if (!scheduled || !World::current().part<Blueprints>().exists(tournamentInfoScreen)) {
        flow->loadFrontEndScreen(mainMenuScreen).orTold();
        return;
    }
    const auto entry = service.getActiveUserTournamentEntry(tournamentId);
    // saved needs a round left as Waits and an entry that still has its match. If the match has
    // ended meanwhile, Waits alone gives false. hasReadEnd keeps a player who was told of the end
    // from being treated as one who was not.
    const TournamentInfoLoadData data{.tournamentInfo = scheduled,
                                      .saved = round == RoundLeft::Waits && entry && entry->activeMatch,
                                      .hasReadEnd = round == RoundLeft::TimesUp};
    flow->loadFrontEndScreen(tournamentInfoScreen, data)
        .then(flow,
              [data] {  // the history ends with the screen that is open
                  UIManager::instance()
                      ->getUILayer(LayerType::Screen)
                      ->setHistory({tournamentHubScreen, tournamentInfoScreen}, {data, {}});
              })
        .orTold();
}

void goBackToChallenge(const ChallengePointer& challenge) {
    auto* flow = FlowManager::instance();
    if (!flow) return;
    if (!World::current().part<Blueprints>().exists(tournamentInfoVipScreen)) {
        flow->loadFrontEndScreen(mainMenuScreen).orTold();
        return;
    }
    const TournamentInfoVipLoadData data{challenge};
    // The history is set in a later step, after this function has returned, so the lambda keeps
    // its own copy of data. A failed load skips that step.
    flow->loadFrontEndScreen(tournamentInfoVipScreen, data)
        .then(flow,
              [data] {
                  const TournamentHubLoadData hub{TournamentHubLoadData::ScreenLocation::Categories};
                  UIManager::instance()
                      ->getUILayer(LayerType::Screen)
                      ->setHistory({tournamentHubScreen, tournamentInfoVipScreen}, {data, {}}, {{}, hub});
              })
        .orTold();
}

// For a challenge, round plays no part. Otherwise exitEvent is called before goBackToTournament
// looks up the active entry, from which it works out saved; keep that order.
void leaveRound(const TournamentInfo& tournament, RoundLeft round) {
    auto& service = getService<TournamentServiceApi>();
    if (const auto& challenge = tournament.connectedChallenge) {
        service.exitEvent(*challenge);
        return goBackToChallenge(challenge);
    }
    service.exitEvent(tournament.id);
    goBackToTournament(tournament.id, round);
}

}
