#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Face.h"
#include "engine/interface/Group.h"
#include "engine/interface/Label.h"
#include "features/battles/BattleServiceApi.h"
#include "features/social/PlayerRow.h"
#include "ui/lists/ListViewController.h"
#include "ui/views/UILayer.h"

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
// have reached. The player's own row stands below, unless all rows are in sight anyway.
class BattleLobbyPlayers final : public Component {
public:
    void setup(const std::string& newBattleId);
    void onChangeSortType();
    void onChangeSortOrder();  // turns the arrows; the list follows when it is next rebuilt

    void created() override;
    void update() override;
    static void describe(Fields<BattleLobbyPlayers>& f);

private:
    void updateLobbyUI();
    void showLocalPlayerRow(int rank);

    std::string battleId;
    std::vector<BattleLobbyLeader> coins, finalRounds;
    bool sortByCoins = true, isAscending = true, isListed = false;  // the last one: the player
    Ref<Label> sortTypeLabel;
    Ref<CanvasGroup> arrowUp, arrowDown;
    Ref<BattleStagingLeadersList> leadersList;
    Ref<BattleStagingLeadersListItem> localPlayerRow;
    Ref<Node> ownPlace, nobodyYet;
};

// A ball, and how many of the waiting players use it.
class BattlePopularGearItem final : public Component {
public:
    void setData(int players, const std::string& ballId, int totalPlayers);
    void setDefault();
    static void describe(Fields<BattlePopularGearItem>& f);

private:
    Ref<Label> percentage;
    Ref<WebImage> gearImage;
};

// Which balls are played in the lobby, and what the player has chosen, which can still be changed here.
class BattleLobbyGear final : public Component {
public:
    void setup(const std::string& newBattleId);
    void onSwapBall();
    void onSwapPin();
    void onHideBag() { closeBag(); }
    bool closeBag();  // false when none was open

    void created() override;
    static void describe(Fields<BattleLobbyGear>& f);

private:
    void open(UIView& bag);
    void showOwnBall();
    void showOwnPins(const std::vector<std::shared_ptr<InventoryPin>>& slots);
    void updateLobbyUI();

    std::string battleId, selectedBallId;
    bool hasNewBall = false;  // which the lobby's latest figures leave out
    Map<std::string, int> balls;
    std::vector<Ref<BattlePopularGearItem>> popularGear;
    Ref<Label> gearInfo, pinGearInfo;
    Ref<WebImage> userGolfBall;
    std::vector<Ref<WebImage>> pinImages;
    Ref<Node> popularPart, overview, bag;
    Ref<UILayer> bags;
    Ref<UIView> ballBag, pinBag;
};

}
