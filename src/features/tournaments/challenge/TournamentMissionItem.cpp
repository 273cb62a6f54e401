/*
 * Fills one row of the mission list and passes its claim on. show() keeps the mission and the
 * screen, then sets rewards, text and status in turn. The status comes from two questions to the
 * screen: whether the entry lists the mission as completed, and whether a grant still waits. A tap
 * hands that grant back to the screen, whose claim ends by building the rows again.
 */
#include "features/tournaments/challenge/TournamentMissionItem.h"

#include <algorithm>

#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "engine/text/PlainText.h"
#include "features/store/RewardServiceApi.h"
#include "features/tournaments/challenge/TournamentInfoVipScreenController.h"

namespace Game {

static const ComponentClass<TournamentMissionItem> tournamentMissionItemClass("TournamentMissionItem");

void TournamentMissionItem::show(TournamentChallengeItemDataModel& row) {
    // Set before anything else, since updateStatus asks this screen for the grant and the entry.
    controller = &row.controller;
    shown = row.challengeMission;
    showRewards(shown);
    descriptionLabel->setText(shown.getLocalizedDescription());
    updateStatus(shown);
}

// A mission may show one bag in place of all that it pays.
void TournamentMissionItem::showRewards(const ChallengeMission& mission) {
    using namespace RewardUtil;
    const auto rewardItem = getService<RewardServiceApi>().rewardItemFromRewardId(mission.rewardId);
    // An unknown reward leaves the list empty, and the displays below are then given null.
    ShownRewards rewards = rewardItem ? GetReward(*rewardItem) : ShownRewards();
    const auto& special = mission.metadata;
    const bool isOneBag = special && (!special->overrideBagImage.empty() || special->bagType);
    if (isOneBag) {
        // Looked up before the list is replaced, because the kind of the first real reward decides
        // whether the one bag is a pin bag or a common one.
        const bool holdsPins = !rewards.empty() && dynamic_cast<const PinBagReward*>(rewards.front().get());
        const auto bagOf = [holdsPins](const auto& look) -> std::shared_ptr<const IReward> {
            if (holdsPins) return std::make_shared<PinBagReward>(look);
            return std::make_shared<RewardUtil::BagReward>(look);
        };
        // The image wins over the bag type when both are set. The type may be dereferenced here,
        // as isOneBag means that one of the two is there.
        rewards = {special->overrideBagImage.empty() ? bagOf(*special->bagType) : bagOf(special->overrideBagImage)};
    }
    // Runs over the displays and not the rewards, so that leftovers of an earlier mission are
    // cleared. With 3 displays and 2 rewards the third gets null; with 4 rewards the fourth isn't
    // shown.
    for (std::size_t i = 0; i < rewardDisplays.size(); ++i) {
        rewardDisplays[i]->setData(i < rewards.size() ? rewards[i] : nullptr);
        if (rewardItem) rewardDisplays[i]->setPackIds(*rewardItem);
    }
    if (isOneBag && !special->overrideBagName.empty() && !rewardDisplays.empty())
        rewardDisplays.front()->setRewardDescription(translate("bagType", special->overrideBagName));
}

// The row may have shown another mission before.
void TournamentMissionItem::updateStatus(const ChallengeMission& mission) {
    challengeRewardGrant = controller->grantOf(mission);
    const auto entry = controller->entry();
    // Completion is tested first: an incomplete mission is not claimable even if a grant exists. A
    // complete one is claimable with a grant and counts as claimed without.
    const bool isComplete = entry && std::ranges::count(entry->missionsCompleted, mission.missionId);
    (!isComplete ? onNotClaimable : challengeRewardGrant ? onClaimable : onClaimed)();
    if (isComplete && !challengeRewardGrant)
        detailLabel->setupItem(TournamentDetailItem::Items{{.value = translate("tournaments", "vip.reward-claimed")}});
    else
        showBest(mission);
}

void TournamentMissionItem::showBest(const ChallengeMission& mission) {
    const auto entry = controller->entry();
    const auto* stats = entry && entry->timesCompleted > 0 ? entry->missionStats.get(mission.missionId) : nullptr;
    // Empties the label, or a reused row would keep the numbers of its former mission.
    if (!stats) return detailLabel->setupItem({});
    const auto told = [](std::string_view key, float value) {
        return TournamentDetailItem::ItemData{.value = translate("tournaments", key, {{"val", numberText(value)}})};
    };
    detailLabel->setupItem(TournamentDetailItem::Items{told("vip.reward.best", stats->bestValue),
                                                       told("vip.reward.latest", stats->latestValue)});
}

void TournamentMissionItem::onClaimRewardButton() {
    if (challengeRewardGrant) controller->claim(shown, *challengeRewardGrant);
}

}
