/*
 * Keeps rows alive only for the records near a scroll window and reuses them as it moves.
 * setRecords takes the records; each frame UpdateItems turns the scroll offset into a range,
 * layOut gives every record its place and frees rows outside the range, and GetAndSetupItem binds
 * rows to the records inside. Freed rows go to the pool of their template but stay active until
 * LateUpdateItems hides those that no record took. Lists whose rows size themselves first run
 * calculateSizes, and UpdateItems does nothing while calculatingSize is set.
 */
#include "ui/framework/lists/ListViewController.h"

#include <cmath>

#include "core/Log.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Group.h"
#include "ui/framework/utils/UIUtil.h"

namespace Qorvane {

namespace {
constexpr Seconds populatedDelay = 0.15s;  // the event waits until the list has come to rest
constexpr int mostMeasuringFrames = 60;    // rows that have not told their size by then take their template's
// Below this extent the content counts as not yet fitted, so UpdateItems fits it even without a
// dirty record.
constexpr float noSize = 1e-5f;
}

void ListViewControllerBase::describe(Fields<ListViewControllerBase>& f) {
    f.optional("renderBuffer", &ListViewControllerBase::renderBuffer);
    f.optional("listPadding", &ListViewControllerBase::listPadding);
    f.optional("spacing", &ListViewControllerBase::spacing);
    f.optional("horizontal", &ListViewControllerBase::horizontal);
    f.optional("templates", &ListViewControllerBase::templates);
    f.optional("calculateDynamicContentSize", &ListViewControllerBase::calculateDynamicContentSize);
    f.optional("useMostRecentRecycle", &ListViewControllerBase::useMostRecentRecycle);
}

void ListViewControllerBase::created() {
    Element::on(node());
    view = node().findAbove<ScrollView>();
}

void ListViewControllerBase::destroyed() {
    cleanupCalcSize();
    delayedEventCall.kill();
}

// Runs a second time from started() when setRecords came first. The map points into templates, so
// that vector must not grow or be replaced without another Setup. The pools live in its elements
// and outlast the second run.
void ListViewControllerBase::Setup() {
    isSetUp = true;
    m_Templates.clear();
    for (ListViewItemTemplate& each : templates)
        if (each.blueprint) m_Templates[each.blueprint->name()] = &each;
    if (!view) view = node().findAbove<ScrollView>();
}

// --- records

void ListViewControllerBase::setRecords(std::vector<std::shared_ptr<ListViewItemData>> newRecords, bool resetScrollFlag, bool refresh) {
    if (!isSetUp) Setup();
    std::erase(newRecords, nullptr);
    // A row of a record that is gone would stay where it stood.
    if (!refresh)
        for (auto& old : records)
            if (old->item() && std::ranges::find(newRecords, old) == newRecords.end()) {
                // LateUpdateItems hides the row unless another record takes it from the pool
                // first.
                old->item()->Cleanup();
                RecycleItem(old->templateName, old->item());
                old->setItem(nullptr);
            }
    records = std::move(newRecords);
    hasData = true;
    if (resetScrollFlag) resetScroll();
    if (refresh) refreshList = true;
    // Ends a measurement of the previous records, so that two routines never share calcItems.
    cleanupCalcSize();
    if (calculateDynamicContentSize) {
        calculatingSize = true;
        calcRoutine = startRoutine(calculateSizes());
    }
}

// Grows as the user moves away from the start on either axis: y = 300 gives 300 in a vertical
// list, x = -300 gives 300 in a horizontal one.
float ListViewControllerBase::offset() const {
    Vec2 at = rectTransform().anchoredPosition();
    return horizontal ? -at.x : at.y;
}

void ListViewControllerBase::UpdateItems() {
    if (calculatingSize || !hasData) return;
    // Taken before rows are bound: a refresh asked for during binding stays set for the next
    // frame.
    isRefreshing = std::exchange(refreshList, false);
    if (isRefreshing)
        for (Node* child : node().children())
            if (ListViewItemBase* row = rowOn(*child); row && row->boundRecord()) {
                auto record = row->boundRecord();
                RecycleItem(record->templateName, row);
                // The record may hold another row by now, and that one must stay with it.
                if (record->item() == row) record->setItem(nullptr);
            }

    float scale = node().localScale()[axis()], window = view ? view->window().extent()[axis()] : rectTransform().extent()[axis()];
    if (scale == 0) scale = 1;
    float from = offset(), to = from + window + (horizontal ? listPadding.left : listPadding.top);
    // Record positions are in the list's own units, so the range is divided by its scale. With
    // scale 0.5, offset 300, window 800, no padding and a buffer of 200 it runs from 300 / 0.5 -
    // 200 = 400 to 1100 / 0.5 + 200 = 2400.
    layOut(from / scale - renderBuffer, to / scale + renderBuffer);
    for (std::size_t i = 0; i < newItemsInView.size(); ++i) GetAndSetupItem(newItemsInView[i]);
    // Records outside the window have no row to resize. Their flag can go too, as GetItem anchors
    // a row with the size its record has then.
    for (auto& record : sizeDirtyItems) record->isSizeDirty = false;

    bool isDirty = !sizeDirtyItems.empty();
    if (isDirty || rectTransform().extent()[axis()] < noSize) fitContent();
    if (isDirty || isRefreshing) {
        // Each change restarts the delay, so a quick run of changes ends in one event.
        delayedEventCall.kill();
        delayedEventCall = callLater(this, populatedDelay, [this] { onListViewPopulated(*this); }).onRealTime();
    }
    isRefreshing = false;
}

// Gives each record its place, and takes the rows of those that left the window.
void ListViewControllerBase::layOut(float from, float to) {
    newItemsInView.clear();
    sizeDirtyItems.clear();
    // With a padding of 10, a spacing of 24 and sizes 100, 50 and 100 the records stand at 10, 134
    // and 208. Every record is walked, seen or not, because each place depends on the sizes before
    // it.
    float position = horizontal ? listPadding.left : listPadding.top;
    for (std::size_t i = 0; i < records.size(); ++i) {
        ListViewItemData& record = *records[i];
        if (!record.isSizeSet()) record.setSize(templateSize(record.templateName));
        if (record.isSizeDirty) sizeDirtyItems.push_back(records[i]);
        record.position = position;
        position += record.size() + spacing;
        record.inView = record.position + record.size() >= from && record.position <= to;
        if (record.inView) {
            newItemsInView.push_back(records[i]);
        } else if (ListViewItemBase* row = record.item()) {
            row->Cleanup();
            RecycleItem(record.templateName, row);
            record.setItem(nullptr);
        }
    }
}

void ListViewControllerBase::fitContent() {
    // Relies on the positions from layOut. The last record has no spacing after it: at 208 with
    // size 100 and an end padding of 10 the content becomes 318 long.
    float total = records.empty() ? 0 : records.back()->position + records.back()->size();
    rectTransform().setSizeAlong(axis(), total + (horizontal ? listPadding.right : listPadding.bottom));
}

// --- rows

ListViewItemTemplate* ListViewControllerBase::findTemplate(const std::string& name) {
    auto found = m_Templates.find(name);
    return found == m_Templates.end() ? nullptr : found->second;
}

ListViewItemBase* ListViewControllerBase::build(ListViewItemTemplate& kind) {
    Node& made = kind.blueprint.instantiate(&node());
    ListViewItemBase* row = rowOn(made);
    if (!row) {
        LOG_ERROR("the row \"" + kind.blueprint->name() + "\" has no component that " + name() + " can show");
        made.destroy();
        // Later lookups find no such template, so the failing blueprint is not built and logged
        // again each frame.
        m_Templates.erase(kind.blueprint->name());
    }
    return row;
}

// A blueprint has no size before it is built: the first row of a kind tells it, and then waits to be used.
float ListViewControllerBase::templateSize(const std::string& name) {
    // The entry is made with 0 before anything can fail, so a missing template is reported by one
    // message and its records count as 0 long.
    auto [known, isNew] = templateSizes.try_emplace(name, 0.0f);
    if (!isNew) return known->second;
    ListViewItemTemplate* kind = findTemplate(name);
    if (!kind) {
        LOG_ERROR("the list " + node().path() + " has no template \"" + name + "\"");
        return 0;
    }
    ListViewItemBase* row = kind->pool.empty() ? build(*kind) : kind->pool.back().get();
    if (!row) return 0;
    Element& element = *Element::of(row->node());
    Extent extent = horizontal ? element.size().width : element.size().height;
    // An extent that is not fixed comes out of the layout, which has to run before it can be read.
    if (Canvas* canvas = element.canvas(); canvas && extent.kind != Extent::Kind::Fixed) canvas->layOutNow();
    float size = GetObjectSize(&row->node())[axis()];
    // A new row enters the pool here. One that was only looked at is still in it, and RecycleItem
    // does not add it twice.
    RecycleItem(name, row);
    return templateSizes[name] = size;
}

void ListViewControllerBase::anchorAsRow(Element& row, float size) const {
    row.setAt(horizontal ? Place::left : Place::top);
    Extent along = Extent::fixed(size), across{Extent::Kind::Fill};
    // The row keeps its own extent along the list, and the given size is ignored.
    if (calculateDynamicContentSize) along = horizontal ? row.size().width : row.size().height;
    row.setSize(horizontal ? Extents{along, across} : Extents{across, along});
}

void ListViewControllerBase::placeRow(Element& row, float position) const {
    row.setAnchoredPosition(horizontal ? Vec2(position, 0) : Vec2(0, -position));
}

ListViewItemBase* ListViewControllerBase::GetAndSetupItem(const std::shared_ptr<ListViewItemData>& data) {
    ListViewItemBase* row = data->item();
    if (!row) row = GetItem(data);
    else if (isRefreshing) row->Setup(data);
    if (!row) return nullptr;
    Element& element = *Element::of(row->node());
    placeRow(element, data->position);
    if (data->isSizeDirty && !calculateDynamicContentSize) {
        element.setSizeAlong(axis(), data->size());
        data->isSizeDirty = false;
    }
    return row;
}

ListViewItemBase* ListViewControllerBase::GetItem(const std::shared_ptr<ListViewItemData>& data) {
    ListViewItemTemplate* kind = data ? findTemplate(data->templateName) : nullptr;
    if (!kind) return nullptr;
    // Pooled rows can have been destroyed meanwhile, which leaves empty references behind.
    std::erase_if(kind->pool, [](auto& row) { return !row; });
    ListViewItemBase* row = nullptr;
    if (kind->pool.empty()) {
        row = build(*kind);
    } else {
        // RecycleItem adds at the back. If A, B and C were freed in that order, the end gives C
        // and the beginning gives A.
        auto taken = useMostRecentRecycle ? kind->pool.end() - 1 : kind->pool.begin();
        row = taken->get();
        kind->pool.erase(taken);
        row->node().setActive(true);
    }
    if (!row) return nullptr;
    UIUtil::resetTransform(row->node());
    anchorAsRow(*Element::of(row->node()), std::max(0.0f, data->size()));
    row->Setup(data);
    listDirty = true;
    return row;
}

void ListViewControllerBase::RecycleItem(const std::string& templateName, ListViewItemBase* item) {
    ListViewItemTemplate* kind = findTemplate(templateName);
    if (!kind || !item || std::ranges::find(kind->pool, item) != kind->pool.end()) return;
    kind->pool.emplace_back(item);
    listDirty = true;
}

void ListViewControllerBase::LateUpdateItems() {
    if (!std::exchange(listDirty, false)) return;
    // Hiding waits until all rows of the frame are bound, so a row that was freed and taken again
    // is not switched off in between. The loop walks a copy, which changes among the children
    // cannot disturb.
    for (Node* child : std::vector(node().children().begin(), node().children().end()))
        if (ListViewItemBase* row = rowOn(*child))
            if (!row->boundRecord() || row->boundRecord()->item() != row) child->setActive(false);
}

Vec2 ListViewControllerBase::GetObjectPivot(const Node* object) const {
    Element* element = Element::of(object);
    return element ? element->pivot() : Vec2(0);
}
Vec2 ListViewControllerBase::GetObjectSize(const Node* object) const {
    Element* element = Element::of(object);
    return element ? element->extent() : Vec2(0);
}

// --- rows that size themselves

Routine ListViewControllerBase::calculateSizes() {
    for (std::size_t i = 0; i < records.size(); ++i) {
        std::shared_ptr<ListViewItemData> record = records[i];
        // Sizes stay with the records, so only those without one are measured.
        if (record->isSizeSet()) continue;
        ListViewItemBase* row = GetAndSetupItem(record);
        if (!row) continue;
        if (auto* group = row->node().get<CanvasGroup>()) group->setAlpha(0);
        calcItems.emplace_back(row);
    }
    co_await nextFrame();
    // A row that was destroyed or has lost its record counts as done, or it would hold up the
    // wait.
    auto isOpen = [](const Ref<ListViewItemBase>& row) { return row && row->boundRecord() && !row->boundRecord()->isSizeSet(); };
    for (int frame = 0; frame < mostMeasuringFrames && std::ranges::any_of(calcItems, isOpen); ++frame) co_await nextFrame();
    // Cleared first, so that cleanupCalcSize does not stop the routine it is called from.
    calcRoutine = 0;
    cleanupCalcSize();
}

void ListViewControllerBase::cleanupCalcSize() {
    if (!calculatingSize && !calcRoutine) return;
    calculatingSize = false;
    stopRoutine(std::exchange(calcRoutine, 0));
    for (auto& row : std::exchange(calcItems, {})) {
        if (!row) continue;
        // Freed from its record, which then gets another row at the next layout. Measuring rows
        // are destroyed and not pooled, as their alpha may still be 0.
        if (auto record = row->boundRecord()) record->setItem(nullptr);
        row->Cleanup();
        row->node().destroy();
    }
}

// --- scrolling

Promise<> ListViewControllerBase::verticalScrollTo(float targetPosition, bool instant, float scrollDuration) {
    if (!view) return Promise<>::resolved();
    // Content of 2000 in a window of 800 can move 1200, so a target of 1500 ends at 1200. Content
    // shorter than the window stays at 0.
    float range = std::max(0.0f, rectTransform().height() - view->window().height());
    Vec2 to(rectTransform().anchoredPosition().x, std::clamp(targetPosition, 0.0f, range));
    return view->scrollTo(to, Seconds(instant ? 0 : scrollDuration));
}

void ListViewControllerBase::resetScroll() {
    // Otherwise a list that is still rolling would move on from its start.
    if (view) view->stopMovement();
    Vec2 at = rectTransform().anchoredPosition();
    rectTransform().setAnchoredPosition(horizontal ? Vec2(0, at.y) : Vec2(at.x, 0));
}

}
