/*
 * Shows won prizes as a row of cards and reports them to analytics. collect() waits for the prizes
 * under a lock and hands them to show() if asker.shows() accepts them. show() fills the row once,
 * so a second call adds no cards and sends no second report.
 */
#include "features/store/PrizeRow.h"

#include "features/store/LateBag.h"
#include "features/store/RewardSums.h"
#include "features/store/rewards/MysteryRewardController.h"
#include "features/store/rewards/RewardAnalytics.h"
#include "ui/views/InputLockManager.h"

namespace Game {

static const ComponentClass<PrizeRow> prizeRowClass("PrizeRow");

void PrizeRow::describe(Fields<PrizeRow>& f) { f("tiles", &PrizeRow::tiles), f("tile", &PrizeRow::tile); }

void PrizeRow::show(const OpenMysteryRewardsLoadData& won) {
    const RewardedItem all = sumOf(won.rewardedItems);
    const auto prizes = revealOrder(all, won.previousUserClubAndBallIds);
    // This comes before the early return, so a row without prizes is switched off in any case.
    node().setActive(!prizes.empty());
    const bool isShown = !tiles->node().children().empty();  // the page comes back after one that failed to load
    if (prizes.empty() || isShown) return;
    for (auto& prize : prizes) tile.instantiate(&tiles->node()).get<MysteryRewardController>()->setData(prize);
    tellClaimedRewards(won, all);
    tellAwardedBag(won);
    tiles->layOutNow();
    // A row 600 wide in a node 1000 wide moves by 200; a row wider than the node stays at 0.
    const float room = Element::on(node()).width() - tiles->width();
    tiles->setNudge({std::max(room, 0.0f) / 2, 0});  // a few stand in the middle
}

void PrizeRow::collect(const std::string& lockKey, const Promise<OpenMysteryRewardsLoadData>& prizes) {
    lockedWhile(lockKey, prizes)
        .then(detached([asker = Asker(this), row = Ref(*this)](const OpenMysteryRewardsLoadData& won) {
            if (asker.shows(won)) row->show(won);
        }))
        .ifPossible();
}

}
