/*
 * Checks how a screen's sort and filter widget, its modal and its search field agree on one
 * choice. The widget holds the applied choice; the modal starts from it, keeps its changes to
 * itself and hands them back on apply. Tests call the update methods after changing a choice from
 * code, and count the notices that taps, typing and apply send. The search reads the device
 * keyboard while the world runs and keeps one word per search. Popups need time to load, hence the
 * run after an opening.
 */
#include "engine/log/Log.h"
#include "engine/text/RichText.h"
#include "engine/world/World.h"
#include "ui/modals/SmallInfoPopup.h"
#include "ui/modals/SortAndFilterController.h"
#include "ui/views/UIManager.h"
#include "ui/widgets/WidgetFixture.h"

using namespace Game;

namespace {

struct SortAndFilterTest : WidgetFixture {
    Node& interface = Blueprint::load(world, "Common/Interface")->instantiate();
    Node& screen = build("SortAndFilter  at=top\n");
    SortAndFilterWidget& widget = *screen.get<SortAndFilterWidget>();
    FilterPointer easy = std::make_shared<SimpleFilter>("Easy"), hard = std::make_shared<SimpleFilter>("Hard"),
                  gold = std::make_shared<SimpleFilter>("Gold", "Medals", "First");
    // The flag is the direction a sort brings with it: applying Time from the modal leaves the
    // widget ascending, resetting to Prize leaves it not ascending.
    SortPointer prize = std::make_shared<SimpleSort>("Prize", false, "Tournaments"),
                time = std::make_shared<SimpleSort>("Time", true);
    int updates = 0;

    SortAndFilterTest() {
        widget.setData({easy, hard, gold}, {prize, time}, prize);
        widget.onUpdateSortAndFilter.subscribe(&widget, [this] { ++updates; });
        run(0.3);
    }
    std::string chosen() {
        std::string ids;
        for (auto& filter : widget.getSelectedFilters()) ids += filter->id + " ";
        return ids;
    }
    std::string tags(const char* content) {
        std::string texts;
        for (Node* tag : part(content).children())
            if (tag->isActive()) texts += tag->findBelow<Label>()->text() + " ";
        return texts;
    }
    // Searches inactive nodes too, since tests ask for parts that are hidden just then, such as
    // start during a search.
    Node& part(std::string_view name) {
        for (auto* element : screen.findAllBelow<Element>(Inactive::Include))
            if (element->node().name() == name) return element->node();
        throw std::runtime_error("no " + std::string(name));
    }
    void press(std::string_view name) { tap(middle(*Element::of(part(name)))); }
    SortAndFilterController* openModal() {
        widget.onSortAndFilterClicked();
        run(1);
        return interface.findBelow<SortAndFilterController>();
    }
};

// Writes down what the view system asks of a bar. show() has to settle its promise, or whoever
// waits for it would wait on.
struct TestHud : Component, HudControls {
    std::string story;
    void show(const ViewPromise& promise, bool) override { story += "shown ", promise.resolve(nullptr); }
    void showNavigation(bool doShow, bool instant) override {
        story += doShow ? "places " : instant ? "no places " : "places leave ";
    }
    static void describe(Fields<TestHud>&) {}
};
const ComponentClass<TestHud> testHud("TestHud");

}

TEST_F(SortAndFilterTest, WhatIsChosenIsShownAndTakenAway) {
    EXPECT_EQ(gold->file + "." + gold->key, "medals.first");
    EXPECT_EQ(easy->file + "." + easy->key, "filter.easy");
    EXPECT_EQ(part("currentSortLabel").get<Label>()->text(), "tournaments.prize");
    widget.addOrRemoveSelectedFilter("Hard", true);
    // An id that is not in the data is ignored, and Hard, given twice, is chosen once.
    widget.addOrRemoveSelectedFilter("Unknown", true);
    widget.setSelectedFilters({gold, hard});
    EXPECT_EQ(chosen(), "Hard Gold ");
    widget.updateSortAndFilterUI();
    EXPECT_EQ(part("filters").findBelow<Label>()->text(), "(2)");
    EXPECT_EQ(tags("filterContent"), "filter.hard medals.first ");
    EXPECT_EQ(updates, 0);
    tap(middle(*Element::of(*part("filterContent").children()[0])));
    EXPECT_EQ(chosen(), "Gold ");
    EXPECT_EQ(tags("filterContent"), "medals.first ");
    EXPECT_EQ(updates, 1);

    // Keywords are shown in lower case, umlauts included, and a change to index 7, which does not
    // exist, is ignored.
    widget.addSearchKeyword("GRÜN"), widget.addSearchKeyword("x"), widget.changeSearchKeyword(1, "y"),
        widget.changeSearchKeyword(7, "z");
    widget.updateSearchUI();
    EXPECT_EQ(tags("searchContent"), "\"grün\" \"y\" ");
    tap(middle(*Element::of(*part("searchContent").children()[0])));
    EXPECT_EQ(widget.getSearchKeywords(), std::vector<std::string>{"y"});

    widget.changeSearchKeyword(0, "<b>Ken");  // what the player wrote stands there letter by letter
    widget.updateSearchUI();
    EXPECT_EQ(part("searchContent").findBelow<Label>()->text(), "\"<b>ken\"");

    press("ascending");
    EXPECT_FALSE(widget.isSortAscending());
    widget.setSelectedSort(time);
    updates = 0;
    widget.reset();
    EXPECT_EQ(chosen() + tags("filterContent") + tags("searchContent"), "");
    EXPECT_EQ(widget.getSelectedSort(), prize);
    EXPECT_FALSE(widget.isSortAscending());
    EXPECT_EQ(updates, 0);
}

TEST_F(SortAndFilterTest, TheModalChangesNothingUntilItIsApplied) {
    widget.setSelectedFilters({easy});
    // The first round is dismissed without applying and must leave Easy alone chosen; the second
    // applies. So one update is counted for the two rounds.
    for (bool isApplied : {false, true}) {
        auto* modal = openModal();
        ASSERT_TRUE(modal);
        modal->selectOrDeselectedAllFilters(true);
        auto sorts = modal->node().findAllBelow<SortItemController>();
        ASSERT_EQ(sorts.size(), 2u);
        // The toggles follow the order given to setData, so this is Time, and switching it on
        // switches Prize off.
        sorts[1]->toggle->setOn(true);
        EXPECT_FALSE(sorts[0]->toggle->isOn());
        EXPECT_EQ(chosen(), "Easy ");
        if (isApplied) modal->onApply();
        modal->dismiss();
        run(1);
        EXPECT_FALSE(interface.findBelow<SortAndFilterController>());
    }
    EXPECT_EQ(chosen(), "Easy Hard Gold ");
    EXPECT_EQ(widget.getSelectedSort(), time);
    EXPECT_TRUE(widget.isSortAscending());
    EXPECT_EQ(updates, 1);
}

// The choice is matched by id and not by object: Easy and Hard are new objects after the second
// setData, yet stay chosen, and Time stays the sort although Prize is passed as the default. The
// summary shows (2) for two filters, names a single one, and has a text for none.
TEST_F(SortAndFilterTest, TheModalTellsWhatIsChosen) {
    widget.setSelectedFilters({easy, hard});
    widget.setSelectedSort(time);
    // The same ones anew, as a screen gives them that has loaded again.
    widget.setData({std::make_shared<SimpleFilter>("Easy"), std::make_shared<SimpleFilter>("Hard")}, {prize, time},
                   prize);
    auto* modal = openModal();
    ASSERT_TRUE(modal);
    auto text = [&](const char* name) {
        for (auto* label : modal->node().findAllBelow<Label>())
            if (label->node().name() == name) return label->text();
        return std::string();
    };
    EXPECT_EQ(text("filterBySummary"), "(2)");
    auto filters = modal->node().findAllBelow<FilterItemController>();
    filters[0]->toggle->setOn(false);
    EXPECT_EQ(text("filterBySummary"), "filter.hard");
    filters[1]->toggle->setOn(false);
    EXPECT_EQ(text("filterBySummary"), "sortfilter.none");
    EXPECT_EQ(text("sortBySummary"), "sort.time");
    modal->resetSort();
    EXPECT_EQ(text("sortBySummary"), "tournaments.prize");
    modal->onApply();
    EXPECT_EQ(chosen(), "");
    EXPECT_EQ(widget.getSelectedSort(), prize);
    EXPECT_FALSE(widget.isSortAscending());
}

TEST_F(SortAndFilterTest, AMenuBarOfTheModalLeadsBack) {
    // The bar sits inside the modal's own blueprint, so the opening has to find it below the view
    // and show it, and its back action has to close the modal.
    folder.write("blueprints/Blueprints/WithBar.blueprint", "Modals/SortAndFilterModal\n  TestHud hud\n");
    (void)UIManager::instance()->loadViewIntoLayer("WithBar", LayerType::Popups,
                                                   SortAndFilterController::LoadData{widget});
    run(1);
    auto* hud = interface.findBelow<TestHud>();
    ASSERT_TRUE(hud);
    EXPECT_EQ(hud->story, "shown no places ");
    hud->backAction();
    run(1);
    EXPECT_FALSE(interface.findBelow<SortAndFilterController>());
}

TEST_F(SortAndFilterTest, TheSmallPopupClosesWithATouch) {
    auto open = [&](const ViewData& data) {
        return UIManager::instance()->loadViewIntoLayer("Blueprints/Modals/SmallInfoPopup", LayerType::Popups, data);
    };
    // In the quick round the press has no frame of its own, so press and release arrive together;
    // both rounds must close the popup.
    for (bool isQuick : {false, true}) {
        auto shown = open(SmallInfoPopup::LoadData{"Players", "How many have tried."});
        run(1);
        ASSERT_TRUE(shown.isResolved());
        EXPECT_TRUE(interface.findBelow<SmallInfoPopup>());
        if (isQuick)
            world.part<Input>().push({.kind = InputKind::PointerDown, .pointer = 1, .position = {500, 1000}});
        else
            touch(InputKind::PointerDown, {500, 1000});
        touch(InputKind::PointerUp, {500, 1000});
        run(1);
        EXPECT_FALSE(interface.findBelow<SmallInfoPopup>()) << isQuick;
    }

    LogCapture log;
    // Data of the wrong type rejects the promise. The input lock must be released all the same, or
    // nothing could be touched any more.
    auto wrong = open("no texts");
    auto caught = wrong.catchError(&widget, [](const Failure&) {});
    run(1);
    EXPECT_TRUE(wrong.isRejected());
    EXPECT_FALSE(world.part<InputLocks>().isLocked());
}

namespace {

// Lives outside the keyboard, which its user owns and may destroy, so the test can type into it
// and end it at any moment.
struct TypedText {
    TouchKeyboard::Status status = TouchKeyboard::Status::visible;
    std::string text;
};
struct TestKeyboard : TouchKeyboard {
    explicit TestKeyboard(TypedText& typed) : typed(typed) {}
    Status status() const override { return typed.status; }
    std::string text() const override { return typed.text; }
    void hide() override { typed.status = Status::canceled; }
    TypedText& typed;
};

}

TEST_F(SortAndFilterTest, OneSearchIsOneWord) {
    TypedText typed;
    world.part<TouchKeyboards>().open = [&](const std::string&, int) { return std::make_unique<TestKeyboard>(typed); };
    auto type = [&](const char* text) { typed.text = text, run(0.05); };
    auto search = [&](TouchKeyboard::Status end) {
        // Makes the shared state visible and empty again; otherwise the new keyboard would report
        // the end of the last one at once.
        typed = {};
        press("start");
        widget.onSearch();  // goes on already
        type(""), type("b"), type("bi");
        EXPECT_EQ(widget.getSearchKeywords().back(), "bi");
        EXPECT_FALSE(part("start").isActive());
        typed.status = end;
        run(1);
        EXPECT_TRUE(part("start").isActive());
    };
    int closed = 0;
    widget.onSearchOff.subscribe(&widget, [&] { ++closed; });
    search(TouchKeyboard::Status::done);
    EXPECT_EQ(widget.getSearchKeywords(), std::vector<std::string>{"bi"});
    // b and bi count one each, the empty text none and done none.
    EXPECT_EQ(updates, 2);
    search(TouchKeyboard::Status::canceled);
    EXPECT_EQ(widget.getSearchKeywords(), std::vector<std::string>{"bi"});
    // Three more: b, bi and the removal of the word. Only the word of this search goes, although
    // the earlier one reads the same.
    EXPECT_EQ(updates, 5);
    EXPECT_EQ(closed, 2);

    typed = {};
    press("start");
    type("x");
    press("cancel");
    run(1);
    EXPECT_TRUE(part("start").isActive());
    EXPECT_EQ(widget.getSearchKeywords().size(), 1u);
    EXPECT_EQ(closed, 2);  // whoever cancelled it knows
}

TEST_F(SortAndFilterTest, TheKeyboardGoesWithItsScreen) {
    // Here the writing takes place in a text field under the interface and not under the screen,
    // so hiding or destroying the screen has to close it explicitly.
    auto isWriting = [&] { return interface.findBelow<TextField>() != nullptr; };
    press("start");
    run(0.1);
    EXPECT_TRUE(isWriting());
    screen.setActive(false);  // as a page that is kept
    run(1);
    EXPECT_FALSE(isWriting());
    screen.setActive(true);
    EXPECT_TRUE(part("start").isActive());
    press("start");
    run(0.1);
    EXPECT_TRUE(isWriting());
    screen.destroy();
    run(0.1);
    EXPECT_FALSE(isWriting());
}
