/*
 * Loads a screen whose tab bar is shared with its TabPages, then changes page by a tap and by
 * showPage, checking that one page is active and that the selected tab agrees.
 */
#include "ui/views/TabPages.h"

#include "ui/views/ViewFixture.h"

using namespace Game;

TEST_F(ViewFixture, APageComesWithItsTabAndTheDataOfTheScreen) {
    write("Cup", R"(
UIScreen  at=fill
  ScreenFrame frame  scroll=false tabs="One","Two"
  TabPages  at=fill margin=0,328,0,0 tabs=frame.tabs
    SampleScreen first  at=fill showAnimation=SHOW_INSTANT hideAnimation=HIDE_INSTANT
    SampleScreen second  at=fill showAnimation=SHOW_INSTANT hideAnimation=HIDE_INSTANT
)");
    ui.loadViewIntoLayer("Cup", LayerType::Screen, sample("Heron Cup"));
    run(1);
    auto* pages = interface.findBelow<TabPages>();
    ASSERT_TRUE(pages);
    // Collects names in place of a single page, so that two active pages would fail the
    // comparison.
    auto shown = [&] {
        std::vector<std::string> names;
        for (Node* page : pages->node().children())
            if (page->isActive()) names.push_back(page->name());
        return names;
    };
    EXPECT_EQ(shown(), std::vector<std::string>{"first"});
    EXPECT_EQ(dynamic_cast<SampleScreen*>(pages->getCurrentView())->title, "Heron Cup");

    const Element& tab = *Element::of(pages->tabs->toggles()[1]->node());
    tap(interface.get<Canvas>()->toPixels(tab.worldRect().center()));
    run(0.5);
    EXPECT_EQ(shown(), std::vector<std::string>{"second"});

    pages->showPage(0);
    run(0.5);
    EXPECT_EQ(shown(), std::vector<std::string>{"first"});
    EXPECT_EQ(pages->tabs->selected(), 0);

    // Two pages exist, so index 7 is out of range and changes neither page nor tab.
    pages->showPage(7);
    run(0.5);
    EXPECT_EQ(shown(), std::vector<std::string>{"first"});
    EXPECT_EQ(pages->tabs->selected(), 0);
}
