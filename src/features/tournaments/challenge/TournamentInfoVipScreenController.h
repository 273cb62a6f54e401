#pragma once
#include "features/store/BagOpening.h"
#include "features/store/PriceLabel.h"
#include "features/tournaments/challenge/ChallengeFilm.h"
#include "features/tournaments/challenge/TournamentHubVipItem.h"
#include "features/tournaments/entry/RoundOffer.h"
#include "features/tournaments/info/TournamentInfoScreenGeneric.h"

namespace Game {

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
