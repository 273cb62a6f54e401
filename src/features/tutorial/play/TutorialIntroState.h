#pragma once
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

}
