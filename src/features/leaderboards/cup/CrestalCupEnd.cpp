/*
 * Finds what the latest ended cup has won, leads the player through a notice and a results page,
 * and claims the prizes. waiting() hands out the id of the next grant and show() takes it back.
 * From there one EndedCup is shared by the windows and their callbacks, so a claim that came back
 * in one window is reused by the next. What no window has claimed is claimed after they close.
 */
#include "features/leaderboards/cup/CrestalCupEnd.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "features/leaderboards/CrestalCupServiceApi.h"
#include "features/leaderboards/cup/CrestalCupEndingScreenController.h"
#include "features/store/LateBag.h"
#include "features/store/RewardServiceApi.h"
#include "models/User.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/UIManager.h"
#include "ui/views/WindowOver.h"

namespace Game {

namespace {

// Held by shared pointer because the callbacks in the windows use it long after the function that
// filled it has returned.
struct EndedCup {
    std::vector<std::shared_ptr<CrestalCupRewardGrant>> grants;
    std::vector<std::int64_t> ids;                  // also from older cups that nobody has collected
    std::optional<OpenMysteryRewardsLoadData> won;  // once it is collected
};

Promise<OpenMysteryRewardsLoadData> collect(const std::shared_ptr<EndedCup>& cup) {
    // Both windows and the last step may ask for the prizes; once a claim has come back, its
    // result is handed out again without another claim.
    if (cup->won) return Promise<OpenMysteryRewardsLoadData>::resolved(*cup->won);
    OpenMysteryRewardsLoadData bag{.locationOpened = "crestal cup", .rewardSource = "crestal cup"};
    // A later grant with a bag type overrides an earlier one, and a grant without one changes
    // nothing: bags A, none, B give B.
    for (auto& grant : cup->grants)  // that of the whole cup comes last
        if (grant->crestalCupRewardDefn.clubBagType) bag.mysteryBagType = grant->crestalCupRewardDefn.clubBagType;
    // Read before the claim goes out, so that it tells what the player owned without the new
    // prizes.
    bag.previousUserClubAndBallIds = player().inventory->getExistingClubAndBallIds();
    return getService<RewardServiceApi>()
        .claimGlobalRewardGrants(cup->ids, GrantReason::crestalCupComplete)
        .then(detached([cup, bag](const std::vector<ClaimedRewardGrant>& given) {
            // Set only when the claim succeeds. After a failure it stays empty, and the next call
            // to collect() claims again.
            cup->won = bag;
            for (auto& each : given) cup->won->rewardedItems.push_back(each.rewardedItem);
            return *cup->won;
        }));
}

Promise<> showResults(UIView& home, const std::shared_ptr<EndedCup>& cup) {
    return openOver(home, crestalCupEndingModal, {{}, cup->grants, [cup] { return collect(cup); }});
}

Promise<> showNotice(UIView& home, const std::shared_ptr<EndedCup>& cup) {
    const Promise<bool> wantsResults("the end of a cup");
    wantsResults.ifPossible();
    return openOver(
               home, crestalCupTimesUpModal,
               {{wantsResults}, cup->grants.front()->crestalCupRewardDefn.crestalCupId, [cup] { return collect(cup); }})
        .then(&home, [&home, cup, wantsResults] {
            // Only whether the notice was answered counts, not the value of the answer. When it
            // closes without one, the results page is left out.
            return wantsResults.isResolved() ? showResults(home, cup) : Promise<>::resolved();
        });
}

enum class First { Notice, Results };

// Tells over home how the latest cup has ended, with all that its parts have won: on a notice, which leads to the
// results, or at once on their page. Rejected when the player leaves home meanwhile, or when the claim fails: what is
// left then waits for another time.
Promise<> processAllCrestalCupRewards(UIView& home, First first) {
    const CrestalCupEntry* latest = getService<CrestalCupServiceApi>().getNextCrestalCupEntryToDisplay();
    if (!latest) return Promise<>::resolved();
    const auto cup = std::make_shared<EndedCup>();
    for (auto& grant : player().rewards->rewardsToClaim) {
        const auto ofCup = std::dynamic_pointer_cast<CrestalCupRewardGrant>(grant);
        if (!ofCup || ofCup->reason != GrantReason::crestalCupComplete) continue;
        // Every grant for a finished cup is claimed, but only those of the latest cup are shown.
        // If the latest cup lists reward 4 and grants for rewards 3 and 4 are waiting, both grant
        // ids go into the claim and the windows show the one for 4.
        cup->ids.push_back(ofCup->grantId);
        if (std::ranges::count(latest->rewardDefnIds, ofCup->crestalCupRewardDefn.id)) cup->grants.push_back(ofCup);
    }
    // Without a grant of the latest cup no window opens and the older ones stay unclaimed. It also
    // guarantees showNotice() a first grant to read the cup from.
    if (cup->grants.empty()) return Promise<>::resolved();
    const Promise<> seen = first == First::Notice ? showNotice(home, cup) : showResults(home, cup);
    // Runs after the last window has closed, for the case that neither of them has brought the
    // prizes in.
    return seen.then(UIManager::instance(),
                     [cup] { return cup->won ? Promise<>::resolved() : showOnceWon(collect(cup)); });
}

struct LastCrestalCupSeen {  // whose end was told in this run of the game
    std::string id;
};

// Used by waiting() and show() alike, so that both mean the same grant as long as nothing has
// changed between them.
std::shared_ptr<CrestalCupRewardGrant> nextGrant() {
    const auto& cups = getService<CrestalCupServiceApi>();
    const CrestalCupEntry* entry = cups.getNextCrestalCupEntryToDisplay();
    return entry ? cups.getPendingRewardGrant(entry->rewardDefnIds, false) : nullptr;
}

}

// Holds one id at most, even when several grants are waiting, since one run of show() deals with
// them together.
std::vector<std::string> CrestalCupEnd::waiting() {
    const auto grant = nextGrant();
    return grant ? std::vector{std::to_string(grant->grantId)} : std::vector<std::string>();
}

Promise<> CrestalCupEnd::show(UIView& home, const std::string& grantId) {
    const auto grant = nextGrant();
    // The id may be out of date by now, for instance when the grant has been claimed since
    // waiting() was called. Then there is nothing to tell.
    if (!grant || std::to_string(grant->grantId) != grantId) return Promise<>::resolved();
    const std::string& cupId = grant->crestalCupRewardDefn.crestalCupId;
    // The exchange stores this cup and returns the one told before, in one step and before a
    // window opens. The first call for a cup therefore begins with the notice, and a second call
    // for the same cup goes straight to the results, even if the first one failed.
    const bool isTold = std::exchange(World::current().part<LastCrestalCupSeen>().id, cupId) == cupId;
    return processAllCrestalCupRewards(home, isTold ? First::Results : First::Notice).catchError(tellFailure);
}

}
