/*
 * Shows the current page as a label and a row of dots. Dots are created when more pages are needed
 * and kept for reuse, so the list never shrinks here.
 */
#include "ui/widgets/SelectPageSlot.h"

#include "ui/widgets/UIUtil.h"

namespace Game {

static const ComponentClass<SelectPageSlot> selectPageSlotClass("SelectPageSlot");

void SelectPageSlot::describe(Fields<SelectPageSlot>& f) {
    f("pageLabel", &SelectPageSlot::pageLabel);
    f("pageIndicators", &SelectPageSlot::pageIndicators);
    f("pageIndicator", &SelectPageSlot::pageIndicator);
    f.optional("currentPageColor", &SelectPageSlot::currentPageColor);
    f.optional("otherPageColor", &SelectPageSlot::otherPageColor);
}

void SelectPageSlot::setData(int pageIndex, int numPages) {
    // Page indexes start at 0, so index 0 of 5 reads "1 / 5".
    pageLabel->setText(UIUtil::fill("{0} / {1}", {std::to_string(pageIndex + 1), std::to_string(numPages)}));
    while (int(indicators.size()) < numPages)
        indicators.emplace_back(pageIndicator.instantiate(pageIndicators.get()).findBelow<Graphic>());
    for (int i = 0; i < int(indicators.size()); ++i) {
        Graphic* dot = indicators[std::size_t(i)].get();
        // An empty entry is skipped but keeps its place, so positions still match page indexes.
        if (!dot) continue;
        // Going from 5 pages to 3 hides dots 3 and 4.
        dot->node().setActive(i < numPages);
        dot->setColor(i == pageIndex ? currentPageColor : otherPageColor);
    }
}

}
