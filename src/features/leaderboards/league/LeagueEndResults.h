#pragma once
#include "assets/WebImage.h"
#include "engine/async/Promise.h"
#include "features/leaderboards/LeagueServiceApi.h"
#include "features/store/PrizeRow.h"
#include "ui/views/AwaitedScreen.h"
#include "ui/views/Window.h"

namespace Game {

struct LeagueEndResultsLoadData : AwaitedLoadData {
    LeagueUserData::Entry previousLeagueEntry;
    int newDivisionId = 1;
    std::function<Promise<OpenMysteryRewardsLoadData>()> collect{};  // once the window is there; it shows what comes
};
inline constexpr Window<LeagueEndResultsLoadData> leagueEndResultsModal{
    "Blueprints/Modals/Leaderboards/LeagueEndResultsModal", LayerType::Screen};

// A league is over: the player's place in it, the division in which they go on, and what the place has won. The final
// table is one tap away.
class LeagueEndResultsModalController : public AwaitedScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void beginShow() override;
    static void describe(Fields<LeagueEndResultsModalController>& f);

private:
    void showPlace(const LeagueLeaderboard& table);
    void showTable();

    LeagueUserData::Entry endedLeague;
    std::function<Promise<OpenMysteryRewardsLoadData>()> collect;
    std::optional<LeagueLeaderboard> finalTable;
    int climb = 0;
    Ref<PrizeRow> prizes;
    Ref<Label> leagueResultsTitleLabel, divisionNameLabel, placeLabel;
    Ref<WebImage> divisionImage;
    Ref<Node> tableButton;
};

namespace LeaderboardRewardsProcessor {

// Shows, at the start of the game, how a league has ended while the player was away: the player's place, the division
// in which they go on, and what the place has won. All results that wait are claimed from the window, which shows the
// last one. Resolves when it has closed, or at once when nothing has ended; rejected when the claim fails.
Promise<> processRewards();

}

}
