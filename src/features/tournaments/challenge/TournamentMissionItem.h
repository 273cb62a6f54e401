/*
 * Declares a mission row and the model that feeds it. The model carries a copy of the mission and
 * a reference to the screen; the list hands it to the row's show(), which takes both over for
 * later taps.
 */
#pragma once
#include "features/progression/MissionsRewardImage.h"
#include "features/tournaments/Challenge.h"
#include "features/tournaments/info/TournamentDetailItem.h"
#include "models/RewardGrants.h"
#include "ui/lists/ScrollModels.h"

namespace Game {

// A declaration is enough, since only a reference and a pointer to the screen are used here.
class TournamentInfoVipScreenController;

struct TournamentChallengeItemDataModel final : LazyGeneralItemModel {
    TournamentChallengeItemDataModel(std::string templateName, ChallengeMission mission,
                                     TournamentInfoVipScreenController& controller)
        : LazyGeneralItemModel(std::move(templateName)), challengeMission(std::move(mission)), controller(controller) {}
    ChallengeMission challengeMission;
    // Not owned: the screen must outlive its rows.
    TournamentInfoVipScreenController& controller;  // has the list
};

// A row with one mission of a challenge: what it asks for and pays, how near the player came to it, and its reward
// while that waits to be claimed.
class TournamentMissionItem final : public LazyItemOf<TournamentChallengeItemDataModel> {
public:
    void onClaimRewardButton();
    static void describe(auto& f) {
        using Item = TournamentMissionItem;
        f("descriptionLabel", &Item::descriptionLabel), f("detailLabel", &Item::detailLabel);
        f("rewardDisplays", &Item::rewardDisplays);
        // Of these three events updateStatus fires exactly one each time a row is shown, so each
        // has to undo the look of the other two.
        f.event("onNotClaimable", &Item::onNotClaimable), f.event("onClaimable", &Item::onClaimable);
        f.event("onClaimed", &Item::onClaimed);
        f.method("onClaimRewardButton", &Item::onClaimRewardButton);
    }

private:
    void show(TournamentChallengeItemDataModel& row) override;
    void showRewards(const ChallengeMission& mission);
    void updateStatus(const ChallengeMission& mission);
    void showBest(const ChallengeMission& mission);

    // Null until the first show().
    TournamentInfoVipScreenController* controller = nullptr;
    // A copy, because a tap needs the mission after show() has returned.
    ChallengeMission shown;
    std::shared_ptr<const ChallengeRewardGrant> challengeRewardGrant;  // that waits
    Event<> onNotClaimable, onClaimable, onClaimed;
    Ref<Label> descriptionLabel;
    Ref<TournamentDetailItem> detailLabel;
    std::vector<Ref<MissionsRewardImage>> rewardDisplays;
};

}
