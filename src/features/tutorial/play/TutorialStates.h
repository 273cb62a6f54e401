#pragma once
#include "features/social/ProfilePicController.h"
#include "play/states/TappedState.h"
#include "play/ui/BaseGameStateUI.h"
#include "play/ui/TutorialBox.h"

namespace Game {

// The first words of the game, over a film of the hole. Each tap brings the next box; after the last one it is done.
class TutorialIntroState final : public TappedState {
public:
    int currentStage() const { return stage; }  // the box that is shown, counted from 1

    void onEnterState() override;

protected:
    void load() override;
    void onPress() override;

private:
    void film();
    int boxCount() const;
    int stage = 0;
};

// Shows one box after the other: the next comes when the last has gone. It is entered anew for each.
class TutorialIntroStateUI final : public BaseGameStateUI {
public:
    int boxCount() const { return int(tutorialBoxes.size()); }

    static void describe(Fields<TutorialIntroStateUI>& f);

protected:
    void onEnterState() override;
    void onExitState() override;

private:
    std::vector<Ref<TutorialBox>> tutorialBoxes;
    Ref<TutorialBox> currentTutorialBox;
    int step = 0;  // counts entries and exits: a box that comes too late for its own stays away
};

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
