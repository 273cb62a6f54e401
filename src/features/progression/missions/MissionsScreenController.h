#pragma once
#include "assets/WebImage.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/interface/Picture.h"
#include "features/progression/AchievementServiceApi.h"
#include "features/progression/RewardSeasonServiceApi.h"
#include "features/progression/RewardSeasonUserData.h"
#include "features/progression/season/SeasonProgressBarController.h"
#include "features/store/BagOpening.h"
#include "features/store/RewardUtil.h"
#include "ui/views/MenuScreen.h"
#include "ui/views/TabPages.h"
#include "ui/views/Window.h"

namespace Game {

struct MissionsItemData;
struct SeasonRewardsItemData;

// What a tap on the screen of missions claims. MissionsScreenController::claim carries it out.
struct MissionsClaim {
    std::string lockKey;                // blocks touches until the server has answered
    OpenMysteryRewardsLoadData window;  // that shows what it has brought
    std::function<Promise<BagOpening::Rewards>()> ask;
};

MissionsClaim claimOf(const MissionsItemData& row);  // a task, or the chest of pins
MissionsClaim claimOf(const SeasonRewardsItemData& row, SeasonReward which);
MissionsClaim claimOfAll(const RewardSeasonUserData::Entry& season);  // whatever this player can claim in it

class MissionsRewardImage;

// The missions under one tab, the season's ranks under the other, and the season itself above them. As long as the
// player can claim something from the season before, the screen can show that season instead.
class MissionsScreenController final : public MenuScreen {
public:
    static constexpr int missionsTab = 0, seasonTab = 1;
    struct LoadData {
        int loadTabIndex = missionsTab;
    };

    void onInstructions();
    void onVaultInstructions();
    void onCrestalPassPressed();

    // If the head of the screen counts all that these pictures show, they fly there. Otherwise a window shows what the
    // claim has brought.
    void claim(const MissionsClaim& wanted, const std::vector<const MissionsRewardImage*>& pictures = {});
    void skip(const MissionsItemData& task);  // for its price, once the player has confirmed

    bool getIsPreviousRewardSeasonSelected() const { return isPreviousRewardSeasonSelected; }
    void setPreviousRewardSeasonSelected(bool isSelected);
    // The season that the player looks at: the present one or the one before. None between two seasons.
    const RewardSeasonUserData::Entry* shownEntry() const;
    const RewardSeasonUserData::Entry* getPreviousEntry() const;  // or none
    bool doesUserHaveUnclaimedSeasonRewards() const;              // in the season before

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    void didShow() override;
    ViewData saveState() override { return LoadData{pages->tabs->selected()}; }
    static void describe(Fields<MissionsScreenController>& f);

private:
    struct Flight {
        Ref<Picture> to;
        Vec2 from;
    };
    void updateUI();
    void updateTimer();
    void loadHeaderImage(const std::string& address);
    void loadHeaderLogo(const std::string& address);
    void handleTab(int tab);
    void askForPreviousSeason();
    const RewardSeasonUserData::Entry* activeEntry() const;  // or none
    Ref<Picture> counterOf(const IReward& reward) const;     // in the head of the screen, or none
    void fly(const Flight& flight);

    std::shared_ptr<const RewardSeasonUserData> rewardSeasonUserData;  // none before the first event
    bool isPreviousRewardSeasonSelected = false;
    std::string currentHeaderImage, currentHeaderLogoImage;
    BagOpening opening;

    Ref<TabPages> pages;
    Ref<WebImage> headerBackgroundImage, backgroundHeaderLogoImage;
    Ref<Label> seasonLabel, timerLabel, rewardsGrowlText, growlText;
    Ref<Node> timer, crestalPassButton, rewardsGrowlContainer, growlContainer;
    Ref<SeasonProgressBarController> seasonProgressBar;
    Ref<Picture> coins, gems, points;
    BlueprintRef flyingIcon;
};
inline constexpr Window<OrNone<MissionsScreenController::LoadData>> missionsScreen{
    "Blueprints/Screens/Missions/MissionsScreen", LayerType::Screen};

}
