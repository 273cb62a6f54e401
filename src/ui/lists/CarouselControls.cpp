/*
 * Connects dots, arrows and plain numbers to scrolling lists. The dots compare the snap's index
 * and count each frame and are rebuilt or marked again on a change, while the arrows follow the
 * snap's index event. The remaining two components start a scroll from a number they hold, one
 * when that number changes, the other when its method is called.
 */
#include "ui/lists/CarouselControls.h"

#include "core/Log.h"
#include "ui/widgets/QorControls.h"

namespace Game {

const ComponentClass<QorGeneralScrollPagination> paginationClass("QorGeneralScrollPagination");
const ComponentClass<QorGeneralScrollButtonNavigation> buttonNavigationClass("QorGeneralScrollButtonNavigation");
const ComponentClass<QorGeneralScrollTo> scrollToClass("QorGeneralScrollTo");
const ComponentClass<ScrollSnapScrollToPage> scrollToPageClass("ScrollSnapScrollToPage");

// --- dots

void QorGeneralScrollPagination::GotoIndex(int index) {
    if (!snap) return;
    // No index equals -1, so the next update sets all toggles again even if the selection is the
    // same.
    lastSelected = -1;  // the click has switched its toggle, perhaps off
    const Promise<> way = snap->GotoIndex(index);
    // Until the scroll ends the dots mark its target, not the pages passing by. It is set before
    // then(), whose callback clears it.
    if (!way.isRejected()) goesTo = index;  // a refused one changes nothing: the list is on its way elsewhere
    way.then(this, [this] { goesTo.reset(); }).ifPossible();
}

void QorGeneralScrollPagination::update() {
    if (!snap || !paginationParent || !paginationBlueprint) return;
    const int selected = goesTo.value_or(snap->GetCurrentSnappedIndex()), count = snap->GetItemsCount();
    if (selected == lastSelected && count == lastCount) return;
    lastSelected = selected, lastCount = count;
    auto dots = [this] { return paginationParent->children(); };
    while (int(dots().size()) < count) {
        // The index is captured by the click handler. Dots are added and removed at the end only,
        // so those that stay keep the right number.
        const int index = int(dots().size());
        Node& dot = paginationBlueprint.instantiate(paginationParent.get());
        dot.setActive(true);
        if (auto* toggle = dot.get<QorToggle>())
            toggle->pointerEvents.onPointerClick.subscribe(this, [this, index] { GotoIndex(index); });
    }
    while (int(dots().size()) > count) dots().back()->destroy();
    // Set silently, so that marking a dot does not act like a choice by the user.
    for (int i = 0; i < count; ++i)
        if (auto* toggle = dots()[std::size_t(i)]->get<Toggle>()) toggle->setOnSilently(i == selected);
    paginationParent->setActive(count > 1);
}

// --- arrows

void ActivityEventButton::describe(Fields<ActivityEventButton>& f) {
    f.optional("button", &ActivityEventButton::button);
    f.event("onEvent", &ActivityEventButton::onEvent);
    f.event("offEvent", &ActivityEventButton::offEvent);
    f.optional("verbose", &ActivityEventButton::verbose);
}
void ActivityEventButton::invokeButtonEvent(bool isOn) {
    // The events tell of changes only; repeated calls with the same state do nothing.
    if (buttonOn == isOn) return;
    buttonOn = isOn;
    (isOn ? onEvent : offEvent)();
    if (verbose && button) LOG_INFO(button->name() + (isOn ? " button on" : " button off"));
}

void QorGeneralScrollButtonNavigation::started() {
    snap = node().get<QorGeneralScrollSnap>();
    if (!snap) return;
    snap->onSelectedIndexChangedEvent.subscribe(this, [this](int) { DetermineNavigationButtonActivity(); });
    if (nextButton.button)
        nextButton.button->onClick.subscribe(this, [this] {
            if (snap) snap->ScrollToNext();
        });
    if (prevButton.button)
        prevButton.button->onClick.subscribe(this, [this] {
            if (snap) snap->ScrollToPrevious();
        });
    // The index event comes only with a change, so the first state has to be set here.
    DetermineNavigationButtonActivity();
}
void QorGeneralScrollButtonNavigation::DetermineNavigationButtonActivity() {
    if (!snap) return;
    if (nextButton.button) nextButton.invokeButtonEvent(!snap->DidReachExtremity(AutoScrollType::INCREMENT));
    if (prevButton.button) prevButton.invokeButtonEvent(!snap->DidReachExtremity(AutoScrollType::DECREMENT));
}

// --- by a number

void QorGeneralScrollTo::started() {
    myAdapter = node().get<QorGeneralScrollAdapter>();
    // The number present at the start counts as handled and causes no scroll.
    lastScrollToIndex = scrollToIndex;
}
void QorGeneralScrollTo::update() {
    // A negative number returns before the exchange and is not remembered: going from 4 to -1 and
    // back to 4 does not scroll again, while going from 4 to 5 does.
    if (!myAdapter || scrollToIndex < 0 || std::exchange(lastScrollToIndex, scrollToIndex) == scrollToIndex) return;
    if (makeScrollToRequest) return myAdapter->makeScrollToRequest(scrollToIndex);
    (void)myAdapter->ScrollTo(scrollToIndex);
}

void ScrollSnapScrollToPage::describe(Fields<ScrollSnapScrollToPage>& f) {
    f.optional("horizontalScrollSnap", &ScrollSnapScrollToPage::horizontalScrollSnap);
    f("scrollToPage", &ScrollSnapScrollToPage::scrollToPage);
    f.method("ScrollToPage", &ScrollSnapScrollToPage::ScrollToPage);
    f.method("Enable", &ScrollSnapScrollToPage::Enable);
}
void ScrollSnapScrollToPage::ScrollToPage() {
    if (horizontalScrollSnap) horizontalScrollSnap->goTo(scrollToPage);
}
void ScrollSnapScrollToPage::Enable() {
    if (horizontalScrollSnap) horizontalScrollSnap->setEnabled(true);
}

}
