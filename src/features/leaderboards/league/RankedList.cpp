/*
 * Shows ranked rows, scrolls to the player's own and, after a change of rank, prepares the row's
 * journey from the old place. Subclasses build the rows and pass them to show once they have
 * loaded. It drops the handlers of the previous showing, sets up the journey if there is one,
 * starts the scroller and gives the rows to the list last.
 */
#include "features/leaderboards/league/RankedList.h"

#include "account/UserServiceApi.h"
#include "models/User.h"
#include "ui/theme/UISounds.h"
#include "ui/widgets/UIUtil.h"

namespace Game {

void RankedList::describe(Fields<RankedList>& f) {
    f.inherit<UIView>();
    f("scrollRect", &RankedList::scrollRect);
    f("list", &RankedList::list);
    f("scrollToUserInList", &RankedList::scrollToUserInList);
}

LeaderboardList::Data RankedList::rowsOf(const std::vector<LeaderboardEntry>& entries) {
    LeaderboardList::Data rows;
    for (auto& entry : entries) {
        rows.push_back(std::make_shared<LeaderboardItemData>(entry));
        rows.back()->isUserRow = entry.userId == player().id;
    }
    return rows;
}

void RankedList::show(LeaderboardList::Data rows, std::optional<int> placeBefore) {
    const auto own = std::ranges::find_if(rows, [](auto& row) { return row->isUserRow; });
    ScrollToUserInList& scroll = *scrollToUserInList;
    // show may run again on the same view; without this the sounds of an earlier journey would
    // play as well.
    for (auto* event : {&scroll.onScrollToUserInListStarted, &scroll.onGrowUserFromList, &scroll.onPlaceUserInList})
        event->unsubscribe(this);
    if (own != rows.end()) {
        if (placeBefore && *placeBefore != (*own)->rank) tellStory(**own, *placeBefore, rows);
        scroll.init(*scrollRect, *own);
    }
    // Must stay last: `own` points into the rows, which are moved away here.
    list->setData(std::move(rows));
}

void RankedList::tellStory(const LeaderboardItemData& own, int placeBefore, const LeaderboardList::Data& rows) {
    // Zone lines and the player's own row are passed over. If the old place is not in the list,
    // there is no journey and the list simply opens at the player.
    const auto before = std::ranges::find_if(
        rows, [&](auto& row) { return !row->zoneType && !row->isUserRow && row->rank == placeBefore; });
    if (before == rows.end() || list->templates.empty()) return;
    Node& copy = list->templates[0].blueprint.instantiate(&node());
    auto& row = *copy.get<LeaderboardRow>();
    row.Setup(std::make_shared<LeaderboardItemData>(own));
    // The copy starts with the old rank and counts to the new one when the scrolling starts.
    row.setRank(placeBefore);
    copy.setActive(false);
    scrollToUserInList->setPreviousRankItem(*before, &copy, &node());

    const int now = own.rank;
    scrollToUserInList->onScrollToUserInListStarted.subscribe(
        this, [this, row = Ref<LeaderboardRow>(row), placeBefore, now] {
            // A smaller number is a better place: from 11 to 8 plays the sound for going up.
            UISounds::playSfx(now < placeBefore ? "Golf_UI_leaderboard_up" : "Golf_UI_leaderboard_down");
            // The copy may be gone by the time the event fires.
            if (row) row->countRank(placeBefore, now);
        });
    scrollToUserInList->onGrowUserFromList.subscribe(this, [] { UISounds::playSfx("Golf_UI_leaderboard_grow"); });
    scrollToUserInList->onPlaceUserInList.subscribe(this, [] { UISounds::playSfx("Golf_UI_leaderboard_shrink"); });
}

}
