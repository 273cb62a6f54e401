#pragma once
#include "engine/interface/Button.h"
#include "features/tournaments/TournamentHoleCompleteState.h"
#include "features/tournaments/standings/ScorecardViewController.h"
#include "features/tournaments/standings/TournamentHeaderController.h"

namespace Game {

// The pages after a hole of a tournament: the player's card and the standings; after the last hole, the card and that the
// round is complete. The flag button leads from one page to the next, and then on.
class TournamentHoleCompleteStateUI final : public BaseGameStateUI, public HoleCompleteViewApi {
public:
    TournamentHoleCompleteStateUI() { fadeInTime = fadeOutTime = 0.24s; }
    void setForcedData(ForcedStandings standings, std::string userId) override;
    void onContinue() override;

    static void describe(Fields<TournamentHoleCompleteStateUI>& f);

protected:
    void onEnterState() override;
    void onExitState() override;

private:
    enum class Page { Scorecard, Standings, RoundComplete };
    TournamentHoleCompleteState& state() const { return dynamic_cast<TournamentHoleCompleteState&>(*gameState); }
    void showPage(Page newPage);
    void showTitles();
    void showRound();
    ScorecardLoadData scorecardData() const;
    TournamentStandingsLoadData standingsData() const;
    void displayPinNotifications();

    Ref<TournamentHeaderController> tournamentHeader;
    Ref<UILayer> subViews;
    Ref<UIView> scorecardView, standingsView, roundCompleteView;
    Ref<Label> standingsFrameTitle, roundCompleteFrameTitle, roundStrokes, continueLabel;
    Ref<Button> continueButton;

    std::optional<ForcedStandings> forced;
    std::string forcedUser;
    Page page = Page::Scorecard;
    bool isTurning = false;  // a page is on its way
    bool lastHoleOfRound = false;
    DivisionOf<TournamentConfigItem> divisionConfig;
};

}
