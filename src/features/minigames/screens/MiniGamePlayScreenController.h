#pragma once
#include "engine/interface/Button.h"
#include "engine/interface/Face.h"
#include "features/minigames/play/MiniGamePlay.h"
#include "features/minigames/screens/LuckyShotRewardsListItemController.h"
#include "features/minigames/screens/MiniGameNow.h"
#include "ui/views/UIScreen.h"

namespace Game {

// One ring on the board: its reward, or a tick if it has been won.
class MiniGameRing : public Component {
public:
    enum class Won { No, Before, JustNow };  // JustNow: the player sees the tick appear
    void show(int ring, int rings, const std::optional<BagRewardPreview::RewardDefn>& reward, Won won);
    static void describe(Fields<MiniGameRing>& f);

private:
    Ref<LuckyShotRewardsListItemController> rewards;
    Ref<Node> highlight, checkmark, noRewardFound;
    std::vector<Ref<Face>> circles;  // of a small picture of the target, the innermost first
    std::optional<Won> shownWon;
    Tween tick;
};

// The screen between two shots of a small game: how many shots are left, what the rings pay, and the
// button for the next shot.
class MiniGamePlayScreenController : public UIScreen {
public:
    void onPlayBtn();
    void onBuyBtn();
    void onBackBtn();
    Promise<> onBackButton() override;

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<MiniGamePlayScreenController>& f);

private:
    void updateUI();
    void updateRewards(const MiniGameNow& now, MiniGameShotType type);
    void tellTime();

    Ref<IMiniGamePlay> playState;
    MiniGames game{};
    Ref<WebImage> logo;
    Ref<Label> titleLabel, courseLabel, holeLabel, descriptionLabel, paidShotsLabel;
    Ref<Node> paidShotsBadge;
    Ref<Button> playButton, buyButton;
    Ref<Label> playLabel, buyLabel;
    std::vector<Ref<MiniGameRing>> rewardItems;  // more rings than these are not shown
};

}
