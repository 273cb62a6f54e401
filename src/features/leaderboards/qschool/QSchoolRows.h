#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Label.h"
#include "features/social/ProfilePicController.h"
#include "features/store/RewardUtil.h"
#include "models/RewardGrants.h"
#include "ui/lists/ScrollModels.h"
#include "ui/widgets/ProgressBars.h"

namespace Game {

// The player who goes to this school: name, picture, trophies, division and first day.
class QSchoolHeader : public Component {
public:
    void setData(const UserSummary& summary, const SocialUserInfo& info);
    static void describe(Fields<QSchoolHeader>& f);

private:
    Ref<ProfilePicController> profilePic;
    Ref<Label> profileName, trophyText, divisionText, qSchoolStartedText;
    Ref<WebImage> divisionIcon;
};

class QSchoolMissionItem;
class QSchoolScreenController;

// One step of the school, as its list shows it.
class QSchoolMissionItemDataModel : public LazyGeneralItemModel,
                                    public std::enable_shared_from_this<QSchoolMissionItemDataModel> {
public:
    using LazyGeneralItemModel::LazyGeneralItemModel;
    enum class QSchoolMissionState { Locked, Unlocked, ReadyToCollect, Collected, Skipped };

    QSchoolItem qSchoolItem;
    QSchoolMissionState state{};
    std::optional<RewardItem> rewardItem;
    int progress = 0, maxProgress = 0;  // matches
    bool hasItemBefore = false, hasItemAfter = false;
    bool isFirstToCollect = false;           // the flag stands on it
    std::vector<std::int64_t> rewardGrants;  // that wait for the player
    Ref<QSchoolScreenController> controller;

    // What the row shows of the reward: its bag, or else the first thing in it. None without a reward.
    std::shared_ptr<const IReward> shownReward() const;
};

class QSchoolMissionItem : public LazyItemOf<QSchoolMissionItemDataModel> {
public:
    void onClaimBtn();
    void onInfoBtn();  // goes to what the step is about
    void onSkipBtn();
    static void describe(Fields<QSchoolMissionItem>& f);

private:
    void show(QSchoolMissionItemDataModel& step) override;
    void showReward(const QSchoolMissionItemDataModel& step);

    std::shared_ptr<QSchoolMissionItemDataModel> itemData;
    Event<> onLocked, onUnlocked, onReadyToCollect, onCollected, onSkipped;
    Ref<Node> nodeLineLeft, nodeLineRight, detailsBtn, claims;
    Ref<Label> titleText, bodyText, statusText, rewardName, rewardQty;
    Ref<ProgressBarController> progressBar;
    Ref<WebImage> rewardImage;
};

}
