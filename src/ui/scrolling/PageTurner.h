#pragma once
#include "engine/blueprint/Blueprint.h"
#include "engine/interface/Label.h"
#include "engine/interface/ScrollView.h"

namespace Game {

using namespace engine;

// Shows the page as "2 / 5", with a dot for each page.
class SelectPageSlot : public Component {
public:
    Ref<Label> pageLabel;
    Ref<Node> pageIndicators;    // the row of dots
    BlueprintRef pageIndicator;  // one dot
    Color currentPageColor = Palette::brass, otherPageColor = Palette::sand;

    void setData(int pageIndex, int numPages);
    static void describe(Fields<SelectPageSlot>& f);

private:
    std::vector<Ref<Graphic>> indicators;
};

// Stands on a scroll view that moves sideways, whose content is pages as wide as its window. It always comes to rest at
// a whole page. A flick leads to the next page only, however fast it is, and one against the drag to where that began.
class PageTurner : public Component, public WheelHandler {
public:
    Ref<SelectPageSlot> indicator;  // may be missing
    Event<> onDragBegan;
    Event<int> onRest;  // when it stands still at another page

    int page() const;
    int pages() const;
    void goTo(int page, Seconds duration = 0.24s);

    void created() override;
    void lateUpdate() override;
    void wheelTurned(PointerEvent& event) override;  // one page a turn
    static void describe(auto& f) { f.optional("indicator", &PageTurner::indicator); }

private:
    float width() const { return std::max(scroll->window().width(), 1.0f); }
    void showPage();
    void tellRest();

    Ref<ScrollView> scroll;
    int startPage = 0;     // where the finger came down
    float startPlace = 0;  // of the content, then
    bool wasDragged = false;
    int shownPage = -1, shownPages = -1, restsAt = 0;
};

}
