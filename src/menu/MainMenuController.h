#pragma once
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "features/progression/BagLessons.h"
#include "menu/HolesToPlay.h"
#include "ui/views/UIScreen.h"

namespace Game {

// Home: what comes next, and the flag that takes the player there.
class MainMenuController : public UIScreen {
public:
    void onPlayGolf();  // to a match
    void onPractice();
    void localizeText();  // what the code has put together

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void didShow() override;
    void beginHide() override;
    static void describe(Fields<MainMenuController>& f);

private:
    std::optional<HoleToPlay> next;
    Ref<Label> courseLabel, holeLabel;
    Ref<Button> practiceButton;
    Ref<Node> bags;
    std::optional<BagLessons> lessons;
};

}
