#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Label.h"
#include "features/tournaments/TournamentWindows.h"
#include "ui/views/UIScreen.h"

namespace Game {

// A tournament is over, or a stage of it. Its opener goes on when it has closed.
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
