#pragma once
#include "engine/interface/ScrollView.h"
#include "ui/widgets/SelectPageSlot.h"

namespace Game {

// Stands on a scroll view that moves sideways, whose content is pages as wide as its window. It comes to rest at a whole
// one: a flick leads to the next page, however far it goes.
class PageTurner : public Component, public WheelHandler {
public:
    Ref<SelectPageSlot> indicator;  // may be missing
    Event<> onDragBegan;
    Event<int> onRest;  // it has come to another page, and stands still

    int page() const;
    int pages() const;
    void goTo(int page, Seconds duration = 0.24s);

    void created() override;
    void lateUpdate() override;
    void wheelTurned(PointerEvent& event) override;  // by a page
    static void describe(Fields<PageTurner>& f);

private:
    float width() const { return std::max(scroll->window().width(), 1.0f); }
    void showPage();
    void tellRest();

    Ref<ScrollView> scroll;
    int startPage = 0;  // where the finger came down
    bool wasDragged = false;
    int shownPage = -1, shownPages = -1, restsAt = 0;
};

}
