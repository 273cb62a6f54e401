#pragma once
#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "engine/interface/Face.h"
#include "features/leaderboards/LeaderboardEntry.h"
#include "features/social/PlayerRow.h"
#include "ui/lists/ListViewController.h"
#include "ui/lists/ScrollToUserInList.h"
#include "ui/views/UIScreen.h"

namespace Game {

// A row of a board that ranks all players, in battles, tournaments and cups alike. It ends with the coins or the
// points, whichever is set; with both it shows the coins.
struct BattleLeadersListItemData final : ListViewItemData {
    explicit BattleLeadersListItemData(const char* templateName = "BattleLeadersListItem")
        : ListViewItemData(templateName) {}
    int rank = 0;             // from 1
    bool isLastRank = false;  // written with a "+": this place or a later one
    bool isUserRow = false;
    std::string userId;
    std::optional<std::int64_t> coinsEarned;
    std::optional<int> pointsEarned;
};

class BattleLeadersListItem final : public PlayerRow<BattleLeadersListItemData> {
public:
    static void describe(Fields<BattleLeadersListItem>& f);

private:
    void UpdateImmediateData() override;

    Ref<Face> ground;
    Ref<Label> rankField, coinField;
    Ref<Node> coinSign;
};
using BattleLeadersList = ListViewController<BattleLeadersListItemData, BattleLeadersListItem>;

// The rows of a board: the best players, then the player's neighbours who are not among the best.
template <class Entry, class RowOf>
BattleLeadersList::Data leadersRows(const std::vector<Entry>& topEntries, const std::vector<Entry>& userLocalEntries,
                                    const RowOf& rowOf) {
    BattleLeadersList::Data rows;
    int lastTop = 0;
    for (const Entry& entry : topEntries) rows.push_back(rowOf(entry)), lastTop = std::max(lastTop, entry.rank);
    for (const Entry& entry : userLocalEntries)
        if (entry.rank > lastTop) rows.push_back(rowOf(entry));
    showLeftOutPlaces(rows);
    return rows;
}

// The players who have won the most coins in a mode: ever, and this week. A derived class asks the mode's service.
class LeadersModalController : public UIScreen {
public:
    void handleTabSelected(int index);  // a LeaderboardSpan

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<LeadersModalController>& f);

protected:
    using Rows = BattleLeadersList::Data;
    virtual Promise<Rows> ask(LeaderboardSpan span) = 0;

    template <class Board>
    static Rows rowsOf(const Board& board) {
        const std::string player = getService<UserServiceApi>().getUserId().value_or("");
        return leadersRows(board.topEntries, board.userLocalEntries, [&](const auto& entry) {
            auto row = std::make_shared<BattleLeadersListItemData>();
            row->rank = entry.rank, row->userId = entry.userId, row->coinsEarned = entry.coinsEarned;
            row->isUserRow = entry.userId == player;
            return row;
        });
    }

private:
    void updateLeadersList(const Rows& rows);

    std::optional<Promise<Rows>> fetched[2];  // by span; each is asked for once
    int currentSpan = 0;
    Ref<ScrollView> scrollRect;
    Ref<BattleLeadersList> list;
    Ref<ScrollToUserInList> scrollToUserInList;
    Ref<Node> noLeaders;
};

}
