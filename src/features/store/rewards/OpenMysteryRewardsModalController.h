#pragma once
#include <deque>

#include "engine/interface/Button.h"
#include "engine/interface/ParticleBurst.h"
#include "features/store/rewards/ShownBag.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIScreen.h"
#include "ui/widgets/OwnCurrency.h"

namespace Game {

// Opens a bag: each tap shows the next of its rewards, then all of them lie side by side, and the last tap closes
// the window. A tap during an animation ends it and goes on. Grants are claimed one by one, each when the cards
// before it have been shown.
class OpenMysteryRewardsModalController : public UIScreen {
public:
    using LoadData = OpenMysteryRewardsLoadData;

    void onRewardPress();
    void onFlagPress();  // also puts new clubs into play
    void showAll();

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void beginHide() override;
    void beginUnload(const ViewPromise& unloadPromise) override;
    static void describe(Fields<OpenMysteryRewardsModalController>& f);

private:
    enum class Stage { Closed, Revealing, Summary };
    struct Grant {
        std::int64_t id = 0;
        int rewards = 0;
        int failures = 0;
    };

    void enter(Stage next);
    void showDots();
    int rewardsToCome() const;

    void reveal();
    bool waitsOrLeaves();
    void claimNext();
    void claimed(const std::vector<ClaimedRewardGrant>& grants);
    void goOn();  // as far as possible without a tap

    void showSummary();
    void offerClubs();
    void playNewClubs();
    void tellWhatIsInBag();

    LoadData opened;
    Stage stage = Stage::Closed;
    std::deque<RevealedReward> queue;    // still to be shown
    std::vector<RevealedReward> cards;   // shown already, the newest last
    std::deque<Grant> grants;            // still to be claimed
    bool isShowingAll = false;           // without a stop at each
    std::optional<HeldGains> heldGains;  // the sums in the head of the screen wait for the cards
    std::optional<InputLock> claimLock, summaryLock;
    Tween haloGrows;

    Ref<ClosedBag> bag;
    Ref<RewardTiles> summary;
    Ref<Node> single, dots, showAllButton, collectButton;
    Ref<Label> leftLabel, nextLabel;
    Ref<Face> halo;
    Ref<MysteryRewardController> card;
    Ref<ParticleBurst> burst;
    BlueprintRef dot;
};

}
