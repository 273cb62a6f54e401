#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Face.h"
#include "features/equipment/CourseMasteryUserData.h"
#include "ui/lists/ScrollModels.h"
#include "ui/widgets/ProgressBars.h"

namespace Game {

// What stands on the card of a course: the head of a tier, one of its challenges, or the reward for all of them.
class CourseMasteryMissionRowDataModel : public LazyGeneralItemModel,
                                         public std::enable_shared_from_this<CourseMasteryMissionRowDataModel> {
public:
    using LazyGeneralItemModel::LazyGeneralItemModel;
    std::string label;
    float progress = 0, maxProgress = 0;
    int coursePointsReward = 0;
    Color rowBgColor{1, 1, 1, 1};
    CourseMasteryTier tier{};
    std::string courseId, challengeId;  // no challenge: the tier's reward
    bool claimable = false, isRewardRow = false;
    bool hasBeenClaimed = false;  // from when the claim is sent, unless it fails
    bool isNext = false;          // the one to claim first: the flag stands on it
    // The points fly to this bar.
    Ref<ProgressBarController> courseProgressBar;
    Ref<Node> hud;  // in which they fly

    // Called for the row that shows it.
    std::function<void(std::optional<float> oldProgress)> onDataUpdated = [](auto) {};
    std::function<void()> onClaimed = [] {};  // it is paid, or could not be
};

class CourseMasteryMissionRow : public LazyItemOf<CourseMasteryMissionRowDataModel> {
public:
    bool isTitleRow = false;
    float rewardFadeDurationScale = 0.65f;
    int fewestIcons = 1, mostIcons = 35;  // that fly when points are claimed

    void onClaimBtn();
    static void describe(Fields<CourseMasteryMissionRow>& f);

private:
    using Model = CourseMasteryMissionRowDataModel;
    void show(Model& row) override;
    void updateVisuals(std::optional<float> oldProgress);
    void claimTierReward();
    void claimPoints();
    void showClaimedPoints(int pointsClaimed);

    std::shared_ptr<Model> rowData;
    Ref<Label> rowLabel, coursePointsReward;
    Ref<ProgressBarController> missionProgressBar;
    Ref<Face> background;
    Ref<WebImage> rewardImage;
    BlueprintRef flyingPoint;
};

}
