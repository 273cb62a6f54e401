/*
 * Claims the league rewards that wait for the player and then shows the result of one league. The
 * ids of all waiting league grants go into a single claim, while the last grant alone decides
 * which league, division and bag are shown. What the windows need is gathered in a shared
 * EndedLeague before the claim is sent, and the answer adds the won item. Only then does a window
 * open, so a failed claim shows nothing and rejects the returned promise.
 */
#include "features/leaderboards/league/LeaderboardRewardsProcessor.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "features/leaderboards/league/LeagueEndResults.h"
#include "features/store/BagOpening.h"
#include "features/store/RewardIds.h"

namespace Game {

namespace {

constexpr Seconds beforeTheResult = 2s;

struct EndedLeague {
    std::optional<LeagueUserData::Entry> entry;  // none when the document does not know the league any more
    int newDivisionId = 1;
    OpenMysteryRewardsLoadData bag;
};
using EndedLeaguePointer = std::shared_ptr<EndedLeague>;

// Looks among the finished leagues first, then at the current one, which may still be the league
// that the reward names.
std::optional<LeagueUserData::Entry> entryOf(const LeagueUserData& leagues, const std::string& leagueId) {
    for (auto& entry : leagues.previousLeagues)
        if (entry.leagueId == leagueId) return entry;
    if (leagues.currentLeague && leagues.currentLeague->leagueId == leagueId) return leagues.currentLeague;
    return std::nullopt;
}

// Higher numbers are higher divisions, and the ends hold: relegation from 1 stays at 1, and
// promotion from the highest division stays there.
int divisionAfter(int division, LeagueProgression progression) {
    if (progression == LeagueProgression::RELEGATE) return std::max(1, division - 1);
    if (progression == LeagueProgression::PROMOTE)
        return std::min(division + 1, getService<LeagueServiceApi>().getMaxDivisions());
    return division;
}

Promise<> pause(Seconds time) {
    const Promise<> over("a pause");
    callLater(UIManager::instance(), time, [over] { over.resolve(); }).onRealTime();
    return over;
}

Promise<> show(const EndedLeaguePointer& ended) {
    // Without an entry there is no place or division to tell, so the bag opens alone and without
    // the pause.
    if (!ended->entry) return showBag(ended->bag);
    return pause(beforeTheResult).then(detached([ended] {
        return openAwaited(leagueEndResultsModal, {{}, *ended->entry, ended->newDivisionId, ended->bag});
    }));
}

}

Promise<> LeaderboardRewardsProcessor::processRewards() {
    const User& user = player();
    std::vector<std::int64_t> ids;
    std::shared_ptr<LeagueRewardGrant> last;
    for (auto& grant : user.rewards->rewardsToClaim)
        if (auto ofLeague = std::dynamic_pointer_cast<LeagueRewardGrant>(grant)) {
            // The id has to be read before the next line moves the pointer away.
            ids.push_back(ofLeague->grantId);
            last = std::move(ofLeague);
        }
    if (!last) return Promise<>::resolved();

    const LeagueRewardDefn& result = last->leagueRewardDefn;
    const auto ended = std::make_shared<EndedLeague>();
    ended->entry = entryOf(*user.leagueUserData, result.leagueId);
    if (ended->entry) ended->newDivisionId = divisionAfter(ended->entry->divisionId, result.progression);
    ended->bag.mysteryBagType =
        result.rewardIds.empty() ? BagType::bronze : getBagTypeFromRewardId(result.rewardIds[0]);
    // Read before the claim is sent, so the list holds what the player owned until then.
    ended->bag.previousUserClubAndBallIds = user.inventory->getExistingClubAndBallIds();
    ended->bag.locationOpened = "leaderboard", ended->bag.rewardSource = "league";
    return getService<RewardServiceApi>()
        .claimGlobalRewardGrants(ids, GrantReason::leagueComplete)
        .then(detached([ended, shown = last->grantId](const std::vector<ClaimedRewardGrant>& claimed) {
            // The claim may cover several grants; the item is taken from the one on show. If the
            // answer lacks it, the bag keeps its empty list of items.
            const auto own = std::ranges::find(claimed, shown, &ClaimedRewardGrant::grantId);
            if (own != claimed.end()) ended->bag.rewardedItems = {own->rewardedItem};
            return show(ended);
        }));
}

}
