#pragma once
#include "engine/interface/ScrollBar.h"
#include "ui/lists/QorGeneralScrollAdapter.h"
#include "ui/widgets/QorToggle.h"

// Components that turn a list into a carousel. They all stand beside the QorGeneralScrollAdapter:
//     Scroll cards
//       + QorGeneralScrollAdapter  orientation=horizontal
//       + QorGeneralScrollSnap
//       + QorGeneralScrollPagination  paginationParent=dots paginationBlueprint=Dot
//       + QorGeneralScrollButtonNavigation  nextButton.button=next prevButton.button=previous
namespace Game {

enum class AutoScrollType { NONE, INCREMENT, DECREMENT };

// Brings the list to rest with one row at the snap point, and reports which row that is.
class QorGeneralScrollSnap : public Component, public WheelHandler {
public:
    Event<int> onSelectedIndexChangedEvent;
    // 0 stands for the start, 1 for the end.
    float viewportSnapPivot = 0.5f, itemSnapPivot = 0.5f;
    float snapDuration = 0.2f;         // seconds
    int scrollSnapSpeedInSeconds = 5;  // between two steps of auto-scroll

    // Refused while another such move is under way. The promise resolves in any case, also when a finger has stopped
    // the move.
    Promise<> GotoIndex(int index, Scrolling how = Scrolling::Smoothly);
    void goTo(int index);  // the same, for callers that don't mind a refusal
    void ScrollToNext() { ScrollToNextItem(AutoScrollType::INCREMENT); }
    void ScrollToPrevious() { ScrollToNextItem(AutoScrollType::DECREMENT); }
    void ScrollToNextItem(AutoScrollType type);  // wraps around at both ends
    bool DidReachExtremity(AutoScrollType type) const;
    void StartAutoScroll(AutoScrollType autoScrollType, int secondsUntilScroll);
    void StartAutoScroll(AutoScrollType type) { StartAutoScroll(type, scrollSnapSpeedInSeconds); }
    void PauseAutoScroll() { autoScrollActive = false; }
    void ResumeAutoScroll() { autoScrollActive = true; }

    int GetSelectedIndex() const;  // the row nearest to the snap point; -1 without rows
    int GetCurrentSnappedIndex() const { return currentSnappedIndex; }
    int GetLastSnappedIndex() const { return lastSnappedIndex; }
    int GetItemsCount() const { return adapter ? adapter->data.Count() : 0; }
    int lastItemIndex() const { return GetItemsCount() - 1; }
    bool isPointerDraggingOnScrollRect() const;
    bool isPointerDraggingOnScrollbar() const { return scrollBar && scrollBar->isDragged(); }
    void OnEquipSelectedAndUpdate();
    void onUnEquipSelectedAndUpdate();

    void created() override;
    void enabled() override;
    void lateUpdate() override;
    void destroyed() override;
    void wheelTurned(PointerEvent& event) override;  // one row a turn, in a list that lies on its side
    static void describe(Fields<QorGeneralScrollSnap>& f);

private:
    float placeOf(int index) const;  // the list's offset with this row at the snap point
    void listMoved();
    void tick();
    void restartTimer();

    Ref<QorGeneralScrollAdapter> adapter;
    Ref<ScrollBar> scrollBar;  // of the list, when it has one
    int currentSnappedIndex = -1, lastSnappedIndex = -1, lastSeenIndex = 0;
    int wentTo = -1;  // stays selected while the list rests there, even if it cannot reach the snap point
    float restsAt = 0;
    Promise<> snapping = Promise<>::resolved();
    bool gotoIndexLock = false, autoScrollActive = false;
    AutoScrollType scrollType = AutoScrollType::NONE;
    double nextItemChangeTime = 0;  // real time
};

// A toggle for each row, below one parent; a click goes to that row. The clicked toggle stays lit on the way there.
class QorGeneralScrollPagination : public Component {
public:
    BlueprintRef paginationBlueprint;  // with a QorToggle
    Ref<Node> paginationParent;
    void GotoIndex(int index);

    void started() override { snap = node().get<QorGeneralScrollSnap>(); }
    void update() override;
    static void describe(Fields<QorGeneralScrollPagination>& f);

private:
    Ref<QorGeneralScrollSnap> snap;
    bool isGoing = false, isLocked = false;
    int goesTo = 0, lastSnapped = 0, lastSelected = 0, lastCount = 0;
};

struct ActivityEventButton {
    Ref<Button> button;
    Event<> onEvent, offEvent;
    std::optional<bool> buttonOn;       // none before the first call
    bool verbose = false;               // also writes to the log for developers
    void invokeButtonEvent(bool isOn);  // on a change only
    static void describe(Fields<ActivityEventButton>& f);
};
class QorGeneralScrollButtonNavigation : public Component {
public:
    ActivityEventButton nextButton, prevButton;
    void DetermineNavigationButtonActivity();
    void started() override;
    static void describe(Fields<QorGeneralScrollButtonNavigation>& f);

private:
    Ref<QorGeneralScrollSnap> snap;
};

// Moves the list whenever the number changes. A blueprint's state can set the number.
class QorGeneralScrollTo : public Component {
public:
    int scrollToIndex = -1;
    bool makeScrollToRequest = false;
    void started() override;
    void update() override;
    static void describe(Fields<QorGeneralScrollTo>& f);

private:
    Ref<QorGeneralScrollAdapter> myAdapter;
    int lastScrollToIndex = -1;
};

// For events in a blueprint: moves a carousel somewhere else to this page.
class ScrollSnapScrollToPage : public Component {
public:
    Ref<QorGeneralScrollSnap> horizontalScrollSnap;
    int scrollToPage = 0;
    void ScrollToPage();
    void Enable();
    static void describe(Fields<ScrollSnapScrollToPage>& f);
};

}
