#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Label.h"
#include "features/tournaments/TournamentWindows.h"
#include "ui/views/UIScreen.h"

namespace Game {

// Tells the player that a tournament, or a stage of it, is over. Its opener goes on when the window has closed.
class TournamentTimesUpModalController final : public UIScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void closed() override;
    static void describe(Fields<TournamentTimesUpModalController>& f);

private:
    void showTexts();
    bool hasMissedCut(int stageIndex) const;

    TournamentTimesUpLoadData loadData;
    Ref<WebImage> tournamentLogo;
    Ref<Label> title, body, footer;
};

}
