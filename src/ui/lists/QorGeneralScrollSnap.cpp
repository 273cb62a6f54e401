/*
 * Keeps a scrolling list resting on one row and tells listeners when that row changes. Each late
 * update, and each movement of the scroll view, recomputes the row nearest to the snap point; once
 * nobody drags and the list is slow, lateUpdate starts a short scroll that puts this row in place.
 * Moves by index, wheel or auto-scroll go through GotoIndex, which lets one run at a time. Both
 * kinds of move note their target in wentTo and restsAt, which GetSelectedIndex consults first.
 * Auto-scroll advances on periodic pings, against a real-time deadline that moves and drags push
 * back.
 */
#include "ui/lists/QorGeneralScrollSnap.h"

#include "core/Failures.h"
#include "engine/world/World.h"
#include "net/PeriodicPing.h"

namespace Game {

const ComponentClass<QorGeneralScrollSnap> scrollSnapClass("QorGeneralScrollSnap");
constexpr float snapSpeed = 400;  // units a second; once it is slower, the nearest row takes over
constexpr float atRest = 1;       // units

void QorGeneralScrollSnap::describe(Fields<QorGeneralScrollSnap>& f) {
    f.event("onSelectedIndexChangedEvent", &QorGeneralScrollSnap::onSelectedIndexChangedEvent);
    f("viewportSnapPivot", &QorGeneralScrollSnap::viewportSnapPivot);
    f("itemSnapPivot", &QorGeneralScrollSnap::itemSnapPivot);
    f("snapDuration", &QorGeneralScrollSnap::snapDuration);
    f("scrollSnapSpeedInSeconds", &QorGeneralScrollSnap::scrollSnapSpeedInSeconds);
    f.method("ScrollToNext", &QorGeneralScrollSnap::ScrollToNext);
    f.method("ScrollToPrevious", &QorGeneralScrollSnap::ScrollToPrevious);
    f.method("GotoIndex", &QorGeneralScrollSnap::goTo);
    // The cast selects the overload with one argument, since the bare name fits two methods. It
    // reuses the current scrollSnapSpeedInSeconds.
    f.method("StartAutoScroll",
             static_cast<void (QorGeneralScrollSnap::*)(AutoScrollType)>(&QorGeneralScrollSnap::StartAutoScroll));
    f.method("PauseAutoScroll", &QorGeneralScrollSnap::PauseAutoScroll);
    f.method("ResumeAutoScroll", &QorGeneralScrollSnap::ResumeAutoScroll);
    f.method("OnEquipSelectedAndUpdate", &QorGeneralScrollSnap::OnEquipSelectedAndUpdate);
    f.method("onUnEquipSelectedAndUpdate", &QorGeneralScrollSnap::onUnEquipSelectedAndUpdate);
}

// Adapter and scroll bar may both be absent, so later code checks them before use. The
// subscription reports a new row as soon as the view moves, without waiting for the next
// lateUpdate.
void QorGeneralScrollSnap::created() {
    adapter = node().get<QorGeneralScrollAdapter>();
    scrollBar = node().findBelow<ScrollBar>(Inactive::Include);
    if (auto* view = node().get<ScrollView>()) view->onValueChanged.subscribe(this, [this](Vec2) { listMoved(); });
}
// The deadline starts at 0, so without this the first ping of a running auto-scroll would count as
// overdue.
void QorGeneralScrollSnap::enabled() { restartTimer(); }
void QorGeneralScrollSnap::destroyed() {
    if (auto* hub = EventHub::instance()) hub->unsubscribe(this);
}

// Needs an adapter and an index within the rows; the callers check both first.
float QorGeneralScrollSnap::placeOf(int index) const {
    return adapter->rows().offsetAt(std::size_t(index), viewportSnapPivot, itemSnapPivot);
}

int QorGeneralScrollSnap::GetSelectedIndex() const {
    if (!adapter || GetItemsCount() == 0 || !adapter->rows().scroll()) return -1;
    RowList& list = adapter->rows();
    // A row near an end may never get to the snap point. With rows of 100 in a window of 300 and
    // both pivots at 0.5, the snap point at offset 0 is 150, the middle of row 1. If the list went
    // to row 0 and rests there, this line still answers 0.
    if (wentTo >= 0 && wentTo < GetItemsCount() && std::abs(list.offset() - restsAt) < atRest) return wentTo;
    const float point = list.offset() + list.scroll()->window().extent()[list.axis] * viewportSnapPivot;
    auto distance = [&](std::size_t row) {
        return std::abs(list.positionOf(row) + list.sizeOf(row) * itemSnapPivot - point);
    };
    // Where no row lies under the point, the search starts from the last one.
    const std::size_t row = list.rowAt(point).value_or(list.count() - 1);
    std::size_t nearest = row;
    // The row under the point need not be the nearest when sizes differ. With the point at 250, a
    // row from 240 to 640 has its middle 190 away, while the one before it, from 200 to 240, is
    // only 30 away and wins.
    if (row > 0 && distance(row - 1) < distance(nearest)) nearest = row - 1;
    if (row + 1 < list.count() && distance(row + 1) < distance(nearest)) nearest = row + 1;
    return int(nearest);
}

void QorGeneralScrollSnap::listMoved() {
    currentSnappedIndex = GetSelectedIndex();
    if (currentSnappedIndex == lastSnappedIndex) return;
    if (currentSnappedIndex < 0 || currentSnappedIndex >= GetItemsCount()) return;
    // Stored before the event fires, so a listener that moves the list does not get the same index
    // reported again.
    lastSnappedIndex = currentSnappedIndex;
    onSelectedIndexChangedEvent(currentSnappedIndex);
}

// Once the finger has let go and the list rolls slowly, the nearest row moves to the snap point.
void QorGeneralScrollSnap::lateUpdate() {
    ScrollView* view = adapter ? adapter->rows().scroll() : nullptr;
    if (!view || GetItemsCount() == 0) return;
    // With a scroll view and at least one row, this leaves a valid index in currentSnappedIndex,
    // which placeOf needs below.
    listMoved();
    const int axis = adapter->rows().axis;
    if (isPointerDraggingOnScrollRect() || isPointerDraggingOnScrollbar()) return;
    if (adapter->isScrolling() || snapping.isPending()) return;
    if (std::abs(view->velocity()[axis]) > snapSpeed) return;
    const float place = placeOf(currentSnappedIndex);
    // Without this tolerance a list already in place would start a new snap over and over.
    if (std::abs(adapter->rows().offset() - place) < atRest) return;
    wentTo = currentSnappedIndex, restsAt = place;
    snapping = adapter->rows().scrollTo(std::size_t(currentSnappedIndex), Seconds(snapDuration), viewportSnapPivot,
                                        itemSnapPivot);
}

Promise<> QorGeneralScrollSnap::GotoIndex(int index, Scrolling how) {
    // A refused call returns before restartTimer, so an overdue auto-scroll step is tried again on
    // the next ping.
    if (gotoIndexLock) return Promise<>::rejected(NonFatalException("the list is on its way already"));
    if (GetItemsCount() == 0) return Promise<>::resolved();
    restartTimer();
    gotoIndexLock = true;
    // With 5 rows, 9 becomes 4 and -1 becomes 0. The check for an empty list must come first,
    // because the upper bound would be -1 there.
    index = std::clamp(index, 0, lastItemIndex());
    wentTo = index, restsAt = placeOf(index);
    auto& settings = adapter->scrollSettings;  // it comes to rest where it would snap to
    settings.normalizedOffsetFromViewportStart = viewportSnapPivot;
    settings.normalizedPositionOfItemPivotToUse = itemSnapPivot;
    return adapter->ScrollTo(index, how).then(this, [this] {
        // Until this runs, every further GotoIndex on a filled list is refused.
        gotoIndexLock = false;
        listMoved();
    });
}

void QorGeneralScrollSnap::wheelTurned(PointerEvent& event) {
    // Sideways movement takes precedence. The vertical one is negated, so a y of -1 leads to the
    // next row.
    const float way = event.wheel.x != 0 ? event.wheel.x : -event.wheel.y;
    const int next = currentSnappedIndex + (way > 0 ? 1 : -1);
    // Unlike ScrollToNextItem, the wheel does not wrap; at either end the event keeps its movement
    // for others.
    if (way == 0 || !adapter || adapter->rows().axis != Element::X || next < 0 || next > lastItemIndex()) return;
    goTo(next);
    event.wheel = Vec2(0);
}

void QorGeneralScrollSnap::goTo(int index) { GotoIndex(index).ifPossible(); }

void QorGeneralScrollSnap::ScrollToNextItem(AutoScrollType type) {
    if (type == AutoScrollType::NONE || GetItemsCount() == 0) return;
    const int now = currentSnappedIndex;
    // With 5 rows, INCREMENT goes from 4 to 0 and DECREMENT from 0 to 4. An index of -1, before
    // any row was selected, leads to the first or the last row.
    const int next = type == AutoScrollType::INCREMENT ? (now >= lastItemIndex() ? 0 : now + 1)
                                                       : (now < 1 ? lastItemIndex() : now - 1);
    goTo(next);
}
bool QorGeneralScrollSnap::isPointerDraggingOnScrollRect() const {
    const ScrollView* view = adapter ? adapter->rows().scroll() : nullptr;
    return view && view->isDragged();
}

bool QorGeneralScrollSnap::DidReachExtremity(AutoScrollType type) const {
    if (type == AutoScrollType::INCREMENT) return currentSnappedIndex >= lastItemIndex();
    return type == AutoScrollType::DECREMENT && currentSnappedIndex < 1;
}

void QorGeneralScrollSnap::OnEquipSelectedAndUpdate() {
    if (adapter) adapter->OnEquipAndUpdate(currentSnappedIndex);
}
void QorGeneralScrollSnap::onUnEquipSelectedAndUpdate() {
    if (adapter) adapter->OnUnEquipAndUpdate(currentSnappedIndex);
}

// --- by itself

void QorGeneralScrollSnap::restartTimer() { nextItemChangeTime = world().time.real + scrollSnapSpeedInSeconds; }

void QorGeneralScrollSnap::StartAutoScroll(AutoScrollType autoScrollType, int secondsUntilScroll) {
    if (auto* hub = EventHub::instance()) {
        // Removing the old subscription first keeps a second start from ticking twice per ping.
        hub->unsubscribe(this);
        hub->subscribe<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) { tick(); });
    }
    scrollType = autoScrollType;
    scrollSnapSpeedInSeconds = secondsUntilScroll;
    autoScrollActive = true;
}

void QorGeneralScrollSnap::tick() {
    if (!autoScrollActive || !adapter || scrollType == AutoScrollType::NONE) return;
    // Compares the index of the previous ping with the present one and stores the latter, so a row
    // reached by any means gets its full time on display.
    const bool hasChanged = std::exchange(lastSeenIndex, currentSnappedIndex) != currentSnappedIndex;
    if (hasChanged || isPointerDraggingOnScrollRect() || isPointerDraggingOnScrollbar()) restartTimer();
    // Steps happen only on pings: with 5 seconds and a restart at 100, the step comes with the
    // first ping after 105.
    if (world().time.real > nextItemChangeTime) ScrollToNextItem(scrollType);
}

}
