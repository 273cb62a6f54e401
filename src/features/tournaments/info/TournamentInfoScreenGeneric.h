#pragma once
#include "features/tournaments/TournamentInfo.h"
#include "features/tournaments/info/TournamentDetailItem.h"
#include "models/DivisionOf.h"
#include "ui/lists/QorGeneralScrollAdapter.h"
#include "ui/views/MenuScreen.h"
#include "ui/widgets/DownloadBarController.h"

namespace Game {

// Base of the screens of events that have one division and one stage to play. It tells what the round is like, page by
// page, and downloads its holes. The derived screen says what the buttons do.
class TournamentInfoScreenGeneric : public MenuScreen {
public:
    int detailsPerPage = 10;
    std::vector<TournamentDetailItem::ItemData> detailsToDisplay;  // which, in this order

    virtual void onContinueButton() {}
    virtual void onRestartButton() {}
    virtual void onSponsorshipButton() {}
    virtual void onLeaders() {}
    virtual void onRulesRewards() {}
    static void describe(Fields<TournamentInfoScreenGeneric>& f);

protected:
    void setupWithTournamentDivision(std::shared_ptr<TournamentInfo> event, DivisionOf<TournamentConfigItem> division);
    Promise<> downloadCourseIfNeeded();  // rejected when the holes cannot be had; the player was told
    const DivisionOf<TournamentConfigItem>& getSelectedDivision() const { return selectedDivision; }

    std::shared_ptr<TournamentInfo> tournamentInfo;

private:
    void updateDivisionInfo();

    DivisionOf<TournamentConfigItem> selectedDivision;
    Ref<QorGeneralScrollAdapter> tournamentDetailsList;
    BlueprintRef tournamentDetailsPageBlueprint;
    Ref<Node> downloadPart;
    Ref<DownloadBarController> downloadBar;
};

}
