#pragma once
#include "engine/interface/Label.h"
#include "ui/views/UIView.h"

namespace Game {

// The button in the main menu that leads to the small games, with the number of shots left there.
class MiniGamesToasterController : public UIView {
public:
    void onMiniGamesBtn();
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<MiniGamesToasterController>& f);

private:
    void updateUI();
    Ref<Label> subText;
    Ref<Node> growl;
    Ref<Label> growlLabel;
};

}
