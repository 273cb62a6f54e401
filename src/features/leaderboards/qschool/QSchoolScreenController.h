#pragma once
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/leaderboards/qschool/QSchoolRows.h"
#include "features/store/BagOpening.h"
#include "ui/lists/QorGeneralScrollAdapter.h"
#include "ui/views/AwaitedScreen.h"

namespace Game {

// The qualifying school: what each step opens, how far it is, and the rewards that wait there.
class QSchoolScreenController : public AwaitedScreen {
public:
    // --- for its rows
    void claim(const QSchoolMissionItemDataModel& step, Vec2 from);  // `from`: where in the world its reward is seen
    void askToSkip(const QSchoolMissionItemDataModel& step);

    // --- what the player does
    void onSkipQSchoolBtn();
    void onInfoBtn();

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    void didShow() override;
    static void describe(Fields<QSchoolScreenController>& f);

private:
    using Step = QSchoolMissionItemDataModel;
    void updateMissionsList();
    std::shared_ptr<Step> rowOf(const QSchoolItem& item, const QSchoolUserData& progress);
    void autoScroll(const std::vector<std::shared_ptr<SimpleBaseModel>>& rows);
    void skip(const std::string& question, const std::optional<std::string>& itemId, const char* lockKey);
    Promise<BagOpening::Rewards> collect(const std::vector<std::int64_t>& grants,
                                         const std::shared_ptr<const IReward>& shown, Vec2 from);
    void fly(CurrencyType currency, Vec2 from);

    UserSummary userSummary;
    SocialUserInfo socialUserInfo;
    BagOpening opening;
    std::string stepToCollect;  // as soon as the screen is there

    Ref<QorGeneralScrollAdapter> missionsList;
    BlueprintRef missionItemBlueprint, flyingIcon;
    Ref<QSchoolHeader> qSchoolHeader;
    Ref<ProgressBarController> progressBar;
    Ref<Node> skipAll;
    Ref<Picture> coins, gems;  // in the wallet, where they fly to
};

}
