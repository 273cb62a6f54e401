#pragma once
#include "features/leaderboards/league/LeaderboardRow.h"
#include "ui/views/UIView.h"

namespace Game {

// A list of places that opens at the player's own. When the last matches have moved the player, the row first stands at
// the old place and travels from there.
class RankedList : public UIView {
public:
    static void describe(Fields<RankedList>& f);

protected:
    static LeaderboardList::Data rowsOf(const std::vector<LeaderboardEntry>& entries);
    // `placeBefore` counts from 1, as the ranks of the rows do.
    void show(LeaderboardList::Data rows, std::optional<int> placeBefore = {});
    Ref<LeaderboardList> list;

private:
    void tellStory(const LeaderboardItemData& own, int placeBefore, const LeaderboardList::Data& rows);
    Ref<ScrollView> scrollRect;
    Ref<ScrollToUserInList> scrollToUserInList;
};

}
