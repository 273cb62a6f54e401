#pragma once
#include "engine/interface/Button.h"
#include "engine/interface/ParticleBurst.h"
#include "features/store/OpenMysteryRewards.h"
#include "features/store/rewards/MysteryRewardController.h"
#include "ui/views/UIScreen.h"

namespace Game {

// A bag is opened: each tap shows the next of its rewards, then all of them lie side by side, and the last tap closes.
class OpenMysteryRewardsModalController : public UIScreen {
public:
    using LoadData = OpenMysteryRewardsLoadData;

    void onRewardPress();
    void showAll();
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<OpenMysteryRewardsModalController>& f);

private:
    enum class Stage { Closed, Revealing, Summary };
    void enter(Stage next);
    void reveal(std::size_t index);
    void fillSummary();
    void showBag(const LoadData& data);
    void tellAnalytics(const LoadData& data, const RewardedItem& all) const;

    Stage stage = Stage::Closed;
    std::vector<RevealedReward> rewards;
    std::size_t shown = 0;  // how many of them the player has seen alone

    Ref<Node> bag, single, summary, dots, tiles, showAllButton;
    Ref<WebImage> bagImage;
    Ref<Label> bagTitle, insideLabel, nextLabel;
    Ref<MysteryRewardController> card;
    Ref<ParticleBurst> burst;
    BlueprintRef dot, tile;
};

}
