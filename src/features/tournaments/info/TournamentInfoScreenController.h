#pragma once
#include "engine/interface/Button.h"
#include "features/leaderboards/CupSign.h"
#include "features/tournaments/TournamentWindows.h"
#include "features/tournaments/entry/EntryRoad.h"
#include "features/tournaments/info/TournamentDetailItem.h"
#include "features/tournaments/info/TournamentInfoParts.h"
#include "ui/views/MenuScreen.h"
#include "ui/widgets/TextDropdown.h"

namespace Game {

// The screen of one tournament: what it is, how the player stands in it, and the way into a round. All that it offers
// is worked out anew once a second, from what the services say then.
class TournamentInfoScreenController final : public MenuScreen {
public:
    enum class State { NONE, OPEN_NOT_STARTED, STARTED, COLLECT_REWARDS, ENDED };

    void onContinueButton();  // the flag: continue, enter for free, or collect
    void onPriceButton() { road.enter(selectedDivision, EntryRoad::Payment::Usual); }
    void onSponsorshipButton() { road.enter(selectedDivision, EntryRoad::Payment::Tickets); }
    void onRestartButton() { road.restart(selectedDivision); }
    void onSpectateButton();  // to somebody else's round, while it is played
    void onStandingsButton();
    void onRulesRewards();
    void onLeaders();  // of all time
    void onForwardButton() { setSelectedStageTab(selectedStageIndex + 1); }
    void onPreviousButton() { setSelectedStageTab(selectedStageIndex - 1); }

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    void didShow() override;
    Promise<> onBackButton() override;
    static void describe(Fields<TournamentInfoScreenController>& f);

private:
    // --- coming
    void chooseDivision();
    void findRound();
    void followSchedule();
    void setupDivisions();
    void handleDivisionSelected(int index);
    void setSelectedStageTab(int index);

    // --- what there is to do
    void refresh();
    State stateNow() const;
    void enterState(State state);
    void showButtons();
    void showOffer();
    void closeEntryWindows();

    // --- what there is to know
    void updateTimerUI();
    void updateDivisionInfo();

    TournamentInfoLoadData loadData;
    TournamentInfoPointer tournamentInfo;
    TournamentServiceApi* tournamentService = nullptr;
    DivisionOf<TournamentConfigItem> selectedDivision;
    int selectedStageIndex = 0;
    int nextStageIndex = -1;  // that can be played, now or after a break; the screen turns to it when it changes
    State currentState = State::NONE;
    std::shared_ptr<const MatchInfo> matchInfo;  // of the round under way, when it can be had
    std::optional<Promise<>> finalTable;         // resolved when it has closed; none before the player has seen it
    PrizeToCollect prize;
    EntryRoad road;
    RoundToWatch roundToWatch;

    Ref<WebImage> tournamentImage;
    Ref<Label> nameLabel, rulesLabel, infoLabel, timeLabel, progressLabel, stageLabel, payVerb, payTicketVerb,
        continueLabel, restartLabel, spectateLabel;
    Ref<Node> progressContainer, divisionRow, stageRow, downloadPart, backButton, actionRow;
    Ref<TextDropdown> divisionDropdown;
    Ref<Button> previousButton, forwardButton, continueButton, restartButton, standingsButton, spectateButton;
    Ref<PriceLabel> priceButton, sponsorshipButton;
    Ref<DownloadBarController> downloadBar;
    Ref<CupSign> cupSign;
    std::vector<Ref<TournamentDetailItem>> details;
};

}
