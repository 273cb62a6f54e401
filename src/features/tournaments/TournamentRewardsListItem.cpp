/*
 * Turns the reward tiers of a tournament into one row per winning place and draws such a row.
 * rewardsByRank spreads the tiers over the places; show fills a row for one of them and leaves
 * balls and pins to showThings, which hands out a limited number of picture slots. A tap on the
 * bag reads the row's current value again.
 */
#include "features/tournaments/TournamentRewardsListItem.h"

#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "features/equipment/InventoryServiceApi.h"
#include "features/equipment/PinServiceApi.h"
#include "features/store/RewardIds.h"
#include "features/store/RewardUtil.h"
#include "features/store/StoreUIUtil.h"
#include "ui/views/UIView.h"
#include "ui/widgets/GolfUIUtil.h"

namespace Game {

static const ComponentClass<TournamentRewardsListItem> tournamentRewardsItemClass("TournamentRewardsListItem");
static const ComponentClass<TournamentRewardsList> tournamentRewardsListClass("TournamentRewardsList");

// Makes a row for each place. There may be a few hundred, but only those in sight are alive.
std::vector<RankReward> rewardsByRank(const std::vector<BagRewardPreview::RewardDefn>& tiers, int maxParticipants) {
    std::vector<RankReward> ranks;
    // The last tier sets the end, so the tiers must be sorted by rising maxRank. With maxRank 1, 3
    // and 10 and 5 players there are 5 rows: place 1 from the first tier, 2 and 3 from the second,
    // 4 and 5 from the third. With maxParticipants 0 there are 10.
    const int count = tiers.empty()         ? 0
                      : maxParticipants > 0 ? std::min(maxParticipants, tiers.back().maxRank)
                                            : tiers.back().maxRank;
    auto tier = tiers.begin();
    for (int rank = 1; rank <= count; ++rank) {
        while (tier->maxRank < rank && tier + 1 != tiers.end()) ++tier;
        // clubPoints stays 0, which hides the club part of the row unless a caller fills it in.
        ranks.push_back({rank, *tier});
    }
    return ranks;
}

static std::string rewardCount(int number) { return toText(number, NumberFormat::Thousands); }

// Switches each part on or off every time, so a row used for another place shows nothing of the
// last one.
void TournamentRewardsListItem::show(const RankReward& place) {
    const auto& reward = place.reward;
    rankField->setText(toOrdinal(place.rank, NumberFormat::Thousands));
    coinPart->setActive(reward.coins > 0);
    coinLabel->setText(toBigRounded(reward.coins, NumberFormat::Thousands));
    clubPart->setActive(place.clubPoints > 0);
    clubLabel->setText(
        translate("common", "name-and-value",
                  {{"name", translate("base", "clubseasonpoints")}, {"value", rewardCount(place.clubPoints)}}));
    prizePart->setActive(reward.clubDefn.has_value());
    if (reward.clubDefn) prizeImage->setResourceImageDefaultOnFail(StoreUIUtil::bagPicture(reward.clubDefn->bagType));
    bagMultiplierLabel->node().parent()->setActive(reward.clubMulti > 1);
    bagMultiplierLabel->setText("x" + rewardCount(reward.clubMulti));
    showThings(reward);
}

// Shows as many things as the row has room for.
void TournamentRewardsListItem::showThings(const BagRewardPreview::RewardDefn& reward) {
    std::size_t used = 0;
    // Hands out the next slot with its amount written in, or null when the amount is below 1 or
    // the slots are used up. With 4 slots, 2 balls and 3 pins, the third pin is left out.
    auto next = [&](int amount) -> WebImage* {
        if (amount < 1 || used == things.size()) return nullptr;
        const Slot& slot = things[used++];
        slot.amount->setText("x" + rewardCount(amount));
        return slot.image.get();
    };
    if (reward.ballDefn)
        for (const auto& ball : reward.ballDefn->balls)
            if (WebImage* image = next(ball.amount)) GolfUIUtil::loadBallImageSetDefaultOnFail(ball.id, image);
    // The pin is looked up before a slot is taken, so one that the inventory does not know leaves
    // no gap.
    if (reward.pinDefn)
        for (const auto& pin : reward.pinDefn->pins)
            if (const auto known = getService<InventoryServiceApi>().getPinProgressionItem(pin.id))
                if (WebImage* image = next(pin.amount)) GolfUIUtil::showPinImage(*known, *image);
    if (reward.pinDefn && !reward.pinDefn->pinPackIds.empty())
        if (WebImage* image = next(1))
            image->setResourceImageDefaultOnFail(
                StoreUIUtil::pinBagPicture(getBagTypeFromRewardId(reward.pinDefn->pinPackIds.front())));
    for (const auto& [pin, amount] : reward.specialPins)
        if (WebImage* image = next(amount)) image->setResourceImageDefaultOnFail(PinServiceApi::getSpecialPinPath(pin));
    if (WebImage* image = next(reward.masteryPins))
        showRewardPicture(*image, RewardUtil::MasteryPinReward(reward.masteryPins));
    // Hides the slots that are left over, and shows again those that a shorter reward had hidden
    // before.
    for (std::size_t i = 0; i < things.size(); ++i) things[i].image->node().parent()->setActive(i < used);
}

// Does nothing when the row is outside a UIView, the screen has no tool tip or the place wins no
// bag.
void TournamentRewardsListItem::onBagPress() {
    const auto& reward = value().reward;
    const Component* screen = node().findAbove<UIView>();
    auto* toolTip = screen ? screen->node().findBelow<UIToolTipItem>() : nullptr;
    if (!toolTip || !reward.clubDefn) return;
    toolTip->setData(translate("tournaments", "bag-contents",
                               {{"common", rewardCount(reward.getNumCommon())},
                                {"rare", rewardCount(reward.getNumRare())},
                                {"epic", rewardCount(reward.getNumEpic())}}),
                     prizePart.get());
}

}
