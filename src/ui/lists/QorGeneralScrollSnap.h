#pragma once
#include "engine/interface/ScrollBar.h"
#include "ui/lists/QorGeneralScrollAdapter.h"

namespace Game {

enum class AutoScrollType { NONE, INCREMENT, DECREMENT };

// Turns a list into a carousel: brings it to rest with one row at the snap point, and reports which row that is.
// CarouselControls.h has its dots and arrows.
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

}
