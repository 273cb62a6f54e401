/*
 * Claims the grants of finished tournaments and stages, and shows them over the home screen. The
 * waiting functions give an id; showResult or showRound looks its grant up again and chains the
 * windows: a notice if it is news, the table, then the cup or league. Claims of tournament grants
 * go through collect, which lets one run at a time. The running claim, the coins it brought and
 * the start of the visit are kept as parts of the World, shared by these static functions.
 * showClimb takes the coins, so it has to come after the claim.
 */
#include "features/tournaments/rewards/TournamentResults.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/time/TimeUtil.h"
#include "features/equipment/CourseMasteryServiceApi.h"
#include "features/leaderboards/CrestalCupWindows.h"
#include "features/leaderboards/LeaderboardMatchEndProcessor.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/store/LateBag.h"
#include "features/store/RewardServiceApi.h"
#include "features/tournaments/TournamentServiceApi.h"
#include "features/tournaments/TournamentWindows.h"
#include "models/User.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/FlowManager.h"
#include "ui/views/WindowOver.h"

namespace Game {

namespace {

// game is set while a claim runs and serves as its lock. told is written by claim and emptied by
// whoever reads it.
struct TournamentClaims {
    Ref<FlowManager> game;  // whose claim is under way: a soft restart ends it
    LeaderboardTrackingInfo told;
};

// Shared by the steps of one claim, which run after collect has returned.
struct Claimed {
    std::shared_ptr<TournamentRewardGrant> grant;
    std::set<std::string> ownedBefore;
    std::vector<RewardedItem> items;
};
using ClaimedPointer = std::shared_ptr<Claimed>;

// A grant without things of its own may still have boosts by a fixed amount, which the player gets.
std::vector<RewardedItem> itemsOfBoosts(const std::vector<RewardBoost>& boosts) {
    std::vector<RewardedItem> items;
    for (const RewardBoost& boost : boosts) {
        if (boost.increaseType != RewardBoost::IncreaseType::Flat) continue;
        RewardedItem item;
        switch (boost.rewardType) {
            case RewardBoost::RewardTypes::Virtual: item.virtualCoins = boost.amount; break;
            case RewardBoost::RewardTypes::GuildPoints: item.clubSeasonPoints = boost.amount; break;
            case RewardBoost::RewardTypes::SeasonPoints: item.rewardSeasonPoints = boost.amount; break;
            // continue goes on with the next boost, so trophies add no item. The break of the
            // other cases only leaves the switch, and the item is pushed below.
            case RewardBoost::RewardTypes::Trophies: continue;
        }
        items.push_back(std::move(item));
    }
    return items;
}

Promise<> claim(FlowManager* flow, const ClaimedPointer& claimed) {
    // Has to be read before the request, since the claim can add to the inventory.
    claimed->ownedBefore = player().inventory->getExistingClubAndBallIds();
    return getService<RewardServiceApi>()
        .claimGlobalRewardGrants({claimed->grant->grantId}, GrantReason::tournamentComplete)
        .then(flow, [claimed](const std::vector<ClaimedRewardGrant>& given) {
            for (const auto& each : given)
                if (each.rewardedItem.getNumberOfRewards() > 0) claimed->items.push_back(each.rewardedItem);
            // Tests the answer, not the items: an answer whose grants hold no rewards leaves the
            // list empty, and only an answer without grants falls back on the boosts.
            if (given.empty()) claimed->items = itemsOfBoosts(claimed->grant->tournamentRewardDefn.rewardBoosts);
            auto& told = World::current().part<TournamentClaims>().told;
            // Replaces what an earlier claim left untold. Items of 300 and 50 coins give 350,
            // whatever stood here before.
            told = {};
            for (const auto& item : claimed->items) told.coins += int(item.virtualCoins);
        });
}

OpenMysteryRewardsLoadData bagOf(const Claimed& claimed) {
    OpenMysteryRewardsLoadData bag;
    // A grant that names no bag type is shown as a special bag.
    bag.mysteryBagType = claimed.grant->tournamentRewardDefn.clubBagType.value_or(BagType::special);
    bag.rewardedItems = claimed.items;
    bag.previousUserClubAndBallIds = claimed.ownedBefore;
    bag.locationOpened = bag.rewardSource = "tournament";
    return bag;
}

}

// The service first names the entry whose standings come next, then the grant for its reward
// definition. This claims nothing, so showResult can ask again to learn whether a grant still
// waits.
std::shared_ptr<TournamentRewardGrant> TournamentRewardsProcessor::nextGrant() {
    const auto& service = getService<TournamentServiceApi>();
    const auto entry = service.getNextTournamentStandingsToDisplay();
    return entry ? service.getPendingRewardGrant(entry->rewardDefnId, false) : nullptr;
}

// If another claim is running, collect resolves with empty load data, and showOnceWon gets that.
Promise<> TournamentRewardsProcessor::processRewards(std::shared_ptr<TournamentRewardGrant> grant) {
    return showOnceWon(collect(std::move(grant)));
}

Promise<OpenMysteryRewardsLoadData> TournamentRewardsProcessor::collect(std::shared_ptr<TournamentRewardGrant> grant) {
    FlowManager* flow = FlowManager::instance();
    auto& claims = World::current().part<TournamentClaims>();
    // Resolves with empty data instead of rejecting, so a second caller's chain simply goes on.
    if (!grant || !flow || claims.game)
        return Promise<OpenMysteryRewardsLoadData>::resolved(OpenMysteryRewardsLoadData());
    // Set before the request goes out, so that a call made while it runs finds the lock taken.
    claims.game = flow;
    const auto claimed = std::make_shared<Claimed>();
    claimed->grant = std::move(grant);
    // finally frees the lock after success and failure alike; without it, a failed claim would
    // block later ones. It runs before the bag is built, so the lock covers only the claim.
    return claim(flow, claimed)
        .finally(flow, [] { World::current().part<TournamentClaims>().game = nullptr; })
        .then(flow, [claimed] {
            if (!claimed->grant->tournamentRewardDefn.rewardBoosts.empty())
                getService<CourseMasteryServiceApi>().displayMasteryPinPaid(player().courseMastery->masteryPinTier,
                                                                            claimed->items);
            return bagOf(*claimed);
        });
}

Promise<> TournamentRewardsProcessor::claimRounds(const std::string& tournamentId) {
    const auto rounds = getService<TournamentServiceApi>().getPendingStageRewardGrantIds(tournamentId);
    // Nothing to claim means no request.
    if (rounds.empty()) return Promise<>::resolved();
    return getService<RewardServiceApi>()
        .claimGlobalRewardGrants(rounds, GrantReason::tournamentStageComplete)
        .then([](const std::vector<ClaimedRewardGrant>&) {});
}

// A league begins when the player comes back after the last one. The end of that one has just been told, and in the new
// table everybody climbs with the first coins.
static bool isFirstDayOfLeague() {
    constexpr Duration day = 20h;
    const auto& league = player().leagueUserData->currentLeague;
    // Both sides are ISO 8601 texts, whose alphabetical order is their order in time. A day counts
    // as 20 hours: at 10:00 the limit is 14:00 yesterday, so a league begun at 15:00 yesterday is
    // new and one begun at 13:00 is not.
    return league && league->startDate > TimeUtil::instantToSimpleISO8601Format(TimeUtil::now() - day);
}

Promise<> TournamentRewardsProcessor::showClimb(std::shared_ptr<TournamentRewardGrant> grant, LayerType layer) {
    using namespace LeaderboardMatchEndProcessor;
    // Taken even when it is thrown away on the next line; otherwise the coins would be told at a
    // later call.
    LeaderboardTrackingInfo added = getAndResetLBTrackingInfo();
    if (isFirstDayOfLeague()) added = {};
    return hasCupResult(grant) ? showCupResult(grant, added)
                               : processEndMatchResults(added, FriendsRanking::LeftOut, layer);
}

LeaderboardTrackingInfo TournamentRewardsProcessor::getAndResetLBTrackingInfo() {
    // Leaves an empty value behind, so a second call before the next claim tells of no coins.
    return std::exchange(World::current().part<TournamentClaims>().told, {});
}

namespace {

// Empty until the first visit begins; until then nothing counts as news.
struct HomeVisit {
    std::optional<Instant> since;
};

Promise<> tellNews(UIView& home, const RewardGrant& grant, const TournamentTimesUpLoadData& notice) {
    const auto& since = World::current().part<HomeVisit>().since;
    // News is a grant made after the visit began. For a visit since 10:00, a grant of 10:05 opens
    // the notice, while one of 9:50, or one without a time, goes straight on.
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
    // Holds one id at most, even if more grants wait: the next one turns up when this one has been
    // claimed.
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
    // The table decides when to claim. The lambda shares ownership of the grant, which keeps it
    // alive until then.
    table.collect = [grant] { return TournamentRewardsProcessor::collect(grant); };
    const auto& won = grant->tournamentRewardDefn;
    // The order matters: showClimb reads the coins that the claim has left, and the stage grants
    // go last. A rejection skips the remaining steps and ends in tellFailure.
    return tellNews(home, *grant, {.imageUrl = won.imageURL, .tournamentId = won.tournamentId})
        .then(&home, [&home, table] { return openOver(home, standingsScorecardModal, table); })
        .then(flow,
              [grant] {  // again, if the table could not
                  // A grant that is still next was not claimed by the table, so it is claimed
                  // here. The ids are compared because the next grant may belong to another
                  // tournament, which must not be claimed in this chain.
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
    // The id comes from an earlier call of waitingRounds, and by now another stage may be the next
    // one.
    if (!grant || std::to_string(grant->grantId) != grantId) return Promise<>::resolved();
    const std::string& id = grant->tournamentId;
    // With neither a tournament nor an entry there is no table to show. The grant is claimed all
    // the same, or it would go on waiting.
    if (!service.doesTournamentExist(id) && !service.getUserTournamentEntry(id))  // called off: a letter has told that
        return TournamentRewardsProcessor::claimRounds(id).catchError(tellFailure);
    FlowManager* flow = FlowManager::instance();
    return service.getTournamentConfig(grant->tournamentId)
        .then(flow,
              [flow, grant, home = Ref<UIView>(home)](const TournamentServiceApi::Config& config) {
                  // The config arrives later, when home may be gone, hence the Ref and this check.
                  // Resolving here skips the windows but not claimRounds below, so the stage stops
                  // waiting.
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
