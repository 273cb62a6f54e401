#include "features/tournaments/info/TournamentWays.h"

#include "assets/BlueprintPaths.h"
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
    if (!scheduled || !World::current().part<Blueprints>().exists(BlueprintPaths::TournamentInfoScreen)) {
        flow->loadFrontEndScreen(BlueprintPaths::MainMenuScreen).orTold();
        return;
    }
    const TournamentInfoLoadData data{.tournamentInfo = scheduled, .saved = round == RoundLeft::Waits};
    flow->loadFrontEndScreen(BlueprintPaths::TournamentInfoScreen, data)
        .then(flow,
              [data] {  // the history ends with the screen that is open
                  UIManager::instance()
                      ->getUILayer(LayerType::Screen)
                      ->setHistory({BlueprintPaths::TournamentHubScreen, BlueprintPaths::TournamentInfoScreen},
                                   {data, {}});
              })
        .orTold();
}

void goBackToChallenge(const ChallengePointer& challenge) {
    auto* flow = FlowManager::instance();
    if (!flow) return;
    if (!World::current().part<Blueprints>().exists(BlueprintPaths::TournamentInfoVIPScreen)) {
        flow->loadFrontEndScreen(BlueprintPaths::MainMenuScreen).orTold();
        return;
    }
    const TournamentInfoVipLoadData data{challenge};
    flow->loadFrontEndScreen(BlueprintPaths::TournamentInfoVIPScreen, data)
        .then(flow,
              [data] {
                  const TournamentHubLoadData hub{TournamentHubLoadData::ScreenLocation::Categories};
                  UIManager::instance()
                      ->getUILayer(LayerType::Screen)
                      ->setHistory({BlueprintPaths::TournamentHubScreen, BlueprintPaths::TournamentInfoVIPScreen},
                                   {data, {}}, {{}, hub});
              })
        .orTold();
}

}
