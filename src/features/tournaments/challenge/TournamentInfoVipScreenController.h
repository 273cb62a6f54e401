#pragma once
#include "features/store/BagOpening.h"
#include "features/store/PriceLabel.h"
#include "features/tournaments/TournamentInfo.h"
#include "features/tournaments/challenge/ChallengeFilm.h"
#include "features/tournaments/challenge/TournamentHubVipItem.h"
#include "features/tournaments/entry/RoundOffer.h"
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

// A challenge: its missions and what they pay, what its round is like, and the way into a try. It opens with
// TournamentInfoVipLoadData.
class TournamentInfoVipScreenController final : public TournamentInfoScreenGeneric {
public:
    void showTab(int tab);  // the missions, or the round
    void onContinueButton() override;
    void onRestartButton() override;
    void onSponsorshipButton() override;
    void onLeaders() override;
    void onRulesRewards() override;
    void onSpectateButton();  // to the star's best hole, and back; or to the video
    void onVipHistoryBtn();
    void onHeaderScorecardBtn();

    // --- for the rows of its missions
    std::optional<ChallengeEntry> entry() const;  // of this moment
    std::shared_ptr<const ChallengeRewardGrant> grantOf(const ChallengeMission& mission) const;
    void claim(const ChallengeMission& mission, const ChallengeRewardGrant& grant);

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<TournamentInfoVipScreenController>& f);

private:
    enum class Way { Continue, New, WithTicket, Restart };
    ChallengeOffer offer() const;
    void updateEntryRelated();
    void updateButtons();
    void showOffer(const ChallengeOffer& offer);

    // --- into a round; TournamentInfoVipEntry.cpp
    void enterChallenge(Way way);
    void enterEvent(Way way);
    void resume();
    void restart();
    void confirm(Way way);
    void start(const std::optional<CurrencyPrice>& fee, bool isFree);

    ChallengePointer challenge;
    bool enteringEvent = false;  // further taps do nothing
    bool isBringingFilm = false;
    ChallengeOffer::Kind shownKind{};
    BagOpening opening;

    Ref<TournamentHubVipItem> header;
    Ref<ChallengeFilm> drawer;
    Ref<QorGeneralScrollAdapter> tournamentChallengesList;
    BlueprintRef tournamentChallengeBlueprint;
    Ref<Node> missionsPage, roundPage, actionRow;
    Ref<Button> continueButton, restartButton, scorecardBtn;
    Ref<Label> continueLabel, restartLabel;
    Ref<PriceLabel> priceButton, sponsorshipButton;
};

}
