#pragma once
#include "engine/interface/Button.h"
#include "features/battles/results/BattleClubTable.h"
#include "features/battles/results/BattleStageTable.h"
#include "features/battles/windows/BattleWindows.h"
#include "ui/views/UIScreen.h"
#include "ui/widgets/LabelWidgets.h"

namespace Game {

// After a stage: whether the player goes through, the table with its cut line, and when the battle goes on. The mode
// opens this screen, and closes it when the next stage begins. A player who is out, or at the end of the battle, has a
// button that leads on. All others may leave the battle meanwhile.
class BattleRoundResultsScreen final : public UIScreen {
public:
    void onContinue();
    void onLeave();
    void handleTabSelected(int index);  // players, or their clubs

    Promise<> onBackButton() override;
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    void beginShow() override;
    void beginHide() override;
    static void describe(Fields<BattleRoundResultsScreen>& f);

private:
    bool isOver() const;  // for the player
    void showResult();
    void showFigures();
    bool winsNothing() const;  // the player's battle is over, without a prize
    void showWhenItGoesOn();
    void tellWhatPinsBrought();
    int stageIndex() const { return loadData.stageSettings.stage - 1; }

    BattleRoundResultsLoadData loadData;
    bool isLeaving = false;

    Ref<Picture> resultSign;
    Ref<Label> resultField, titleField, loadingRoundText;
    Ref<Node> figures, loadingPart, continueButton, leaveButton, clubsTab, playersPage, clubsPage;
    std::vector<Ref<LabelValueCell>> statCells;
    Ref<BattleStageTable> players;
    Ref<BattleClubTable> clubs;
};

}
