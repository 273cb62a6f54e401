#pragma once
#include "engine/interface/Button.h"
#include "ui/views/UILayer.h"

namespace Game {

// The pages of a screen with tabs. The first page belongs to the first tab and so on; it shows the page of the selected
// tab. Each page is a view that is opened with the screen's data. It loads when it is needed for the first time, and
// keeps what it shows. When none has loaded, it says so and offers to try again.
//
//     ScreenFrame frame  scroll=false tabs=cup.standings,cup.rules
//     Node  at=fill
//       + SafeArea
//       TabPages  at=fill margin=0,328,0,0 tabs=frame.tabs
//         StandingsPage standings  at=fill
//         UIView rules  at=fill
//           Scroll  at=fill margin=48,0,48,48
class TabPages : public UILayer {
public:
    Ref<ToggleGroup> tabs;
    // Called with the index of a tab when that tab is tapped. Code that answers false tells the player why; the current
    // page stays.
    std::function<bool(int)> mayOpen;

    ViewPromise showPage(int index);  // also selects its tab; rejected when there is none, or when it cannot load

    void created() override;
    void started() override;
    static void describe(Fields<TabPages>& f);

private:
    void showSelected();
    void markTab();
    void tellMissing(int index);
    std::vector<UIView*> pages() const;

    Ref<Node> missingPage;  // stands there in place of the first page when that could not load
};

}
