/*
 * Finds out whether the reward grant that is due belongs to the given tournament and pays
 * anything, and hands it over on request. look picks the grant and can be called repeatedly;
 * collect runs the chain that processes it, shows the climb and claims the rounds. The two share
 * grant and isCollecting: the later steps of the chain read grant again, so look leaves it alone
 * while they run.
 */
#include "features/tournaments/info/PrizeToCollect.h"

#include "core/services/ServiceLocator.h"
#include "features/tournaments/TournamentServiceApi.h"
#include "features/tournaments/rewards/TournamentRewardsProcessor.h"
#include "ui/modals/TellFailure.h"

namespace Game {

// A mystery bag, or a division without a preview, counts as paying. Otherwise the place must fall
// within a row: with rows up to ranks 10 and 50, place 50 pays, while 51 and 0 do not.
static bool pays(const TournamentRewardGrant& grant, const DivisionOf<TournamentConfigItem>& division) {
    const TournamentRewardDefn& won = grant.tournamentRewardDefn;
    if (won.hasMysteryBagToClaim() || !division || !division->scaledRewardPreview) return true;
    return won.place > 0 && std::ranges::any_of(division->scaledRewardPreview->rewards,
                                                [&](const auto& row) { return won.place <= row.maxRank; });
}

void PrizeToCollect::look(const TournamentInfo& tournament, bool hasSeenFinalTable) {
    if (isCollecting) return;
    const auto& service = getService<TournamentServiceApi>();
    const auto due = service.getNextTournamentStandingsToDisplay();
    const bool isDue = due && due->tournamentId == tournament.id;
    const auto waiting = isDue ? service.getPendingRewardGrant(due->rewardDefnId, false) : nullptr;
    const bool hasWon = waiting && pays(*waiting, {tournament.config, due->division});
    grant = hasWon ? waiting : nullptr;
    // A grant that pays nothing is not offered for collecting, so it is processed here, but not
    // before the final table has been seen.
    if (waiting && !hasWon && hasSeenFinalTable) TournamentRewardsProcessor::processRewards(waiting).ifPossible();
}

void PrizeToCollect::collect() {
    // The exchange turns away a second call while the first is still at work.
    if (!grant || std::exchange(isCollecting, true)) return;
    changed();
    TournamentRewardsProcessor::processRewards(grant)
        .then(this,
              [this] {
                  hasFailedBefore = false;
                  return TournamentRewardsProcessor::showClimb(grant, LayerType::Popups);
              })
        .catchError(this,
                    [this](const Failure& failure) {
                        hasFailedBefore = true;
                        tellFailure(failure);
                    })
        .then(this,
              [this] { return TournamentRewardsProcessor::claimRounds(grant->tournamentRewardDefn.tournamentId); })
        .ifPossible()
        .then(this, [this] {
            isCollecting = false;
            changed();
        });
}

}
