#pragma once
#include "engine/interface/Face.h"
#include "engine/interface/Label.h"
#include "features/progression/AchievementUserData.h"
#include "features/progression/MissionsRewardImage.h"
#include "ui/lists/ListViewController.h"
#include "ui/widgets/ProgressBars.h"

namespace Game {

class MissionsScreenController;

// A row in the list of missions: the name of a group, one of its tasks, or the chest of pins.
struct MissionsItemData : ListViewItemData {
    using ListViewItemData::ListViewItemData;
    enum class State { Locked, InProgress, HasRewardsToClaim };

    // --- a group's name
    std::string dividerName;
    std::optional<Instant> dividerExpirationTime;  // when other tasks replace these
    bool isAllCollected = false;

    // --- a row
    std::string description;
    float progress = 0, maxProgress = 1;
    State state = State::InProgress;
    bool isNext = false;  // the topmost row that can be claimed: it has the flag
    Color color{0, 0, 0, 0};
    bool isPinBagRow = false, hasPass = false;
    std::string groupId;  // for a task; so are the next two
    int itemIndex = 0;
    std::optional<RewardInstance> reward, passReward;  // the second comes with it for who has the season pass
    std::optional<CurrencyPrice> passPrice;            // none if the player has it
    std::optional<int> forceGuildPoints;               // that the player's club gets, or has got if the task is done
    std::optional<CurrencyPrice> skipPrice;            // for which it counts as done
};

using MissionsItem = ListViewItem<MissionsItemData>;
using MissionsList = ListViewController<MissionsItemData, MissionsItem>;

struct PinsForChest {
    int earned = 0, required = 0;
    bool hasPass = false;
};
// The points that each task of a group will bring the player's club; none without a club.
using ClubPointsOfGroup = std::function<std::optional<int>(const AchievementConfig& group)>;

// Lists what the player has to do now, from top to bottom.
//     missions   the player's, linked to their configurations
//     ended      groups that are over; those that the player still has are not listed twice
//     pins       none while the chest of pins is locked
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
    Ref<Node> done;
};

class MissionsRow : public MissionsItem {
public:
    void onCollectReward();
    void onSkip();
    static void describe(Fields<MissionsRow>& f);

private:
    void UpdateImmediateData() override;
    void UpdateDirtyData() override { OnUpdateComplete(); }

    Ref<Face> stripe;
    Ref<Label> description;
    Ref<ProgressBarController> progressBar;
    Ref<MissionsRewardImage> rewardImage, rewardImage2, rewardImage3, passRewardImage;
    Ref<Node> passBadge, passReward, skipButton;
};

}
