#pragma once
#include "engine/interface/Face.h"
#include "engine/interface/Label.h"
#include "features/progression/AchievementUserData.h"
#include "features/progression/MissionsRewardImage.h"
#include "ui/lists/ListViewController.h"
#include "ui/widgets/ProgressBarController.h"

namespace Game {

class MissionsScreenController;

// An entry of the missions: the name of a group, one of its tasks, or the chest of pins.
struct MissionsItemData : ListViewItemData {
    using ListViewItemData::ListViewItemData;
    enum class State { Locked, InProgress, HasRewardsToClaim };

    // --- a group's name
    std::string dividerName;
    std::optional<Instant> dividerExpirationTime;  // when others take its place

    // --- a row
    std::string description;
    float progress = 0, maxProgress = 1;
    State state = State::InProgress;
    bool isNext = false;  // of all that can be claimed, the topmost: it has the flag
    Color color{0, 0, 0, 0};
    bool isPinBagRow = false, hasPass = false;
    std::string groupId;  // of a task, as the next two
    int itemIndex = 0;
    std::optional<RewardInstance> reward;
    std::optional<int> forceGuildPoints;  // that the task brings the player's club
};

using MissionsItem = ListViewItem<MissionsItemData>;
using MissionsList = ListViewController<MissionsItemData, MissionsItem>;

// What the player has to do now, from top to bottom.
//     missions     the player's, linked
//     ended        groups that are over; those that he still has are not listed twice
//     pins         earned and required for their chest; none while it is locked
struct PinsForChest {
    int earned = 0, required = 0;
    bool hasPass = false;
};
//     clubPoints   what a task of such a group brings the player's club; none without one
using ClubPointsOfGroup = std::function<std::optional<int>(const AchievementConfig& group)>;
MissionsList::Data missionEntries(const AchievementUserData& missions, const std::vector<AchievementConfig>& ended,
                                  const std::optional<PinsForChest>& pins, Instant now,
                                  const ClubPointsOfGroup& clubPoints = {});

class MissionsGroupDividerRow : public MissionsItem {
public:
    void created() override;
    static void describe(Fields<MissionsGroupDividerRow>& f);

private:
    void UpdateImmediateData() override;
    void UpdateDirtyData() override { OnUpdateComplete(); }
    void updateTimer();
    Ref<Label> title, countdown;
};

class MissionsRow : public MissionsItem {
public:
    void onCollectReward();
    static void describe(Fields<MissionsRow>& f);

private:
    void UpdateImmediateData() override;
    void UpdateDirtyData() override { OnUpdateComplete(); }

    Ref<Face> stripe;
    Ref<Label> description;
    Ref<ProgressBarController> progressBar;
    Ref<MissionsRewardImage> rewardImage, rewardImage2, rewardImage3;
    Ref<Node> passBadge;
};

}
