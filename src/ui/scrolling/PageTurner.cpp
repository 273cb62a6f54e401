/*
 * Makes a sideways scroll view settle on whole pages and keeps an indicator up to date. The page
 * is not stored but worked out from the content's position, so drags, wheel turns and goTo all
 * lead to the same answer. In each frame lateUpdate shows the page, notices where a drag begins or
 * ends by comparing with the frame before, picks the page to go to, and reports once the content
 * has come to rest.
 */
#include "ui/scrolling/PageTurner.h"

#include <cmath>

#include "ui/widgets/UIUtil.h"

namespace Game {

static const ComponentClass<SelectPageSlot> selectPageSlotClass("SelectPageSlot");
static const ComponentClass<PageTurner> pageTurnerClass("PageTurner");

void SelectPageSlot::describe(Fields<SelectPageSlot>& f) {
    f("pageLabel", &SelectPageSlot::pageLabel);
    f("pageIndicators", &SelectPageSlot::pageIndicators);
    f("pageIndicator", &SelectPageSlot::pageIndicator);
    f.optional("currentPageColor", &SelectPageSlot::currentPageColor);
    f.optional("otherPageColor", &SelectPageSlot::otherPageColor);
}

void SelectPageSlot::setData(int pageIndex, int numPages) {
    pageLabel->setText(UIUtil::fill("{0} / {1}", {std::to_string(pageIndex + 1), std::to_string(numPages)}));
    // Dots are only ever added; when there are fewer pages, the surplus ones are hidden below and
    // used again later.
    while (int(indicators.size()) < numPages)
        indicators.emplace_back(pageIndicator.instantiate(pageIndicators.get()).findBelow<Graphic>());
    for (int i = 0; i < int(indicators.size()); ++i) {
        Graphic* dot = indicators[std::size_t(i)].get();
        if (!dot) continue;
        dot->node().setActive(i < numPages);
        dot->setColor(i == pageIndex ? currentPageColor : otherPageColor);
    }
}

static constexpr float flick = 300;  // units a second; a slower drag goes to the nearest page

void PageTurner::created() { scroll = node().get<ScrollView>(); }

int PageTurner::pages() const {
    // The small deduction keeps a rounding error from adding a page: 1000.5 / 500 is 2.001 and
    // still gives 2, while 1100 / 500 gives 3.
    return scroll->content ? int(std::ceil(scroll->content->width() / width() - 0.01f)) : 0;
}

int PageTurner::page() const {
    if (pages() == 0) return 0;
    // The content moves left as the pages go up: x = -740 at a width of 500 is 1.48, so page 1.
    // The clamp covers content pulled past either end.
    return std::clamp(int(std::lround(-scroll->content->anchoredPosition().x / width())), 0, pages() - 1);
}

void PageTurner::goTo(int page, Seconds duration) {
    if (pages() == 0) return;
    const float place = -float(std::clamp(page, 0, pages() - 1)) * width();
    (void)scroll->scrollTo({place, scroll->content->anchoredPosition().y}, duration);
}

void PageTurner::lateUpdate() {
    showPage();
    const bool isDragged = scroll->isDragged();
    if (isDragged && !wasDragged) {
        startPage = page();
        startPlace = scroll->content->anchoredPosition().x;
        onDragBegan();
    }
    if (!isDragged && wasDragged && scroll->content) {
        const float speed = scroll->velocity().x, way = scroll->content->anchoredPosition().x - startPlace;
        // A slow release goes to the nearest page. A flick counts from the page where the drag
        // began: a way of -40 at a speed of -500 leads to startPage + 1, and goTo keeps that
        // within the range.
        if (std::abs(speed) <= flick)
            goTo(page());
        else if (way * speed < 0)  // the finger has thought better of it
            goTo(startPage);
        else
            goTo(startPage + (speed < 0 ? 1 : -1));
    }
    // Has to be set before tellRest, which reads it and stays silent during a drag.
    wasDragged = isDragged;
    tellRest();
}

void PageTurner::wheelTurned(PointerEvent& event) {
    // A sideways turn goes first; a vertical one counts with its sign reversed, so y = 1 leads to
    // the page before.
    const float way = event.wheel.x != 0 ? event.wheel.x : -event.wheel.y;
    const int next = page() + (way > 0 ? 1 : -1);
    if (way == 0 || next < 0 || next >= pages()) return;
    onDragBegan();
    goTo(next);
    // Marks the turn as used. At the first or last page the method has returned before this, and
    // the event keeps its value.
    event.wheel = Vec2(0);
}

void PageTurner::tellRest() {
    // restsAt begins at 0, so resting on the first page at the start is not reported.
    if (pages() == 0 || wasDragged || restsAt == page()) return;
    const float offset = scroll->content->anchoredPosition().x + float(page()) * width();
    if (std::abs(offset) > 0.5f) return;
    restsAt = page();
    onRest(restsAt);
}

void PageTurner::showPage() {
    if (!indicator || (shownPage == page() && shownPages == pages())) return;
    shownPage = page(), shownPages = pages();
    indicator->node().setActive(shownPages > 1);
    if (shownPages > 0) indicator->setData(shownPage, shownPages);
}

}
