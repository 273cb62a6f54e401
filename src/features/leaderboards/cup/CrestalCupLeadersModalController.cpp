/*
 * Shows the leaders of a cup in three tabs: overall, tournaments and battles. Loading only keeps
 * the given table; after it, the wanted tab is selected and drawn, and each later choice draws the
 * list anew from the same table. A tab is no more than a set of member pointers, so one method
 * serves all three. The list joins the top players with those around the player, and the first tab
 * drawn may scroll to the player's own row.
 */
#include "features/leaderboards/cup/CrestalCupLeadersModalController.h"

#include "core/text/Translation.h"
#include "engine/text/PlainText.h"
#include "features/leaderboards/cup/CrestalCupExample.h"
#include "ui/lists/ListViewController.h"
#include "ui/theme/UISounds.h"

namespace Game {

namespace {

const ComponentClass<CrestalCupLeadersModalController> leadersClass("CrestalCupLeadersModalController");
const ViewExample leadersExample(crestalCupLeaderboardModal, [] {
    return ViewData(CrestalCupLeadersLoadData{CrestalCupLeaderboardType::OVERALL, exampleCupTable(), player().id});
});

using Table = CrestalCupLeaderboard;
using Entry = CrestalCupLeaderboard::Entry;

// Says which two lists of the table and which two numbers of an entry a tab reads.
struct Tab {
    Table::Entries Table::*top, Table::*aroundPlayer;
    std::optional<int> Entry::*rank, Entry::*score;
};
// Indexed by the value of CrestalCupLeaderboardType, which is also the index of the tab. The order
// here has to match both.
constexpr Tab tabsByType[] = {
    {&Table::topCrestalCupPlayers, &Table::userLocalCrestalCupPlayers, &Entry::crestalCupRank, &Entry::crestalCupScore},
    {&Table::topTournamentPlayers, &Table::userLocalTournamentPlayers, &Entry::tournamentRank, &Entry::tournamentScore},
    {&Table::topBattlePlayers, &Table::userLocalBattlePlayers, &Entry::battleRank, &Entry::battleScore}};

}

void CrestalCupLeadersModalController::describe(Fields<CrestalCupLeadersModalController>& f) {
    using M = CrestalCupLeadersModalController;
    f.inherit<UIScreen>();
    f("tabs", &M::tabs), f("title", &M::title), f("nobody", &M::nobody), f("scrollRect", &M::scrollRect);
    f("list", &M::list), f("scrollToUserInList", &M::scrollToUserInList);
}

void CrestalCupLeadersModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                                 const ViewData& restoreState) {
    const auto* given = data.as<CrestalCupLeadersLoadData>();
    if (!given) return loadPromise.reject(std::invalid_argument("There is no cup whose leaders could be shown"));
    loadData = *given;
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void CrestalCupLeadersModalController::afterLoad() {
    UIScreen::afterLoad();
    const int first = int(loadData.loadLeaderboardTypeToLoad);
    // Selected before subscribing, so that the handler cannot hear of this selection; the tab is
    // then drawn once, by the direct call below.
    tabs->select(first);
    tabs->onSelected.subscribe(this, [this](int index) { handleTabSelected(index); });
    handleTabSelected(first);
}

void CrestalCupLeadersModalController::handleTabSelected(int index) {
    const Tab& tab = tabsByType[std::size_t(index)];
    // Part of the translation key, so renaming a value of the enum changes which title is looked
    // up.
    const std::string name = inLowerCase(enumText(CrestalCupLeaderboardType(index)));
    title->setText(translate("crestalCup", "leaders-title-" + name));
    LeaderboardList::Data rows;
    std::shared_ptr<LeaderboardItemData> own;
    const auto rankOf = [&](const Entry& entry) { return (entry.*tab.rank).value_or(0); };
    const auto add = [&](const Entry& entry) {
        LeaderboardEntry shown{.rank = rankOf(entry), .userId = entry.userId};
        shown.rowData.trophies = (entry.*tab.score).value_or(0);
        rows.push_back(std::make_shared<LeaderboardItemData>(shown));
        // Compared with the user the window was opened for, who need not be the current player.
        rows.back()->isUserRow = entry.userId == loadData.userId;
        if (rows.back()->isUserRow) own = rows.back();
    };
    // Keeps the rank of the last top entry, to leave out players who are in both lists. If the top
    // ends at rank 25 and the other list runs from 23 to 28, only 26 to 28 are added. With an
    // empty top it stays 0, so every ranked entry is added and one without a rank is skipped.
    int lastAtTop = 0;
    for (auto& entry : loadData.crestalCupLeaderboard.*tab.top)
        if (entry) add(*entry), lastAtTop = rankOf(*entry);
    for (auto& entry : loadData.crestalCupLeaderboard.*tab.aroundPlayer)
        if (entry && rankOf(*entry) > lastAtTop) add(*entry);
    showLeftOutPlaces(rows);
    nobody->setActive(rows.empty());
    // The flag is set by the first tab drawn, even if the player is not in it. Changing tabs later
    // therefore never moves the list by itself.
    if (!std::exchange(isPositioned, true) && own) {
        // Unsubscribes as soon as it is called, so the sound plays for one scroll only.
        scrollToUserInList->onScrollToUserInListStarted.subscribe(this, [this] {
            scrollToUserInList->onScrollToUserInListStarted.unsubscribe(this);
            UISounds::playSfx("Golf_UI_StandingsScroll");
        });
        scrollToUserInList->init(*scrollRect, own);
    }
    // Moves the rows away, so everything that reads them has to come before. The player's own row
    // lives on through its shared pointer.
    list->setData(std::move(rows));
}

}
