#pragma once
#include "features/tournaments/TournamentRewardsListItem.h"
#include "features/tournaments/TournamentUserData.h"
#include "models/DivisionOf.h"
#include "models/TournamentConfig.h"
#include "ui/views/UIScreen.h"
#include "ui/views/Window.h"
#include "ui/widgets/TextDropdown.h"

namespace Game {

struct RulesRewardsLoadData {
    std::string tournamentId;
    std::shared_ptr<const TournamentConfigItem> tournamentConfig;
    DivisionOf<TournamentConfigItem> selectedDivision;
};
inline constexpr Window<RulesRewardsLoadData> tournamentRulesRewards{
    "Blueprints/Screens/Tournaments/TournamentRulesRewards"};

// The rules of a tournament.
class TournamentRulesController final : public UIView {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void beginShow() override;
    static void describe(Fields<TournamentRulesController>& f);

private:
    bool hasBeenShown = false;
    Ref<Label> tournamentOverview;
};

// What each place of a division wins. Players who are in the tournament only see their own division. A tournament that
// leads to another one may show what there is to win there.
class TournamentRewardsController final : public UIView {
public:
    void created() override;
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void beginShow() override;
    static void describe(Fields<TournamentRewardsController>& f);

private:
    void handleDivisionSelected(int index);
    void updateUI();
    void askForClubPoints();

    std::shared_ptr<const TournamentConfigItem> shownConfig;
    std::vector<RankReward> ranks;
    Map<DivisionType, CohortInfo> cohorts;  // in which the player is ranked there
    DivisionOf<TournamentConfigItem> selectedDivision;
    Ref<TextDropdown> divisions;
    Ref<Label> qualifyingLabel;
    Ref<TournamentRewardsList> rewards;
    Ref<Node> noRewards;
};

}
