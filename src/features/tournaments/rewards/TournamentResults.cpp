#include "features/tournaments/rewards/TournamentResults.h"

#include "core/services/ServiceLocator.h"
#include "core/time/TimeUtil.h"
#include "features/leaderboards/CrestalCupWindows.h"
#include "features/tournaments/TournamentServiceApi.h"
#include "features/tournaments/TournamentWindows.h"
#include "features/tournaments/rewards/TournamentRewardsProcessor.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/FlowManager.h"
#include "ui/views/WindowOver.h"

namespace Game {

namespace {

struct HomeVisit {
    std::optional<Instant> since;
};

Promise<> tellNews(UIView& home, const RewardGrant& grant, const TournamentTimesUpLoadData& notice) {
    const auto& since = World::current().part<HomeVisit>().since;
    const bool isNews = since && grant.grantTime && *grant.grantTime > *since;
    return isNews ? openOver(home, tournamentTimesUpModal, notice) : Promise<>::resolved();
}

}

Promise<> TournamentResults::beginVisit() {
    World::current().part<HomeVisit>().since = TimeUtil::now();
    return Promise<>::resolved();
}

std::vector<std::string> TournamentResults::waitingResults() {
    const auto grant = TournamentRewardsProcessor::nextGrant();
    return grant ? std::vector{std::to_string(grant->grantId)} : std::vector<std::string>();
}

// The table collects what the player's place has won, and shows it.
Promise<> TournamentResults::showResult(UIView& home, const std::string& grantId) {
    const auto grant = TournamentRewardsProcessor::nextGrant();
    if (!grant || std::to_string(grant->grantId) != grantId) return Promise<>::resolved();  // collected elsewhere
    FlowManager* flow = FlowManager::instance();
    StandingsScorecardLoadData table;
    table.tournamentComplete = true;
    table.tournamentId = grant->tournamentRewardDefn.tournamentId;
    table.collect = [grant] { return TournamentRewardsProcessor::collect(grant); };
    const auto& won = grant->tournamentRewardDefn;
    return tellNews(home, *grant, {.imageUrl = won.imageURL, .tournamentId = won.tournamentId})
        .then(&home, [&home, table] { return openOver(home, standingsScorecardModal, table); })
        .then(flow,
              [grant] {  // again, if the table could not
                  const auto left = TournamentRewardsProcessor::nextGrant();
                  return left && left->grantId == grant->grantId ? TournamentRewardsProcessor::processRewards(grant)
                                                                 : Promise<>::resolved();
              })
        .then(flow, [grant] { return TournamentRewardsProcessor::showClimb(grant, LayerType::Popups); })
        .then(flow, [id = table.tournamentId] { return TournamentRewardsProcessor::claimRounds(id); })
        .catchError(tellFailure);
}

std::vector<std::string> TournamentResults::waitingRounds() {
    const auto grant = getService<TournamentServiceApi>().getPendingStageRewardGrant();
    return grant ? std::vector{std::to_string(grant->grantId)} : std::vector<std::string>();
}

// Shows nothing if the whole tournament is over by now: its own result says it all.
Promise<> TournamentResults::showRound(UIView& home, const std::string& grantId) {
    auto& service = getService<TournamentServiceApi>();
    const auto grant = service.getPendingStageRewardGrant();
    if (!grant || std::to_string(grant->grantId) != grantId) return Promise<>::resolved();
    const std::string& id = grant->tournamentId;
    if (!service.doesTournamentExist(id) && !service.getUserTournamentEntry(id))  // called off: a letter has told that
        return TournamentRewardsProcessor::claimRounds(id).catchError(tellFailure);
    FlowManager* flow = FlowManager::instance();
    return service.getTournamentConfig(grant->tournamentId)
        .then(flow,
              [flow, grant, home = Ref<UIView>(home)](const TournamentServiceApi::Config& config) {
                  if (config->hasEnded() || !home) return Promise<>::resolved();
                  StandingsScorecardLoadData table;
                  table.tournamentStageComplete = true;
                  table.tournamentId = grant->tournamentId;
                  table.tournamentConfig = config;
                  table.defaultStageViewing = grant->stageIndex;
                  return tellNews(*home, *grant,
                                  {.imageUrl = config->imageUrl,
                                   .tournamentId = grant->tournamentId,
                                   .isTournamentStage = true,
                                   .tournamentStageIndex = grant->stageIndex})
                      .then(home.get(), [home, table] { return openOver(*home, standingsScorecardModal, table); })
                      .then(flow, [grant] { return showCupResult(grant); });
              })
        .then(flow, [grant] { return TournamentRewardsProcessor::claimRounds(grant->tournamentId); })
        .catchError(tellFailure);
}

}
