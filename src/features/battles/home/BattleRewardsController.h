#pragma once
#include "features/battles/BattleServiceApi.h"
#include "features/tournaments/TournamentRewardsListItem.h"
#include "ui/views/UIView.h"
#include "ui/views/Window.h"
#include "ui/widgets/TextDropdown.h"

namespace Game {

// For both pages of the window.
struct BattleRulesRewardsLoadData {
    BattleDivision division;  // shown first; none when there is no battle
};
inline constexpr Window<BattleRulesRewardsLoadData> battleRulesRewardsModal{
    "Blueprints/Modals/BattleRoyale/BattleRulesRewardsModal"};

// How a battle goes. One rule names a figure of the game's settings: how many players a club needs for its table.
class BattleRulesController final : public UIView {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<BattleRulesController>& f);

private:
    Ref<Label> clubBattleRules;
};

// What each place of a division wins, and what it brings the player's club.
class BattleRewardsController final : public UIView {
public:
    void created() override;
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<BattleRewardsController>& f);

private:
    void handleDivisionSelected(int index);
    void askForClubPoints();

    std::shared_ptr<const BattleConfig> battle;  // or none
    BattleDivision selectedDivision;
    std::vector<RankReward> ranks;
    Ref<TextDropdown> divisions;
    Ref<TournamentRewardsList> rewards;
    Ref<Node> noRewards;
};

}
