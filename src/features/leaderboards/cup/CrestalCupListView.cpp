/*
 * Turns a player's cup entries into list rows and keeps track of the one that is open. Loading
 * only stores the data; showRows, called by updateLoadData or a derived view, merges it with the
 * rows already in the list. Rows report opening and closing through two callbacks, which meet in
 * currentExpandedItemId.
 */
#include "features/leaderboards/cup/CrestalCupListView.h"

#include "features/leaderboards/cup/CrestalCupUtils.h"

namespace Game {

static const ComponentClass<CrestalCupList> cupListClass("CrestalCupList");

void CrestalCupListView::describe(Fields<CrestalCupListView>& f) {
    using V = CrestalCupListView;
    f.inherit<UIScreen>();
    f.optional("part", &V::part);
    f("scrollRect", &V::scrollRect), f("list", &V::list);
}

void CrestalCupListView::beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) {
    if (const auto* given = data.as<CrestalCupListLoadData>()) loadData = *given;
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void CrestalCupListView::updateLoadData(CrestalCupListLoadData data) {
    loadData = std::move(data);
    showRows();
    scrollRect->stopMovement();
}

// A cup that was listed before keeps its data, and with it what the server has said about the cup.
void CrestalCupListView::showRows() {
    const auto& entries = loadData.crestalCupEntries;
    const auto known = list->getData();
    CrestalCupList::Data rows;
    for (std::size_t i = 0; i < entries.size(); ++i) {
        // Both ids must match: the same cup seen for another player gets a row of its own.
        const auto old = std::ranges::find_if(known, [&](auto& row) {
            return row->id() == entries[i].crestalCupInstanceId && row->userId == loadData.userId;
        });
        const auto row =
            old != known.end() ? *old : std::make_shared<CrestalCupItemData>(entries[i], part, loadData.userId);
        const auto standing = CrestalCupUtils::standingIn(entries[i], part);
        // The newest cup comes first, so the one before it in time stands at i + 1. With ranks 25
        // and then 40 in the list, the first row gets climb(40, 25); the oldest cup passes 0.
        const int rankBefore = i + 1 < entries.size() ? CrestalCupUtils::standingIn(entries[i + 1], part).rank : 0;
        row->entry = entries[i];
        row->cupName = standing.cupName;
        row->placement = standing.rank;
        row->placementChange = CrestalCupUtils::climb(rankBefore, standing.rank);
        row->setCurrentExpandedItem = [this](const std::string& id) { setCurrentExpandedItem(id); };
        row->resetCurrentExpandedItem = [this](const std::string& id) { resetCurrentExpandedItem(id); };
        rows.push_back(row);
    }
    if (known.empty()) firstBuild(rows);
    list->setData(std::move(rows));
}

void CrestalCupListView::setCurrentExpandedItem(const std::string& id) {
    if (id.empty() || id == currentExpandedItemId) return;
    // The new id is stored before the old row closes. If that row then reports its closing, its id
    // no longer matches and resetCurrentExpandedItem leaves the new one alone.
    const std::string previous = std::exchange(currentExpandedItemId, id);
    for (auto& row : list->getData()) {
        row->defaultExpandRow = row->id() == id;
        if (previous.empty() || row->id() != previous) continue;
        // Only a row that has a view at the moment can be animated; for the others the data alone
        // is closed.
        if (auto* shown = list->rowOf(*row))
            shown->collapse(CrestalCupAccordionItem::Motion::Animated);
        else
            row->close();
    }
}

void CrestalCupListView::resetCurrentExpandedItem(const std::string& id) {
    if (id == currentExpandedItemId) currentExpandedItemId.clear();
}

}
