#include "features/tournaments/info/TournamentWays.h"

#include "core/services/ServiceLocator.h"
#include "engine/blueprint/Blueprint.h"
#include "features/tournaments/TournamentServiceApi.h"
#include "features/tournaments/TournamentWindows.h"
#include "features/tournaments/challenge/OpenChallenge.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"

namespace Game {

// Takes the tournament from the schedule: the round had a copy that lacks what only the schedule says.
void goBackToTournament(const std::string& tournamentId, RoundLeft round) {
    auto* flow = FlowManager::instance();
    if (!flow) return;
    const auto& service = getService<TournamentServiceApi>();
    const auto scheduled =
        service.doesTournamentExist(tournamentId) ? service.getTournamentFromUnfilteredSchedule(tournamentId) : nullptr;
    if (!scheduled || !World::current().part<Blueprints>().exists(tournamentInfoScreen)) {
        flow->loadFrontEndScreen(mainMenuScreen).orTold();
        return;
    }
    const TournamentInfoLoadData data{.tournamentInfo = scheduled, .saved = round == RoundLeft::Waits};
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

}
