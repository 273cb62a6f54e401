#pragma once
#include "features/social/ProfilePicController.h"
#include "play/states/TappedState.h"
#include "play/ui/BaseGameStateUI.h"
#include "play/ui/TutorialBox.h"

namespace Game {

// Comes after the tutorial's hole, when the player's first match is next. A tap leads there.
class TutorialEndState final : public TappedState {
protected:
    void load() override;
    void onPress() override;
};

// Shows who waits for the player in the first match, what it costs, and what there is to win.
class TutorialEndStateUI final : public BaseGameStateUI {
public:
    static void describe(Fields<TutorialEndStateUI>& f);

protected:
    void onEnterState() override;
    void onExitState() override { tutorialBox->hide(); }

private:
    void showPlayers();
    void showRewards();

    Ref<TutorialBox> tutorialBox;
    Ref<WebImage> profilePic;
    Ref<ProfilePicController> opponentProfilePic;
    Ref<WebImage> bagRewardImage;
    Ref<Label> userName, opponentName, bagReward, coinReward, flagLabel;
};

}
