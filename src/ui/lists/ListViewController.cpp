/*
 * Keeps a scrolling list in line with its records while only the rows near the window exist.
 * setRecords() just stores the new records; the next UpdateItems() moves them to `shown`, which is
 * what RowList reads when it asks for counts, sizes and rows. RowList then calls bind() and
 * release() as rows come into use and leave it. If rows size themselves, calculateSizes() first
 * builds them unseen, and UpdateItems() holds back the layout until it is done.
 */
#include "ui/lists/ListViewController.h"

#include <cmath>

#include "core/Log.h"
#include "engine/interface/Group.h"

namespace Game {

constexpr float sameSize = 1e-5f;

void ListViewItemData::setSize(float size) {
    if (std::abs(extent - size) <= sameSize) return;
    extent = size;
    isSizeDirty = true;
}

// A size of -1 means unset, so setting a row to -1 gives it the size of its template again.
bool ListViewItemData::isSizeSet() const { return std::abs(extent - unset) > sameSize; }

void ListViewItemData::setItem(ListViewItemBase* item) {
    row = item;
    // Also set when the row is taken away. The next UpdateItems() then counts a change and puts
    // off onListViewPopulated.
    isSizeDirty = true;
}

void ListViewItemBase::Setup(std::shared_ptr<ListViewItemData> data) {
    record = std::move(data);
    // The record must be bound before UpdateImmediateData(), which reads it. isUpdating stays as
    // it is: if the row still waits for an earlier picture, the new record's dirty update waits
    // for OnUpdateComplete() too.
    record->setItem(this);
    UpdateImmediateData();
    isDirty = true;
}

void ListViewItemBase::update() {
    if (!record || !record->inView || !isDirty || isUpdating) return;
    // Set before the call, because UpdateDirtyData() may complete at once and clear it again.
    isUpdating = true;
    UpdateDirtyData();
    isDirty = false;
}

static constexpr Seconds populatedDelay = 0.15s;  // the event waits until the list has come to rest
static constexpr int mostMeasuringFrames =
    60;  // rows that have not told their size by then take the size of their template

void ListViewControllerBase::describe(Fields<ListViewControllerBase>& f) {
    f.optional("renderBuffer", &ListViewControllerBase::renderBuffer);
    f.optional("listPadding", &ListViewControllerBase::listPadding);
    f.optional("spacing", &ListViewControllerBase::spacing);
    f.optional("horizontal", &ListViewControllerBase::horizontal);
    f.optional("growsUpwards", &ListViewControllerBase::growsUpwards);
    f.optional("templates", &ListViewControllerBase::templates);
    f.optional("calculateDynamicContentSize", &ListViewControllerBase::calculateDynamicContentSize);
    f.optional("useMostRecentRecycle", &ListViewControllerBase::useMostRecentRecycle);
}

void ListViewControllerBase::created() {
    auto* view = node().get<ScrollView>();
    list = (view && view->content ? view->content->node() : node()).getOrAdd<RowList>();
}

void ListViewControllerBase::destroyed() {
    cleanupCalcSize();
    delayedEventCall.kill();
    // The RowList may stand on another node and outlive this component, so it must not keep it as
    // its source.
    if (list) list->setSource(nullptr);
}

void ListViewControllerBase::Setup() {
    list->axis = horizontal ? Element::X : Element::Y;
    list->padStart = horizontal ? listPadding.left : listPadding.top;
    list->padEnd = horizontal ? listPadding.right : listPadding.bottom;
    list->gap = spacing;
    list->growsUpwards = growsUpwards;
    list->reach = renderBuffer;
    list->reusesNewest = useMostRecentRecycle;
}

// --- records

void ListViewControllerBase::setRecords(std::vector<std::shared_ptr<ListViewItemData>> newRecords, bool resetScrollFlag,
                                        bool refresh) {
    Setup();
    records = std::move(newRecords);
    // The rest of the class uses records without checking for null.
    std::erase(records, nullptr);
    if (!templates.empty() && templates[0].blueprint)
        for (auto& record : records)
            if (record->templateName.empty()) record->templateName = templates[0].blueprint->name();
    hasNewRecords = true;
    // Collected with |= so that a second call before the next layout cannot cancel a refresh that
    // the first one asked for.
    refreshList |= refresh;
    if (resetScrollFlag) resetScroll();
    cleanupCalcSize();
    if (calculateDynamicContentSize) calcRoutine = startRoutine(calculateSizes());
}

void ListViewControllerBase::UpdateItems() {
    if (calcRoutine || (!hasNewRecords && !list->source())) return;
    // refreshList is read here because exchangeRecords() clears it.
    bool hasChanged = refreshList, hasMoved = std::exchange(hasNewRecords, false);
    if (hasMoved) exchangeRecords();
    for (std::size_t i = 0; i < shown.size(); ++i)
        if (std::exchange(shown[i]->isSizeDirty, false)) {
            list->resized(i, sizeOf(i));
            hasChanged = true;
        }
    list->refresh();
    // Positions are read after the refresh, since binding a row can still change its size.
    if (hasChanged || hasMoved)
        for (std::size_t i = 0; i < shown.size(); ++i) shown[i]->position = list->positionOf(i);
    if (!hasChanged) return;
    // Each change starts the wait anew: after changes at 0 and 0.1 seconds, the event comes at
    // about 0.25.
    delayedEventCall.kill();
    delayedEventCall = callLater(this, populatedDelay, [this] { onListViewPopulated(*this); }).onRealTime();
}

void ListViewControllerBase::exchangeRecords() {
    if (refreshList || !list->source()) {
        shown = records;
        list->source() ? list->reset() : list->setSource(this);
        refreshList = false;
        return;
    }
    // Rows at the beginning and at the end stay as they are if their record is still the same.
    auto before = std::size_t(std::ranges::mismatch(shown, records).in1 - shown.begin());
    auto old = std::span(shown).subspan(before), now = std::span(records).subspan(before);
    // From A B C D to A X C D, `before` is 1 and `behind` is 2, so one row is removed and one
    // inserted at 1. The end is compared only beyond the common beginning, so no row counts twice.
    // Records are compared by pointer, not by content.
    auto behind = std::size_t(std::mismatch(old.rbegin(), old.rend(), now.rbegin(), now.rend()).first - old.rbegin());
    list->removed(before, old.size() - behind);
    // Exchanged between the two calls, so that the list sees the old rows while it removes and the
    // new ones while it inserts. `old` is no longer valid from here on.
    shown = records;
    list->inserted(before, now.size() - behind);
}

// --- rows

float ListViewControllerBase::sizeOf(std::size_t row) {
    ListViewItemData& record = *shown[row];
    // The template's size is stored in the record and counts as set from then on, also when the
    // record is given to the list again.
    if (!record.isSizeSet()) record.setSize(list->sizeOfKind(row));
    return record.size();
}

Node& ListViewControllerBase::build(const std::string& templateName, Node& parent) {
    auto kind = std::ranges::find_if(
        templates, [&](auto& each) { return each.blueprint && each.blueprint->name() == templateName; });
    // A name that is not among the templates is passed on to Node::create().
    Node& made = kind == templates.end() ? Node::create(templateName, &parent) : kind->blueprint.instantiate(&parent);
    const bool isStill = kind != templates.end() && !made.get<ListViewItemBase>();  // such as a line between rows
    if (!rowOn(made) && !isStill) LOG_ERROR("the list " + node().path() + " has no row \"" + templateName + "\"");
    return made;
}

void ListViewControllerBase::bind(std::size_t row, Node& node) {
    std::shared_ptr<ListViewItemData> record = shown[row];
    record->inView = true;
    record->position = list->positionOf(row);
    if (ListViewItemBase* item = rowOn(node)) item->Setup(record);
    // Replaces the mark that setItem() made, so a row that kept its size does not count as
    // changed.
    record->isSizeDirty = record->size() != list->sizeOf(row);  // rows may have changed their own size
    list->resized(row, record->size());
}

void ListViewControllerBase::release(Node& node) {
    ListViewItemBase* item = rowOn(node);
    std::shared_ptr<ListViewItemData> record = item ? item->boundRecord() : nullptr;
    if (!record) return;
    record->inView = false;
    if (!refreshList) item->Cleanup();  // otherwise it is bound again at once
    // The record may already belong to another row, whose link must stay.
    if (record->item() == item) record->setItem(nullptr);
}

// --- rows that size themselves

Routine ListViewControllerBase::calculateSizes() {
    for (std::size_t i = 0; i < records.size(); ++i) {
        std::shared_ptr<ListViewItemData> record = records[i];
        if (record->isSizeSet()) continue;
        Node& made = build(record->templateName, list->node());
        Element::on(made).setAt(horizontal ? Place::left : Place::top);
        ListViewItemBase* row = rowOn(made);
        if (!row) continue;
        // Transparent rather than inactive, so that the row still gets its updates and can set its
        // size.
        made.getOrAdd<CanvasGroup>().setAlpha(0);
        calcItems.emplace_back(row);
        record->inView = true;  // so that it is filled
        row->Setup(record);
    }
    co_await nextFrame();
    auto isOpen = [](const Ref<ListViewItemBase>& row) {
        return row && row->boundRecord() && !row->boundRecord()->isSizeSet();
    };
    for (int frame = 0; frame < mostMeasuringFrames && std::ranges::any_of(calcItems, isOpen); ++frame)
        co_await nextFrame();
    // Cleared first, or cleanupCalcSize() would stop the very routine that is calling it.
    calcRoutine = 0;
    cleanupCalcSize();
}

void ListViewControllerBase::cleanupCalcSize() {
    stopRoutine(std::exchange(calcRoutine, 0));
    for (auto& row : std::exchange(calcItems, {})) {
        if (!row) continue;
        if (auto record = row->boundRecord()) record->setItem(nullptr);
        row->Cleanup();
        row->node().destroy();
    }
}

// --- scrolling

Promise<> ListViewControllerBase::verticalScrollTo(float targetPosition, Scrolling how, float scrollDuration) {
    if (!scrollRect()) return Promise<>::resolved();
    // Only y is moved. With growsUpwards, a target of 300 becomes -300.
    return scrollRect()->scrollTo(
        {rectTransform().anchoredPosition().x, growsUpwards ? -targetPosition : targetPosition},
        Seconds(how == Scrolling::AtOnce ? 0 : scrollDuration));
}

void ListViewControllerBase::resetScroll() {
    // Without this, movement that is still under way would carry the list off its start again.
    if (scrollRect()) scrollRect()->stopMovement();
    Vec2 at = rectTransform().anchoredPosition();
    rectTransform().setAnchoredPosition(horizontal ? Vec2(0, at.y) : Vec2(at.x, 0));
}

}
