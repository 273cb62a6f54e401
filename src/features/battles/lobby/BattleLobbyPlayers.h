#pragma once
#include "engine/interface/Face.h"
#include "engine/interface/Group.h"
#include "features/battles/BattleServiceApi.h"
#include "features/social/PlayerRow.h"
#include "ui/lists/ListViewController.h"

namespace Game {

struct BattleStagingLeadersListItemData final : ListViewItemData {
    BattleStagingLeadersListItemData() : ListViewItemData("BattleStagingRow") {}
    std::string userId;
    int rank = 0;  // 0 for a player who is not among the others yet
    std::int64_t coins = 0;
    int wins = 0;  // last rounds reached
    bool isUserRow = false;
};
class BattleStagingLeadersListItem final : public PlayerRow<BattleStagingLeadersListItemData> {
public:
    static void describe(Fields<BattleStagingLeadersListItem>& f);

private:
    void UpdateImmediateData() override;
    Ref<Face> userRowHighlight;
    Ref<Label> rankField, winsField, coinField;
};
using BattleStagingLeadersList = ListViewController<BattleStagingLeadersListItemData, BattleStagingLeadersListItem>;

// The players who wait in the lobby, sorted by the coins that they have won in battles, or by the last rounds that they
// have reached. The player's own row stands below.
class BattleLobbyPlayers final : public Component {
public:
    void setup(const std::string& newBattleId);
    void onChangeSortType();
    void onChangeSortOrder();  // turns the arrows; the list follows when it is next rebuilt

    void created() override;
    static void describe(Fields<BattleLobbyPlayers>& f);

private:
    void updateLobbyUI();
    void showLocalPlayerRow(int rank);

    std::string battleId;
    std::vector<BattleLobbyLeader> coins, finalRounds;
    bool sortByCoins = true, isAscending = true;
    Ref<Label> sortTypeLabel;
    Ref<CanvasGroup> arrowUp, arrowDown;
    Ref<BattleStagingLeadersList> leadersList;
    Ref<BattleStagingLeadersListItem> localPlayerRow;
    Ref<Node> nobodyYet;
};

}
