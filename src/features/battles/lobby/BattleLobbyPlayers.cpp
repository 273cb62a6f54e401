/*
 * Keeps the two leader lists brought by the latest lobby event and turns one of them into ranked
 * rows, while the player's own row is filled separately. The event, setup() and a change of the
 * sort type all end in updateLobbyUI(), which builds the rows anew. created() starts the
 * listening, but events are matched against the battle id that setup() gives.
 */
#include "features/battles/lobby/BattleLobbyPlayers.h"

#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "engine/math/Palette.h"
#include "models/User.h"

namespace Game {

static const ComponentClass<BattleStagingLeadersListItem> battleStagingRowClass("BattleStagingLeadersListItem");
static const ComponentClass<BattleStagingLeadersList> battleStagingListClass("BattleStagingLeadersList");
static const ComponentClass<BattleLobbyPlayers> battleLobbyPlayersClass("BattleLobbyPlayers");

static constexpr int longestLobbyName = 14;

// --- a row

void BattleStagingLeadersListItem::describe(Fields<BattleStagingLeadersListItem>& f) {
    using Row = BattleStagingLeadersListItem;
    f("userRowHighlight", &Row::userRowHighlight), f("rankField", &Row::rankField);
    f("userNameField", &Row::userNameField), f("winsField", &Row::winsField), f("coinField", &Row::coinField);
    f("profilePicController", &Row::profilePic);
}

void BattleStagingLeadersListItem::UpdateImmediateData() {
    const auto& row = *data();
    userRowHighlight->setColor(row.isUserRow ? Palette::dew : Palette::cream);
    // Ranks count from 1, so the 0 of an unlisted player is shown as "--".
    rankField->setText(row.rank < 1 ? "--" : toOrdinal(row.rank, NumberFormat::Thousands));
    coinField->setText(toBigRounded(row.coins, NumberFormat::Thousands));
    winsField->setText(toText(row.wins, NumberFormat::Thousands));
    showPlayer(row.userId, longestLobbyName);
}

// --- all of them

void BattleLobbyPlayers::describe(Fields<BattleLobbyPlayers>& f) {
    using C = BattleLobbyPlayers;
    f("sortTypeLabel", &C::sortTypeLabel), f("arrowUp", &C::arrowUp), f("arrowDown", &C::arrowDown);
    f("leadersList", &C::leadersList), f("localPlayerRow", &C::localPlayerRow), f("nobodyYet", &C::nobodyYet);
    f.method("onChangeSortType", &C::onChangeSortType), f.method("onChangeSortOrder", &C::onChangeSortOrder);
}

void BattleLobbyPlayers::created() {
    hear<BattleUpdateLobbyEvent>(this, [this](const BattleUpdateLobbyEvent& event) {
        if (event.battleId != battleId) return;
        coins = event.coinLeaders, finalRounds = event.finalRoundsLeaders;
        updateLobbyUI();
    });
}

// Before the first matching event both lists are empty, so this shows nobodyYet and an own row
// without a rank.
void BattleLobbyPlayers::setup(const std::string& newBattleId) {
    battleId = newBattleId;
    updateLobbyUI();
}

void BattleLobbyPlayers::showLocalPlayerRow(int rank) {
    const User& user = player();
    // Only the rank comes from the list. Coins and wins are read from the player's own data, so
    // the row can be filled for somebody whom the event did not name.
    auto own = std::make_shared<BattleStagingLeadersListItemData>();
    own->userId = user.id, own->rank = rank, own->isUserRow = true;
    own->coins = user.battleUserData->getTotalCoinsWon();
    own->wins = user.battleUserData->getTotalFinalRounds();
    localPlayerRow->Setup(own);
}

void BattleLobbyPlayers::updateLobbyUI() {
    // Sorting works on a copy, so the stored lists keep the order in which the event brought them.
    auto leaders = sortByCoins ? coins : finalRounds;
    const auto figureOf = [this](const BattleLobbyLeader& leader) {
        return sortByCoins ? leader.coins : std::int64_t(leader.finalRounds);
    };
    // Equal figures keep their incoming order and still get ranks of their own: 50, 80, 50 becomes
    // 80, 50, 50 with the ranks 1, 2, 3.
    std::ranges::stable_sort(leaders, std::greater(), figureOf);
    sortTypeLabel->setText(translate("battle", sortByCoins ? "lobby.coins" : "lobby.final-rounds"));
    const std::string player = getService<UserServiceApi>().getUserId().value_or("");
    BattleStagingLeadersList::Data rows;
    int ownRank = 0;
    for (int rank = 1; const BattleLobbyLeader& leader : leaders) {
        const auto& row = rows.emplace_back(std::make_shared<BattleStagingLeadersListItemData>());
        row->userId = leader.userId, row->coins = leader.coins, row->wins = leader.finalRounds;
        row->rank = rank++, row->isUserRow = leader.userId == player;
        if (row->isUserRow) ownRank = row->rank;
    }
    showLocalPlayerRow(ownRank);
    // Turned round only after the ranks are given, so three rows then read 3, 2, 1. While
    // isAscending is true, the highest figure stands first.
    if (!isAscending) std::ranges::reverse(rows);
    nobodyYet->setActive(rows.empty());
    leadersList->setData(std::move(rows));
}

void BattleLobbyPlayers::onChangeSortType() {
    sortByCoins = !sortByCoins;
    updateLobbyUI();
}
// The brighter arrow marks the order in force.
void BattleLobbyPlayers::onChangeSortOrder() {
    isAscending = !isAscending;
    arrowUp->setAlpha(isAscending ? 1 : 0.5f);
    arrowDown->setAlpha(isAscending ? 0.5f : 1);
}

}
