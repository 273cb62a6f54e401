#pragma once
#include "engine/interface/Button.h"
#include "ui/views/UILayer.h"

namespace Game {

// The pages of a screen with tabs: it shows the one at the place of the tab that is selected. A page is a view, and is
// opened with the data of the screen; it loads when it is wanted first and keeps what it shows.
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
    // Asked when a tab is tapped, with its place. Who says no tells the player why: the page that is there stays.
    std::function<bool(int)> mayOpen;

    ViewPromise showPage(int index);  // also selects its tab; rejected when there is none, or when it cannot load

    void created() override;
    void started() override;
    static void describe(Fields<TabPages>& f);

private:
    void showSelected();
    void markTab();
    std::vector<UIView*> pages() const;
};

}
