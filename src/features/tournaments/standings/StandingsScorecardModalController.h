#pragma once
#include "features/store/PrizeRow.h"
#include "features/tournaments/TournamentServiceApi.h"
#include "features/tournaments/TournamentWindows.h"
#include "features/tournaments/standings/TournamentHeaderController.h"
#include "ui/views/UIScreen.h"

namespace Game {

// The standings of a tournament or one player's card, over the round or a screen of the menus. It closes by its button
// and by the device's key, wherever it was opened.
class StandingsScorecardModalController final : public UIScreen {
public:
    Promise<> onBackButton() override;
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void beginShow() override;
    void closed() override;
    static void describe(Fields<StandingsScorecardModalController>& f);

private:
    using Config = std::shared_ptr<const TournamentConfigItem>;
    Promise<Config> findTournament();
    Promise<> showTournament(const Config& config);
    std::string statusOfRound() const;
    TournamentStandingsLoadData getStandingsData() const;

    StandingsScorecardLoadData loadData;
    std::optional<TournamentEntry> tournamentEntry;
    Config tournamentConfig;

    Ref<TournamentHeaderController> header;
    Ref<Label> standingsFrameTitle;
    Ref<Node> closeButton;  // a flag, where the window is a step on the player's way
    Ref<PrizeRow> prizes;
    Ref<UILayer> subViews;
    Ref<UIView> scorecardView, standingsView;
};

}
