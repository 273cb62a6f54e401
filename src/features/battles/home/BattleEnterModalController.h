#pragma once
#include "features/battles/home/FeaturedPlayers.h"
#include "features/battles/windows/BattleWindows.h"
#include "features/tournaments/EntryWindow.h"
#include "features/tournaments/TournamentRewardsListItem.h"

namespace Game {

// The window before a battle: what it costs, how many go through, and what the first place wins. A player who may watch
// somebody in this battle can choose that instead.
class BattleEnterModalController final : public EntryWindow {
public:
    void onSpectate();

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    void closed() override;
    static void describe(Fields<BattleEnterModalController>& f);

private:
    using Rewards = std::vector<BagRewardPreview::RewardDefn>;
    Rewards rewards() const;  // by place; empty until they are known
    void askForPrizes();
    void showPrize();

    BattleEnterLoadData loadData;
    CurrencyPrice cost;
    bool isSpectator = false, hasAnyClubPoints = false;
    int clubPoints = 0;  // that the first place brings the player's club
    Ref<Label> headerField, body, needleField, wayField;
    Ref<Node> prizePart, spectateButton;
    Ref<TournamentRewardsListItem> rewardDetails;
    Ref<FeaturedPlayers> featured;
};

}
