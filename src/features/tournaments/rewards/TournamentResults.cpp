#include "features/tournaments/rewards/TournamentResults.h"

#include "assets/BlueprintPaths.h"
#include "core/services/ServiceLocator.h"
#include "features/leaderboards/CrestalCupResult.h"
#include "features/store/RewardServiceApi.h"
#include "features/tournaments/TournamentServiceApi.h"
#include "features/tournaments/TournamentWindows.h"
#include "features/tournaments/rewards/TournamentRewardsProcessor.h"
#include "ui/views/FlowManager.h"
#include "ui/views/WindowOver.h"

namespace Game {

namespace {

Promise<> claimRounds(const std::string& tournamentId) {
    const auto rounds = getService<TournamentServiceApi>().getPendingStageRewardGrantIds(tournamentId);
    if (rounds.empty()) return Promise<>::resolved();
    return getService<RewardServiceApi>()
        .claimGlobalRewardGrants(rounds, GrantReason::tournamentStageComplete)
        .then([](const std::vector<ClaimedRewardGrant>&) {});
}

Promise<> goHomeBehind(const Promise<>& seen, const std::string& tournamentId) {
    FlowManager* flow = FlowManager::instance();
    return seen.ifPossible()
        .then(flow, [flow] { return flow->loadFrontEndScreen(BlueprintPaths::MainMenuScreen); })
        .orTold()
        .then(flow, [tournamentId] { return claimRounds(tournamentId); })
        .ifPossible();
}

std::shared_ptr<TournamentRewardGrant> nextGrant() {
    const auto& service = getService<TournamentServiceApi>();
    const auto entry = service.getNextTournamentStandingsToDisplay();
    return entry ? service.getPendingRewardGrant(entry->rewardDefnId, false) : nullptr;
}

}

std::vector<std::string> TournamentResults::waitingResults() {
    const auto grant = nextGrant();
    return grant ? std::vector{std::to_string(grant->grantId)} : std::vector<std::string>();
}

Promise<> TournamentResults::showResult(UIView& home, const std::string& grantId) {
    const auto grant = nextGrant();
    if (!grant || std::to_string(grant->grantId) != grantId) return Promise<>::resolved();  // collected elsewhere
    const auto& won = grant->tournamentRewardDefn;
    return openOver(home, BlueprintPaths::TournamentTimesUpModal,
                    TournamentTimesUpLoadData{.imageUrl = won.imageURL, .tournamentId = won.tournamentId})
        .then(FlowManager::instance(), [grant] {
            FlowManager* flow = FlowManager::instance();
            return goHomeBehind(
                TournamentRewardsProcessor::processRewards(grant, TournamentRewardsProcessor::Standings::Shown)
                    .then(flow, [grant] { return TournamentRewardsProcessor::showClimb(grant, LayerType::Screen); }),
                grant->tournamentRewardDefn.tournamentId);
        });
}

std::vector<std::string> TournamentResults::waitingRounds() {
    const auto grant = getService<TournamentServiceApi>().getPendingStageRewardGrant();
    return grant ? std::vector{std::to_string(grant->grantId)} : std::vector<std::string>();
}

// When the whole tournament is over by now, its own result says it all.
Promise<> TournamentResults::showRound(UIView& home, const std::string& grantId) {
    auto& service = getService<TournamentServiceApi>();
    const auto grant = service.getPendingStageRewardGrant();
    if (!grant || std::to_string(grant->grantId) != grantId) return Promise<>::resolved();
    FlowManager* flow = FlowManager::instance();
    return service.getTournamentConfig(grant->tournamentId)
        .then(flow, [flow, grant, home = Ref<UIView>(home)](const TournamentServiceApi::Config& config) {
            if (config->hasEnded() || !home) return claimRounds(grant->tournamentId);
            return openOver(*home, BlueprintPaths::TournamentTimesUpModal,
                            TournamentTimesUpLoadData{.imageUrl = config->imageUrl,
                                                      .tournamentId = grant->tournamentId,
                                                      .isTournamentStage = true,
                                                      .tournamentStageIndex = grant->stageIndex})
                .then(flow, [flow, grant, config] {
                    StandingsScorecardLoadData window;
                    window.tournamentStageComplete = true;
                    window.tournamentId = grant->tournamentId;
                    window.tournamentConfig = config;
                    window.defaultStageViewing = grant->stageIndex;
                    const Promise<> seen("the table of a round");
                    window.hidePromise = seen;
                    flow->loadFrontEndScreen(BlueprintPaths::StandingsScorecardModal, window)
                        .catchError(detached([seen](const Failure&) { seen.resolveIfPending(); }));
                    return goHomeBehind(seen.then(flow, [grant] { return showCupResult(grant); }),
                                        grant->tournamentId);
                });
        });
}

}
