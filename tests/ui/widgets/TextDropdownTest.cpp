/*
 * Checks that a dropdown tells which of its texts was chosen and that its list fits on the screen.
 * In the fixture, make builds a dropdown with choice 1 selected and notes its events in told, open
 * taps it and waits until the list is there, and find looks up a choice in that list.
 */
#include "ui/widgets/TextDropdown.h"

#include "WidgetFixture.h"

using namespace Game;

namespace {

struct TextDropdownTest : WidgetFixture {
    std::vector<int> told;
    TextDropdown& make(std::string_view place, int count) {
        auto& made = *build("Node  at=fill\n  TextDropdown sorting  " + std::string(place)).findBelow<TextDropdown>();
        std::vector<std::string> texts;
        for (int i = 0; i < count; ++i) texts.push_back("Choice " + std::to_string(i));
        made.setOptions(std::move(texts), 1);
        made.onValueChanged.subscribe(&made, [this](int index) { told.push_back(index); });
        run(0.1);
        return made;
    }
    Element* find(const std::string& text) {
        // The dropdown itself shows the chosen text too, so just labels under a TextDropdownList
        // count. With the list closed this gives nullptr, which the tests use to see that it is
        // gone.
        for (auto* label : root.findAllBelow<Label>())
            if (label->text() == text && label->node().findAbove<TextDropdownList>()) return Element::of(label->node());
        return nullptr;
    }
    void open(const TextDropdown& dropdown) {
        tap(middle(*Element::of(dropdown.node())));
        run(0.3);
    }
};

}

TEST_F(TextDropdownTest, TellsWhichTextWasChosen) {
    auto& dropdown = make("at=topLeft size=600,120 margin=48", 4);
    open(dropdown);
    ASSERT_TRUE(find("Choice 3"));
    tap(middle(*find("Choice 3")));
    run(0.1);
    EXPECT_EQ(told, std::vector{3});
    EXPECT_EQ(dropdown.value(), 3);
    EXPECT_EQ(dropdown.node().findBelow<Label>()->text(), "Choice 3");
    EXPECT_FALSE(find("Choice 0")) << "the list has closed";

    open(dropdown);
    tap(middle(*find("Choice 3")));  // the same again
    open(dropdown);
    tap({900, 1800});  // beside it
    run(0.1);
    EXPECT_FALSE(find("Choice 0"));
    // Neither choosing the value it already has nor a tap beside the list adds to told.
    EXPECT_EQ(told, std::vector{3});
}

// Wherever it stands, and however many texts it holds, the list can be seen whole and the last one reached.
TEST_F(TextDropdownTest, TheListFitsOnTheScreen) {
    for (const char* place :
         {"at=topLeft size=240,120 margin=48", "at=bottomRight size=240,120 margin=48", "at=center size=600,120"})
        for (int count : {2, 40}) {
            SCOPED_TRACE(place + (" with " + std::to_string(count)));
            auto& dropdown = make(place, count);
            open(dropdown);
            const auto* list = root.findBelow<TextDropdownList>();
            ASSERT_TRUE(list);
            const Rect card = Element::of(list->node().child("card"))->worldRect(),
                       screen = canvas.element().worldRect();
            EXPECT_TRUE(screen.contains(card.min) && screen.contains(card.max));
            const Rect own = Element::of(dropdown.node())->worldRect();
            // The list has to lie wholly above or wholly below its opener; touching edges are
            // allowed.
            EXPECT_TRUE(card.min.y >= own.max.y || card.max.y <= own.min.y) << "it covers its opener";
            const Element& last = *find("Choice " + std::to_string(count - 1));
            // Position 0 is the end of the list, where the last choice must lie within the card as
            // measured before scrolling.
            list->node().findBelow<ScrollView>()->setNormalizedPosition({0, 0});
            run(0.1);
            EXPECT_TRUE(card.contains(last.worldRect().center()));
            // The wrapping node goes as well, so that the next round finds its own list and not
            // this one.
            dropdown.node().parent()->destroy();
            run(0.1);
        }
}
