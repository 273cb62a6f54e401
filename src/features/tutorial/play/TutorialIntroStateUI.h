#pragma once
#include "play/ui/BaseGameStateUI.h"
#include "play/ui/TutorialBox.h"

namespace Game {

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
