#pragma once
#include "engine/interface/Button.h"
#include "ui/lists/QorGeneralScrollSnap.h"

// How players and blueprints move a carousel. All but the last one stand beside its list:
//     Scroll cards
//       + QorGeneralScrollAdapter  orientation=horizontal
//       + QorGeneralScrollSnap
//       + QorGeneralScrollPagination  paginationParent=dots paginationBlueprint=Dot
//       + QorGeneralScrollButtonNavigation  nextButton.button=next prevButton.button=previous
namespace Game {

// A toggle for each row, below one parent; a click goes to that row. The clicked toggle stays lit on the way there.
class QorGeneralScrollPagination : public Component {
public:
    BlueprintRef paginationBlueprint;  // with a QorToggle
    Ref<Node> paginationParent;
    void GotoIndex(int index);

    void started() override { snap = node().get<QorGeneralScrollSnap>(); }
    void update() override;
    static void describe(auto& f) {
        f.optional("paginationBlueprint", &QorGeneralScrollPagination::paginationBlueprint);
        f.optional("paginationParent", &QorGeneralScrollPagination::paginationParent);
    }

private:
    Ref<QorGeneralScrollSnap> snap;
    std::optional<int> goesTo;  // the clicked row, while the list is on its way there
    int lastSelected = 0, lastCount = 0;
};

// An arrow. It tells when the list ends on its side, and when it goes on.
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
    static void describe(auto& f) {
        f.optional("nextButton", &QorGeneralScrollButtonNavigation::nextButton);
        f.optional("prevButton", &QorGeneralScrollButtonNavigation::prevButton);
    }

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
    static void describe(auto& f) {
        f("scrollToIndex", &QorGeneralScrollTo::scrollToIndex);
        f("makeScrollToRequest", &QorGeneralScrollTo::makeScrollToRequest);
    }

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
