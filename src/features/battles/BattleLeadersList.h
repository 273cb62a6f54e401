#pragma once
#include "engine/interface/Face.h"
#include "features/social/PlayerRow.h"
#include "ui/lists/ListViewController.h"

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

}
