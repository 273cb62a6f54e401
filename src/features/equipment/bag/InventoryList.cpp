/*
 * Shows ids as rows of cards and keeps redrawing small. `showItems` cuts the ids into row records
 * through `append` and hands them to `showRows`, which either replaces the list's data or changes
 * the records in place and refills just the cards whose id differs. A row that comes into sight
 * asks `mayFillRow` for a turn; refused, it hides its cards and asks again in `update`. Cards get
 * their content through `fill`, so that has to be set before rows appear.
 */
#include "features/equipment/bag/InventoryList.h"

namespace Game {

static const ComponentClass<InventoryRow> inventoryRowClass("InventoryRow");
static const ComponentClass<InventoryList> inventoryListClass("InventoryList");

void InventoryRow::describe(Fields<InventoryRow>& f) {
    f("items", &InventoryRow::items);
    f.optional("title", &InventoryRow::title);
}

// Without a list above it the row doesn't wait, and `show` then hides its cards. A row that must
// wait hides them too, since they may still hold what another record showed.
void InventoryRow::UpdateImmediateData() {
    auto* list = node().findAbove<InventoryList>();
    isWaiting = list && !list->mayFillRow();
    if (!isWaiting) return show();
    if (title) title->setText(data()->title);
    for (auto& item : items) item->node().setActive(false);
}

void InventoryRow::update() {
    // `mayFillRow` counts every call, so it comes last: a row with nothing to fill must not use up
    // a turn.
    if (auto* list = isWaiting && boundRecord() ? node().findAbove<InventoryList>() : nullptr;
        list && list->mayFillRow())
        show();
    ListViewItem::update();
}

void InventoryRow::show(const std::vector<std::string>& before) {
    const auto* list = node().findAbove<InventoryList>();
    const auto& ids = data()->ids;
    // Cards of a row that was waiting are hidden and out of date, so nothing is skipped for it,
    // whatever `before` says.
    const bool isNew = std::exchange(isWaiting, false);
    if (title) title->setText(data()->title);
    for (std::size_t place = 0; place < items.size(); ++place) {
        const bool isThere = place < ids.size() && list && list->fill;
        // With `before` a, b, c and ids now a, c: the first card is skipped, the second is filled
        // with c and the third is hidden.
        if (isThere && !isNew && place < before.size() && before[place] == ids[place]) continue;
        items[place]->node().setActive(isThere);
        if (isThere) list->fill(*items[place], ids[place]);
    }
}

void InventoryList::describe(Fields<InventoryList>& f) {
    f.inherit<ListViewControllerBase>();
    f.optional("cardsInRow", &InventoryList::cardsInRow);
}

// The count starts again with each new frame. With two rows a frame, the first two calls see 0 and
// 1 and may fill; the third sees 2 and has to wait.
bool InventoryList::mayFillRow() {
    if (const auto now = std::int64_t(world().time.frame); frame != now) frame = now, rowsFilled = 0;
    return rowsFilled++ < rowsAFrame;
}

void InventoryList::append(Data& rows, const std::vector<std::string>& ids, std::size_t cardsInRow,
                           const std::string& templateName, const std::string& title) {
    // `cardsInRow` must be above zero, or this never ends. Ten ids at four a row give rows of 4, 4
    // and 2. No ids give no row, and so no title either.
    for (std::size_t first = 0; first < ids.size(); first += cardsInRow) {
        auto& row = *rows.emplace_back(std::make_shared<InventoryRowData>(templateName));
        row.ids.assign(ids.begin() + std::ptrdiff_t(first),
                       ids.begin() + std::ptrdiff_t(std::min(first + cardsInRow, ids.size())));
        if (first == 0) row.title = title;
    }
}

void InventoryList::showItems(const std::vector<std::string>& ids, bool resetScroll) {
    Data rows;
    append(rows, ids, std::size_t(cardsInRow));
    showRows(std::move(rows), resetScroll);
}

void InventoryList::showRows(Data rows, bool resetScroll) {
    // A list takes the name of its first template where a record has none.
    auto isSameKind = [this](const auto& old, const auto& row) {
        const std::string& first = templates.empty() ? row->templateName : templates[0].blueprint->name();
        return old->templateName == (row->templateName.empty() ? first : row->templateName);
    };
    // Records can be changed in place only if there are as many rows as before, with the same
    // templates in the same order.
    if (resetScroll || !std::ranges::equal(getData(), rows, isSameKind)) return setData(std::move(rows), resetScroll);
    for (std::size_t i = 0; i < rows.size(); ++i) {
        InventoryRowData& shown = *getData()[i];
        if (shown.ids == rows[i]->ids && shown.title == rows[i]->title) continue;
        // The record is changed even when its row is out of sight; the new ids are then read when
        // the row appears. If just the title differs, `before` equals the ids and no card is
        // filled again.
        const auto before = std::exchange(shown.ids, rows[i]->ids);
        shown.title = rows[i]->title;
        if (InventoryRow* row = rowOf(shown)) row->show(before);
    }
}

InventoryItemController* InventoryList::cardOf(const std::string& id) const {
    for (auto& record : getData()) {
        const InventoryRow* row = rowOf(*record);
        // The cards of a waiting row don't show the ids of its record yet.
        if (!row || !row->isFilled()) continue;
        const auto place = std::size_t(std::ranges::find(record->ids, id) - record->ids.begin());
        // An id that isn't in the record gives a place equal to its size, and the search goes on.
        // Of an id listed twice, the first filled row in sight wins.
        if (place < record->ids.size() && place < row->items.size()) return row->items[place].get();
    }
    return nullptr;
}

void InventoryList::redraw(const std::string& id) {
    if (InventoryItemController* card = cardOf(id); card && fill) fill(*card, id);
}

void InventoryList::redrawAll() {
    // Without `before` every card is filled again, in waiting rows too, and the limit for a frame
    // doesn't apply.
    for (auto& record : getData())
        if (InventoryRow* row = rowOf(*record)) row->show();
}

}
